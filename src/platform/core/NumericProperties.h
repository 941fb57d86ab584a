#pragma once

#include <optional>
#include <span>
#include <string_view>

// The numbers that a class lets others read and set by name, as a table:
//
//   constexpr NumericProperty<Sign> SignProperties[] = {{"x", &Sign::x, &Sign::setX}};
//   setPropertyOf<Sign>(sign, SignProperties, "x", 12);
template <class Node>
struct NumericProperty {
  std::string_view name;
  double (Node::*get)() const;
  void (Node::*set)(double);
};

template <class Node>
std::optional<double> propertyOf(const Node& node, std::span<const NumericProperty<Node>> table,
                                 std::string_view name) {
  for (const NumericProperty<Node>& property : table) {
    if (property.name == name) return (node.*property.get)();
  }
  return std::nullopt;
}

// False: there is none of that name.
template <class Node>
bool setPropertyOf(Node& node, std::span<const NumericProperty<Node>> table, std::string_view name,
                   double value) {
  for (const NumericProperty<Node>& property : table) {
    if (property.name != name) continue;
    (node.*property.set)(value);
    return true;
  }
  return false;
}
