/*
 * Plays small tableaus with hazards and checks what they do to the discard, the score, locked
 * cards and neighbouring cards. The fixture places cards at fixed positions, gives hazards as
 * codes such as "R" or "GG", and turns the state of the tableau into a short string for
 * comparison. Much depends on timing: some plays follow while earlier cards are still flying, and
 * the crabgrass tests step through its change in parts of a second.
 */
#include "game/hole/board/BoardTest.h"
#include "game/hole/hazards/Hazard.h"

namespace {

class Hazards : public BoardTest {
 protected:
  void start(const std::vector<Placed>& cards, const std::string& drawPileTop = "04") {
    startHole({placed(cards, drawPileTop)}, R"("draw_pile_count":20)");
    waitForPlay();
    seconds(1);
  }
  // The hazards of the tableau in its order: '.' none, 'R' rough, 'G' crabgrass.
  std::string hazards() const {
    std::string kinds;
    for (const auto& card : board->tableauCards()) kinds += ".RWDG"[card->getHazard()];
    return kinds;
  }
  // Crabgrass with so many neighbours, after the five plays that run its counter out.
  void runCrabgrassOut(int neighbours) {
    // The neighbours lie just below the crabgrass, 20 apart: ten of them reach from x 210 to 390.
    // The cards 5 to 9 lie far off at x 900 and can be played in a row on the 4 without touching
    // the group.
    std::vector<Placed> cards = {{"13H", 300, 250, "GG"}};
    for (int i = 0; i < neighbours; ++i) cards.push_back({"12S", 210 + 20 * i, 350});
    for (int value = 5; value <= 9; ++value) cards.push_back({std::to_string(value) + "C", 900, 50 * value});
    start(cards);
    for (int value = 5; value <= 9; ++value) ASSERT_TRUE(play(std::to_string(value) + "C"));
  }
};

TEST_F(Hazards, RoughCostsTheLastDiscardEvenOneInFlight) {
  start({{"5C", 200, 300}, {"6S", 400, 300, "R"}, {"13H", 600, 300, "GG"}});
  const auto first = board->CurrentDiscard;
  play("5C");
  const int points = score();
  // The 5 is still on its way when the rough card is tapped. The discard falls back to the one
  // before it, and the 6 stays in the tableau without its rough, hence ".G" below.
  play("6S");
  EXPECT_EQ(board->CurrentDiscard, first);
  seconds(2);
  EXPECT_EQ(board->VisibleDiscard, first);
  EXPECT_EQ(board->PlayedPile.size(), 1U);
  EXPECT_EQ(board->CardEffects->numChildren(), 0);
  EXPECT_EQ(hazards(), ".G");
  EXPECT_EQ(score(), points);
  EXPECT_EQ(find("13H")->HazardTimer, 4);
  EXPECT_FALSE(board->canMulliganLastCard());
}

TEST_F(Hazards, RoughAsTheFirstPlayBringsANewDiscardPastAPowerup) {
  start({{"5C", 200, 300, "R"}, {"13H", 600, 300}}, "04 09");
  // The top card of the pile carries a power-up, yet the new discard must be the 9 itself. The
  // drive added here has to survive the change of discard as well.
  board->Draw->getTopCard()->InsertedPowerup = 1002;
  board->Draw->setNumPowerups(1);
  board->Longdrive->addDrive();
  play("5C");
  seconds(1);
  ASSERT_TRUE(board->VisibleDiscard);
  EXPECT_EQ(board->VisibleDiscard, board->CurrentDiscard);
  EXPECT_EQ(board->CurrentDiscard->Value, 9);
  EXPECT_EQ(board->Longdrive->getCurrentDrive(), 1);
}

TEST_F(Hazards, ALockHoldsUntilItsLastHazardHasGone) {
  // The 7 is face down under the card at index 2, the 6, and locked while a "W" card is left.
  // Playing the 5 removes just one of the two, so the lock holds.
  start({{"7H", 300, 250, "N", "2", "waterLocked"},
         {"5C", 200, 400, "W"},
         {"6S", 300, 300, "W"},
         {"2D", 600, 300, "D"},
         {"8C", 800, 300, "N", "", "sandLocked"}});
  play("5C");
  EXPECT_TRUE(find("7H")->isLocked());
  play("6S");  // frees the card and uncovers it at once
  EXPECT_FALSE(play("8C"));
  // A 2 doesn't go on a 6, but a card with this hazard can be played anyway. It frees the 8 and
  // leaves the 6 as the discard.
  EXPECT_TRUE(play("2D"));
  seconds(1);
  EXPECT_EQ(board->VisibleDiscard->Value, 6);
  EXPECT_FALSE(find("7H")->Facedown);
  EXPECT_TRUE(play("7H"));
  EXPECT_TRUE(play("8C"));
}

TEST_F(Hazards, CrabgrassTurnsRoughAndScattersItsStrikes) {
  const struct {
    int neighbours;
    double random;
    const char* after;
  } cases[] = {{10, 0.1, "RG.G.G.G.G."}, {6, 0.1, "RG.GGGG"}, {6, 0.5, "RR.RRRR"}, {3, 0.8, "R..."}};
  for (const auto& [neighbours, random, after] : cases) {
    runCrabgrassOut(neighbours);
    fixRandom({random});
    // The change has stages: after 0.4 seconds the card is still crabgrass but takes no taps,
    // after 1.2 it is rough while its neighbours are untouched, and after 1.4 the strikes have
    // landed and it can be tapped again.
    seconds(0.4);
    EXPECT_EQ(hazards()[0], 'G');
    EXPECT_FALSE(find("13H")->Clickable);
    seconds(0.8);
    EXPECT_EQ(hazards(), "R" + std::string(neighbours, '.'));
    seconds(0.2);
    EXPECT_EQ(hazards(), after);
    EXPECT_TRUE(find("13H")->Clickable);
  }
}

TEST_F(Hazards, CrabgrassWeededAtTheLastMomentIsAPlainCard) {
  runCrabgrassOut(3);
  fixRandom({0.1});
  // The counter has already run out, but the change hasn't happened yet. Removing the hazard now
  // must also cancel the strikes, which 0.1 would turn into crabgrass.
  Hazard::removeHazard(find("13H"));
  seconds(2);
  EXPECT_EQ(hazards(), "....");
  EXPECT_TRUE(find("13H")->Clickable);
}

TEST_F(Hazards, PlayedCrabgrassIsTheDiscardAtOnceAndNeverCoversALaterOne) {
  start({{"5C", 200, 300, "GG"}, {"6S", 400, 300}, {"13H", 600, 300}});
  play("5C");
  // The 6 fits only on the 5 that is still flying, so this play succeeds only if the 5 is the
  // discard at once. When both have landed, the 6 must lie on top.
  EXPECT_TRUE(play("6S"));
  seconds(2);
  EXPECT_EQ(board->VisibleDiscard->Value, 6);
}

}  // namespace
