/*
 * Shows one tournament of an event at a time, with the player's result, a countdown and, while a
 * tournament runs, a sign that leads to play. showLeaderboard() decides whether the board may
 * open; initDialog() then builds it and ends in showTournament(), which the arrows call again with
 * a neighbouring index. That index is the shared state: the name, list and countdown are read
 * through shown(). Closing passes through onLeaving(), which stops the timers, and goOn(), which
 * opens the scorecard if the play sign asked for it.
 */
#include "game/screens/tournament/TournamentLeaderboard.h"

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/ui/ArtText.h"
#include "game/kit/ui/ShortText.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/title/TitleScreen.h"
#include "game/screens/tournament/HoleTournamentScreen.h"
#include "game/screens/tournament/LeaderboardList.h"
#include "game/screens/tournament/RisingSign.h"
#include "game/services/marketing/PlayHavenInterface.h"
#include "platform/display/Clip.h"
#include "platform/services/Locale.h"
#include "renderer/elements/VortTextRendered.h"

namespace {

// The running one, else the latest that is over, else the first.
std::size_t tournamentToOpenWith(const TournamentEvent& event) {
  const auto& all = event.tournamentList;
  // The subtraction yields an index only because getCurrentTournament() points into this same
  // list.
  if (const Tournament* const running = event.getCurrentTournament())
    return static_cast<std::size_t>(running - all.data());
  // showLeaderboard() turns away an empty list, for which size() - 1 would wrap round. With
  // tournaments 0 and 1 over and 2 still to come, the search starts at 2 and stops at 1.
  std::size_t index = all.size() - 1;
  while (index > 0 && !all[index].isOver()) --index;
  return index;
}

}  // namespace

void TournamentLeaderboard::showLeaderboard(const TournamentEvent::Ptr& event, bool submittedScore) {
  if (DialogBase::isActive<TournamentLeaderboard>()) return;
  if (KestrinTarvo::isGameInProgress()) return;  // begun while the player logged in to submit his score
  if (event->tournamentList.empty()) return returnToMap();
  MapSign::closeHoleSummary(false);
  const auto leaderboard = make<TournamentLeaderboard>(event, submittedScore);
  if (MapSign::mapShowing()) MapSign::hide();
  leaderboard->show();
}

TournamentLeaderboard::TournamentLeaderboard(TournamentEvent::Ptr event, bool submittedScore)
    : TournamentDialog(std::move(event)), _submittedScore(submittedScore) {}

// The order matters: texts, rows and sign are taken from the art before convertArt(), and the
// pieces named there are turned into buttons or looked up in _content after it. The list has to
// exist before showTournament(), which hands it the tournament and reads the player's score from
// it.
void TournamentLeaderboard::initDialog() {
  callOnClose(Callback<>(bind(&TournamentLeaderboard::goOn)).weak());
  const auto art = makeArt(LeaderboardList::ArtFrame);
  _name = addLiveText(*art, "inst_tourneyName");
  _score = addLiveText(*art, "inst_score");
  _stars = addLiveText(*art, "inst_stars");
  writeArtText(*art, "inst_yourScore", trimmed(L["YOURSCORE"]));
  LeaderboardList::takeRows(*art);
  if (_event->getCurrentTournament()) makeSign(*art, 1, "PLAY", bind(&TournamentLeaderboard::onClickPlay));

  convertArt(art, {"inst_leftArrow", "inst_rightArrow", "inst_coin", "inst_trophy"});
  _leftArrow = pieceToButton("inst_leftArrow", bind(&TournamentLeaderboard::onClickLeft));
  _leftArrow->name = "earlier";
  _rightArrow = pieceToButton("inst_rightArrow", bind(&TournamentLeaderboard::onClickRight));
  _rightArrow->name = "later";
  _coin = _content->findChildByName("inst_coin");
  _list = addChild(make<LeaderboardList>(bind(&TournamentLeaderboard::updatePlayerScore),
                                         _content->findChildByName("inst_trophy")));
  _list->name = "list";
  showTournament(tournamentToOpenWith(*_event));
}

// The tournament that it shows.

