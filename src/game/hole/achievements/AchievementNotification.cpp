/*
 * Queues toasts and shows them one at a time at the top of the stage. show() adds to the player's
 * queue, and showNext() tries the first in line: it waits while a toast is on screen, while the
 * place is held, or while no spot leaves the free cards' ranks in view. A toast that has dropped
 * in leaves through hide() and cleanup(), which calls showNext() again.
 */
#include "game/hole/achievements/AchievementNotification.h"

#include <algorithm>
#include <deque>
#include <utility>

#include "framework/AppBase.h"
#include "framework/easing/GenericEaser.h"
#include "game/core/player/OfPlayer.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/achievements/AchievementPlaque.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/CardBoard.h"
#include "game/hole/cards/RankArea.h"
#include "game/hole/modes/TopBarRoom.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double ToastHiddenY = -200, ToastShownY = 20, ToastSlideSeconds = 0.3;

// Read through onScreen(), which also asks whether the toast is on stage, so nobody has to reset
// this when one goes.
std::weak_ptr<AchievementNotification> shownToast;
Gate place;
OfPlayer<std::deque<std::shared_ptr<AchievementNotification>>> waitingToasts;  // the oldest first

// The area in units of the stage's base layer.
bool hidesFreeCard(const Rect& area) {
  const auto board = CardBoard::current();
  if (!board) return false;
  const auto layer = KestrinTarvo::GameStage->getLayerBase();
  const auto isHidden = [&](const std::shared_ptr<GameCard>& card) {
    // Both corners of the rank go from the card over global coordinates to the layer, so they can
    // be compared with the area whatever the card's own position and scale.
    const auto toLayer = [&](Point ofCard) { return layer->globalToLocal(card->localToGlobal(ofCard)); };
    const Point from = toLayer({RankArea.x, RankArea.y}), to = toLayer({RankArea.right(), RankArea.bottom()});
    return !Rect{from.x, from.y, to.x - from.x, to.y - from.y}.intersection(area).empty();
  };
  return std::ranges::any_of(board->ClickableCards, isHidden);
}

}  // namespace

AchievementNotification::AchievementNotification(PlayerAchievement achievement, int tier)
    : _achievement(std::move(achievement)), _tier(tier) {
  interactive = false;
}

std::shared_ptr<AchievementNotification> AchievementNotification::onScreen() {
  const auto toast = shownToast.lock();
  return toast && toast->onStage() ? toast : nullptr;
}

bool AchievementNotification::isAnyWaiting() {
  return !waitingToasts->empty();
}

void AchievementNotification::show() {
  waitingToasts->push_back(self(this));
  showNext();
  // Trimmed after showNext(), so that a toast which can drop in at once has left the queue. With
  // one on screen and five waiting, another makes six, and the oldest of those goes.
  if (waitingToasts->size() > MaxQueueLength) waitingToasts->pop_front();
}

void AchievementNotification::showNext() {
  constexpr double SecondsToNextLook = 0.25;
  static const Callback<> LookAgain(&AchievementNotification::showNext);  // one for all who wait
  if (waitingToasts->empty() || onScreen()) return;
  if (!place.isOpen()) return place.whenOpen(LookAgain);
  // It stays at the front until it has dropped in, so a failed try does not cost it its turn.
  const auto next = waitingToasts->front();
  if (!next->dropIn()) return TimeMan::callAfter(LookAgain, SecondsToNextLook);
  waitingToasts->pop_front();
}

bool AchievementNotification::dropIn() {
  constexpr double StaySeconds = 2;
  if (!_plaque) _plaque = AchievementPlaque::forToast(_achievement, _tier);
  const auto x = findPlace();
  if (!x) return false;
  shownToast = self(this);
  _isLeaving = false;
  addImage(_plaque);
  setX(*x);
  KestrinTarvo::GameStage->getLayerBase()->addChild(self(this));
  GenericEaser::ease(self(this), ToastSlideSeconds, GenericEaser::POWEROUT)
      ->addProp("y", ToastHiddenY, ToastShownY);
  TimeMan::callAfter(bind(&AchievementNotification::hide), StaySeconds);
  TimeMan::addEventListener("clear", bind(&AchievementNotification::onClockCleared));
  return true;
}

// In the middle, or beside it where that would hide a rank that the player needs. None: not now.
std::optional<double> AchievementNotification::findPlace() const {
  constexpr double LeftOfMiddle = 165, Middle = AppBase::ScreenWidth / 2.0;
  const double room = topBarRoom().width, left = Middle - room / 2 - _plaque->OffsetX;
  // The two side spots put the plaque's edge on the edge of the room. With a room of 600, a plaque
  // 200 wide and OffsetX 10, left is Middle - 310, so the picture starts at Middle - 300; the last
  // x is Middle + 90, and the picture ends at Middle + 300.
  for (const double x : {Middle - LeftOfMiddle, left, left + room - _plaque->Width()}) {
    const Rect area{x + _plaque->OffsetX, 0, _plaque->Width(),
                    ToastShownY + _plaque->OffsetY + _plaque->Height()};
    if (!hidesFreeCard(area)) return x;
  }
  return std::nullopt;
}

Gate::Hold AchievementNotification::takePlace(const std::string& reason) {
  if (const auto toast = onScreen(); toast && !toast->_isLeaving) {
    // Back to the front, so that it is the first to return when the hold goes. One that is already
    // leaving has had its time.
    waitingToasts->push_front(toast);
    toast->hide();
  }
  return place.hold(reason);
}

// The screens after a hole need its place soon.
void AchievementNotification::onClockCleared() {
  constexpr double LingerSeconds = 0.5;
  TimeMan::callAfter(bind(&AchievementNotification::hide), LingerSeconds);
}

void AchievementNotification::hide() {
  _isLeaving = true;
  // The timer, a cleared clock and takePlace() all lead here. What is still pending is called off,
  // or the toast would be sent away twice.
  TimeMan::cancelCall(bind(&AchievementNotification::hide));
  TimeMan::removeEventListener("clear", bind(&AchievementNotification::onClockCleared));
  GenericEaser::ease(self(this), ToastSlideSeconds, GenericEaser::ACCEL,
                     bind(&AchievementNotification::cleanup))
      ->addProp("y", y(), ToastHiddenY);
}

void AchievementNotification::cleanup() {
  // Off the stage first, or showNext() would still find this toast on screen. _plaque is emptied
  // as its atlas goes, so a toast that was put back in the queue gets a new picture in dropIn().
  removeFromParent();
  removeChildren();
  std::exchange(_plaque, nullptr)->Atlas.dispose();
  showNext();
}
