/*
 * Runs the daily panel from its slide in to the start of the hole, and presents the day's prize
 * after a win. initDialog builds the parts and asks for the scores, while moveIn starts the timed
 * steps: the calendar, the footer, the leaderboard and the countdown. Many calls come back late,
 * from timers, easings or the network, so they check _closing, _isStarting or interactive before
 * they act. onLeaving resets what a start has set and cancels the countdown and the calendar's
 * entry.
 */
#include "game/screens/daily/DailyScreen.h"

#include <algorithm>
#include <utility>

#include "framework/AppBase.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/server/Gateway.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/courses/Daily.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/kit/assets/Background.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/Shake.h"
#include "game/kit/loading/LateSpinner.h"
#include "game/kit/ui/ArtText.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/ButtonUtils.h"
#include "game/kit/ui/MaskedWindow.h"
#include "game/kit/ui/TouchScroll.h"
#include "game/screens/daily/DailyRewardContainer.h"
#include "game/screens/daily/DailyRewardTile.h"
#include "game/screens/daily/DailyScores.h"
#include "game/screens/daily/RewardScreen.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/menus/NotificationStrip.h"
#include "game/screens/panels/HoleLeaderboard.h"
#include "game/screens/title/TitleScreen.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTarget.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr Point DailyShownAt{480, 400};
constexpr double DailyHiddenY = AppBase::ScreenHeight + 400;
constexpr Rect CalendarWindow{-390, -222, 850, 190};
constexpr Point CalendarStart{-400, -202};

// Where the calendar stands when it has come in: with today in sight, and no further than it can be scrolled.
int restingX(const DailyRewardContainer& calendar) {
  constexpr double InSightUpTo = 400;
  if (!calendar.today() || calendar.today()->x() <= InSightUpTo) return static_cast<int>(CalendarStart.x);
  // The furthest scroll puts the row's right end at the window's width from the start. A row 2000
  // wide ends at -400 + 850 - 2000 = -1550, so a today at 1000 rests at -1000, but one at 1900 at
  // -1550.
  const double atEnd = CalendarStart.x + CalendarWindow.width - calendar.getWidth();
  return static_cast<int>(std::max(atEnd, -calendar.today()->x()));
}

// Links and pins wait until the player has seen his prize: it would open over another hole.
Gate::Hold holdWaysForPrize() {
  return KestrinTarvo::Singleton->ways.hold("daily prize");
}

void showRewardScreen(const messages::Prize& prize, const Gate::Hold& noWays) {
  // The claim carries a copy of the hold, so links and pins go on waiting while the dialog is
  // open.
  const auto claim = [prize, noWays] { Daily::claimReward(prize); };
  // With a reward dialog already open, the prize is claimed at once and no second dialog is made.
  if (RewardScreen::instance()) return claim();
  make<RewardScreen>(L["DAILY_CHALLENGE_COMPLETE"], prize, claim, "", Daily::dailyTally())->show();
}

}  // namespace

DailyScreen::DailyScreen(bool completed, bool success)
    : DialogBase(true), _completed(completed), _success(success), _hole(Daily::dailyHole()) {}

std::shared_ptr<DailyScreen> DailyScreen::instance() {
  return OpenStack::find<DailyScreen>();
}

void DailyScreen::putAway() {
  MapSign::closeHoleSummary();
}

// Building.

void DailyScreen::initDialog() {
  name = "DailyScreen";
  const auto art = Platform::the().symbols->create("link_dailyMode_base");
  writeTexts(*art);
  addButtons(*art);
  // The named parts are needed as children of their own: the fades are moved above the calendar
  // later, and the tick waits for the prize. Index 0 puts the panel beneath the buttons that were
  // added before it.
  _dialogContent = addChildAt(VortUtils::spriteToVortElement(
                                  art, {art->name, "inst_edgeFadeLeft", "inst_edgeFadeRight", "inst_check"}),
                              0);
  _check = _dialogContent->getChildByName<VortImage>("inst_check");
  _check->removeFromParent();
  addCalendar();
  addDragArea();

  _scores = make<DailyScores>(_hole->id, bind(&DailyScreen::showLeaderboard));
  // The player's own score goes along only after a try or a win, otherwise the question carries 0.
  _scores->request(_completed || Daily::hasCompleted());
}