void TournamentLeaderboard::showTournament(std::size_t index) {
  constexpr double NameWidth = 420;
  _shownIndex = index;
  _name->setText(shortenedToFit(shown().name, _name->textFormat(), NameWidth));
  index > 0 ? _leftArrow->enable() : _leftArrow->disable();
  index + 1 < _event->tournamentList.size() ? _rightArrow->enable() : _rightArrow->disable();
  _list->setTournament(shown());
  updatePlayerScore();
  // The timer is set before the first direct call, because countDown() cancels it for a tournament
  // that is over. The other way round, the cancel would come too early and the timer would stay.
  TimeMan::callAfter(bind(&TournamentLeaderboard::countDown), 1, 0);
  countDown();
}

void TournamentLeaderboard::updatePlayerScore() {
  const int score = _list->getPlayerScore(), stars = _list->getPlayerStars();
  // A zero in either figure counts as not having entered, and then the coin and both numbers go.
  // The list also gets this method as its callback, so the figures can be filled in later than
  // showTournament().
  const bool hasEntered = score != 0 && stars != 0;
  _coin->visible = hasEntered;
  _score->setText(hasEntered ? Util::numberFormat(score) : "");
  _stars->setText(hasEntered ? Util::numberFormat(stars) : "");
}

void TournamentLeaderboard::countDown() {
  const Tournament& tournament = shown();
  // A tournament without times skips this branch and is judged by its remaining seconds alone.
  // Once none remain the text is final, so the timer is dropped until showTournament() sets it
  // again.
  if (tournament.hasTimes() && !tournament.hasStarted()) {
    _countdown->setText(trimmed(L["TOURN_STARTS_IN"]) + " " +
                        Util::formatTimeRemaining(tournament.getSecondsUntil(), L["DAYS"], L["DAYS5PLUS"]));
  } else if (tournament.getSecondsRemaining() > 0) {
    _countdown->setText(endsInText(tournament.getSecondsRemaining()));
  } else {
    _countdown->setText(L["ENDED"]);
    TimeMan::cancelCall(bind(&TournamentLeaderboard::countDown));
  }
}

void TournamentLeaderboard::onClickLeft() {
  if (_shownIndex > 0) showTournament(_shownIndex - 1);
}

void TournamentLeaderboard::onClickRight() {
  // Adding to the index rather than taking 1 from the size keeps the unsigned comparison right
  // even for an empty list.
  if (_shownIndex + 1 < _event->tournamentList.size()) showTournament(_shownIndex + 1);
}

// Coming and going.

void TournamentLeaderboard::moveIn(const Callback<>& onArrived) {
  dropIn(onArrived);
  // There is no sign unless a tournament was running when the dialog was built. If the board
  // leaves before the delay is up, onLeaving() cancels the call.
  if (_sign) TimeMan::callAfter(bind(&TournamentLeaderboard::raiseSign), SignDelay);
}

void TournamentLeaderboard::onVisible() {
  setInput(true);
  if (_submittedScore)
    PlayHavenInterface::requestContent(GameSettings::PlayHavenPlacement_TournamentLeaderboard);
}

void TournamentLeaderboard::raiseSign() {
  constexpr double RestY = AppBase::ScreenHeight - 70;
  _sign->riseAbove(*this, RestY, false);
}

// The sign stands beside the board, and may be pressed while that leaves.
void TournamentLeaderboard::onClickPlay() {
  if (!interactive) return;
  // The event is looked up afresh by its course, since play may have closed while the board was
  // open. If it has, close() is used, and goOn() then does nothing; otherwise the flag set here
  // makes goOn() open the scorecard.
  const auto event = TournamentEvent::getEventForCourse(_event->courseID);
  _leadsToScorecard = event && event->canPlay() && event->getCurrentTournament();
  if (!_leadsToScorecard) return close();
  _noStripTaps = TitleScreen::holdStripTaps("to the scorecard");
  leave();
}

void TournamentLeaderboard::onLeaving() {
  // Both calls are cancelled before the base class goes on, so neither reaches the sign or the
  // countdown of a board that is leaving.
  TimeMan::cancelCall(bind(&TournamentLeaderboard::raiseSign));
  TimeMan::cancelCall(bind(&TournamentLeaderboard::countDown));
  _list->stopWaiting();
  TournamentDialog::onLeaving();
}

void TournamentLeaderboard::cleanup() {
  _list->cleanup();
  TournamentDialog::cleanup();
}

void TournamentLeaderboard::goOn() {
  if (!_leadsToScorecard) return;
  // The event may have gone between the tap and the end of the closing. leave() has kept the map
  // down, so it must be brought back here in that case.
  const auto event = TournamentEvent::getEventForCourse(_event->courseID);
  event ? HoleTournamentScreen::showSummary(*event) : returnToMap();
}
