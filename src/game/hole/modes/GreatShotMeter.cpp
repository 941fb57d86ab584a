/*
 * Counts the plays of a streak and turns them into fills, points and bonus cards. The count runs
 * ahead of the picture: `cardPlayed` raises the progress and pays points at once, while tier and
 * earned cards change in `settle`, when the gauge has risen to the top. A draw or the hole's end
 * leads to `resetStreak`, which waits for the gauge, pays out the cards, clears the counts and
 * then runs the caller's callback. A mulligan first lets the gauge settle and then goes back to
 * the streak noted before the last play or draw.
 */
#include "game/hole/modes/GreatShotMeter.h"

#include <algorithm>
#include <utility>

#include "framework/AppBase.h"
#include "framework/Console.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/HazardKind.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hud/CardFrame.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "game/hole/modes/StreakGauge.h"
#include "game/hole/modes/StreakPayout.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/StreakFills.h"

namespace {

constexpr double MeterShownY = -13, MeterHiddenY = 150;

bool isBonusType(const std::string& type) {
  return GameSettings::GreatShotBonusType() == type;
}

}  // namespace

bool GreatShotMeter::isOffered(const PlayBoard& board) {
  return !isBonusType(GameSettings::GREAT_SHOT_NONE) && board.Hole &&
         !PremiumItems::isLockedFromHole(PremiumItems::ITEMID_GREATSHOT, board.Hole->id);
}

int GreatShotMeter::getGreatshotRequirement(int tier) {
  return StreakFills::requirement(tier);
}

int GreatShotMeter::streakToPoints(int streak) {
  // A setting of 500 with three fills gives 1500. A negative setting counts as 0, and 250,000
  // counts as 100,000.
  constexpr int MostPerTier = 100'000;  // no setting may overflow the score
  return std::clamp(GameSettings::GreatShotPointsPerTier, 0, MostPerTier) * StreakFills::meterFills(streak);
}

// Coming and going.

void GreatShotMeter::setUp() {
  name = "streakMeter";
  interactive = visible = false;
  _stack = addChild(make<StreakCardStack>());
  _gauge = addChild(make<StreakGauge>());
  setY(MeterHiddenY);
  _board._cardFrame->front()->addChildAt(self(this), 0);
  keepPlace();
}

// On a narrow display the frame of a double deal would carry it under the pause button.
void GreatShotMeter::keepPlace() {
  constexpr double UsualX = -5, SqueezedX = 16, SqueezedScale = 0.8, RoomNeeded = 170;
  // With a double deal, a frame at x 200 and a visible offset of 50, 150 units remain; that is
  // less than 170, so the meter moves to 16 and shrinks to 0.8 of the device's scale.
  const bool isSqueezed = _board.DoubleDeal && _board._cardFrame->x() - AppBase::VisibleOffset < RoomNeeded;
  const double scale = (isSqueezed ? SqueezedScale : 1) * DevicePlatform::current().cardPDAdjust();
  setX(isSqueezed ? SqueezedX : UsualX);
  setScaleX(scale);
  setScaleY(scale);
}

void GreatShotMeter::start() {
  if (!isOffered(_board)) return;
  if (!StreakFills::hasValidTiers()) Console::warning("GreatShotCount is empty or has entries below 1");
  visible = _running = true;
  _gauge->startLightning();
  slideTo(MeterShownY, GenericEaser::BOUNCE);
}

void GreatShotMeter::stop(bool shouldCleanup) {
  const Callback<> onGone = shouldCleanup ? Callback<>(bind(&GreatShotMeter::cleanup)) : nullptr;
  // A meter that isn't running has no slide to wait for, so a wanted cleanup happens at once.
  if (!std::exchange(_running, false)) return onGone();
  _gauge->stopLightning();
  slideTo(MeterHiddenY, GenericEaser::ACCEL, onGone);
}

void GreatShotMeter::slideTo(double y, const Easer& easer, const Callback<>& onDone) {
  constexpr double SHOW_HIDE_TIME = 0.3;
  // Terminating drops the old slide's callback too: a `start` during the slide out also cancels
  // the cleanup that was to follow. The new slide sets out from wherever the old one got to.
  if (const auto slide = _slide.lock()) slide->terminate();
  _slide = HoleEaser::ease(self(this), SHOW_HIDE_TIME, easer, onDone)->addProp("y", this->y(), y);
}

void GreatShotMeter::cleanup() {
  // These go first so that nothing is left to pay out. `setLevel` then ends a running motion
  // without its callback, and a draw that still waited is never called back.
  _running = _resetWaits = false;
  _resetComplete = nullptr;
  _gauge->setLevel(0);
  _gauge->stopLightning();
  _gauge->stopGlow();
  removeFromParent();
}

