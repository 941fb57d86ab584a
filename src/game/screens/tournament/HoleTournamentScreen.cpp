/*
 * Shows the scorecard of a tournament course and leads from it to a hole, to the lives dialog or
 * to the leaderboard. The stars and scores of the course's holes are added up into _sums, which
 * decides whether the sign offers to submit, is compared at every countdown tick and is what gets
 * handed in. Playing a hole passes through a network check, the lives and the heart animation;
 * submitting passes through sign-in and, if needed, a reload of the player's data. These steps
 * answer later, so they test _closing before they go on, and input stays shut while they run.
 */
#include "game/screens/tournament/HoleTournamentScreen.h"

#include <algorithm>
#include <limits>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"
#include "game/core/server/KestrinServerConnection.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/kit/assets/Background.h"
#include "game/kit/assets/Music.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/loading/LateSpinner.h"
#include "game/kit/ui/ArtText.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/ConsumeHeartAnimation.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/menus/NotificationStrip.h"
#include "game/screens/panels/GetMoreLivesDialog.h"
#include "game/screens/title/TitleScreen.h"
#include "game/screens/tournament/RisingSign.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/marketing/PlayHavenInterface.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/elements/VortRect.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr int ScorecardFrame = 1;
constexpr double ScorecardHiddenY = AppBase::ScreenHeight + 120;  // the board reaches so far up

// Adds in 64 bits and then clamps, so 2147483000 and 1000 give 2147483647 instead of overflowing,
// and a negative sum gives 0.
int addedUp(int total, int more) {
  return static_cast<int>(
      std::clamp<std::int64_t>(std::int64_t{total} + more, 0, std::numeric_limits<int>::max()));
}

// Not over whatever has closed the lives dialog to take its place.
void reopenScorecard(int courseId) {
  // The event is looked up afresh by its course, since it may be gone by the time the lives dialog
  // has closed.
  const auto event = TournamentEvent::getEventForCourse(courseId);
  if (event && TitleScreen::OnTitleScreen && OpenStack::hasRoom()) HoleTournamentScreen::showSummary(*event);
}

}  // namespace

void HoleTournamentScreen::showSummary(const TournamentEvent& event) {
  // The scorecard is opened by way of the map, through the course's first hole. If no tournament
  // dialog is active after that, the player goes back to the map.
  if (const auto course = event.course()) MapSign::showHoleSummary(course->getHoleByIndex(0));
  if (!DialogBase::isActive<TournamentDialog>()) returnToMap();
}

// What comes by itself waits until the player has read his score.
void HoleTournamentScreen::showAfterHole(const Course& course) {
  constexpr double SecondsToRead = 3;
  // The event may have vanished during the hole, and the constructor needs one.
  if (!TournamentEvent::getEventForCourse(course->id())) return TitleScreen::showTitleScreen();
  make<HoleTournamentScreen>(course, true)->show();
  // The timer's callback owns the hold, which keeps `words` shut until it is released here.
  TimeMan::callAfter(
      [noWords = KestrinTarvo::Singleton->words.hold("scorecard")]() mutable { noWords.release(); },
      SecondsToRead);
}

std::shared_ptr<HoleTournamentScreen> HoleTournamentScreen::instance() {
  return findOpen<HoleTournamentScreen>();
}

void HoleTournamentScreen::putAway() {
  MapSign::closeHoleSummary();
}

// The course must have an event, because _event is used without a test. _tournament falls back to
// the last one when none is current, and may still be null, which isRunning and the title allow
// for.
HoleTournamentScreen::HoleTournamentScreen(const Course& course, bool isAfterHole)
    : TournamentDialog(TournamentEvent::getEventForCourse(course->id())),
      _course(course),
      _isAfterHole(isAfterHole),
      _tournament(_event->getCurrentTournament() ? _event->getCurrentTournament()
                                                 : _event->getLastTournament()) {}

bool HoleTournamentScreen::isRunning() const {
  return _tournament && _tournament->isActive() && _tournament->getSecondsRemaining() > 0;
}

// Building.

