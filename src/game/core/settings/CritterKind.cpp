#include "game/core/settings/CritterKind.h"

#include "game/core/settings/SettingsTable.h"

std::int32_t& firstHoleOf(const CritterTraits& critter) {
  return std::get<std::int32_t>(SettingsTable::entries().at(critter.firstHole).value);
}
