#pragma once

#include <string>
#include <vector>

#include "platform/data/Value.h"

// How often a campaign message may show: a tree whose leaves must all allow it. An empty one always does.
//
//   {"children": [{"verb": "limitUser", "noun": 3}, {"verb": "limitDay", "noun": 1, "objects": [2]}]}
class LeanPlumMessageLimit {
 public:
  // How often the message has shown.
  struct Displays {
    int total = 0, thisSession = 0;
    std::vector<double> agesMs;
  };

  static LeanPlumMessageLimit fromJSON(const ValueMap& json);
  bool shouldShow(const Displays& displays) const;
  double longestSpanMs() const;  // no leaf counts older displays; 0: none counts by time

 private:
  std::string _verb;
  int _noun = 0;  // displays allowed
  double _timespanMillis = 0;
  std::vector<LeanPlumMessageLimit> _children;
};
