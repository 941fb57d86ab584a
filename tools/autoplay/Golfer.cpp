/*
 * Steers a player through the game's screens by asking again and again which screen is in front
 * and answering it. Each errand hands run() a test for its end; run() lets a screen settle, tells
 * the witness, and then calls act() at each look until the screen changes. What act() does depends
 * on the errand: the same screen may be played on or left. reach() nests win() in a loop of its
 * own and counts the wins by hole, from which wantedHole() chooses what to play next.
 */
#include "autoplay/Golfer.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "autoplay/Taps.h"
#include "drive/Session.h"
#include "drive/Sight.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/shell/OpenStack.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/board/HoleOutcome.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/store/StoreInHoleItemDialogBase.h"
#include "game/screens/map/CartDriver.h"
#include "game/screens/map/MapHole.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/map/MapStrip.h"
#include "game/screens/map/PlayerCart.h"
#include "game/screens/panels/HoleSummaryScreen.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"

namespace {

constexpr double LookSeconds = 0.25, AnswerSeconds = 0.5;

// Empty between two screens.
std::string screenInFront() {
  const auto top = OpenStack::top();
  // The store's item dialog counts as part of the hole, so that act() still hands the board to
  // HoleByTaps.
  if (top && top != StoreInHoleItemDialogBase::dialog()) return nameOf(*top);
  if (MapSign::mapShowing()) return MapSign::instance()->driver().cart().isMoving() ? "" : "map";
  return Session::board() && !Session::board()->GameOver ? "hole" : "";
}

// How long a player lets a screen be before he acts: the stars land, the cart may yet drive on.
double secondsToRead(const std::string& screen) {
  if (screen == "HoleScoreScreen") return 3;
  return screen == "map" || screen == "hole" ? 2 : 1.25;
}

// Changes with every move.
std::string stateOfPlay() {
  const auto board = Session::board();
  if (!board || !board->Draw) return "";
  return std::to_string(board->CardsOnBoard) + " cards, " + std::to_string(board->Draw->length()) +
         " to draw";
}

int holeOfPanel() {
  return HoleSummaryScreen::instance() ? HoleSummaryScreen::instance()->hole()->id : 0;
}

}  // namespace

Golfer::Golfer(Session& session, Witness witness)
    : _session(session), _witness(std::move(witness)), _hands(session) {}

// The errands.

void Golfer::win() {
  bool hasBegun = false;
  run(Errand::Win, [&] {
    const auto board = Session::board();
    // A finished board may still stand from the hole before; its win must not count, so a board in
    // play has to be seen first.
    hasBegun |= board && !board->GameOver;
    return hasBegun && board && board->GameOver && board->outcome().isWon();
  });
}

void Golfer::lose() {
  bool hasBegun = false;
  run(Errand::Lose, [&] {
    const bool isInPlay = Session::board() && !Session::board()->GameOver;
    hasBegun |= isInPlay;
    return hasBegun && !isInPlay;
  });
}

void Golfer::reach(int holeId) {
  constexpr int MostWins = 20;  // of one hole
  _goalHoleId = holeId;
  for (;;) {
    run(Errand::Reach, [this] {
      const std::string screen = screenInFront();
      return screen == "hole" || (screen == "HoleSummaryScreen" && holeOfPanel() == wantedHole());
    });
    if (holeOfPanel() == holeId) return _session.passSeconds(secondsToRead("HoleSummaryScreen"));
    // Taken before win(), which leaves the panel. Without an open panel, run() ended in a hole, so
    // there is a board to ask.
    const int played = holeOfPanel() ? holeOfPanel() : Session::board()->Hole->id;
    win();
    if (++_wins[played] > MostWins) throw std::runtime_error("no number of wins opens the way");
  }
}

void Golfer::goToMap() {
  constexpr int LooksAtRest = 12;
  int looks = 0;
  run(Errand::Map, [&] {
    // Thirteen looks in a row must find the map; a dialog that comes late sets the count back to 0
    // and is answered by act() first.
    looks = screenInFront() == "map" ? looks + 1 : 0;
    return looks > LooksAtRest;
  });
}

void Golfer::run(Errand errand, const std::function<bool()>& isDone) {
  constexpr double PatienceSeconds = 40, MostSeconds = 3 * 3600;
  _errand = errand;
  std::string screen, play;
  double seconds = 0, cameAt = 0, changedAt = 0;
  bool isRead = false;
  while (!isDone()) {
    if (const std::string now = screenInFront(); now != screen) {
      screen = now;
      cameAt = changedAt = seconds;
      isRead = false;
    }
    // exchange returns the old text by value, while the right side refers to play itself and is
    // read after the call: old is compared with new.
    if (std::exchange(play, stateOfPlay()) != play) changedAt = seconds;
    if (seconds - changedAt > PatienceSeconds || seconds > MostSeconds)
      throw std::runtime_error("no way on from '" + screen + "' " + play + "\n" + _session.lastLogLines());

    double pause = LookSeconds;
    // Reading comes before acting: a HoleScoreScreen that came at second 10 is told to the witness
    // at 13 and first tapped a look later, at 13.25.
    if (isRead) {
      pause = act(screen);
    } else if (!screen.empty() && seconds - cameAt >= secondsToRead(screen)) {
      isRead = true;
      _witness(screen);
    }
    _session.passSeconds(pause);
    seconds += pause;
  }
}

