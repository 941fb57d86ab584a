/*
 * Runs the bar below the map: it slides in and out, keeps its icons in step with the player's
 * state and answers taps on them. All icons are built once; the update methods work out whether
 * each belongs on the bar and pass that to showIcon, which moves it in or out and lays out the
 * row. The tap handlers ask for the current state again, since it may have changed after the last
 * refresh. Many of them first call the holdInput callback, so that a second tap does not open the
 * same thing twice.
 */
#include "game/screens/menus/StripFooter.h"

#include <utility>

#include "framework/AppBase.h"
#include "framework/easing/GenericEaser.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/hole/achievements/Achievements.h"
#include "game/hole/courses/Daily.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/hole/store/BundleDialog.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/ui/ButtonBase.h"
#include "game/kit/ui/ButtonUtils.h"
#include "game/screens/achievements/AchievementsDialog.h"
#include "game/screens/friends/GiftDialog.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/menus/NotificationStrip.h"
#include "game/screens/menus/PauseMenu.h"
#include "game/screens/panels/GetMoreLivesDialog.h"
#include "game/screens/tournament/HoleTournamentScreen.h"
#include "game/screens/tournament/TournamentLeaderboard.h"
#include "game/screens/tournament/TournamentRewardScreen.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/marketing/LeanPlumMessage.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTexture.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

// Shown, the footer's origin is 76 above the screen's lower edge; hidden, it is 50 below it.
constexpr double FooterShownY = AppBase::ScreenHeight - 76, FooterHiddenY = AppBase::ScreenHeight + 50;
constexpr double FooterSlideSeconds = 0.5;
constexpr double DeafAfterTapSeconds = 1;

// Its bounce goes on under the menu that it opens.
class SettingsButton : public ButtonBase {
 public:
  explicit SettingsButton(const Callback<>& onPressed)
      : ButtonBase(make<VortImage>(Textures::MiscGame->getTexture("settings_btn"))),
        _onPressed(onPressed.weak()) {
    name = "settings";
  }

 protected:
  // The press is passed on through the jiggle rather than called directly, so the map may have
  // left before it arrives; onTapSettings checks for that.
  void onClickButton(PointerEvent&) override { ButtonUtils::jiggleButton(self(this), _onPressed, false); }

 private:
  Callback<> _onPressed;
};

}  // namespace

StripFooter::StripFooter(std::shared_ptr<VortTextureAtlas> atlas, const Callback<double>& holdInput)
    : _atlas(std::move(atlas)), _holdInput(holdInput.weak()) {}

void StripFooter::setUp() {
  name = "footer";
  setX(AppBase::VisibleOffset);
  // Starts out of sight, where showAbove lets it slide up from.
  setY(FooterHiddenY);
  const auto bar = _atlas->getTexture("footer");
  // The footer is shifted by VisibleOffset, so the bar is moved back by x() and stretched to cover
  // the full screen: with an offset of 40 and a screen that starts at 0, it lies at -40.
  const Rect screen = AppBase::fullScreen();
  // The bar takes taps, so that none reaches a pin beneath it.
  addImage(bar, screen.x - x(), 0, screen.width / bar->Width())->interactive = true;

  _iconContainerLeft = addChild(make<VortElementContainer>());
  _iconContainerLeft->setX(160);
  _iconContainerRight = addChild(make<VortElementContainer>());
  // Lies past the visible right edge because its icons are placed leftwards from it, at negative
  // x.
  _iconContainerRight->setX(AppBase::VisibleWidth + 40);
  buildIcons();
  _settingsButton = addChild(make<SettingsButton>(bind(&StripFooter::onTapSettings)));
  _settingsButton->setX(50);
  _settingsButton->setY(9);
}

// Makes every icon with its side and tap handler. None is on the bar yet; showIcon adds it to its
// container when it is first due.
void StripFooter::buildIcons() {
  using enum StripIcon::Location;
  const auto icon = [&](const char* texture, StripIcon::Location location, void (StripFooter::*onTap)()) {
    return make<StripIcon>(_atlas, texture, location, bind(onTap));
  };
  _iconLifeMessages = icon("message", Left, &StripFooter::onTapMessages);
  _iconAchievements = icon("achievements", Left, &StripFooter::onTapAchievements);
  _iconBundle = icon("bundle", Left, &StripFooter::onTapBundle);
  _iconLogin = icon("login", Left, &StripFooter::onTapLogin);
  _iconDailyReward = icon("daily", Right, &StripFooter::onTapDaily);
  _iconTournament = icon("tournament", Right, &StripFooter::onTapTournament);
  // Shares its handler with the tournament icon; onTapTournament tells the two cases apart by
  // asking for a prize.
  _iconTournamentPrize = icon("prize", Right, &StripFooter::onTapTournament);
  _iconLocate = icon("map", Right, &StripFooter::onTapLocate);
  // A child of the daily icon, so it moves along with it. updateDailyReward decides whether it
  // shows.
  _dailyCheck = _iconDailyReward->addImage(_atlas->getTexture("inst_check"), 22, 20);
}

