#pragma once

#include <string>
#include <vector>

#include "platform/data/Value.h"

// At which placements a campaign message may show: a tree whose leaves name one each.
//
//   {"verb": "OR", "children": [{"subject": "start"}, {"subject": "event", "noun": "inbox"}]}
class LeanPlumMessageTrigger {
 public:
  static LeanPlumMessageTrigger fromJSON(const ValueMap& json);
  bool shouldShow(const std::string& placement) const;

 private:
  std::string _subject, _noun, _verb;
  bool _combines = false;  // it has a list of children, be it empty
  std::vector<LeanPlumMessageTrigger> _children;
};
