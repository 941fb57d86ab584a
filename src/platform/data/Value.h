#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "platform/data/Files.h"

// What the game keeps between runs: numbers, texts, lists, maps and so on, nested at will. ValueCodec.h turns
// values into bytes, ObjectStores.h keeps maps of them on disk.
//
//   ValueMap& device = store->data;
//   device["SessionCount"] = device["SessionCount"].number() + 1;
//   device["Games"].makeList().push_back(game);
//
// Reading never fails: a value of another kind reads as the fallback, or as empty.

class Value;

// A record with a type of its own. A value holds it by pointer: copies of the value show the same record.
class StoredRecord {
 public:
  virtual ~StoredRecord() = default;
  virtual std::string recordType() const = 0;  // the name under which the type is registered (ValueCodec.h)
  virtual Bytes encode() const = 0;
};

struct Date {
  double ms = 0;  // since 1970
  bool operator==(const Date&) const = default;
};

// Values by text key, in the order in which the keys were added.
class ValueMap {
 public:
  struct Entry;

  ValueMap();
  ValueMap(const ValueMap&);
  ValueMap(ValueMap&&) noexcept;
  ValueMap& operator=(const ValueMap&);
  ValueMap& operator=(ValueMap&&) noexcept;
  ~ValueMap();

  Value& operator[](std::string_view key);  // adds the key, with none, when it is new
  const Value& operator[](std::string_view key) const;
  Value* find(std::string_view key);  // none without the key
  const Value* find(std::string_view key) const;
  bool contains(std::string_view key) const { return find(key) != nullptr; }
  void erase(std::string_view key);
  void clear();
  void append(std::string key, Value value);  // of a key that is new for certain

  std::size_t size() const;
  bool empty() const { return size() == 0; }
  std::vector<Entry>::iterator begin();
  std::vector<Entry>::iterator end();
  std::vector<Entry>::const_iterator begin() const;
  std::vector<Entry>::const_iterator end() const;

  bool operator==(const ValueMap& other) const;

 private:
  std::vector<Entry> _entries;
};

using ValueList = std::vector<Value>;

class Value {
 public:
  enum class Kind { None, Boolean, Number, Text, Date, Bytes, List, Map, Record };  // in the variant's order

  Value() = default;
  Value(bool value) : _held(value) {}
  template <class Number>
  requires(std::is_arithmetic_v<Number> && !std::is_same_v<Number, bool>) Value(Number value)
      : _held(static_cast<double>(value)) {}
  Value(std::string value) : _held(std::move(value)) {}
  Value(std::string_view value) : _held(std::string(value)) {}
  Value(const char* value) : _held(std::string(value)) {}
  Value(Date value) : _held(value) {}
  Value(Bytes value) : _held(std::move(value)) {}
  Value(ValueList value) : _held(std::move(value)) {}
  Value(ValueMap value) : _held(std::move(value)) {}
  template <class Record>
  requires(std::is_base_of_v<StoredRecord, Record>) Value(std::shared_ptr<Record> record) {
    if (record) _held = std::shared_ptr<StoredRecord>(std::move(record));
  }

  Kind kind() const { return static_cast<Kind>(_held.index()); }
  bool isNone() const { return kind() == Kind::None; }

  bool boolean(bool fallback = false) const;
  double number(double fallback = 0) const;
  std::int32_t integer(std::int32_t fallback = 0) const;  // cut towards 0, within the type's range
  const std::string& text() const;
  std::string text(std::string_view fallback) const;
  Date date(Date fallback = {}) const;
  const Bytes& bytes() const;
  const ValueList& list() const;
  const ValueMap& map() const;
  std::shared_ptr<StoredRecord> record() const;
  template <class Record>
  std::shared_ptr<Record> record() const {  // none for a record of another type
    return std::dynamic_pointer_cast<Record>(record());
  }

  // To be changed in place. A value of another kind is replaced by an empty list or map.
  ValueList& makeList();
  ValueMap& makeMap();

  // Records are equal when they are the same object.
  bool operator==(const Value& other) const;

 private:
  std::variant<std::monostate, bool, double, std::string, Date, Bytes, ValueList, ValueMap,
               std::shared_ptr<StoredRecord>>
      _held;
};

struct ValueMap::Entry {
  std::string key;
  Value value;
  bool operator==(const Entry&) const = default;
};

// What touches the entries can only be compiled where they are known.
inline ValueMap::ValueMap() = default;
inline ValueMap::ValueMap(const ValueMap&) = default;
inline ValueMap::ValueMap(ValueMap&&) noexcept = default;
inline ValueMap& ValueMap::operator=(const ValueMap&) = default;
inline ValueMap& ValueMap::operator=(ValueMap&&) noexcept = default;
inline ValueMap::~ValueMap() = default;
inline void ValueMap::clear() {
  _entries.clear();
}
inline std::size_t ValueMap::size() const {
  return _entries.size();
}
inline std::vector<ValueMap::Entry>::iterator ValueMap::begin() {
  return _entries.begin();
}
inline std::vector<ValueMap::Entry>::iterator ValueMap::end() {
  return _entries.end();
}
inline std::vector<ValueMap::Entry>::const_iterator ValueMap::begin() const {
  return _entries.begin();
}
inline std::vector<ValueMap::Entry>::const_iterator ValueMap::end() const {
  return _entries.end();
}
