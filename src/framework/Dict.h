#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "platform/data/Value.h"

// Named values in nested groups. What a group lacks is looked up in the groups around it, innermost first:
//
//   const Dict sheet(values);                     // a map of maps
//   sheet.group("sign.title")->get("size");       // of "title", else of "sign", else of the sheet
class Dict {
 public:
  explicit Dict(const ValueMap& values, const Dict* parent = nullptr);
  Dict(const Dict&) = delete;  // groups know the one around them
  Dict& operator=(const Dict&) = delete;

  const Value& get(std::string_view name) const;      // none when no group has it
  const Dict* group(std::string_view locator) const;  // names joined by points; none when it isn't there

 private:
  const Dict* _parent;
  ValueMap _values;
  std::map<std::string, std::unique_ptr<Dict>, std::less<>> _groups;
};
