#pragma once

#include <vector>

#include "messages/Messages.h"

// What lies where on one of the two prize wheels, and how far it must turn to show a prize. Angles are
// degrees clockwise; the pointer stands at 0, to the right.
class WheelTable {
 public:
  struct Slot {
    messages::Prize prize;
    int icon;      // number of its token; on the free wheel also its colour
    double angle;  // of its middle
    double width;
    int light;  // the sector of 45 degrees that lights up when it wins
  };

  // The server's lists of prizes and icons. Empty ones, and those that don't fill the wheel, give way to the
  // game's own.
  WheelTable(bool isFree, const std::vector<messages::Prize>& prizes, const std::vector<int>& icons);

  bool isFree() const { return _isFree; }
  const std::vector<Slot>& slots() const { return _slots; }
  const Slot& slot(int index) const { return _slots.at(static_cast<std::size_t>(index)); }

  // The slots that may stand for a prize: those of its type with the nearest quantity. May be none.
  std::vector<int> slotsFor(const messages::Prize& prize) const;
  // The rotation, three turns away, at which the pointer is in a slot. `within`: where, from -0.5 to 0.5.
  double landingRotation(int index, double within, bool clockwise) const;
  // Why this wheel can't act out a spin; none when it can.
  const char* faultOf(const messages::SpinDescription& spin) const;

 private:
  bool _isFree;
  std::vector<Slot> _slots;
};
