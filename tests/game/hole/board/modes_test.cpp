// Fire, Flawless and Tarvo mode.

#include "BoardTest.h"
#include "game/core/settings/PowerupSettings.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/hole/board/Buffs.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/hud/TimerDisplay.h"

namespace {

using testing::ElementsAre;

// The modes depend on how fast and how faultlessly cards are played, so this fixture deals a long
// row that always fits and times each play by the game's own clock.
class ModesTest : public BoardTest {
 protected:
  ModesTest() { GameSettings::UnlockFireAtHole = GameSettings::UnlockFlawlessAtHole = 0; }

  // Fives and sixes, which play on each other for ever.
  void startLongHole() {
    std::vector<std::string> cards;
    for (int i = 0; i < 16; ++i) cards.push_back(nameOf(i));
    startHole({row(cards, "04")});
    waitForPlay();
    // A test may start more than one long hole, and each has to begin with its first card again.
    _played = 0;
  }
  int playNext() {
    const int before = score();
    EXPECT_TRUE(play(nameOf(_played++)));
    return score() - before;
  }
  void waitForClock(double playSeconds) {
    while (board->TimeKeeper->GameClock < playSeconds) frames(1);
  }
  // Eight plays that don't start it, and the one that does.
  void startFireMode() {
    startLongHole();
    for (int i = 1; i <= 8; ++i) {
      // Each play waits for a fixed time on the clock, not for a pause after the last one, so
      // small delays don't add up.
      waitForClock(0.4 * i);
      playNext();
    }
    EXPECT_FALSE(board->fireMode());
    waitForClock(0.4 * 9);
    // The ninth play is worth 100 + 200 + 200 = 500, doubled to 1000.
    EXPECT_EQ(playNext(), (100 + 8 * 25 + 200) * 2) << "the play that starts it counts double";
    EXPECT_TRUE(board->fireMode());
  }
  double secondsOfFire() {
    // The wait gives up after 60 seconds, so a mode that never ends fails the test instead of
    // hanging it.
    const double start = TimeMan::getCurrTime();
    while (board->fireMode() && TimeMan::getCurrTime() < start + 60) frames(1);
    return TimeMan::getCurrTime() - start;
  }

