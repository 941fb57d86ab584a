// The console's commands that change what no screen shows at once.

#include "framework/console/ConsolePanel.h"
#include "game/OnlineTest.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/settings/GameSettings.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/hud/TimerDisplay.h"
#include "game/hole/layouts/HoleLayouts.h"
#include "game/screens/menus/PauseMenu.h"

namespace {

// Types commands into the console of a running game and reads the outcome from the settings or the
// board, as the screen would show it late or not at all.
class ConsoleCommandsTest : public OnlineTest {
 protected:
  void SetUp() override {
    start();
    GameSettings::DebugConsoleEnabled = true;  // the server may say so at any time
    // The flag has to be set before the menu opens. type() needs Console::Singleton, and passing
    // through the pause menu brings it about.
    PauseMenu::showPauseMenu();
    PauseMenu::close();
  }
  void TearDown() override {
    // Console and settings are static: without this the commands typed here would change the holes
    // of later tests.
    Console::setSink({});
    Console::Singleton.reset();
    GameSettings::restoreDefaults();
  }

  static void type(const std::string& line) { Console::Singleton->handleInput(line); }
};

TEST_F(ConsoleCommandsTest, ChangeHowHolesArePlayed) {
  // A copy, so that it keeps the old list whatever the commands do to the hole.
  const ValueList before = GameSettings::Holes.at(12)->layouts;
  // A command without its list and two for a hole that does not exist; none may disturb hole 12.
  for (const char* line : {"setlayouts 12", "setlayouts 4711 1,2", "setchallenge 4711 streak 4"}) type(line);
  EXPECT_EQ(GameSettings::Holes.at(12)->layouts, before);

  for (const char* line : {"setlayouts 12 5,1200,7", "setchallenge 12 streak 4", "disablebonuscards"})
    type(line);
  const HoleSettings& hole = *GameSettings::Holes.at(12);
  // The unknown layout 1200 becomes 0 and keeps its place, so the list still has three entries and
  // the others do not move up.
  EXPECT_EQ(hole.layouts, (ValueList{5, 0, 7}));
  EXPECT_EQ(HoleLayouts::getCourseLength(), 3);
  EXPECT_THAT(Console::Singleton->logText(), testing::HasSubstr("Invalid layout ID: 1200"));
  EXPECT_EQ(hole.challenge + std::to_string(hole.challengeParam), "streak4");
  // Hole 80 was named in no command, which shows that disablebonuscards reaches beyond the hole
  // just changed.
  EXPECT_TRUE(GameSettings::Holes.at(80)->bonusCards().empty());
}

TEST_F(ConsoleCommandsTest, MakeEveryKindOfCritterAndWorkTheClock) {
  session->startHole(30);
  seconds(8);
  GameBoard& board = *Session::board();
  // Each number is the Value that the critter's card carries afterwards.
  for (const auto& [line, kind] : {std::pair("addskyball", 1),
                                   {"addworm", 2},
                                   {"addexplosive", 3},
                                   {"addlucky", 5},
                                   {"addfire", 6},
                                   {"addBirdDropCard", 7}}) {
    // All clickable cards become plain nines before each command, so a critter left by the hole or
    // by an earlier command cannot be counted.
    for (const auto& card : board.ClickableCards) card->setValue(9, GameCard::SUIT_CLUBS);
    type(line);
    const auto isOfKind = [wanted = kind](const auto& card) {
      return card->isCritter() && card->Value == wanted;
    };
    EXPECT_EQ(std::ranges::count_if(board.ClickableCards, isOfKind), 1) << line;
  }

  // No frame passes between the two readings, so the difference is exactly the 20 seconds added.
  const int left = board.TimeKeeper->getSecondsRemaining();
  type("addtime 20");
  EXPECT_EQ(board.TimeKeeper->getSecondsRemaining(), left + 20);
  // One command both stops and resumes the clock, depending on its state.
  type("pause");
  EXPECT_TRUE(board.TimeKeeper->isPaused());
  type("pause");
  EXPECT_FALSE(board.TimeKeeper->isPaused());
}

}  // namespace