void DailyScreen::writeTexts(const Clip& art) const {
  writeArtText(art, "inst_title", L["DAILY_CHALLENGE"]);
  writeArtText(art, "inst_lives", L["NOT_REQUIRED"]);
  const auto challenge = writeArtText(art, "inst_challenge", _hole->getChallengeDescription());
  const auto check = art.find("inst_challengeCheck");
  check->visible = Daily::hasCompleted();
  // The text is centred in its field, so half the spare width leads to its left edge, and the tick
  // goes before that. In a field at -200 that is 400 wide, a text of 300 begins at -150, and a
  // tick of 40 stands at -190.
  check->setX(challenge->x() + (challenge->width() - challenge->textWidth()) / 2 - check->width());
}

void DailyScreen::addButtons(const Clip& art) {
  const char* const label = !_completed ? "PLAY_NOW" : _success ? "PLAY_AGAIN" : "RETRY";
  _playButton = addChild(ButtonUtils::swapMCForButton(art.find("inst_playButton"), ButtonStyle::OrangeXLarge,
                                                      L[label], bind(&DailyScreen::onClickPlayNow)));
  _playButton->name = "play";
  _backButton = addChild(ButtonUtils::swapMCForButton(art.find("inst_closeButton"), ButtonStyle::BackToMap,
                                                      std::nullopt, bind(&DailyScreen::onClickClose)));
  _backButton->name = "back";
}

void DailyScreen::addCalendar() {
  _window = _dialogContent->addChild(make<MaskedWindow>(CalendarWindow));
  _rewards = make<DailyRewardContainer>();
  // The row gets its height and its mask here but is not yet a child of the window; scrollIn adds
  // it.
  _rewards->setY(CalendarStart.y);
  _window->mask(*_rewards);
  // Adding the fades again brings them above the window, so the tiles pass beneath them. They take
  // no touches, which would otherwise be lost to the calendar at its edges.
  for (const char* fade : {"inst_edgeFadeLeft", "inst_edgeFadeRight"})
    _dialogContent->addChild(_dialogContent->getChildByName(fade))->interactive = false;
}

// The calendar scrolls wherever the finger is put down.
void DailyScreen::addDragArea() {
  const Rect screen = AppBase::fullScreen();
  const auto area = addChildAt(make<VortTarget>(screen.width, screen.height), 0);
  // The area is a child of the panel, so the panel's resting place is subtracted to make it cover
  // the full screen. At index 0 it lies behind everything else and leaves the buttons their taps.
  area->setX(screen.x - DailyShownAt.x);
  area->setY(screen.y - DailyShownAt.y);
}

// Coming and going.

void DailyScreen::moveIn(const Callback<>& onArrived) {
  constexpr double SlideSeconds = 0.4, FooterSeconds = 0.5, LeaderboardSeconds = 0.6;
  setX(DailyShownAt.x);
  slideIn(DailyHiddenY, DailyShownAt.y, SlideSeconds, onArrived);
  // A hole has sent the strip away, and the map may not have stood since.
  if (!TitleScreen::getNotificationStrip()->isVisible()) TitleScreen::showNotificationStrip(true);
  const auto hideFooter = [] {
    // Half a second later the screen may be gone again, and the footer must then stay.
    if (instance()) TitleScreen::hideFooter();
  };
  TimeMan::callAfter(hideFooter, FooterSeconds);
  TimeMan::callAfter(bind(&DailyScreen::scrollIn), SlideSeconds);
  TimeMan::callAfter(bind(&DailyScreen::onLeaderboardDue), LeaderboardSeconds);

  const auto& today = _rewards->today();
  // Without a tile for today, or once the hole is won, there is nothing to tap and no time to
  // count.
  if (!today || Daily::hasCompleted()) return;
  today->addEventListener("mouseDown", bind(&DailyScreen::onPressToday));
  today->addEventListener("mouseUp", bind(&DailyScreen::onReleaseToday));
  if (Daily::timeExpires == 0) return;
  // The first time is written at once, since countDown first runs a second later.
  today->setTimeRemaining(Daily::timeExpires - Platform::the().clock->wallClockMs());
  TimeMan::callAfter(bind(&DailyScreen::countDown), 1, 0);
}

void DailyScreen::scrollIn() {
  constexpr double Overshoot = 80, InSeconds = 0.5, BackSeconds = 0.2;
  const double target = restingX(*_rewards);
  const auto settle = [screen = self(this), target] {
    GenericEaser::ease(screen->_rewards, BackSeconds, GenericEaser::ACCELDEACCEL, [screen] {
      screen->letCalendarScroll();
    })->addProp("x", target + Overshoot, target);
  };
  _window->addChild(_rewards);  // only now its tiles are drawn, which spares the panel's first frame
  if (_rewards->today() && !Daily::hasCompleted()) _rewards->today()->animate();
  // The row enters from beyond the left, runs 80 past its target and is then eased back by settle.
  // Scrolling is turned on only after that, so that touch and easing do not both move it.
  GenericEaser::ease(_rewards, InSeconds, GenericEaser::DEACCEL, settle)
      ->addProp("x", -_rewards->getWidth(), target + Overshoot);
}