// Coming and going.

void StripFooter::showAbove(VortElement& map) {
  VortElementContainer& holder = *map.parent();
  // If the footer lies below the map in the same container, taking it out moves the map down by
  // one, so the map's old index is already the place above it. With the footer at 2 and the map at
  // 5, the map drops to 4 and the footer goes in at 5. In other cases the map stays put and the
  // footer goes to 6.
  const bool liesBelow = parent() == &holder && holder.getChildIndex(this) < holder.getChildIndex(&map);
  holder.addChildAt(self(this), holder.getChildIndex(&map) + (liesBelow ? 0 : 1));
  // The order is put right on each call, but a footer already showing does not slide or sound
  // again.
  if (std::exchange(_isShowing, true)) return;
  // Only one slide may drive y. The new one starts from the present y, so a footer caught halfway
  // turns round without a jump.
  if (const auto running = _slide.lock()) running->terminate();
  _slide = GenericEaser::ease(self(this), FooterSlideSeconds, GenericEaser::DEACCEL)
               ->addProp("y", y(), FooterShownY);
  setTakesTaps(true);
  SoundEffects::play(SoundEffects::NotificationStripSlide);
}

void StripFooter::hide() {
  if (!std::exchange(_isShowing, false)) return;
  if (const auto running = _slide.lock()) running->terminate();
  _slide = GenericEaser::ease(self(this), FooterSlideSeconds, GenericEaser::ACCEL, nullptr, true)
               ->addProp("y", y(), FooterHiddenY);
  // Taps end as the slide begins, not when it is over.
  setTakesTaps(false);
  SoundEffects::play(SoundEffects::NotificationStripSlide);
}

void StripFooter::setTakesTaps(bool takes) {
  // The bar itself is left out: it goes on catching taps, so that they don't fall through to the
  // map.
  _iconContainerLeft->interactive = _iconContainerRight->interactive = _settingsButton->interactive = takes;
}

// The row of icons.

void StripFooter::showIcon(const Icon& icon, bool shown) {
  // Makes refreshes cheap to repeat: an icon already in the wanted state is neither moved nor
  // added again.
  if (icon->isShowing() == shown) return;
  // The others close the gap only when slideOut calls back, so the row stays still while the icon
  // leaves.
  if (!shown) return icon->slideOut(bind(&StripFooter::layOutIcons));
  (icon->location() == StripIcon::Location::Left ? _iconContainerLeft : _iconContainerRight)->addChild(icon);
  icon->slideIn();
  layOutIcons();
}

// Places icons by their index in the container. The third on the left stands at 2 widths, the
// third on the right at -3 widths, since its origin must lie one width further in to keep it
// inside the edge.
void StripFooter::layOutIcons() {
  for (int i = 0; i < _iconContainerLeft->numChildren(); ++i)
    _iconContainerLeft->getChildAt(i)->setX(i * StripIcon::WIDTH);
  for (int i = 0; i < _iconContainerRight->numChildren(); ++i)
    _iconContainerRight->getChildAt(i)->setX(-(i + 1) * StripIcon::WIDTH);
}

std::vector<std::shared_ptr<const StripIcon>> StripFooter::shownIcons() const {
  std::vector<std::shared_ptr<const StripIcon>> icons;
  for (const auto& group : {_iconContainerLeft, _iconContainerRight}) {
    for (int i = 0; i < group->numChildren(); ++i) {
      // The cast holds because showIcon is the one place that fills these containers, and it adds
      // nothing but StripIcons. Keep other elements out of them.
      const auto icon = std::static_pointer_cast<StripIcon>(group->getChildAt(i));
      // An icon that is sliding out may still be in its container.
      if (icon->isShowing()) icons.push_back(icon);
    }
  }
  return icons;
}

// Refreshes.

void StripFooter::updateLifeMessages() {
  const auto gifts = PlayerItems::getGiftsSentToMe().size() + PlayerItems::getGiftsRequestedFromMe().size();
  // Unlike the other icons this one is shown on every refresh, even with a count of 0.
  showIcon(_iconLifeMessages, true);
  _iconLifeMessages->setCount(static_cast<int>(gifts) + LeanPlumMessage::getNumUnreadInboxMessages() +
                              NotificationStrip::getNumUnreadNotifications());
}

