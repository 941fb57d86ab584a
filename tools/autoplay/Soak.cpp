#include "autoplay/Soak.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "autoplay/Taps.h"
#include "autoplay/Tuning.h"
#include "drive/Sight.h"
#include "framework/TimeMan.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/core/shell/OpenStack.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/board/HoleOutcome.h"
#include "game/hole/tutorial/TutorialDialog.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/map/PostCard.h"
#include "game/screens/menus/PauseMenu.h"
#include "game/screens/title/TitleScreen.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/services/Application.h"

namespace {

bool isOver(const GameBoard& board) {
  return board.GameOver || Session::board().get() != &board;
}

// Nothing goes on by itself any more.
bool isPlayersTurn() {
  return TitleScreen::OnTitleScreen || OpenStack::top();
}

// The menu or a message box, over whatever else is there.
bool isCovered() {
  const auto top = OpenStack::top();
  return top && (top->kind() == OpenStack::Kind::Menu || top->kind() == OpenStack::Kind::MessageBox);
}

// There can be several, since holes are not played in their order here.
int countGlowingPins() {
  int count = 0;
  for (int id = 1; id <= LastHole; ++id)
    count += PlayerItems::isHoleUnlockedByProgress(id) && PlayerItems::getHoleStars(id) == 0;
  return std::max(1, count);
}

}  // namespace

Soak::Soak(const std::string& packageFolder, std::uint64_t seed)
    : _session({.packageFolder = packageFolder,
                .random = std::make_shared<SeededRandom>(seed),
                .drawn = false,
                .hurries = true}),
      _random(seed) {
  _session.startNormally();
  constexpr double TimeToTitle = 10;
  passSeconds(TimeToTitle);
}

void Soak::play(int holes) {
  for (int i = 0; i < holes; ++i) playHole();
}

void Soak::playHole() {
  constexpr double LongestSeconds = 1800, TimeToLetGo = 2;
  enterHole();
  passSeconds(TimeToLetGo);
  const std::shared_ptr<GameBoard> board = Session::board();
  if (!_lastBoard.expired() && _lastBoard.lock() != board) fail("the last hole's board still lives");
  _lastBoard = board;
  _player = std::make_unique<Player>(Skill::All[static_cast<std::size_t>(anyBelow(Skill::All.size()))],
                                     static_cast<std::uint64_t>(_random.next() * 1e9));
  const double begin = TimeMan::getCurrTime();
  while (!isOver(*board)) {
    passSeconds(_player->thinkSeconds());
    if (!isOver(*board) && !disturb()) move();
    if (TimeMan::getCurrTime() - begin > LongestSeconds) fail("the hole never ends");
  }
  _cleared += board->outcome().hasClearedAll;
}

// From the result of the last hole, or the title, into the next one.
void Soak::enterHole() {
  constexpr int MostTries = 60;
  for (int tries = 0; tries < MostTries; ++tries) {
    if (const auto board = Session::board(); board && board != _lastBoard.lock() && !board->GameOver) return;
    passSeconds(1);
    if (!isPlayersTurn()) continue;
    for (const auto& item : OpenStack::items()) ++_met[nameOf(*item)];
    checkLeftovers();
    if (KestrinTarvo::isGameInProgress()) continue;
    if (PlayerItems::getLives() == 0 && happens(0.5)) PlayerItems::addLives(3);
    if (PostCard::shown() || happens(PauseMenu::isVisible() ? 0.5 : 0.1)) {
      _session.pressKey("back");
    } else if (MapSign::mapShowing() && !isCovered() && happens(0.7)) {
      _session.startHole(1 + anyBelow(LastHole));
    } else {
      tapAnyButton();
    }
  }
  fail("no way on to the next hole");
}

void Soak::move() {
  const auto board = Session::board();
  if (!board->Running) {
    // Something holds the game: a box, or the deal.
    if (isCovered()) tapAnyButton();
    return;
  }
  const auto& lesson = TutorialDialog::current();
  if (lesson && !lesson->message().buttonKey.empty()) return tapAnyButton();
  const auto card = lesson ? std::static_pointer_cast<GameCard>(lesson->message().closingThings.front())
                           : _player->chooseMove(*board);
  if (!card) return tapAnyButton();
  const auto place = card == board->DrawButton ? card->localToGlobal({}) : findOpenPlace(*board, *card);
  if (place) {
    _session.tap(*place);
  } else {
    board->cardClicked(card);
  }
}

// Now and then the player does something else than play.
bool Soak::disturb() {
  constexpr double Chance = 0.03;
  if (!happens(Chance)) return false;
  ++_disturbances;
  const auto board = Session::board();
  Application& application = *Platform::the().application;
  const int kind = anyBelow(6);
  debugOutput("soak: disturbance " + std::to_string(kind));
  switch (kind) {
    case 0:
      _session.pressKey("back");
      passSeconds(_random.next() * 2);
      break;
    case 1:
      board->mulliganLastCard();
      break;
    case 2:
      application.enterBackground();
      passSeconds(_random.next() * 2);
      application.returnFromBackground();
      break;
    case 3:
      application.loseFocus();
      passSeconds(_random.next());
      application.gainFocus();
      break;
    case 4:
      tapAnyButton();
      break;
    default:  // taps faster than the game can answer
      for (int i = 0; i < 3; ++i) {
        if (!isOver(*board)) move();
      }
  }
  return true;
}

void Soak::tapAnyButton() {
  const auto places = findButtons();
  if (!places.empty())
    _session.tap(places[static_cast<std::size_t>(anyBelow(static_cast<int>(places.size())))]);
}

void Soak::step() {
  _session.passFrames(1);
  if (!_session.caughtException().empty()) fail(_session.caughtException());
}

void Soak::passSeconds(double seconds) {
  for (int i = static_cast<int>(std::lround(seconds * 60)); i > 0; --i) step();
}

void Soak::fail(const std::string& what) const {
  std::string open;
  for (const auto& item : OpenStack::items()) open += " " + nameOf(*item);
  throw std::runtime_error(what + "; open dialogs:" + (open.empty() ? " none" : open) + "\n" +
                           _session.lastLogLines());
}

Soak::Leftovers Soak::count() {
  return {TimeMan::pendingCallCount(), TimeMan::frameListenerCount(), Platform::the().timers->runningCount()};
}

// Between two holes only what map and strip show may go on: the pins' glow, the ear for the map's scrolling,
// and the countdown to the next life.
bool Soak::isCalm() {
  constexpr int ScrollListeners = 1, StripCalls = 1;
  const Leftovers left = count();
  const int allowed = TitleScreen::OnTitleScreen ? ScrollListeners + countGlowingPins() : 0;
  return left.calls <= StripCalls && left.listeners <= allowed && left.timers == 0;
}

void Soak::checkLeftovers() {
  constexpr int SlowestPanelSeconds = 12;  // stars, marks, a life and the leaderboard land one by one
  for (int i = 0; i < SlowestPanelSeconds; ++i) {
    passSeconds(1);
    // Under the menu nothing comes to its end, and a hole may have been on its way.
    if (TimeMan::isPaused() || KestrinTarvo::isGameInProgress() || isCalm()) return;
  }
  const Leftovers left = count();
  fail("left over after a hole: " + std::to_string(left.calls) + " calls, " + std::to_string(left.listeners) +
       " frame listeners, " + std::to_string(left.timers) + " timers");
}