void GreatShotMeter::startTutorial() {
  // Fills still on their way must be booked before `setLevel` below, which would end the motion
  // without calling `settle`.
  settleNow();
  _running = false;
  _gauge->startGlow();
  _gauge->setLevel(1);
}

void GreatShotMeter::stopTutorial() {
  _running = true;
  _gauge->stopGlow();
  _gauge->setLevel(0);
}

// Plays.

void GreatShotMeter::cardPlayed(const Card& card) {
  if (card->isCritter() || card->HazardType == HazardKind::SANDWEDGE) return;
  // Without this the waiting reset would come after the new play and wipe it out with the old
  // streak.
  if (_resetWaits) settleNow();  // this play begins the next streak
  // Noted before anything is counted, so that a mulligan finds the state without this play.
  _beforePlay = streak();
  _drawWaits = false;
  _lastFillPoints.reset();
  ++_currentStreak;
  countInStatistics(1, _currentStreak);
  if (!_running) return;

  ++_currentProgress;
  SoundEffects::playCardHit(_currentStreak);
  // Zero right after a step up means that this very play completed a fill. With a requirement of 5
  // the fifth play gives 5 - 5 = 0, even if the gauge is still rising towards an earlier play.
  if (settledProgress() == 0) payFill();
  if (_currentStreak == getGreatshotRequirement()) ++_board.Minilog.NumSuperStreaks;
  updateMeter();
}

// The play that brought the streak to this length. A single play is no streak.
void GreatShotMeter::countInStatistics(int sign, int streak) {
  if (streak < 2) return;
  MiniLog& log = _board.Minilog;
  // The second play makes the first one part of a streak as well, so it counts for two cards. A
  // streak of four gives 2 + 1 + 1 = 4. With a sign of -1 the same sums are taken back, but
  // `setStreak` is not undone.
  log.NumStreakCards += streak == 2 ? 2 * sign : sign;
  if (streak == 2) log.NumStreaks += sign;
  if (sign > 0) log.setStreak(streak);
}

// What is left when the gauge has caught up: a critter clears cards faster than it rises.
int GreatShotMeter::settledProgress() const {
  int progress = _currentProgress;
  // Works on copies and books nothing. With requirements of 5 and then 4, a progress of 7 leaves
  // 2, and a progress of 9 leaves 0.
  for (int tier = _streakTier; progress >= getGreatshotRequirement(tier); ++tier) {
    progress -= getGreatshotRequirement(tier);
  }
  return progress;
}

void GreatShotMeter::payFill() {
  // The amount is remembered because a mulligan has to take back just what was paid.
  _lastFillPoints = streakToPoints(_currentStreak);
  _board.Score->addPoints(*_lastFillPoints);
  _board.Minilog.TotalSuperStreakPoints += *_lastFillPoints;
  _board.triggerSuperStreak(true);
}

// The gauge.

void GreatShotMeter::updateMeter() {
  constexpr double SlowestSpeed = 100;  // units a second; short tiers have long steps, and go faster
  constexpr int LongTier = 10;
  const int requirement = getStreakRequirement();
  // The level stops at 1 even when progress has run past the requirement; `settle` carries the
  // rest into the next tier. A requirement of 4 moves at 600 units a second, one of 10 or more at
  // 100.
  _gauge->moveLevel(std::min(1.0, static_cast<double>(_currentProgress) / requirement),
                    SlowestSpeed * std::max(LongTier - requirement, 1), bind(&GreatShotMeter::settle));
}

// Runs when the gauge has arrived. Each pass books one fill and sends the gauge off again, until
// progress lies below the requirement; a waiting reset gets its turn just then. Progress 7 with a
// requirement of 5 becomes 2 in the next tier.
void GreatShotMeter::settle() {
  if (_currentProgress < getStreakRequirement()) {
    if (_resetWaits) resetStreak();
    return;
  }
  _currentProgress -= getStreakRequirement();
  ++_streakTier;
  ++_numBonusCardsEarned;
  ++_board.Minilog.NumSuperStreakMeterFills;
  _gauge->burst();
  _gauge->setLevel(0);
  showEarnedCards();
  updateMeter();
}

// One finish may not be enough: its callback can start the rise to the next tier, or the fall
// after a reset.
void GreatShotMeter::settleNow() {
  while (_gauge->isMoving()) _gauge->finishMotion();
}

