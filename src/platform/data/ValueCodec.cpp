/*
 * Turns nested values into tagged bytes and back, and converts them to and from JSON. appendValue
 * writes a mark and lets an Encoder walk the value; readValue checks the mark and lets a Decoder
 * rebuild it. Both sides hold depth and number of values to the same limits. Records travel as
 * type name and bytes, and a shared table of decoders turns them back, so a type has to be
 * registered before its records are read.
 */
#include "platform/data/ValueCodec.h"

#include <cmath>
#include <map>
#include <stdexcept>
#include <unordered_set>

#include "platform/core/DebugOutput.h"
#include "platform/data/Json.h"

namespace {

// The version mark. A later form gets another number; readers keep the old ones.
constexpr std::uint8_t Mark = 'V';
constexpr std::uint8_t Version = 1;

// What follows: a kind, then its content. Lengths and counts are 32 bits, all numbers little-endian.
enum Tag : std::uint8_t { None, False, True, Number, Text, Moment, Blob, List, Map, Record };

// Being local to the function, the table is built on first use, so registering works even while
// other static objects are still being set up.
std::map<std::string, RecordDecoder>& recordTypes() {
  static std::map<std::string, RecordDecoder> types;
  return types;
}

class Encoder {
 public:
  explicit Encoder(Bytes& target) : _out(target, ByteOrder::LittleEndian) {}

  void value(const Value& value, int depth = 0) {
    if (depth > MaxDataDepth) throw std::length_error("values are nested too deeply");
    // One Encoder serves one whole value, so this counter runs across all levels while depth
    // follows a single branch.
    if (++_values > MaxValues) throw std::length_error("too many values");
    _out.uint8(tagOf(value));
    switch (value.kind()) {
      case Value::Kind::None:
      case Value::Kind::Boolean:
        return;  // the tag says all
      case Value::Kind::Number:
        return _out.float64(value.number());
      case Value::Kind::Text:
        return text(value.text());
      case Value::Kind::Date:
        return _out.float64(value.date().ms);
      case Value::Kind::Bytes:
        return blob(value.bytes());
      case Value::Kind::List:
        return list(value.list(), depth);
      case Value::Kind::Map:
        return map(value.map(), depth);
      case Value::Kind::Record:
        // A value built from a null pointer has kind None, so a value built as a record has an
        // object to dereference.
        return record(*value.record());
    }
  }

 private:
  static Tag tagOf(const Value& value) {
    switch (value.kind()) {
      case Value::Kind::None:
        return None;
      case Value::Kind::Boolean:
        return value.boolean() ? True : False;
      case Value::Kind::Number:
        return Number;
      case Value::Kind::Text:
        return Text;
      case Value::Kind::Date:
        return Moment;
      case Value::Kind::Bytes:
        return Blob;
      case Value::Kind::List:
        return List;
      case Value::Kind::Map:
        return Map;
      case Value::Kind::Record:
        return Record;
    }
    return None;
  }

  void length(std::size_t value) {
    // A length cut to 32 bits would make a reader take the remaining content for the next tags.
    if (value > UINT32_MAX) throw std::length_error("too long to be stored");
    _out.uint32(static_cast<std::uint32_t>(value));
  }
  // The length goes first, as there is no end mark. With its tag, "ab" takes 7 bytes: 4, then 2 0
  // 0 0, then the two letters.
  void text(std::string_view value) {
    length(value.size());
    _out.text(value);
  }
  void blob(const Bytes& value) {
    length(value.size());
    _out.bytes(value);
  }

  void list(const ValueList& list, int depth) {
    length(list.size());
    for (const Value& item : list) value(item, depth + 1);
  }

  void map(const ValueMap& map, int depth) {
    length(map.size());
    for (const auto& entry : map) {
      text(entry.key);
      value(entry.value, depth + 1);
    }
  }

  // Counts as one value, whatever encode() puts into the blob. The length around it lets a reader
  // pass over a record whose type it does not know.
  void record(const StoredRecord& record) {
    text(record.recordType());
    blob(record.encode());
  }

  ByteWriter _out;
  int _values = 0;
};

// Reads what may be anything. Every length is checked against the bytes that are left before room is made,
// and nothing is reserved for a mere count.
class Decoder {
 public:
  explicit Decoder(ByteReader& source) : _in(source) {}

  Value value(int depth = 0) {
    // Failing the reader, not throwing, ends the loops on every level above, since they test
    // failed() before each item.
    if (depth > MaxDataDepth || ++_values > MaxValues) _in.fail();
    if (_in.failed()) return {};
    switch (_in.uint8()) {
      case None:
        return {};
      case False:
        return false;
      case True:
        return true;
      case Number:
        return _in.float64();
      case Text:
        return text();
      case Moment:
        return Date{_in.float64()};
      case Blob:
        return blob();
      case List:
        return list(depth);
      case Map:
        return map(depth);
      case Record:
        return record();
    }
    _in.fail();
    return {};
  }