void DailyScreen::letCalendarScroll() {
  if (_closing) return;
  _rewards->setX(CalendarStart.x);  // scrolling begins where the row stands
  TouchScroll::setTouchScroll(_rewards, static_cast<int>(CalendarWindow.width), _rewards->getWidth(),
                              self(this), {}, true);
  // Back to the resting place within the same call, so the jump to the start is not drawn.
  _rewards->setX(restingX(*_rewards));
}

// The day also ends when the settings have brought the next one's hole. Its prize may be won on another
// device.
void DailyScreen::countDown() {
  const double remainingMs = Daily::timeExpires - Platform::the().clock->wallClockMs();
  const bool isToday = remainingMs >= 0 && Daily::dailyHole() && Daily::dailyHole()->id == _hole->id;
  // The hole is compared by id with the one that this screen was opened for, as Daily may have
  // moved on to another or have none.
  if (isToday && !Daily::hasCompleted()) return _rewards->today()->setTimeRemaining(remainingMs);
  // A start that is under way closes the screen itself. Should it fail for want of a network, the
  // next second's call closes the panel here.
  if (!_isStarting) MapSign::closeHoleSummary();
}

void DailyScreen::onLeaderboardDue() {
  _isLeaderboardDue = true;
  showLeaderboard();
}

void DailyScreen::showLeaderboard() {
  // Two things must have happened, in either order: the delay after opening is over and the scores
  // have arrived. Both call this method, and the later one gets through. An empty list shows no
  // leaderboard.
  if (_closing || !onStage() || !_isLeaderboardDue || _scores->players().empty()) return;
  _leaderboard = make<HoleLeaderboard>(_hole, _scores->players(), _scores->ownRank());
  _leaderboard->showAbove(*this);
}

void DailyScreen::onLeaving() {
  // With this cleared, an answer from the network or a delayed startHole that still arrives does
  // nothing.
  _isStarting = false;  // the back key may have come in between
  _spinner.reset();
  _noStripTaps.release();
  TimeMan::cancelCall(bind(&DailyScreen::countDown));
  TimeMan::cancelCall(bind(&DailyScreen::scrollIn));
  if (_leaderboard) _leaderboard->close();
}

void DailyScreen::moveOut(const Callback<>& onGone) {
  constexpr double Seconds = 0.3;
  slideOut(DailyHiddenY, Seconds, onGone);
}

void DailyScreen::cleanup() {
  TouchScroll::clearTouchScroll(_rewards);
  _rewards->cleanup();
  _check->texture()->Atlas.dispose();  // the sheet of the whole panel
  DialogBase::cleanup();
}

// After the hole.

void DailyScreen::showAfterHole(bool success) {
  constexpr double BeforeCheckSeconds = 1;
  const auto screen = make<DailyScreen>(true, success);
  TimeMan::callAfterNextFrame([screen] { screen->show(); });
  if (!success || !Daily::showRewardOnComplete()) return;
  // Taps are held until the tick begins to fall, links and pins until the prize is dealt with. The
  // closure also keeps the screen alive, so that presentReward can run after it has been closed.
  const auto present = [screen, noWays = holdWaysForPrize(),
                        noTaps = KestrinTarvo::GameStage->taps.hold("daily prize")]() mutable {
    noTaps.release();
    screen->presentReward(noWays);
  };
  TimeMan::callAfter(present, BeforeCheckSeconds);
}

void DailyScreen::showAfterMidnight(bool success) {
  constexpr double Seconds = 1;
  // No DailyScreen is made here, since its hole is no longer the current one. The prize goes
  // straight to its dialog.
  TitleScreen::showTitleScreen();
  if (!success) return;
  const auto present = [noWays = holdWaysForPrize(),
                        noTaps = KestrinTarvo::GameStage->taps.hold("daily prize")]() mutable {
    noTaps.release();
    if (const auto prize = Daily::takeReward()) showRewardScreen(*prize, noWays);
  };
  TimeMan::callAfter(present, Seconds);
}

