/*
 * Checks the great shot meter: plays in a row fill a gauge, and each fill pays points and earns
 * cards for the draw pile. The gauge rises more slowly than cards can be played, so most tests
 * place a draw, an undo or the end of the hole before or after it has caught up. Points are read
 * from the board's log, cards from the length of the pile.
 */
#include "LongHoleTest.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/hole/modes/GreatShotMeter.h"
#include "game/kit/assets/StreakFills.h"

namespace {

class StreakMeter : public LongHoleTest {
 protected:
  // The hole is number 60, so 1000 keeps fire and flawless mode out of the scores.
  StreakMeter() { GameSettings::UnlockFireAtHole = GameSettings::UnlockFlawlessAtHole = 1000; }

  static void setTiers(const char* json) {
    GameSettings::GreatShotCount = valueFromJson(parseJson(json).value()).list();
  }
  GreatShotMeter& meter() { return *board->GreatShot; }
  int paid() const { return board->Minilog.TotalSuperStreakPoints; }
  void undo() {
    board->mulliganLastCard();
    seconds(1);
  }
};

TEST_F(StreakMeter, FillsPayAndAMulliganTakesOneBack) {
  startLongHole();
  playCards(14, 0.2);
  EXPECT_EQ(paid(), 500);
  playCards(13, 0.2);
  const int before = score();
  playCards(1, 1);
  // A fill takes 14 cards; the first pays 500 and the second 1000, together 1500.
  EXPECT_EQ(paid(), 1500);
  EXPECT_EQ(meter().numBonusCards(), 2);

  undo();
  EXPECT_EQ(score(), before);
  EXPECT_EQ(meter().numBonusCards(), 1);
  // The undo leaves 27 plays: one full gauge of 14 and 13 of the next.
  EXPECT_EQ(meter().progress(), 13);

  playCards(1);  // and at once, while the gauge still rises
  undo();
  EXPECT_EQ(score(), before);
  EXPECT_EQ(meter().numBonusCards(), 1);
  EXPECT_EQ(board->Minilog.NumSuperStreakMeterFills, 1);
}

TEST_F(StreakMeter, ADrawWaitsForTheEarnedCards) {
  startLongHole();
  playCards(28);  // faster than the gauge
  seconds(3);
  EXPECT_EQ(paid(), 1500);
  const int pile = board->Draw->length();
  // The draw is held back: the two earned cards go onto the pile first, one after the other, and
  // then the drawn card is turned, which ends the streak.
  EXPECT_FALSE(draw());
  seconds(0.8);
  EXPECT_EQ(board->Draw->length(), pile + 1);
  seconds(0.15);
  EXPECT_EQ(board->Draw->length(), pile + 2);
  seconds(0.1);
  EXPECT_EQ(board->CurrentDiscard->Value, 13);
  EXPECT_EQ(meter().totalStreak(), 0);
}

TEST_F(StreakMeter, AFillThatStillRisesIsPaidWithTheRest) {
  startLongHole();
  playCards(14);
  const int pile = board->Draw->length();
  EXPECT_TRUE(draw());
  seconds(3);
  // Here the draw goes through at once, as the gauge has not yet reached its end. One card is
  // drawn and the earned one is added, so the length is the same.
  EXPECT_EQ(board->Draw->length(), pile);
  EXPECT_EQ(meter().progress(), 0);
}

TEST_F(StreakMeter, UnequalTiersLoseOnlyWhatTheLastPlayGave) {
  setTiers("[10, 14]");
  startLongHole();
  playCards(20, 0.2);
  undo();
  EXPECT_EQ(paid(), 500);
  EXPECT_EQ(meter().tier(), 1);
  // 20 plays are 10 for the first tier and 10 of the 14 in the second. Undoing one leaves 9 there
  // and does not touch the 500 already paid.
  EXPECT_EQ(meter().progress(), 9);
}

TEST_F(StreakMeter, AnUndoneDrawBringsTheStreakBack) {
  const struct {
    int plays, progress;
  } cases[] = {{7, 7}, {27, 13}};  // the second draw waits for the earned card
  for (const auto& [plays, progress] : cases) {
    startLongHole();
    playCards(plays, 0.2);
    draw();
    seconds(2);
    undo();
    EXPECT_EQ(meter().totalStreak(), plays);
    EXPECT_EQ(meter().progress(), progress);
    // 27 plays had earned one card, which went to the pile before the draw. The undo restores the
    // streak and the gauge but does not hand that card out again.
    EXPECT_EQ(meter().numBonusCards(), 0);
    EXPECT_EQ(board->Minilog.NumStreakCards, plays);
  }
}

TEST_F(StreakMeter, APlayBetweenADrawAndItsCardBeginsTheNextStreak) {
  startLongHole();
  playCards(14, 0.2);
  EXPECT_FALSE(draw());
  // The draw is still waiting when this card is played, so the card counts as the first of a new
  // streak and not as the fifteenth of the old one.
  playCards(1, 2);
  undo();
  EXPECT_EQ(meter().totalStreak(), 1);
}

TEST_F(StreakMeter, TheHoleEndsAfterTheLastPayOut) {
  for (const bool pointsOnly : {false, true}) {
    GameSettings::Setting52Card_Force52CardDeck = GameSettings::Setting52Card_ForceSuperStreakPointsOnly =
        pointsOnly;
    startLongHole(14);
    const int pile = board->Draw->length();
    playCards(14, 0.2);
    // Waits until the hole is about to end, at most 300 frames, so that pile and points are read
    // after the last pay-out. With points only the pile gets no card, but the 500 are paid all the
    // same.
    for (int i = 0; i < 300 && !board->InLeewayPeriod; ++i) frames(1);
    EXPECT_TRUE(board->InLeewayPeriod);
    EXPECT_EQ(board->Draw->length(), pile + (pointsOnly ? 0 : 1));
    EXPECT_EQ(paid(), 500);
  }
}

// A draw that ends Flawless mode waits a second; the card that it overlooked may be the hole's last.
TEST_F(StreakMeter, ADrawThatStillWaitsLeavesTheHoleItsEnd) {
  GameSettings::UnlockFlawlessAtHole = 0;
  GameSettings::FlawlessTrigger = 5;
  startLongHole(16);
  playCards(15, 0.2);
  EXPECT_FALSE(draw());
  // 0.9 seconds is still inside the draw's wait, so the last card is played before the draw has
  // happened.
  seconds(0.9);
  playCards(1, 2);
  EXPECT_TRUE(board->InLeewayPeriod || board->GameOver);
}

TEST_F(StreakMeter, TierSizesFromTheServer) {
  // The points are those of the fill reached, not a sum: 24 is 10 + 14, the second fill, and gives
  // 1000. With the single tier [3] a streak of 6 makes two fills but pays the first tier's 500.
  const struct {
    const char* tiers;
    int streak, points, soundFills;
  } cases[] = {{"[3]", 6, 500, 2},
               {"[10, 14]", 24, 1000, 2},
               {"[0, 10, -1]", 20, 1000, 2},
               {"[0]", 14, 500, 1},
               {"[]", 13, 0, 0}};
  for (const auto& each : cases) {
    setTiers(each.tiers);
    EXPECT_EQ(GreatShotMeter::streakToPoints(each.streak), each.points) << each.tiers;
    EXPECT_EQ(StreakFills::count(each.streak), each.soundFills) << each.tiers;
  }
}

}  // namespace
