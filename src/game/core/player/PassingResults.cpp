#include "game/core/player/PassingResults.h"

#include <string>

#include "game/core/player/PlayerItems.h"
#include "game/core/settings/LocalStorage.h"

namespace {

constexpr const char* HolesBegunAt = "HolesBegunAt";  // in the player's store: wall clock, ms, by hole

}  // namespace

// What is there when a hole is first heard of comes from the server, or from a game that kept no such times.
void PassingResults::beginAnew(int holeId, double startMs) {
  Value& known = LocalStorage::Data()[HolesBegunAt].makeMap()[std::to_string(holeId)];
  const bool isNew = !known.isNone() && known.number() != startMs;
  known = startMs;
  if (isNew) PlayerItems::clearHole(holeId);
}

bool PassingResults::isPast(int holeId, double playedAtMs) {
  const ValueMap& player = LocalStorage::Data();
  return playedAtMs < player[HolesBegunAt].map()[std::to_string(holeId)].number();
}
