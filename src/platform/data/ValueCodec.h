#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "platform/data/ByteArray.h"
#include "platform/data/JsonFwd.h"
#include "platform/data/Value.h"

// Values as bytes, one behind the other. Each begins with a version mark.

// Throws std::length_error for what could not be read again: more than MaxDataDepth levels or MaxValues
// values.
void appendValue(Bytes& target, const Value& value);

// The next value; none for bytes that hold no whole value, whatever they are.
std::optional<Value> readValue(ByteReader& source);

constexpr int MaxValues = 1'000'000;  // in one value, all levels together

// A copy that shares no record with the original. Records of types that are not registered become plain maps.
Value deepCopy(const Value& value);

// Record types, each registered once at start under a name that never changes. `decode` gives none for bytes
// that are no such record. A record of an unknown type is read as the map {"type": name, "bytes": ...}.
using RecordDecoder = std::function<std::shared_ptr<StoredRecord>(const Bytes&)>;
void registerRecordType(std::string name, RecordDecoder decode);

// JSON holds no dates, bytes and records: they become milliseconds and null.
Value valueFromJson(const Json& json);
Json jsonFromValue(const Value& value);
