/*
 * Shows a hole's goals and the stars won there, and turns a tap on Play into a started hole. Play
 * checks the lives, waits for a change of scenery if there is one, runs the heart animation, and
 * its end closes the panel and leaves for the hole. _isStarting marks this stretch: leaving in
 * between clears it, which stops the pending step or makes the last one hand the pledged lives
 * back. Beside the board stands either the character or the gift of a new power-up.
 */
#include "game/screens/panels/HoleSummaryScreen.h"

#include <array>
#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PremiumItems.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/kit/assets/Background.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/ui/Button.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/menus/NotificationStrip.h"
#include "game/screens/panels/CardGift.h"
#include "game/screens/panels/GetMoreLivesDialog.h"
#include "game/screens/title/TitleScreen.h"
#include "game/services/friends/FriendsList.h"
#include "platform/display/Clip.h"
#include "platform/display/TextField.h"

namespace {

void showEarnedStars(const Clip& upper, int stars) {
  constexpr std::array Ranks = {1, 3, 2};  // as the art has them
  auto rank = Ranks.begin();
  for (const auto& piece : upper.children()) {
    // Star pieces take their ranks in child order. With two stars won, the comparisons 1 <= 2, 3
    // <= 2 and 2 <= 2 show the first and the last piece and hide the second. Star pieces beyond
    // the third are left as they are.
    if (piece->name == "inst_Star" && rank != Ranks.end()) piece->visible = *rank++ <= stars;
  }
}

}  // namespace

std::shared_ptr<HoleSummaryScreen> HoleSummaryScreen::instance() {
  return OpenStack::find<HoleSummaryScreen>();
}

bool HoleSummaryScreen::isOutdated() const {
  // While a hole is starting the panel counts as up to date, whatever the stored stars say.
  return !_isStarting && PlayerItems::getHoleStars(_hole->id) > _stars;
}

void HoleSummaryScreen::putAway() {
  MapSign::closeHoleSummary();
}

void HoleSummaryScreen::initDialog() {
  constexpr int BeforePlay = 1;
  const auto art = makeArt(BeforePlay, bind(&HoleSummaryScreen::onClickClose));
  Util::setText(art->findAs<TextField>("inst_hole"),
                LocalizedStrings::fill(L["HOLE"], {{"%num%", std::to_string(_hole->displayNumber())}}));
  writeObjectives(*art);
  // The number is kept as drawn, since isOutdated compares it with the stored stars later. The
  // stars are set on the clip and so before convertArt.
  _stars = PlayerItems::getHoleStars(_hole->id);
  showEarnedStars(*art->findAs<Clip>("inst_upper"), _stars);
  convertArt(art, {});
  _playButton = addButton("play", ButtonStyle::OrangeXLarge, L["PLAY_NOW"],
                          bind(&HoleSummaryScreen::onClickPlay), {420, 570}, -1);
  // The first tap disables Play, which keeps a second one from starting the hole twice.
  // unlockButtons enables it again when there was no life to spend.
  _playButton->setDisableOnClick(true);
  // An id of 0 means no gift. moveIn later takes the presence of the character as the sign of
  // which of the two to bring in.
  if (giftItemId() == 0) makeCharacter();
}

void HoleSummaryScreen::moveIn(const Callback<>& onArrived) {
  constexpr double AfterDrop = 0.52, CharacterSeconds = 0.4, CharacterAfterLeaderboardSeconds = 0.7;
  dropIn(onArrived);
  TitleScreen::showNotificationStrip(true);  // a link may have come before the map
  if (character()) {
    // With scores he waits until 0.7 seconds, after the leaderboard has been asked for at 0.52.
    // Without them he comes at 0.4.
    TimeMan::callAfter(bind(&HoleSummaryScreen::slideInCharacter),
                       hasScores() ? CharacterAfterLeaderboardSeconds : CharacterSeconds);
  } else {
    TimeMan::callAfter(bind(&HoleSummaryScreen::addGift), AfterDrop);
  }
  if (hasScores()) TimeMan::callAfter(bind(&HoleSummaryScreen::showLeaderboard), AfterDrop);
}

