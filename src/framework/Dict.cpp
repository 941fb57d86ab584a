/*
 * Splits a map of values into plain values and child groups that point back to their parent, so
 * that a lookup can climb outward until a group has the name.
 */
#include "framework/Dict.h"

#include "framework/Util.h"

Dict::Dict(const ValueMap& values, const Dict* parent) : _parent(parent) {
  for (const auto& [name, value] : values) {
    if (value.kind() == Value::Kind::Map) {
      _groups[name] = std::make_unique<Dict>(value.map(), this);
    } else {
      _values.append(name, value);
    }
  }
}

const Value& Dict::get(std::string_view name) const {
  static const Value None;
  for (const Dict* group = this; group; group = group->_parent) {
    if (const Value* const value = group->_values.find(name)) return *value;
  }
  return None;
}

const Dict* Dict::group(std::string_view locator) const {
  const Dict* found = this;
  // The split drops empty names, so an empty locator gives this group itself.
  for (const std::string& name : Util::split(locator, ".")) {
    const auto inner = found->_groups.find(name);
    if (inner == found->_groups.end()) return nullptr;
    found = inner->second.get();
  }
  return found;
}
