/*
 * Keeps every declared setting in one map from name to row. A declaration goes through add(),
 * which stores the value and its default and returns a reference into the row; code reads the
 * setting through that reference, while find() reaches the same row by name. The references stay
 * valid as rows are added, since std::map does not move its nodes.
 */
#include "game/core/settings/SettingsTable.h"

#include <stdexcept>

#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"

SettingsTable::Table& SettingsTable::entries() {
  // Created on the first call, so declarations in different sources can add rows during static
  // initialisation in any order.
  static auto& rows = *new Table();  // never destroyed: settings are read until the last object has gone
  return rows;
}

SettingsTable::Entry* SettingsTable::find(std::string_view name) {
  const auto found = entries().find(name);
  return found == entries().end() ? nullptr : &found->second;
}

// Constants take the installation alone, addresses the server and the installation, tunables
// everyone.
bool SettingsTable::Entry::isOpenTo(Source source) const {
  if (kind == Kind::Constant) return source == Source::Installation;
  return kind == Kind::Tunable || source != Source::Campaign;
}

template <class T>
T& SettingsTable::add(std::string_view name, const T& value, Kind kind) {
  const auto [row, isNew] = entries().emplace(name, Entry{value, value, kind});
  // A repeated name would otherwise leave two references sharing the first row's value.
  if (!isNew) throw std::logic_error("two settings named " + row->first);
  return std::get<T>(row->second.value);
}

std::int32_t& SettingsTable::integer(std::string_view name, std::int32_t value) {
  return add(name, value);
}
std::uint32_t& SettingsTable::count(std::string_view name, std::uint32_t value) {
  return add(name, value);
}
double& SettingsTable::real(std::string_view name, double value) {
  return add(name, value);
}
bool& SettingsTable::flag(std::string_view name, bool value) {
  return add(name, value);
}

std::string& SettingsTable::text(std::string_view name, std::string_view value) {
  return add(name, std::string(value));
}

ValueList& SettingsTable::list(std::string_view name, std::string_view json) {
  return add(name, valueFromJson(parseJson(json).value()).list());
}

std::optional<ValueList>& SettingsTable::optionalList(std::string_view name) {
  return add(name, std::optional<ValueList>());
}

std::string& SettingsTable::address(std::string_view name) {
  return add(name, std::string(), Kind::Address);
}

const std::string& SettingsTable::constant(std::string_view name, std::string_view value) {
  return add(name, std::string(value), Kind::Constant);
}
