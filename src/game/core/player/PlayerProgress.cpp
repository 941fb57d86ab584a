/*
 * Keeps the best result of each hole and derives from these how far the player has come. Changed
 * results and unlocked courses lead to updateCurrentHoleID, which stores the current hole in
 * PlayerState; the lock test and the current course then read that stored value. The course
 * unlocked last is packed into the unlock bits, and stars, scores and the highest hole are worked
 * out from HolesPlayed on request.
 */
#include <algorithm>

#include "game/core/player/PassingResults.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PlayerState.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/KestrinTarvo.h"

namespace {

constexpr int HolesPerCourse = 18;
constexpr int MaxProgressionHoleId = 999999;  // tournament and daily holes lie above

// Bits 16 to 27 of the unlock bits.
constexpr std::uint32_t CourseShift = 16;
constexpr std::uint32_t MaxCourse = 0xFFF;

// The highest hole with a star whose id is below the limit; 0: none.
int highestHoleWithStarsBelow(int limit) {
  const auto& results = PlayerItems::HolesPlayed;
  // lower_bound finds the first id at or above the limit, and the reversed iterator begins one
  // before it. With holes 3, 5 and 8 and limit 8, the search starts at 5.
  for (auto result = std::make_reverse_iterator(results.lower_bound(limit)); result != results.rend();
       ++result) {
    if (result->second.stars() > 0) return result->first;
  }
  return 0;
}

}  // namespace

int PlayerItems::getHoleScore(int holeId) {
  const auto found = HolesPlayed.find(holeId);
  return found == HolesPlayed.end() ? 0 : found->second.score();
}

int PlayerItems::getHoleStars(int holeId) {
  const auto found = HolesPlayed.find(holeId);
  return found == HolesPlayed.end() ? 0 : found->second.stars();
}

int PlayerItems::getTotalStars() {
  const int lastHole = GameLinks::the().maxHoleId();
  int total = 0;
  for (const auto& [id, result] : HolesPlayed) {
    if (id <= lastHole) total += result.stars();
  }
  return total;
}

void PlayerItems::setHolesPlayed(const std::vector<messages::HoleStats>& results) {
  HolesPlayed.clear();
  for (const messages::HoleStats& result : results) {
    if (!PassingResults::isOnItsWay(result.hole_id())) HolesPlayed[result.hole_id()] = result;
  }
  // Listeners of the event read the current hole, so it is brought up to date before the dispatch.
  updateCurrentHoleID();
  save();
  Event event(HolesPlayedUpdatedEvent);
  KestrinTarvo::dispatch(event);
}

void PlayerItems::updateHole(int holeId, int score, int stars) {
  messages::HoleStats& best = HolesPlayed[holeId];
  best.set_hole_id(holeId);
  const bool wasWon = best.stars() > 0;
  // Say lost tries left 900 points and no stars. A first win with 700 and one star replaces the
  // 900; a later win with 650 and three stars keeps 700 but raises the stars to 3. A loss after a
  // win changes nothing.
  const bool isWon = stars > 0;
  // A first win counts whatever was scored in lost tries; after it only wins count.
  const bool isBetterScore = isWon ? !wasWon || score > best.score() : !wasWon && score > best.score();
  const bool isBetterResult = isWon && (isBetterScore || stars > best.stars());
  best.set_score(isBetterScore ? score : best.score());
  best.set_stars(isWon ? std::max(stars, best.stars()) : best.stars());
  updateCurrentHoleID();
  // A better score from a lost try changes the entry in memory but does not trigger a save.
  if (isBetterResult) save();
}

void PlayerItems::clearHole(int holeId) {
  HolesPlayed.erase(holeId);
  save();
}

int PlayerItems::getCurrentHoleID() {
  return PlayerState::the().currentHoleId;
}

void PlayerItems::updateCurrentHoleID() {
  const int lastHole = GameLinks::the().maxHoleId();
  // The last hole is left out of the search, so the step of one cannot lead past it.
  const int next = highestHoleWithStarsBelow(lastHole) + 1;
  // With course 3 unlocked this is 18 * 2 + 1 = 37, which wins over a next hole of 21. With no
  // course in the bits it is -17, and the next hole decides.
  const int firstOfCourse = HolesPerCourse * (getLastCourseUnlocked() - 1) + 1;
  PlayerState::the().currentHoleId = std::max(1, std::min(lastHole, std::max(next, firstOfCourse)));
}

int PlayerItems::getCurrentCourseID() {
  const int course = GameLinks::the().courseOfHole(getCurrentHoleID());
  return course > 0 ? course : GameLinks::the().courseOfHole(GameLinks::the().maxHoleId());
}

int PlayerItems::getHighestHoleCompleted() {
  // The limit itself is excluded, hence the added one.
  return highestHoleWithStarsBelow(MaxProgressionHoleId + 1);
}

int PlayerItems::getLowestIncompleteHole() {
  const int lastHole = GameLinks::the().maxHoleId();
  int hole = 1;
  while (hole < lastHole && getHoleStars(hole) != 0) ++hole;
  return hole;
}

// Stars bar the way forward only: what the player has passed once stays open.
bool PlayerItems::isHoleLocked(int holeId) {
  const int course = GameLinks::the().courseOfHole(holeId);
  if (course <= 0) return true;
  if (UnlockAllHoles || getLastCourseUnlocked() >= course) return false;
  const auto hole = GameSettings::Holes.find(holeId);
  const bool isKnown = hole != GameSettings::Holes.end() && hole->second;
  // A hole without settings asks for no stars, so it is not locked on their account.
  const int unlockStars = isKnown ? hole->second->unlockStars : 0;
  // With 25 stars of 30 needed and current hole 19, hole 19 is locked but hole 18 stays open.
  return getTotalStars() < unlockStars && getCurrentHoleID() <= holeId;
}

int PlayerItems::getLastCourseUnlocked() {
  return static_cast<int>(PlayerState::the().unlockBits >> CourseShift & MaxCourse);
}

void PlayerItems::unlockCourse(int course) {
  // Cut to 12 bits so that a large number cannot spill into the bits above; 4096 becomes 0.
  const auto bits = static_cast<std::uint32_t>(course) & MaxCourse;
  // Replaces the old course, even by a lower one, and leaves the other bits alone. Nothing is
  // saved here.
  PlayerState::the().unlockBits =
      (PlayerState::the().unlockBits & ~(MaxCourse << CourseShift)) | bits << CourseShift;
  updateCurrentHoleID();
}
