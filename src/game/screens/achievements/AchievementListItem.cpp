/*
 * Shows one achievement as a plaque and, if its reward is still unclaimed, a card on top. The list
 * calls enter and leave as the row scrolls by; they start and stop the card's glow and pulse, and
 * leave disposes of the plaque's atlas. A tap opens the claim through AchievementRewardDialog,
 * whose callback leads after a delay to flyReward, where the row gives up its card. Delayed calls
 * are cancelled by binding the same method again, so a new one needs its own cancel.
 */
#include "game/screens/achievements/AchievementListItem.h"

#include <algorithm>
#include <string>
#include <utility>

#include "framework/Console.h"
#include "framework/Util.h"
#include "framework/easing/GenericEaser.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/achievements/AchievementPlaque.h"
#include "game/hole/store/PowerupCard.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/effects/BezierTranslate.h"
#include "game/kit/effects/Sparks.h"
#include "game/screens/achievements/AchievementRewardDialog.h"
#include "game/screens/menus/NotificationStrip.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double RewardCardScale = 0.7;

void sparkleAt(const VortElement& card) {
  constexpr double Seconds = 0.1;
  // The burst goes into the card's parent, in whose coordinates the card's x and y are given;
  // without a parent there are no sparks.
  if (card.parent()) Sparks::burst(*card.parent(), {card.x(), card.y()}, Seconds, Particles::LuckyConfig);
}

void flyToPlayer(const std::shared_ptr<PowerupCard>& card) {
  constexpr double Seconds = 0.5, FadeSeconds = 0.1;
  constexpr double RightOfPicture = 10, BendDistance = 100, Swell = 1.6, Turn = 180;
  StoreLook::lift(card, *KestrinTarvo::GameStage);
  // Read only after the lift above, as the flight starts from where the card stands then.
  const Point start{card->x(), card->y()}, picture = NotificationStrip::instance()->getProfilePicPos();
  const Point target{picture.x + RightOfPicture, picture.y};
  // The path bends level with the target, up to 100 to its right but not beyond the start: with
  // target.x 60, a start.x of 500 puts the bend at 160, and one of 120 puts it at 120.
  const Point bend{std::min(target.x + BendDistance, start.x), target.y};

  sparkleAt(*card);
  // The callbacks hold the card, which no longer belongs to a row, and the last of them cleans it
  // up.
  make<BezierTranslate>(card, start, bend, target, Seconds, nullptr, [card] {
    sparkleAt(*card);
    GenericEaser::fadeOut(card, FadeSeconds, [card] { card->cleanup(); });
  });
  // Scaling and turning take the same 0.5 seconds as the path, so they end as the fade begins.
  GenericEaser::scaleTo(card, card->scaleX() * Swell, card->scaleY() * Swell, Seconds, GenericEaser::WAVE);
  GenericEaser::ease(card, Seconds, GenericEaser::LINEAR)->addProp("rotation", card->rotation(), Turn);
}

}  // namespace

AchievementListItem::AchievementListItem(PlayerAchievement achievement)
    : _achievement(std::move(achievement)) {}

void AchievementListItem::setUp() {
  name = "achievement" + std::to_string(_achievement.id());
  // A row that stops here takes no tap and keeps _card null, which is why the other methods test
  // for it.
  if (!_achievement.completed() || _achievement.hasClaimedReward() || _achievement.rewardItemId() <= 0)
    return;
  // Added before the card, so a reward whose item is unknown can still be claimed, only without a
  // card to show.
  addEventListener(Util::TouchClickEvent, bind(&AchievementListItem::onTap));
  addRewardCard();
}

void AchievementListItem::addRewardCard() {
  constexpr Point Place{75, 60};
  constexpr double Turn = -10;
  const PremiumItems::Item* const item = PremiumItems::getItem(_achievement.rewardItemId());
  if (!item)
    return Console::warning("An achievement's reward is unknown: item " +
                            std::to_string(_achievement.rewardItemId()));
  _card = addChild(make<PowerupCard>(*item));
  _card->name = "reward";
  _card->interactive = true;
  _card->setRotation(Turn);
  StoreLook::place(*_card, Place);
  StoreLook::scale(*_card, RewardCardScale);
}

void AchievementListItem::enter(VortElementContainer& list) {
  constexpr Point PlaquePlace{58, 45};
  constexpr double LongestPulseDelay = 0.5;
  // Made at the first entry and not in setUp, so rows that are never scrolled to need no plaque.
  // Index 0 puts its picture beneath the card that setUp added.
  if (!_plaque) {
    _plaque = AchievementPlaque::forRow(_achievement);
    const auto image = addChildAt(make<VortImage>(_plaque), 0);
    StoreLook::place(*image, PlaquePlace);
  }
  list.addChild(self(this));
  if (!_card) return;
  _card->startGlow();
  // A random delay of up to half a second keeps the cards from pulsing in step. pulse uses _card
  // untested and relies on the check above.
  TimeMan::callAfter(bind(&AchievementListItem::pulse), Util::randNumber(LongestPulseDelay));
}

void AchievementListItem::leave() {
  stopPulse();
  removeFromParent();
  if (_plaque) _plaque->Atlas.dispose();
}

void AchievementListItem::cleanup() {
  leave();
  // A claimed card may still be waiting for its flight.
  TimeMan::cancelCall(bind(&AchievementListItem::flyReward));
  if (const auto card = std::exchange(_card, nullptr)) card->cleanup();
}

void AchievementListItem::pulse() {
  constexpr double Swollen = 0.8, Seconds = 1;
  // A pulse stopped midway leaves the card at some size in between, so it is put back to 0.7
  // before it swells to 0.8.
  StoreLook::scale(*_card, RewardCardScale);
  const auto swelling = GenericEaser::scaleTo(_card, Swollen, Swollen, Seconds, GenericEaser::WAVE);
  swelling->Repeat = true;
  _pulse = swelling;
}

void AchievementListItem::stopPulse() {
  // The row may leave before its delayed pulse has begun, so both the waiting call and the running
  // easer have to be ended.
  TimeMan::cancelCall(bind(&AchievementListItem::pulse));
  if (const auto running = _pulse.lock()) running->terminate();
  if (_card) _card->stopGlow();
}

// One claim for each opening of the dialog, however it ends.
void AchievementListItem::onTap() {
  removeEventListener(Util::TouchClickEvent, bind(&AchievementListItem::onTap));
  AchievementRewardDialog::show(_achievement, bind(&AchievementListItem::onClaimedReward));
}

void AchievementListItem::onClaimedReward() {
  constexpr double DelaySeconds = 0.5;
  TimeMan::callAfter(bind(&AchievementListItem::flyReward), DelaySeconds);
}

// A card whose row has been scrolled away just goes.
void AchievementListItem::flyReward() {
  stopPulse();
  // Taking the card out of _card hands it over: a later cleanup of the row does not touch a card
  // in flight.
  const auto card = std::exchange(_card, nullptr);
  if (card) card->onStage() ? flyToPlayer(card) : card->cleanup();
}
