#include "game/core/player/PassingResults.h"

#include <map>
#include <string>

#include "game/core/player/OfPlayer.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/LocalStorage.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"

namespace {

constexpr const char* HolesBegunAt = "HolesBegunAt";  // in the player's store: wall clock, ms, by hole

struct HandedIn {
  messages::HoleStats result;
  double atMs = 0;  // wall clock
};
OfPlayer<std::map<int, HandedIn>> onTheirWay;  // by hole

}  // namespace

void PassingResults::beginAnew(int holeId, double startMs) {
  const bool isNew = !hasBegunAnew(holeId, startMs);
  LocalStorage::Data()[HolesBegunAt].makeMap()[std::to_string(holeId)] = startMs;
  if (isNew) PlayerItems::clearHole(holeId);
}

// What is there when a hole is first heard of comes from the server, or from a game that kept no such times.
bool PassingResults::hasBegunAnew(int holeId, double startMs) {
  const ValueMap& player = LocalStorage::Data();
  const Value& known = player[HolesBegunAt].map()[std::to_string(holeId)];
  return known.isNone() || known.number() == startMs;
}

bool PassingResults::isPast(int holeId, double playedAtMs) {
  const auto handedIn = onTheirWay->find(holeId);
  if (handedIn != onTheirWay->end() && playedAtMs < handedIn->second.atMs) return true;
  const ValueMap& player = LocalStorage::Data();
  return playedAtMs < player[HolesBegunAt].map()[std::to_string(holeId)].number();
}

void PassingResults::handIn(int holeId) {
  (*onTheirWay)[holeId] = {PlayerItems::HolesPlayed[holeId], Platform::the().clock->wallClockMs()};
  PlayerItems::clearHole(holeId);
}

bool PassingResults::isOnItsWay(int holeId) {
  return onTheirWay->contains(holeId);
}

// What he has played there since then stays, and so does what another tournament has begun.
void PassingResults::endHandIn(int holeId, bool isTaken) {
  const auto handedIn = onTheirWay->extract(holeId);
  if (!handedIn || isTaken || isPast(holeId, handedIn.mapped().atMs)) return;
  const messages::HoleStats& result = handedIn.mapped().result;
  PlayerItems::updateHole(holeId, result.score(), result.stars());
}