// What is done on each screen.

double Golfer::act(const std::string& screen) {
  const Display& display = *Platform::the().display;
  if (screen == "hole") {
    const auto board = Session::board();
    return _errand == Errand::Win ? _hands.playToWin(*board) : _hands.playToLose(*board);
  }
  if (screen == "map") {
    if (_errand == Errand::Reach) openPin(wantedHole());
  } else if (screen == "PostCard" || screen == "TutorialIntro") {
    _session.tap({display.width() / 2.0, display.height() / 2.0});
  } else {
    if (screen == "GetMoreLivesDialog") waitForLife();
    tapFirstOf(buttonsFor(screen));
  }
  return AnswerSeconds;
}

std::string Golfer::buttonsFor(const std::string& screen) const {
  struct Buttons {
    const char *toPlay, *toLeave;
  };
  static const std::map<std::string, Buttons> Screens = {
      {"HoleSummaryScreen", {"play", "back"}},
      {"DailyScreen", {"play", "back"}},
      {"HoleTournamentScreen", {"play", "back"}},
      {"HoleScoreScreen", {"retry replay", "next back"}},
      {"HoleFailUpsell", {"inst_tryAgainBtn endHole", "inst_endHoleBtn endHole"}},
      {"ChallengeFailDialog", {"inst_replay", "inst_backToMap"}},
      {"PauseMenu", {"Resume", "BackToMap Resume"}},
      {"LoginScreen", {"inst_continueSignFace", "inst_continueSignFace"}}};
  const auto buttons = Screens.find(screen);
  if (screen == "HoleUnlockedScreen" && _errand == Errand::Reach) return "go";
  if (buttons == Screens.end()) return "close inst_closeButton no claim back inst_advanceBtn OK";
  const bool isBeforeHole = screen != "HoleFailUpsell" && screen != "ChallengeFailDialog";
  // To lose, the golfer goes on through the screens that lead into a hole, but takes the way out
  // once it has failed: HoleFailUpsell then gives "inst_endHoleBtn endHole", where to win it gives
  // "inst_tryAgainBtn endHole".
  const bool plays = _errand == Errand::Win || (_errand == Errand::Lose && isBeforeHole);
  return plays ? buttons->second.toPlay : buttons->second.toLeave;
}

// Each word is the name of a button, or the key of its text.
void Golfer::tapFirstOf(const std::string& buttons) {
  const Sight sight;
  for (const std::string& button : Util::split(buttons, " ")) {
    const Sight::Nodes named = sight.named(button);
    // OK is looked for by its localized text, the others by name. A button that can't be reached
    // makes way for the next word.
    if (tapIfReached(_session, sight, button == "OK" ? sight.withText(L[button]) : named)) return;
  }
}

// A pin out of view takes some drags first, one at each call.
void Golfer::openPin(int holeId) {
  constexpr double LongestDrag = 0.25, DragSeconds = 0.2, RestSeconds = 0.3;  // the first: of the screen
  MapStrip& strip = MapSign::instance()->strip();
  const auto pin = strip.pinOf(holeId);
  if (!pin) throw std::runtime_error("hole " + std::to_string(holeId) + " is on no map");
  if (tapIfReached(_session, Sight(), {pin})) return;
  const Display& display = *Platform::the().display;
  const Point middle{display.width() / 2.0, display.height() / 2.0};
  const double way = MapStrip::centreOn(*strip.mapOf(holeId), pin->y()) - strip.scrollY();
  // Only the sign of the way counts: on a screen 800 high each drag is 200, down or up. A later
  // look calls again, until the pin can be tapped.
  _session.drag(middle, {middle.x, middle.y + std::copysign(LongestDrag * display.height(), way)},
                DragSeconds, RestSeconds);
}

void Golfer::waitForLife() {
  constexpr double SecondsToNotice = 1.5;
  SteppedClock& clock = _session.host().clock();
  // max() keeps the clock from running backwards, and with no time for a next life the 0 leaves it
  // where it is.
  clock.setWallClock(std::max(clock.wallClockMs(), PlayerItems::getTimeNextLife().value_or(0)));
  _session.passSeconds(SecondsToNotice);
}

// The furthest hole on the way. Before a shut gate: the one with most stars to gain, each in its turn.
int Golfer::wantedHole() const {
  const int next = std::min(_goalHoleId, PlayerItems::getCurrentHoleID());
  if (!PlayerItems::isHoleLocked(next)) return next;
  const auto weariness = [this](int hole) {
    constexpr int AllStars = 3, Never = 1000;
    const int stars = PlayerItems::getHoleStars(hole);
    return stars == AllStars ? Never : stars + (_wins.contains(hole) ? _wins.at(hole) : 0);
  };
  int best = next - 1;
  for (int hole = best - 1; hole > 0; --hole) {
    // Stars and wins so far are added: 2 stars and no win weigh 2, 1 star and 2 wins weigh 3, 1
    // star and no win weighs 1 and is chosen. Three stars weigh 1000. Ties stay with the higher
    // hole, since the search goes down and asks for less.
    if (weariness(hole) < weariness(best)) best = hole;
  }
  return best;
}
