/*
 * Turns the setting name in a critter's traits into a reference to its live value, so callers can
 * also move the hole.
 */
#include "game/core/settings/CritterKind.h"

#include <stdexcept>
#include <string>

#include "game/core/settings/SettingsTable.h"

std::int32_t& firstHoleOf(const CritterTraits& critter) {
  auto* const setting = SettingsTable::find(critter.firstHole);
  if (!setting) throw std::logic_error(std::string("there is no setting ") + critter.firstHole);
  // Throws too if the setting holds anything but an integer.
  return std::get<std::int32_t>(setting->value);
}