void HoleTournamentScreen::initDialog() {
  // Past results are dropped before any stars or scores are read below, so the sums do not include
  // them.
  TournamentEvent::dropPastResults();
  if (_isAfterHole) _event->setPlayed();
  const auto art = makeArt(ScorecardFrame);
  const auto write = [&](const char* field, const std::string& text) {
    Util::setText(std::static_pointer_cast<TextField>(art->childByName(field)), text);
  };
  const std::string title = _tournament ? _tournament->name : "";
  writeOutsideText(*art, "inst_tourneyName", title);
  writeOutsideText(*art, "inst_tourneyNum", title);

  // Kept for later: countDown compares the player's data with these sums, and total() hands them
  // in.
  _sums = addUpHoles();
  _pictures = make<VortElementContainer>();
  for (int index = 0; index < HoleCount; ++index) buildHole(*art, index);
  write("inst_score", Util::numberFormat(_sums.score));
  write("inst_stars", Util::numberFormat(_sums.stars));
  buildSign(*art);

  convertArt(art, {"inst_heart"});
  // The pictures go behind the converted art, whose window shapes were hidden so that the pictures
  // show through.
  addChildAt(_pictures, 0);
  // The heart was named in the conversion so that it can be found as an image of its own; it stays
  // hidden until spendLives moves it to the chosen hole.
  _heart = _content->getChildByName<VortImage>("inst_heart");
  _heart->visible = false;
}

HoleTournamentScreen::Sums HoleTournamentScreen::addUpHoles() const {
  Sums sums;
  for (int index = 0; index < HoleCount; ++index) {
    const auto hole = _course->getHoleByIndex(index);
    const int stars = hole ? PlayerItems::getHoleStars(hole->id) : 0;
    // A hole without stars counts for nothing, even if it has a score.
    if (stars == 0) continue;
    ++sums.holesWon;
    sums.score = addedUp(sums.score, PlayerItems::getHoleScore(hole->id));
    sums.stars = addedUp(sums.stars, stars);
  }
  return sums;
}

void HoleTournamentScreen::buildHole(const Clip& art, int index) {
  constexpr int Locked = 1, ToPlay = 2, Played = 3;
  const auto card = art.findAs<Clip>("inst_hole" + std::to_string(index + 1));
  const auto window = card->find("inst_image");
  // The window's bounds are taken in the coordinates of the whole art, because the picture is
  // placed outside the card.
  addPicture(window->boundsIn(&art), index);
  window->visible = false;
  writeArtText(*card, "inst_number", std::to_string(index + 1));

  const auto hole = _course->getHoleByIndex(index), before = _course->getHoleByIndex(index - 1);
  const int stars = hole ? PlayerItems::getHoleStars(hole->id) : 0;
  // A hole is open if it has stars, if no hole comes before it, or if the one before has stars.
  // With stars of 2, 0 and 0 the first shows as played, the second is to play and the third is
  // locked.
  const bool isOpen = hole && (stars > 0 || !before || PlayerItems::getHoleStars(before->id) > 0);
  if (!isOpen) return card->gotoAndStop(Locked);
  // The frame is chosen before the texts are written, because the fields are looked up on the card
  // as it then stands.
  card->gotoAndStop(stars > 0 ? Played : ToPlay);
  writeArtText(*card, "inst_text", hole->getChallengeDescription());
  if (stars == 0) {
    // Once the tournament is over an unplayed hole gets no button, and the placeholder and the
    // heart's paper are hidden as well.
    if (isRunning()) return addHoleButton(art, *card->find("OKButton"), index);
    card->find("OKButton")->visible = card->find("inst_heartPaper")->visible = false;
    return;
  }

  const int lives = _event->getNumLivesRequiredToPlay(hole->id);
  writeArtText(*card, "inst_score", Util::numberFormat(PlayerItems::getHoleScore(hole->id)));
  writeArtText(*card, "inst_stars", "+" + Util::numberFormat(stars));
  // The number of lives is written only from two on: 3 gives "X3", 1 leaves the field empty.
  writeArtText(*card, "inst_lives", lives > 1 ? "X" + std::to_string(lives) : "");
  addHoleButton(art, *card->find("inst_replay"), index);
}

