/*
 * Gives typed access to a variant and keeps keyed values in a plain vector. Readers ask for one
 * kind and get a fallback or a shared empty object when another is held, while makeList and
 * makeMap replace what does not fit. A key is found by walking the entries, which keeps their
 * order but makes a lookup linear.
 */
#include "platform/data/Value.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

// The content of one kind, or an empty one that lives for ever.
template <class Content, class Held>
const Content& contentOr(const Held& held) {
  // Static, because callers get a reference that must outlive the call.
  static const Content empty{};
  const Content* content = std::get_if<Content>(&held);
  return content ? *content : empty;
}

template <class Content, class Held>
Content& makeContent(Held& held) {
  if (!std::holds_alternative<Content>(held)) held = Content{};
  return std::get<Content>(held);
}

}  // namespace

Value* ValueMap::find(std::string_view key) {
  for (Entry& entry : _entries) {
    if (entry.key == key) return &entry.value;
  }
  return nullptr;
}

const Value* ValueMap::find(std::string_view key) const {
  return const_cast<ValueMap*>(this)->find(key);
}

// The reference points into the vector: adding another key may move the entries and leave it
// dangling.
Value& ValueMap::operator[](std::string_view key) {
  if (Value* found = find(key)) return *found;
  append(std::string(key), Value());
  return _entries.back().value;
}

const Value& ValueMap::operator[](std::string_view key) const {
  static const Value none;
  const Value* found = find(key);
  return found ? *found : none;
}

void ValueMap::erase(std::string_view key) {
  std::erase_if(_entries, [&](const Entry& entry) { return entry.key == key; });
}

// Does not look for the key. Were it there already, find() would still give the older entry.
void ValueMap::append(std::string key, Value value) {
  _entries.push_back({std::move(key), std::move(value)});
}

// Order counts: the same keys and values added in another order compare as different.
bool ValueMap::operator==(const ValueMap& other) const {
  return _entries == other._entries;
}

bool Value::boolean(bool fallback) const {
  const bool* held = std::get_if<bool>(&_held);
  return held ? *held : fallback;
}

double Value::number(double fallback) const {
  const double* held = std::get_if<double>(&_held);
  return held ? *held : fallback;
}

std::int32_t Value::integer(std::int32_t fallback) const {
  const double held = number(fallback);
  // A NaN passes through clamp unchanged, and casting it to an integer is undefined. Other numbers
  // are held in range: 3e9 gives 2147483647, -2.7 gives -2.
  if (std::isnan(held)) return fallback;
  constexpr double Least = std::numeric_limits<std::int32_t>::min();
  constexpr double Most = std::numeric_limits<std::int32_t>::max();
  return static_cast<std::int32_t>(std::clamp(held, Least, Most));
}

const std::string& Value::text() const {
  return contentOr<std::string>(_held);
}

std::string Value::text(std::string_view fallback) const {
  return kind() == Kind::Text ? text() : std::string(fallback);
}

Date Value::date(Date fallback) const {
  const Date* held = std::get_if<Date>(&_held);
  return held ? *held : fallback;
}

const Bytes& Value::bytes() const {
  return contentOr<Bytes>(_held);
}
const ValueList& Value::list() const {
  return contentOr<ValueList>(_held);
}
const ValueMap& Value::map() const {
  return contentOr<ValueMap>(_held);
}
std::shared_ptr<StoredRecord> Value::record() const {
  return contentOr<std::shared_ptr<StoredRecord>>(_held);
}

ValueList& Value::makeList() {
  return makeContent<ValueList>(_held);
}
ValueMap& Value::makeMap() {
  return makeContent<ValueMap>(_held);
}

bool Value::operator==(const Value& other) const {
  return _held == other._held;
}
