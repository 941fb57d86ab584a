#pragma once

#include <algorithm>
#include <limits>

#include "messages/Messages.h"

// Gives the player the total of a spin, ahead of the server's next word on what he owns. False, with a line
// in the log, for what the wheel does not pay.
bool creditSpinPrize(const messages::Prize& total);

// For amounts that the server names. `more` is not negative.
inline int addCapped(int amount, int more) {
  return std::min(amount, std::numeric_limits<int>::max() - more) + more;
}