void HoleTournamentScreen::addHoleButton(const Clip& art, DisplayObject& placeholder, int index) {
  const int holeId = _course->getHoleByIndex(index)->id;
  // A weak pointer, because the screen holds its buttons: a strong one in the listener would keep
  // both alive for good.
  const Listener onTap([screen = std::weak_ptr(self(this)), index] {
    if (const auto open = screen.lock()) open->onClickHole(index);
  });
  if (PlayerItems::getHoleStars(holeId) > 0) {
    const std::string name = "replay" + std::to_string(index + 1);
    _holeButtons.push_back(addButton(name, art, placeholder, ButtonStyle::Replay, std::nullopt, onTap));
  } else {
    // A score without stars means that the hole was tried and not won, so the label offers another
    // try.
    const std::string label = L[PlayerItems::getHoleScore(holeId) > 0 ? "RETRY" : "PLAY_NOW"];
    _holeButtons.push_back(addButton("play", art, placeholder, ButtonStyle::OrangeLarge, label, onTap));
  }
}

// Each hole shows its third of the scenery, straight from the scenery's own texture: the scorecard need not
// wait for it, and the hole will find it loaded.
void HoleTournamentScreen::addPicture(const Rect& window, int index) {
  constexpr std::uint32_t WhileLoading = 0x86D5F6;
  constexpr double HorizonShare = 0.42;  // of the height, in the scenery as in the window
  // The plain rectangle goes in first and remains as the picture if the scenery's texture is not
  // there.
  const auto blank = _pictures->addChild(
      make<VortRect>(static_cast<int>(window.width), static_cast<int>(window.height), WhileLoading));
  blank->setX(window.x);
  blank->setY(window.y);
  const auto scenery = _course->background();
  if (!scenery || !scenery->backgroundTexture) return;

  const VortTexture& whole = *scenery->backgroundTexture;
  // For a texture of 2048 by 1024 and a window of 260 by 200, each third is 682 wide and 525 high
  // and starts 209 from the top, which is 0.42 of the 499 left over. The bounds keep the width at
  // 1 or more and the height within the texture.
  const int width = std::max(1, whole.SourceWidth / HoleCount);
  const int height = std::min(whole.SourceHeight, static_cast<int>(width * window.height / window.width) + 1);
  const int top = static_cast<int>(HorizonShare * (whole.SourceHeight - height));
  const auto third = whole.Atlas.addTexture("third" + std::to_string(index), whole.SourceX + index * width,
                                            whole.SourceY + top, width, height);
  _pictures->addImage(third, window.x, window.y, window.width / third->Width(),
                      window.height / third->Height());
}

void HoleTournamentScreen::buildSign(const Clip& art) {
  constexpr int PlainLook = 1, SubmitLook = 2;
  // Worked out anew with each sign, so after the end of the tournament the same call builds the
  // plain one.
  _offersSubmit = isComplete() && isRunning();
  makeSign(art, _offersSubmit ? SubmitLook : PlainLook, _offersSubmit ? "SUBMIT" : "LEADERS",
           bind(&HoleTournamentScreen::onClickContinue));
}

// Coming and going.

void HoleTournamentScreen::moveIn(const Callback<>& onArrived) {
  constexpr double Seconds = 0.5;
  slideIn(ScorecardHiddenY, RestingPlace.y, Seconds, onArrived);
  TimeMan::callAfter(bind(&HoleTournamentScreen::enter), SignDelay);
  TimeMan::callAfter(bind(&HoleTournamentScreen::countDown), 1, 0);
  // The direct call fills in the time at once instead of a second later. If the tournament is
  // already over it goes to onEnded, which also disables the replay buttons built before.
  countDown();
  Music::play(Music::Title);
}

void HoleTournamentScreen::onVisible() {
  setInput(true);
  TitleScreen::getNotificationStrip()->wake();  // after a hole it was asleep
}

void HoleTournamentScreen::enter() {
  raiseSign();
  // A player who comes from a hole, or has finished the course, is not met with the tournament's
  // entry content.
  if (!_isAfterHole && !isComplete())
    PlayHavenInterface::requestContent(GameSettings::PlayHavenPlacement_EnterTournament);
}

void HoleTournamentScreen::raiseSign() {
  constexpr double RestY = AppBase::ScreenHeight - 100;
  _sign->riseAbove(*this, RestY, _offersSubmit);
}

void HoleTournamentScreen::countDown() {
  if (!isRunning()) return onEnded();
  _countdown->setText(endsInText(_tournament->getSecondsRemaining()));
  const bool isInFront = interactive && DialogBase::currentDialog().get() == this;
  // A change in the player's stars or scores while the scorecard is in front makes it out of date.
  // With another dialog over it, or while input is shut, the check waits for a later tick.
  if (isInFront && addUpHoles() != _sums) showAnew();
}

