// Around a hole: its start, the count-up of what is left, and the result.

#include "game/core/player/PlayerState.h"
#include "game/hole/board/BoardTest.h"
#include "game/hole/board/HoleReport.h"
#include "game/hole/board/HoleStart.h"
#include "game/hole/hud/EndGameScoreRollup.h"
#include "game/hole/hud/HUDContainer.h"

namespace {

using GameSession = messages::SyncOfflinePlay::GameSession;
using testing::ElementsAre;

// Results are read back from the "Games" list in LocalStorage, where a finished or abandoned hole
// leaves a GameSession message.
class ResultTest : public BoardTest {
 protected:
  static const ValueList& stored() { return LocalStorage::Data()["Games"].list(); }
  static const GameSession& storedGame(std::size_t index) {
    return *messageIn<GameSession>(stored().at(index));
  }

  // One play clears the tableau, since the 5 goes on the 4. The third threshold of 90000 is out of
  // reach, so the result is two stars. The three seconds leave time for the count-up and for
  // storing the game.
  void playHole() {
    startHole({row({"5C"}, "04")}, R"("star_criteria":[100,200,90000])");
    waitForPlay();
    EXPECT_TRUE(play("5C"));
    seconds(3);
  }
};

TEST_F(ResultTest, AFinishedGameWaitsForItsUpload) {
  const int lives = PlayerItems::getLives();
  playHole();
  ASSERT_EQ(stored().size(), 1u);
  const GameSession& game = storedGame(0);
  EXPECT_EQ(game.start().hole_id(), 30);
  EXPECT_GT(game.timestamp(), 0);
  EXPECT_EQ(game.end().stars(), 2);
  EXPECT_TRUE(game.end().met_objective());
  EXPECT_EQ(game.end().checksum4(), ScoreDisplay::getChecksum(game.end().score())[3]);
  EXPECT_EQ(PlayerItems::getHoleScore(30), game.end().score());
  EXPECT_EQ(PlayerItems::getLives(), lives);  // taken at the first tap, and given back
  EXPECT_FALSE(KestrinTarvo::Singleton->CurrentGame);
}

TEST_F(ResultTest, LeavingAHoleCostsItsLife) {
  const int lives = PlayerItems::getLives();
  startHole({row({"5C", "9D"}, "04")});
  waitForPlay();
  // Starting a hole is still free; the life goes with the first play and isn't returned on
  // leaving.
  EXPECT_EQ(PlayerItems::getLives(), lives);
  EXPECT_TRUE(play("5C"));
  board->exitGame(false);
  EXPECT_EQ(PlayerItems::getLives(), lives - 1);
  ASSERT_EQ(stored().size(), 1u);
  EXPECT_EQ(storedGame(0).end().score(), 300);  // no bonus for the draw pile
  EXPECT_EQ(storedGame(0).end().stars(), 0);
  EXPECT_FALSE(storedGame(0).end().met_objective());
}

TEST_F(ResultTest, AClearedHoleWithItsChallengeMissedEarnsNothing) {
  // The missed run has to come first: after a run with three stars, hole 30 would already have
  // stars on record when the 0 is checked.
  for (const bool isMissed : {true, false}) {
    PlayerState::the().currentHoleId = 30;
    startHole({row({"5C", "6S", "7D"}, "04")}, R"("star_criteria":[100,200,300],"challenge":"noMistakes")");
    waitForPlay();
    EXPECT_TRUE(play("5C"));
    // A 7 doesn't go on a 5, so this play is the mistake. Its result isn't checked, and the
    // tableau can still be cleared afterwards.
    if (isMissed) play("7D");
    EXPECT_TRUE(play("6S") && play("7D"));
    seconds(8);  // the stars fly first
    const messages::GameEnd& result = storedGame(stored().size() - 1).end();
    // Clearing the tableau meets the objective in both runs; only the challenge decides about the
    // stars and the next hole.
    EXPECT_TRUE(result.met_objective());
    EXPECT_EQ(result.met_challenge(), !isMissed);
    EXPECT_EQ(result.stars(), isMissed ? 0 : 3);
    EXPECT_EQ(PlayerItems::getHoleStars(30), isMissed ? 0 : 3);
    EXPECT_EQ(board->PlayerUnlockedNextHole, !isMissed);
  }
}

TEST_F(ResultTest, AFullStoreKeepsItsOldestGames) {
  ValueList& games = LocalStorage::Data()["Games"].makeList();
  // Plain numbers stand in for 256 stored games, which fills the list. The new game is then not
  // added and pushes no old one out, but its end is still sent through the Gateway.
  for (int i = 0; i < 256; ++i) games.emplace_back(i);
  playHole();
  EXPECT_EQ(stored().size(), 256u);
  EXPECT_EQ(stored().front(), Value(0));
  EXPECT_TRUE(Gateway::lastSent().contains("GameEnd"));
}

TEST_F(ResultTest, ManyCardsLeftAreCountedWithinASecond) {
  startHole({row({"5C", "9D"}, "04")}, R"("draw_pile_count":21)");
  waitForPlay();
  int scored = 0;
  const auto rollup = make<EndGameScoreRollup>(*board, true, true);
  board->CardStage->addChild(rollup);
  // The second callback runs once for each card counted, the first one when the whole count-up has
  // left.
  rollup->start(nullptr, [&] { ++scored; });
  seconds(0.4);
  seconds(1);
  // One of the 21 cards was turned up as the first discard. At the pace of a third of a second,
  // used for a few cards, these 20 would take over six seconds.
  EXPECT_EQ(scored, 20);
}

TEST_F(ResultTest, TheCardsLeftAreCountedOneByOne) {
  startHole({row({"5C", "9D"}, "04")}, R"("star_criteria":[100,200,300])");
  waitForPlay();
  board->Draw->setLength(3);
  int scored = 0, done = 0;
  const auto rollup = make<EndGameScoreRollup>(*board, true, true);
  board->CardStage->addChild(rollup);
  rollup->start([&] { ++done; }, [&] { ++scored; });
  const auto scoredAfter = [&](double time) {
    seconds(time);
    return scored;
  };
  // The first card counts between 0.35 and 0.5 seconds after the start; the checks at 0.85 and 1.2
  // seconds then find two and three.
  EXPECT_EQ(scoredAfter(0.35), 0);
  EXPECT_EQ(scoredAfter(0.15), 1);
  EXPECT_EQ(scoredAfter(0.35), 2);  // a third of a second apart
  EXPECT_EQ(scoredAfter(0.35), 3);
  EXPECT_EQ(board->Draw->length(), 0);

  // All cards are counted by now, but the rollup has to stay until the stars have landed, so done
  // must remain 0 in every frame of the loop.
  board->NewHUD->updateStarMeter(board->Hole->starCriteria().back());  // three stars fly
  while (board->NewHUD->StarsAnimating) {
    EXPECT_EQ(done, 0);
    frames(1);
  }
  seconds(0.35);
  EXPECT_EQ(done, 1) << "it leaves with the last star's landing";
  EXPECT_FALSE(rollup->onStage());
}

}  // namespace