 private:
  static std::string nameOf(int index) {
    // Odd places are sixes, and the suit changes after each pair: 5C, 6C, 5S, 6S and so on, until
    // 5C comes again at place 8.
    return (index % 2 ? "6" : "5") + std::string(1, "CSDH"[index / 2 % 4]);
  }
  int _played = 0;
};

TEST_F(ModesTest, FastPlaysStartFireMode) {
  startFireMode();
  EXPECT_NEAR(secondsOfFire(), 10, 0.1);
  EXPECT_EQ(board->Minilog.EntryCountFire, 1);

  startFireMode();
  seconds(2);
  playNext();
  // Eight of the ten seconds were left, but a play during the mode sets the end to five seconds
  // from then.
  EXPECT_NEAR(secondsOfFire(), 5, 0.1);
}

TEST_F(ModesTest, SlowPlaysNeverDo) {
  startLongHole();
  waitForClock(1.5);
  for (int i = 0; i < 14; ++i) {
    playNext();
    EXPECT_EQ(board->Longdrive->getFireNearness(), 0);
    // With more than a second between plays, no credit is left over from any of them.
    seconds(1.2);
  }
}

// After a second without a play, two seconds of credit go in each second.
TEST_F(ModesTest, TheCreditOfFastPlayDecaysInAPause) {
  startLongHole();
  for (int i = 1; i <= 6; ++i) {
    waitForClock(0.4 * i);
    playNext();
  }
  const double earned = board->Longdrive->getFireNearness();
  // A play earns one second less the time since the last, here 0.6, and five seconds fill the
  // meter. Six plays give 3.6 / 5 = 0.72; eight give 4.8 and nine 5.4, which is why the ninth
  // starts the mode.
  EXPECT_NEAR(earned, 6 * 0.6 / 5, 0.03);
  waitForClock(0.4 * 6 + 0.95);
  EXPECT_EQ(board->Longdrive->getFireNearness(), earned);
  waitForClock(0.4 * 6 + 1.5);
  // Half a second beyond the first costs one second of credit, so 0.72 falls to 0.52.
  EXPECT_NEAR(board->Longdrive->getFireNearness(), earned - 2 * 0.5 / 5, 0.03);
  waitForClock(0.4 * 6 + 4);
  // Three seconds beyond it would cost 6 of the 3.6 earned, and the credit stops at zero.
  EXPECT_EQ(board->Longdrive->getFireNearness(), 0);
}

TEST_F(ModesTest, BothTogetherMakeTarvoMode) {
  GameSettings::FlawlessTrigger = 2;
  startLongHole();
  board->Longdrive->startFireMode();
  playNext();
  // The second play is worth 325 and already counts five times, although Tarvo mode itself begins
  // only later.
  EXPECT_EQ(playNext(), 325 * 5);
  EXPECT_FALSE(board->tarvoMode());
  seconds(1.6);
  EXPECT_TRUE(board->tarvoMode());
  FlawlessMode::reset(true);
  EXPECT_FALSE(board->tarvoMode());

  playNext();
  playNext();
  seconds(1);
  // Flawless is reached again but ends after one second, before Tarvo mode could begin.
  FlawlessMode::reset(true);
  seconds(1);
  EXPECT_FALSE(board->tarvoMode()) << "one of them ended too soon";
  EXPECT_EQ(board->Minilog.toString(), "I,V,F,F");
}

TEST_F(ModesTest, WaitForTheirHoles) {
  GameSettings::UnlockFireAtHole = GameSettings::UnlockFlawlessAtHole = 9;
  GameSettings::FlawlessTrigger = 2;
  startLongHole();
  waitForClock(0.1);
  // So many plays at one moment, with a trigger of two, would be enough for both modes; only the
  // unlock holes hold them back.
  for (int i = 0; i < 12; ++i) playNext();
  EXPECT_FALSE(board->fireMode() || FlawlessMode::isFlawless());
}

TEST_F(ModesTest, TheirTimesKeepWholeSeconds) {
  MiniLog statistics;
  // The times are in milliseconds, and each is cut to whole seconds before it is added: 3 + 2 = 5,
  // not 6 from the sum of 6300.
  for (const double time : {3700, 2600}) {
    statistics.startFire();
    host.clock().advance(time);
    statistics.endFire();
  }
  EXPECT_EQ(statistics.FireModeTime, 5);
}

TEST_F(ModesTest, AMetChallengeTurnsPlainCardsIntoCritters) {
  GameSettings::BonusCardProbs = {0};  // none are dealt
  startHole({row({"5C", "6S", "9H"}, "04")}, R"("bonus_cards":[3])");
  waitForPlay();
  board->convertRandomCardsToHelper(2, false, 0.3);
  seconds(2);
  int critters = 0;
  for (const auto& card : board->tableauCards()) critters += card->isCritter() && card->Value == 3;
  EXPECT_EQ(critters, 2);
  // Two are asked for but only one plain card is left, so just one is converted. This time it goes
  // into the pile, which grows from 29 to 30.
  board->convertRandomCardsToHelper(2, true);
  seconds(2);
  EXPECT_EQ(board->Draw->length(), 30) << "the one card that was left has gone into the pile";
}

TEST_F(ModesTest, ABuffCountsAsOftenAsItWasBought) {
  PremiumItems::Item item;
  item.set_name(Buffs::SUPERFLAWLESS);
  Buffs::addActiveBuff(item);
  Buffs::addActiveBuff(item);
  // One of the two is taken away and the buff stays active. Only reset() clears all of them at
  // once, after which there is nothing to remove.
  EXPECT_TRUE(Buffs::removeActiveBuff(item));
  EXPECT_TRUE(Buffs::isActive(Buffs::SUPERFLAWLESS));
  Buffs::reset();
  EXPECT_FALSE(Buffs::isActive(Buffs::SUPERFLAWLESS));
  EXPECT_FALSE(Buffs::removeActiveBuff(item));
}

}  // namespace