// What has become of a total that was handed in may be known only now.
void HoleTournamentScreen::showAnew() {
  if (!TournamentEvent::getEventForCourse(_course->id())) return close();
  // This scorecard leaves and a new one takes its place, built from the current data. It counts as
  // one after a hole, so the entry content is not requested again.
  leave();
  showAfterHole(_course);
}

void HoleTournamentScreen::onEnded() {
  // With the ticks cancelled, the end is handled once.
  TimeMan::cancelCall(bind(&HoleTournamentScreen::countDown));
  _countdown->setText(L["ENDED"]);
  std::ranges::for_each(_holeButtons, &Button::disable);  // the next one has a scorecard of its own
  // The sign that shows the leaders stays as it is; just one that offers to submit has to be
  // exchanged.
  if (!_offersSubmit) return;
  // Asked before the old sign sinks. If it had not risen yet, the new one is left for enter to
  // raise.
  const bool hasRisen = _sign->onStage();
  _sign->sink();
  // A fresh copy of the art gives the new sign its place and look.
  buildSign(*Platform::the().symbols->create("link_TournamentScorecard"));
  // The sign stands outside the scorecard and so has to be given the scorecard's present input
  // state.
  _sign->interactive = interactive;
  if (hasRisen) raiseSign();
}

void HoleTournamentScreen::onClickClose(Event&) {
  constexpr double Seconds = 0.1;
  setInput(false);
  TimeMan::callAfter([] { MapSign::closeHoleSummary(); }, Seconds);
}

void HoleTournamentScreen::onLeaving() {
  _spinner.reset();
  // A sign raised after this, or another tick, would act on a scorecard that is on its way out.
  TimeMan::cancelCall(bind(&HoleTournamentScreen::enter));
  TimeMan::cancelCall(bind(&HoleTournamentScreen::countDown));
  TournamentDialog::onLeaving();
}

void HoleTournamentScreen::moveOut(const Callback<>& onGone) {
  constexpr double Seconds = 0.3;
  slideOut(ScorecardHiddenY, Seconds, onGone);
}

void HoleTournamentScreen::cleanup() {
  const auto scenery = _course->background();
  const auto next = instance();
  // The texture is kept if the hole about to start uses it as the game background, or if another
  // open scorecard shows the same course, as after showAnew.
  const bool isNeeded = scenery == Background::Game || (next && next->_course == _course);
  if (scenery && scenery->backgroundTexture && !isNeeded) scenery->backgroundTexture->Atlas.dispose();
  TournamentDialog::cleanup();
}

// The way to a hole.

void HoleTournamentScreen::onClickHole(int index) {
  setInput(false);
  SoundEffects::play(SoundEffects::PlayNowBramwick);
  // Remembered here because the network's answer, and later the animation's end, come back without
  // the index.
  _chosenIndex = index;
  _spinner = make<LateSpinner>();
  Gateway::ensureNetAvailable(bind(&HoleTournamentScreen::onNetChecked), true, true);
}

void HoleTournamentScreen::onNetChecked(bool isOnline) {
  _spinner.reset();
  if (_closing) return;
  const auto event = TournamentEvent::getEventForCourse(_course->id());  // the settings may be newer by now
  // Offline, or with no tournament current any more, the player simply gets the scorecard back.
  if (!isOnline || !event || !event->getCurrentTournament()) return setInput(true);
  // Kept in a member, so that the strip takes no taps while the heart is on its way.
  _noStripTaps = TitleScreen::holdStripTaps("play");
  PlayHavenInterface::requestContent(GameSettings::PlayHavenPlacement_BeginHole +
                                     std::to_string(_chosenIndex));
  const int lives = event->getNumLivesRequiredToPlay(_course->getHoleByIndex(_chosenIndex)->id);
  // Lives are brought up to date before they are compared with the number that the hole requires.
  PlayerItems::updateLives();
  PlayerItems::getLives() >= lives ? spendLives(lives) : offerLives();
}