// The prize is presented also when the back key has taken the screen away.
void DailyScreen::presentReward(const Gate::Hold& noWays) {
  const auto prize = Daily::takeReward();
  if (!prize) return;
  // The tick needs a tile to fall on. Without one, or when the panel is leaving, the dialog opens
  // directly.
  if (_closing || !_rewards->today()) return showRewardScreen(*prize, noWays);
  animateCheck([prize, noWays] { showRewardScreen(*prize, noWays); });
}

void DailyScreen::animateCheck(const Callback<>& onComplete) {
  constexpr Point FromTile{46, -10};
  constexpr double Turn = 14, FromScale = 5, Scale = 1.35, FromAlpha = 0.1;
  constexpr double FadeSeconds = 0.2, FallSeconds = 0.3, ShakeAfterSeconds = 0.25, Seconds = 1;
  const auto today = _rewards->today();
  interactive = false;
  // As a child of the row the tick keeps its place on the tile, whose position is in the row's
  // coordinates.
  _rewards->addChild(_check)->center();
  _check->interactive = false;
  _check->setX(today->x() + FromTile.x);
  _check->setY(today->y() + FromTile.y);
  _check->setRotation(Turn);
  GenericEaser::ease(_check, FadeSeconds, GenericEaser::LINEAR)->addProp("alpha", FromAlpha, 1);
  GenericEaser::ease(_check, FallSeconds, GenericEaser::BOUNCE)
      ->addProp("scaleX", FromScale, Scale)
      ->addProp("scaleY", FromScale, Scale);
  // The shake starts at 0.25 seconds, just before the tick's fall ends at 0.3.
  TimeMan::callAfter([today] { Shake::shake(today); }, ShakeAfterSeconds);

  const auto finish = [screen = self(this), onComplete] {
    // The mask waits until the tick has landed: at the start it is five times its size and would
    // be cut at the window's edge.
    screen->_window->mask(*screen->_check);
    onComplete();
    // If the back key has closed the panel meanwhile, it must not take taps again.
    screen->interactive = !screen->_closing;
  };
  TimeMan::callAfter(finish, Seconds);
}

// The buttons.

void DailyScreen::onClickClose(Event&) {
  // The short delay lets the button's jiggle be seen before the panel goes.
  constexpr double Seconds = 0.1;
  interactive = false;
  ButtonUtils::jiggleButton(_backButton);
  SoundEffects::play(SoundEffects::BackButton);
  TimeMan::callAfter([] { MapSign::closeHoleSummary(); }, Seconds);
}

void DailyScreen::onPressToday(PointerEvent& press) {
  _tapToday.press(press);
}

// A drag that has scrolled the calendar starts nothing.
void DailyScreen::onReleaseToday(PointerEvent& release) {
  constexpr double ScrollFrom = 15;
  if (_tapToday.isTap(release, ScrollFrom))
    _rewards->today()->scaleBounce(bind(&DailyScreen::onClickPlayNow));
}

// Today's tile comes here late, after its bounce.
void DailyScreen::onClickPlayNow() {
  // During the tile's bounce of 0.4 seconds, Play or Back may have been tapped already. Both turn
  // interactive off, and without this check the hole could be started twice or from a panel that
  // is closing.
  if (!interactive) return;
  setStarting(true);
  _spinner = make<LateSpinner>();
  SoundEffects::play(SoundEffects::PlayNowBramwick);
  Gateway::ensureNetAvailable(bind(&DailyScreen::onOnlineCheck), true, true);
}

void DailyScreen::setStarting(bool isStarting) {
  _isStarting = isStarting;
  interactive = !isStarting;
  // Assigning an empty hold lets go of the one before it, so a failed start gives the strip its
  // taps back.
  _noStripTaps = isStarting ? TitleScreen::holdStripTaps("play") : Gate::Hold();
}

void DailyScreen::onOnlineCheck(bool isOnline) {
  constexpr double SceneryChangeSeconds = 0.3;
  _spinner.reset();
  if (!_isStarting) return;
  if (!isOnline) return setStarting(false);
  const auto scenery = _hole->background();
  // The scenery that is already up needs no wait; another one gets 0.3 seconds to change.
  if (scenery == Background::Game) return startHole();
  Background::setGameBackground(scenery);
  TimeMan::callAfter(bind(&DailyScreen::startHole), SceneryChangeSeconds);
}

void DailyScreen::startHole() {
  constexpr double Seconds = 0.3;
  // The flag is cleared before close, and a call that comes after the player has left stops here.
  if (!std::exchange(_isStarting, false)) return;
  if (Daily::hasCompleted()) Daily::takeReward();  // won on another device since the screen opened
  close();
  TitleScreen::leaveForHole(Seconds, _hole);
}
