#include "game/hole/achievements/AchievementNotification.h"

#include <deque>
#include <utility>

#include "framework/AppBase.h"
#include "framework/easing/GenericEaser.h"
#include "game/core/player/OfPlayer.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/achievements/AchievementPlaque.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double ToastHiddenY = -200, ToastShownY = 20, ToastSlideSeconds = 0.3;

std::weak_ptr<AchievementNotification> shownToast;
Gate place;
OfPlayer<std::deque<std::shared_ptr<AchievementNotification>>> waitingToasts;  // the oldest first

}  // namespace

AchievementNotification::AchievementNotification(PlayerAchievement achievement, int tier)
    : _achievement(std::move(achievement)), _tier(tier) {
  interactive = false;
}

std::shared_ptr<AchievementNotification> AchievementNotification::onScreen() {
  const auto toast = shownToast.lock();
  return toast && toast->onStage() ? toast : nullptr;
}

void AchievementNotification::show() {
  constexpr double LeftOfMiddle = 165, StaySeconds = 2;
  if (onScreen() || !place.isOpen()) {
    waitingToasts->push_back(self(this));
    if (waitingToasts->size() > MaxQueueLength) waitingToasts->pop_front();
    if (!place.isOpen()) place.whenOpen(&AchievementNotification::showNext);
    return;
  }
  shownToast = self(this);
  _isLeaving = false;
  _plaque = AchievementPlaque::forToast(_achievement, _tier);
  addImage(_plaque);
  setX(AppBase::ScreenWidth / 2.0 - LeftOfMiddle);
  KestrinTarvo::GameStage->getLayerBase()->addChild(self(this));
  GenericEaser::ease(self(this), ToastSlideSeconds, GenericEaser::POWEROUT)
      ->addProp("y", ToastHiddenY, ToastShownY);
  TimeMan::callAfter(bind(&AchievementNotification::hide), StaySeconds);
  TimeMan::addEventListener("clear", bind(&AchievementNotification::onClockCleared));
}

void AchievementNotification::showNext() {
  if (waitingToasts->empty() || onScreen()) return;
  if (!place.isOpen()) return place.whenOpen(&AchievementNotification::showNext);
  const auto next = waitingToasts->front();
  waitingToasts->pop_front();
  next->show();
}

Gate::Hold AchievementNotification::takePlace(const std::string& reason) {
  if (const auto toast = onScreen(); toast && !toast->_isLeaving) {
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
  TimeMan::cancelCall(bind(&AchievementNotification::hide));
  TimeMan::removeEventListener("clear", bind(&AchievementNotification::onClockCleared));
  GenericEaser::ease(self(this), ToastSlideSeconds, GenericEaser::ACCEL,
                     bind(&AchievementNotification::cleanup))
      ->addProp("y", y(), ToastHiddenY);
}

void AchievementNotification::cleanup() {
  removeFromParent();
  _plaque->Atlas.dispose();
  showNext();
}