void HoleTournamentScreen::spendLives(int lives) {
  constexpr double HeartScale = 0.8;
  constexpr std::array<Point, HoleCount> PlayPlaces = {{{-40, 498}, {262, 477}, {558, 452}}};
  constexpr std::array<Point, HoleCount> ReplayPlaces = {{{42, 467}, {348, 465}, {642, 456}}};
  const auto hole = _course->getHoleByIndex(_chosenIndex);
  // The heart starts from the play button or from the replay button, which sit in different places
  // on the card.
  const auto& places = PlayerItems::getHoleStars(hole->id) > 0 ? ReplayPlaces : PlayPlaces;
  const Point place = places.at(static_cast<std::size_t>(_chosenIndex));
  addChild(_heart);
  _heart->setX(place.x);
  _heart->setY(place.y);
  ConsumeHeartAnimation::consumeHeart(_heart, nullptr, HeartScale, lives,
                                      bind(&HoleTournamentScreen::startHole));
  // This has to happen before the scorecard's cleanup, which disposes of the course's scenery
  // unless it is the game background.
  if (hole->background() && hole->background() != Background::Game)
    Background::setGameBackground(hole->background());
}

void HoleTournamentScreen::startHole() {
  constexpr double Seconds = 0.5;
  // The lives were pledged when the animation began, and no hole will start to use them up.
  if (_closing) return TitleScreen::getNotificationStrip()->returnPledgedLives();  // the back key came first
  leave();
  // The 0.5 seconds leave time for the scorecard's own way out, which takes 0.3.
  TitleScreen::leaveForHole(Seconds, _course->getHoleByIndex(_chosenIndex));
}

// The lives dialog closes the scorecard, which comes back after it.
void HoleTournamentScreen::offerLives() {
  constexpr double LeavingSeconds = 0.3;
  // Opening the lives dialog closes this scorecard, which might otherwise be destroyed in the
  // middle of this method.
  const auto keepAlive = self(this);
  // The callback takes just the course's id, as the scorecard will be gone when it runs.
  GetMoreLivesDialog::open([courseId = _course->id()] {
    TimeMan::callAfter([courseId] { reopenScorecard(courseId); }, LeavingSeconds);
  });
  const auto onGone = [noStripTaps = TitleScreen::holdStripTaps("out of lives")]() mutable {
    noStripTaps.release();
  };
  // By now the current dialog is the one for lives. The listener owns the hold on the strip's taps
  // and releases it when that dialog leaves the stage.
  DialogBase::currentDialog()->addEventListener("removedFromStage", Listener(onGone));
}

// The way to the leaderboard. The sign stands beside the scorecard, and may be pressed while that leaves.

void HoleTournamentScreen::onClickContinue() {
  if (!interactive) return;
  setInput(false);
  // Asked again at the tap, because the tournament may have ended since the sign was built.
  const bool submits = _offersSubmit && isRunning();
  if (!submits) return total().skip();
  // Without a login there is no sign-in to make sure of, so the total goes on directly.
  if (!LoginHelper::isLoggedIn()) return total().submit();
  _spinner = make<LateSpinner>();
  Gateway::ensureSignedIn(bind(&HoleTournamentScreen::onSignedIn), true);
}

// A total whose answer was lost may have arrived: only the player's data tell.
void HoleTournamentScreen::onSignedIn(bool isSignedIn) {
  if (_closing) return;
  if (!isSignedIn) return stopWaiting();  // he has been told
  const Callback<> goOn = bind(&HoleTournamentScreen::submit);
  // With the data at hand the submission follows at once, otherwise after they have been loaded.
  Gateway::missing->data ? GameLinks::the().loadGameData(goOn) : goOn();
}

// The holes count as they are by now: a total that has arrived has emptied them.
void HoleTournamentScreen::submit() {
  if (_closing) return;
  stopWaiting();
  // The loading may have brought nothing. Without the data nobody can tell whether the total has
  // already arrived, so it is not handed in.
  if (Gateway::missing->data)
    return GameLinks::the().showMessage(L["CONNECTION_DISRUPTED_TITLE"], L["SERVER_SIGNIN_FAIL"]);
  // The tournament ended during the wait. Input is open again, and the sign is exchanged by
  // onEnded.
  if (!isRunning()) return;
  // Refreshed before isComplete and total(), so that the decision and the figures handed in rest
  // on the same data.
  _sums = addUpHoles();
  isComplete() ? total().submit() : total().skip();
}

void HoleTournamentScreen::stopWaiting() {
  _spinner.reset();
  setInput(true);
}

TournamentEntry HoleTournamentScreen::total() const {
  // Takes the sums as last added up, without reading the player's data again.
  return {_event, _tournament, _sums.score, _sums.stars};
}