void GreatShotMeter::showEarnedCards() {
  // In points mode the fills are still counted, but there are no cards to show.
  _stack->setCount(isBonusType(GameSettings::GREAT_SHOT_POINTS) ? 0 : _numBonusCardsEarned);
  _streakTier > 0 ? _gauge->startGlow() : _gauge->letGlowEnd();
}

// The end of a streak.

void GreatShotMeter::cardDrawn(const Callback<>& callback) {
  if (_gameOver) return;  // a draw that had to wait must not take the place of the hole's end
  // A draw with a callback may come again once the pay-out is over, when the streak is already 0.
  // The second call must keep the first one's note, or a mulligan would bring back an empty
  // streak.
  const bool comesAgain = std::exchange(_drawWaits, static_cast<bool>(callback));
  if (!comesAgain) _beforeDraw = streak();
  _lastFillPoints.reset();
  if (!_running) _currentStreak = 0;
  if (_currentStreak == 0) return callback();
  if (callback) _resetComplete = callback;
  resetStreak();
}

void GreatShotMeter::onGameOver(const Callback<>& callback) {
  _gameOver = true;
  if (!_running) return callback();
  if (callback) _resetComplete = callback;
  resetStreak();
}

void GreatShotMeter::resetStreak() {
  // The gauge clears its moving flag before it calls `settle`, so a reset that waited gets past
  // this check when it is called from there.
  _resetWaits = _gauge->isMoving();
  if (_resetWaits) return;
  if (_currentStreak >= getStreakRequirement()) _board.triggerSuperStreak(false);
  const Callback<> onPaid = std::exchange(_resetComplete, nullptr);
  // The pay-out needs the earned cards, so it precedes the clearing. The callback comes last and
  // finds the streak at 0, ready for the same draw to be made again.
  const std::optional<double> seconds = payOut();
  _lastFillPoints.reset();
  _currentStreak = _currentProgress = _streakTier = _numBonusCardsEarned = 0;
  _stack->clear();
  _gauge->letGlowEnd();
  updateMeter();
  if (onPaid) seconds ? HoleTime::callAfter(onPaid, *seconds) : onPaid();
}

// How long it takes; none when nothing is paid. After the hole only cards for the draw pile are of any use.
std::optional<double> GreatShotMeter::payOut() {
  constexpr std::size_t FewCards = 2;
  const bool paysCards = isBonusType(GameSettings::GREAT_SHOT_PLUS_CARDS);
  if (_numBonusCardsEarned == 0 || (_gameOver && !paysCards)) return std::nullopt;
  const StreakCardStack::Cards cards = _stack->liftOut(*_board.CardEffects);
  SoundEffects::play(cards.size() <= FewCards ? SoundEffects::GreatShotFlourish_1to2
                                              : SoundEffects::GreatShotFlourish_3plus);
  if (paysCards) return StreakPayout::toDrawPile(_board, cards);
  if (isBonusType(GameSettings::GREAT_SHOT_HELPER)) return StreakPayout::toStore(_board, cards);
  return StreakPayout::toNowhere(cards);
}

// A mulligan. After a draw it brings back streak and progress, but not what the draw has paid.

void GreatShotMeter::cardMulligan(const Card& card) {
  if (card->isCritter()) return;
  // `takeBackFill` undoes what `settle` books, so that must have been booked first.
  settleNow();
  const bool isPlay = card != _board.DrawButton;
  const Streak& before = isPlay ? _beforePlay : _beforeDraw;
  _drawWaits = false;
  _currentStreak = before.plays;
  if (isPlay) countInStatistics(-1, _currentStreak + 1);
  if (!_running) return;

  if (_lastFillPoints) takeBackFill();
  // After a draw the tier is 0 again, and its requirement may be smaller than the one the progress
  // belonged to. Progress 6 of 8 becomes 4 where the first tier needs 5; otherwise a fill would
  // come without a play.
  _currentProgress = std::min(before.progress, getStreakRequirement() - 1);
  if (isPlay && _currentStreak + 1 == getGreatshotRequirement()) --_board.Minilog.NumSuperStreaks;
  updateMeter();
}

void GreatShotMeter::takeBackFill() {
  const int points = *std::exchange(_lastFillPoints, std::nullopt);
  _board.Score->addPoints(-points);
  _board.Minilog.TotalSuperStreakPoints -= points;
  --_board.Minilog.NumSuperStreakMeterFills;
  --_streakTier;
  --_numBonusCardsEarned;
  // The gauge falls from the top: where the fifth of five plays is taken back, `updateMeter` then
  // lowers it to 4/5.
  _gauge->setLevel(1);
  showEarnedCards();
}
