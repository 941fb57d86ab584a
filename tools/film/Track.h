#pragma once

#include <vector>

#include "platform/data/JsonFwd.h"

// A number that changes with time. In a screenplay it is a plain number, or its first value followed by
// moves: [0, 1.5, "out", 400, 2, 400] goes to 400 within 1.5 s and rests there for 2 s. A move without a
// manner begins and ends softly; the manners are "even", "in", "out" and "back".
class Track {
 public:
  explicit Track(const Json& description);  // throws what it can't read

  double at(double seconds) const;

 private:
  struct Move {
    double seconds, to;
    double (*manner)(double share);
  };
  double _first;
  std::vector<Move> _moves;
};