 private:
  std::string text() { return _in.text(_in.uint32()); }
  Bytes blob() {
    // The view refers to the source's bytes; the result is a copy of its own.
    const auto view = _in.bytes(_in.uint32());
    return {view.begin(), view.end()};
  }

  Value list(int depth) {
    ValueList list;
    // The count is a mere claim: a list that announces four billion items ends at the first one
    // that cannot be read.
    for (std::uint32_t left = _in.uint32(); left > 0 && !_in.failed(); --left) {
      list.push_back(value(depth + 1));
    }
    return list;
  }

  Value map(int depth) {
    ValueMap map;
    // append() does not look for duplicates, and searching the map for each key would take
    // quadratic time, so the keys are also kept in a set.
    std::unordered_set<std::string> keys;
    for (std::uint32_t left = _in.uint32(); left > 0 && !_in.failed(); --left) {
      std::string key = text();
      if (!keys.insert(key).second) _in.fail();
      map.append(std::move(key), value(depth + 1));
    }
    return map;
  }

  Value record() {
    const std::string type = text();
    Bytes content = blob();
    // Leave before a decoder gets to see cut content.
    if (_in.failed()) return {};
    const auto known = recordTypes().find(type);
    if (known == recordTypes().end()) {
      // The name and bytes are kept, but from here on this is a map: written again, it gets the
      // tag of a map, not of a record.
      ValueMap plain;
      plain["type"] = type;
      plain["bytes"] = std::move(content);
      return plain;
    }
    // The blob has been read in full by now, so a record that its decoder rejects becomes none and
    // the values behind it can still be read.
    const auto record = known->second(content);
    if (!record) debugOutput("Stored record of type " + type + " cannot be read");
    return record ? Value(record) : Value();
  }

  ByteReader& _in;
  int _values = 0;
};

}  // namespace

void appendValue(Bytes& target, const Value& value) {
  const std::size_t before = target.size();
  target.push_back(Mark);
  target.push_back(Version);
  // Encoding may throw halfway. Cutting the target back to its old size keeps the values appended
  // earlier readable, with no half value behind them.
  try {
    Encoder(target).value(value);
  } catch (...) {
    target.resize(before);
    throw;
  }
}

std::optional<Value> readValue(ByteReader& source) {
  // Works on a reader of its own over the remaining bytes; `source` is moved on below, once the
  // whole value has been read.
  ByteReader reader(source.rest(), ByteOrder::LittleEndian);  // whatever the order of the bytes around
  if (reader.uint8() != Mark || reader.uint8() != Version) reader.fail();
  Value value = Decoder(reader).value();
  if (reader.failed()) source.fail();
  if (source.failed()) return std::nullopt;
  // Skips exactly the bytes used, so that the next call starts at the next value.
  source.bytes(reader.position());
  return value;
}

// Goes through the byte form, so it throws for the same depth and size as appendValue, and a
// record its decoder rejects comes out as none.
Value deepCopy(const Value& value) {
  Bytes bytes;
  appendValue(bytes, value);
  ByteReader reader(bytes);
  return readValue(reader).value_or(Value());
}

void registerRecordType(std::string name, RecordDecoder decode) {
  // Registering a name again replaces its decoder.
  recordTypes()[std::move(name)] = std::move(decode);
}

Value valueFromJson(const Json& json) {
  if (json.is_boolean()) return json.get<bool>();
  if (json.is_number()) return json.get<double>();
  if (json.is_string()) return json.get<std::string>();
  if (json.is_array()) {
    ValueList list;
    for (const Json& item : json) list.push_back(valueFromJson(item));
    return list;
  }
  if (json.is_object()) {
    ValueMap map;
    // Keys of a JSON object are unique, so append() may skip the search.
    for (const auto& [key, item] : json.items()) map.append(key, valueFromJson(item));
    return map;
  }
  return {};
}

Json jsonFromValue(const Value& value) {
  switch (value.kind()) {
    case Value::Kind::Boolean:
      return value.boolean();
    case Value::Kind::Number: {
      constexpr double MostExact = 9007199254740992;  // 2^53: whole numbers up to here are written as such
      const double number = value.number();
      // Makes 3.0 come out as 3. NaN and the infinities fail this test and so do not reach the
      // cast, which would be undefined for them.
      if (number == std::floor(number) && std::abs(number) <= MostExact)
        return static_cast<std::int64_t>(number);
      return number;
    }
    case Value::Kind::Text:
      return value.text();
    case Value::Kind::Date:
      // Takes the way of a number, so that whole milliseconds are written without a fraction.
      return jsonFromValue(value.date().ms);
    case Value::Kind::List: {
      Json list = Json::array();
      for (const Value& item : value.list()) list.push_back(jsonFromValue(item));
      return list;
    }
    case Value::Kind::Map: {
      Json map = Json::object();
      for (const auto& entry : value.map()) map[entry.key] = jsonFromValue(entry.value);
      return map;
    }
    default:
      return nullptr;
  }
}