bool HoleSummaryScreen::hasScores() const {
  return !_hole->isTutorial() && !FriendsList::getFriendsByScore(_hole->id).empty();
}

void HoleSummaryScreen::onLeaving() {
  _noStripTaps.release();
  // A regular start has cleared the flag before it calls close, so it passes by here. If the heart
  // is already on its way, clearing the flag is what stops startGameAndCleanup from starting the
  // hole.
  if (std::exchange(_isStarting, false))  // the back key has come in between
    TimeMan::cancelCall(bind(&HoleSummaryScreen::spendLife));
  HoleSummaryBase::onLeaving();
}

// The friends' scores below take longer than the panel.
void HoleSummaryScreen::moveOut(const Callback<>& onGone) {
  constexpr double Seconds = 0.5;
  riseUp(nullptr);
  // The rise gets no callback of its own, so the timer alone reports the end, after half a second.
  TimeMan::callAfter(onGone, Seconds);
}

// The gift. With scores below it stands on their board.

int HoleSummaryScreen::giftItemId() const {
  const auto* const item = PremiumItems::getPowerupUnlockAtHole(_hole->id);
  return item && PremiumItems::shouldShowItemTutorial(item->item_id(), _hole->id) ? item->item_id() : 0;
}

void HoleSummaryScreen::addGift() {
  constexpr double X = 850, RestingY = 540, OnLeaderboardY = 425;
  constexpr double HiddenY = AppBase::ScreenHeight + 300, Seconds = 0.2;
  // This runs about half a second after the panel began to drop, so both the closing and the gift
  // are checked again.
  if (_closing || giftItemId() == 0) return;
  const auto gift = addChild(make<CardGift>(Textures::getPremiumItemIconLargeTexture(giftItemId())));
  gift->setX(X);
  GenericEaser::ease(gift, Seconds, GenericEaser::DEACCEL)
      ->addProp("y", HiddenY, hasScores() ? OnLeaderboardY : RestingY);
}

// The buttons.

void HoleSummaryScreen::onClickClose(Event&) {
  constexpr double Seconds = 0.1;
  // Input goes off at once, as the closing waits a tenth of a second and another tap would book it
  // again.
  interactive = false;
  SoundEffects::play(SoundEffects::BackButton);
  TimeMan::callAfter([] { MapSign::closeHoleSummary(); }, Seconds);
}

void HoleSummaryScreen::onClickPlay() {
  constexpr double LockedSeconds = 1, SceneryChangeSeconds = 0.3;
  _backToMapButton->interactive = false;
  SoundEffects::play(SoundEffects::PlayNowBramwick);
  // The lives are brought up to date before they are read, or one regained meanwhile might be
  // missed.
  PlayerItems::updateLives();
  if (PlayerItems::getLives() <= 0) {
    GetMoreLivesDialog::open();
    // Without a life the panel stays open under the dialog, and its buttons work again after one
    // second.
    return TimeMan::callAfter(bind(&HoleSummaryScreen::unlockButtons), LockedSeconds);
  }
  _isStarting = true;
  interactive = false;
  _noStripTaps = TitleScreen::holdStripTaps("play");
  const auto scenery = _hole->background();
  // When the scenery is already the right one the heart starts at once. Otherwise it waits 0.3
  // seconds for the change, and that is the call onLeaving may have to cancel.
  if (scenery == Background::Game) return spendLife();
  Background::setGameBackground(scenery);
  TimeMan::callAfter(bind(&HoleSummaryScreen::spendLife), SceneryChangeSeconds);
}

void HoleSummaryScreen::unlockButtons() {
  _backToMapButton->interactive = true;
  _playButton->enable();
}

void HoleSummaryScreen::spendLife() {
  consumeHeart(bind(&HoleSummaryScreen::startGameAndCleanup));
}

void HoleSummaryScreen::startGameAndCleanup() {
  constexpr double Seconds = 0.3;
  // A false flag means that the panel was left during the heart animation: the pledged lives go
  // back and no hole starts.
  if (!std::exchange(_isStarting, false)) return TitleScreen::getNotificationStrip()->returnPledgedLives();
  close();
  TitleScreen::leaveForHole(Seconds, _hole, true);
}
