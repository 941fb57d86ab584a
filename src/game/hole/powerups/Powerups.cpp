/*
 * Counts the critters at work and runs the waiting callbacks, oldest first, once the count is back
 * at zero.
 */
#include "game/hole/powerups/Powerups.h"

#include <algorithm>
#include <utility>

#include "framework/Console.h"

void Powerups::decrement() {
  if (--_count < 0) {
    Console::error("Removed too many powerups from powerup pause");
    _count = 0;
  }
  while (_count == 0 && !_waiting.empty()) {
    // Copied and removed before the call, because it may change the list. If it starts a critter,
    // the count rises and the rest keep waiting.
    const Callback<> next = _waiting.front();
    _waiting.erase(_waiting.begin());
    next();
  }
}

void Powerups::setCallback(const Callback<>& function) {
  if (!function) return;
  if (_count == 0) return function();
  _waiting.push_back(function);
}

void Powerups::removeCallback(const Callback<>& function) {
  const auto found = std::find(_waiting.begin(), _waiting.end(), function);
  if (found != _waiting.end()) _waiting.erase(found);
}