void StripFooter::updateAchievements() {
  const bool shown = PlayerItems::getCurrentHoleID() >= GameSettings::AchievementsUnlockHole &&
                     Achievements::hasAchievements();
  showIcon(_iconAchievements, shown);
  // The badge can also be refreshed on its own, without deciding anew whether the icon shows.
  if (shown) updateAchievementsBadge();
}

void StripFooter::updateAchievementsBadge() {
  const int unclaimed = Achievements::getNumUnclaimedRewards();
  _iconAchievements->setCount(unclaimed);
  _iconAchievements->annoyPlayer(unclaimed > 0);
}

void StripFooter::updateBundle() {
  showIcon(_iconBundle, !PlayerItems::getBundleOfferSku().empty());
}

void StripFooter::updateLogin() {
  showIcon(_iconLogin, !LoginHelper::isLoggedInWithRave());
}

void StripFooter::updateDailyReward() {
  showIcon(_iconDailyReward, GameSettings::DailyEnabled && Daily::canPlay());
  // Comes after showIcon, since it depends on the icon's new state.
  _dailyCheck->visible = _iconDailyReward->isShowing() && Daily::hasCompleted();
}

void StripFooter::updateTournament() {
  const auto event = TournamentEvent::getCurrentEvent();
  const bool hasPrize = PlayerItems::hasUnclaimedTournamentPrize();
  // An unclaimed prize goes first, so at most one of the two icons is due: with a prize waiting,
  // canPlay is false even for a running event.
  const bool canPlay = !hasPrize && event && event->canPlay();
  showIcon(_iconTournamentPrize, hasPrize);
  // Also undoes the lock that onTapTournament puts on the icon when a prize is claimed.
  _iconTournamentPrize->interactive = hasPrize;
  _iconTournamentPrize->flash(hasPrize);
  showIcon(_iconTournament, canPlay);
  // canPlay is true only with an event, so testing it first keeps the null event from being used.
  _iconTournament->annoyPlayer(canPlay && !event->hasPlayed() && event->getCurrentTournament());
}

void StripFooter::updateLocate() {
  // Offered only while there is a map and the player's marker is out of view on it.
  showIcon(_iconLocate, MapSign::instance() && !MapSign::instance()->isPlayerVisible());
}

// Taps.

void StripFooter::onTapSettings() {
  if (!_isShowing) return;  // the map has gone since the press
  PauseMenu::showPauseMenu();
  _holdInput(DeafAfterTapSeconds);
}

void StripFooter::onTapMessages() {
  // Clears away an open dialog for more lives before the gifts come up.
  GetMoreLivesDialog::closeOpenDialog();
  GiftDialog::show(false);
}

void StripFooter::onTapAchievements() {
  // Tapping again while the achievements are open would stack a second dialog on the first.
  if (std::dynamic_pointer_cast<AchievementsDialog>(DialogBase::currentDialog())) return;
  _holdInput(DeafAfterTapSeconds);
  make<AchievementsDialog>()->show();
}

void StripFooter::onTapBundle() {
  _holdInput(DeafAfterTapSeconds);
  const std::string sku = PlayerItems::getBundleOfferSku();
  BundleDialog::show(sku, BundleDialog::LOCATION_NOTIFICATION_STRIP);
}

void StripFooter::onTapLogin() {
  // The callback runs the ordinary refresh, which takes the icon away once the player is logged
  // in.
  LoginHelper::startFacebookLogin(bind(&StripFooter::updateLogin));
}

void StripFooter::onTapDaily() {
  _holdInput(DeafAfterTapSeconds);
  Daily::play();
}

void StripFooter::onTapTournament() {
  _holdInput(DeafAfterTapSeconds);
  // Asked again here because both icons lead to this method. A prize is claimed before anything
  // else is offered.
  if (PlayerItems::hasUnclaimedTournamentPrize()) {
    _iconTournamentPrize->interactive = false;  // until the next refresh
    return TournamentRewardScreen::claim();
  }
  const auto event = TournamentEvent::getCurrentEvent();
  // The event ended after the icon was last refreshed; a refresh removes the icon instead of
  // opening anything.
  if (!event) return updateTournament();
  // Without a tournament that can be played now, the tap leads to the leaderboard instead of the
  // summary.
  event->canPlay() && event->getCurrentTournament() ? HoleTournamentScreen::showSummary(*event)
                                                    : TournamentLeaderboard::showLeaderboard(event);
}

void StripFooter::onTapLocate() {
  // The map may have closed since the icon was shown; the tap then does nothing.
  if (MapSign::instance()) MapSign::instance()->centerMapToPlayer();
}
