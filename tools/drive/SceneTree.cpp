/*
 * Walks down from one element and describes it and its children by recursion. Usual values, such
 * as full alpha or being visible, are left out to keep the tree short.
 */
#include "drive/SceneTree.h"

#include <cxxabi.h>

#include <cmath>
#include <cstdlib>
#include <memory>
#include <typeinfo>

#include "renderer/elements/VortElementContainer.h"

namespace {

std::string kindOf(const VortElement& element) {
  // The demangled name is allocated with malloc, so free must release it. When demangling fails it
  // is null, and the kind is "?".
  const std::unique_ptr<char, decltype(&std::free)> name(
      abi::__cxa_demangle(typeid(element).name(), nullptr, nullptr, nullptr), &std::free);
  return name ? name.get() : "?";
}

}  // namespace

Json describeScene(const VortElement& element) {
  const Point place = element.localToGlobal({});
  Json json = {{"kind", kindOf(element)}, {"x", std::round(place.x)}, {"y", std::round(place.y)}};
  if (!element.name.empty()) json["name"] = element.name;
  if (!element.visible) json["visible"] = false;
  if (element.alpha() != 1) json["alpha"] = element.alpha();
  if (const auto* container = dynamic_cast<const VortElementContainer*>(&element)) {
    Json children = Json::array();
    for (int i = 0; i < container->numChildren(); ++i)
      children.push_back(describeScene(*container->getChildAt(i)));
    if (!children.empty()) json["children"] = children;
  }
  return json;
}
