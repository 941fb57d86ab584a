/*
 * Plays short holes with a challenge set and checks its count, whether it is met or failed, and
 * the text it shows. start() lays a row of cards beside a known first discard, moves() plays a
 * list of taps, draws and mulligans, and the tests then ask the board's challenge. What a draw, a
 * mistake or a mulligan does to the count differs between the kinds of challenge, and much of the
 * code is about that.
 */
#include "game/core/settings/PowerupSettings.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/hole/board/BoardTest.h"
#include "game/hole/challenges/ChallengeUIDrawLimit.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "renderer/elements/VortText.h"

namespace {

class Challenges : public BoardTest {
 protected:
  Challenges() { GameSettings::UnlockFireAtHole = GameSettings::UnlockFlawlessAtHole = 0; }

  // The first discard is a 4; no later draw fits a card.
  void start(const std::string& type, int param, const std::string& cards, int tableaus = 1,
             const std::string& more = R"("powerup_drop":0)") {
    startHole(std::vector(tableaus, row(Util::split(cards, " "), "04 02 02 02 02 02 02")),
              R"("draw_pile_count":20,"star_criteria":[500,50000,90000],"challenge":")" + type +
                  R"(","challenge_param":)" + std::to_string(param) + "," + more);
    waitForPlay();
  }
  // Cards to tap, "draw" and "undo".
  void moves(const std::string& list) {
    for (const std::string& move : Util::split(list, " ")) {
      if (move == "undo") {
        board->mulliganLastCard();
        seconds(1);
      } else if (move == "draw") {
        draw();
        seconds(0.5);
      } else {
        // The result is left unchecked, so that a list can hold a card that does not fit, as a
        // mistake.
        play(move);
      }
    }
  }
  HoleChallenge& challenge() const { return *board->Holechallenge; }
  int reached() const { return challenge().progress().reached; }
  std::string shown() const {
    return challenge().ui()->findChildByName<VortText>("challengeProgress")->getText();
  }
};

TEST_F(Challenges, EachRunCountsItsOwnCards) {
  const std::string cards = "10C 11D 12H 13C 1S 13H 12D 11H";  // on the 9 of hearts
  // One digit stands for the count after each card. For onlyRedCards the 10C gives 0, 11D and 12H
  // give 1 and 2, 13C and 1S give 0 again, and the last three reds 1 to 3. The target of 9 is out
  // of reach with eight cards, and the second tableau keeps the hole going.
  const std::pair<const char*, const char*> countsAfterEach[] = {
      {"streak", "12345678"},        {"onlyRedCards", "01200123"},      {"onlyBlackCards", "10012000"},
      {"onlyFaceCards", "01230123"}, {"noFaceCard", "10001000"},        {"ascending", "12345000"},
      {"descending", "00000123"},    {"alternateRedBlack", "12010100"}, {"onlyDiamonds", "01000010"},
      {"noDiamonds", "10123401"},    {"onlyHearts", "00100101"},        {"noHearts", "12012010"},
      {"onlyClubs", "10010000"},     {"noClubs", "01201234"},           {"onlySpades", "00001000"},
      {"noSpades", "12340123"}};
  for (const auto& [type, expected] : countsAfterEach) {
    start(type, 9, cards, 2);
    board->CurrentDiscard->setValue(9, GameCard::SUIT_HEARTS);
    std::string counts;
    for (const std::string& card : Util::split(cards, " ")) {
      play(card);
      counts += std::to_string(reached());
    }
    EXPECT_EQ(counts, expected) << type;
  }
}

TEST_F(Challenges, ADrawBreaksAStreakButNoRun) {
  start("noSpades", 4, "5C 6C 10C 10D 10H");
  moves("5C 6C draw");
  EXPECT_EQ(shown(), "2/4");

  start("streak", 4, "5C 6C 10C 10D 10H");
  moves("5C 6C draw");
  EXPECT_EQ(shown(), "0/4");
  EXPECT_TRUE(challenge().hasFailed());  // three cards are left
  EXPECT_EQ(challenge().getMaxProgress(), "2/4");
  moves("undo");
  EXPECT_EQ(shown(), "2/4");
  EXPECT_FALSE(challenge().hasFailed());
}

TEST_F(Challenges, ARunGoesOnInTheNextTableauAndStaysMet) {
  start("onlyHearts", 3, "5H 6H", 2);
  moves("5H 6H");
  seconds(1);
  waitForPlay();
  // The 5H is the third heart. Taking it back undoes neither the success nor the best count.
  moves("5H undo");
  EXPECT_TRUE(challenge().isMet());
  EXPECT_EQ(challenge().getMaxProgress(), "3/3");
}

TEST_F(Challenges, AMetChallengeTurnsTwoCardsIntoCritters) {
  GameSettings::BonusCardProbs = {0};  // none are dealt
  start("getScore", 0, "5C 6C 7C 8C 13C 13D 13H", 1, R"("bonus_cards":[1])");
  moves("5C 6C 7C");
  // Each card of the row is its own stack: (100 + 200) + (125 + 200) + (150 + 200) = 975, and the
  // 8C passes 1000.
  EXPECT_EQ(shown(), "975/" + Util::numberFormat(1000));
  moves("8C");
  EXPECT_TRUE(challenge().isMet());
  seconds(5);
  const auto isCritter = [](const auto& card) { return card->isCritter(); };
  EXPECT_EQ(std::ranges::count_if(board->tableauCards(), isCritter), 2);
  EXPECT_FALSE(challenge().ui()->isShadeOpen());
  EXPECT_EQ(challenge().ui()->y(), 0);  // back with its reminder
}

TEST_F(Challenges, AMistakeStandsUntilTheMoveBeforeItIsTakenBack) {
  // In "5C 13C undo" the 5C is taken back, and with it the mistake that came after it. With a 6C
  // played in between, the undo takes back the 6C and the mistake stands. A draw counts as a
  // mistake while the 5C fits the 4.
  const std::pair<const char*, bool> failsAfter[] = {{"13C", false},  // there is no move to take back yet
                                                     {"5C 13C", true},         {"5C 13C undo", false},
                                                     {"5C 13C 6C undo", true}, {"draw", true},
                                                     {"draw draw undo", false}};
  for (const auto& [list, fails] : failsAfter) {
    start("noMistakes", 0, "5C 6C 13C");
    moves(list);
    EXPECT_EQ(challenge().hasFailed(), fails) << list;
  }
  start("noMistakes", 0, "5C 6C");
  moves("5C 6C");
  seconds(1);
  EXPECT_TRUE(challenge().isMet());
}

TEST_F(Challenges, OneDrawTooManyLosesTheLimitForGood) {
  start("drawLimit", 2, "3C 4C 9C");
  // The undo gives its draw back here: after the free one the count goes 1, 2, 1 and 2 again.
  moves("draw draw draw undo draw");  // the first is free
  EXPECT_EQ(shown(), "2/2");
  moves("3C");
  EXPECT_EQ(shown(), "0/2");
  moves("draw draw");
  EXPECT_TRUE(challenge().isMet());
  // This third draw since the 3C goes over the limit, and now the undo does not bring it back.
  moves("draw undo");
  EXPECT_EQ(shown(), "3/2");
  EXPECT_TRUE(challenge().hasFailed());

  EXPECT_EQ(ChallengeUIDrawLimit::colorAt(0.4), 0x409000U);
  EXPECT_EQ(ChallengeUIDrawLimit::colorAt(0.8), 0xE04000U);
  EXPECT_EQ(ChallengeUIDrawLimit::colorAt(1), 0xE00000U);
}

TEST_F(Challenges, ModesAreSeenAlsoBetweenMoves) {
  GameSettings::FlawlessTrigger = 3;
  for (const std::string type : {"enterFire", "enterFlawless", "enterTarvo"}) {
    start(type, 0, "5C 6C 7C 13C");
    moves("5C 6C");
    EXPECT_FALSE(challenge().isMet()) << type;
    moves("7C");
    // No card is played after this, so the challenge has to notice the mode by itself while time
    // passes.
    board->Longdrive->startFireMode();
    seconds(2);
    EXPECT_TRUE(challenge().isMet()) << type;
  }
  for (const std::string type : {"enterFlawless", "enterTarvo"}) {
    start(type, 0, "5C 6C 13C 13D");
    moves("5C 13C");
    EXPECT_FALSE(challenge().hasFailed()) << type;
    // Flawless needs a run of three. After the first mistake three cards are left, after the
    // second only two.
    moves("6C 13C");
    EXPECT_TRUE(challenge().hasFailed()) << type;
  }
}

TEST_F(Challenges, WedgeAndCrittersLeaveARunAlone) {
  startHole({placed({{"5H", 100, 300}, {"9C", 300, 300, "D"}, {"", 500, 300, "P09"}, {"13C", 700, 300}})},
            R"("draw_pile_count":20,"challenge":"onlyHearts","challenge_param":2)");
  waitForPlay();
  moves("5H");
  for (int i = 0; i < 2; ++i) {
    // The front card is first the wedge, a club that would otherwise end a run of hearts, and then
    // the critter.
    ASSERT_TRUE(board->cardClicked(board->tableauCards().front()));
    frames(1);
    EXPECT_EQ(reached(), 1);
  }
}

TEST_F(Challenges, AScoreHasToPassItsTarget) {
  start("getScore", 0, "5C 13C");
  for (const int points : {1000, 1}) {
    EXPECT_FALSE(challenge().isMet());
    board->Score->addPoints(points);
    // Called by hand so that the challenge looks at the score again. At exactly 1000 it is not
    // met; at 1001 it is.
    challenge().cardHit(find("5C"));
  }
  EXPECT_TRUE(challenge().isMet());
}

TEST_F(Challenges, TheSweeperCountsUnbrokenStreaks) {
  start("sweeper", 1, "5C 6C 3C 4C 5D 6D 7C 8C 9C 10C 11C 12C 1C 1D");
  // The draw breaks the first streak, so the 11C is the ninth card of the second one and the 12C
  // the tenth.
  moves("5C 6C draw 3C 4C 5D 6D 7C 8C 9C 10C 11C");
  EXPECT_FALSE(challenge().isMet());
  moves("12C");
  EXPECT_TRUE(challenge().isMet());
}

TEST_F(Challenges, TheValueStripFollowsTheDiscardThatRoughBrings) {
  for (const bool isPileShut : {false, true}) {
    startHole({placed({{"5C", 200, 300, "R"}, {"13H", 600, 300}}, "04 09")},
              R"("draw_pile_count":20,"challenge":"ascending","challenge_param":2)");
    waitForPlay();
    seconds(1);
    const double onFour = challenge().ui()->property("containerX").value();
    Gate::Hold noDraws;
    // With the pile held shut the next discard comes only after the release, and the strip must
    // follow then too. From 4 to 9 is five values, so it moves by 5 * 40.
    if (isPileShut) noDraws = board->drawing.hold("test");
    play("5C");
    seconds(1);
    noDraws.release();
    seconds(1);
    EXPECT_DOUBLE_EQ(challenge().ui()->property("containerX").value(), onFour - 5 * 40);  // 40 a value
  }
}

TEST_F(Challenges, OddRulesCostALineInTheLogAndThePlayGoesOn) {
  // An unknown type becomes clearTab, and a number out of range is replaced by a target of 5 or
  // 1000. Each case costs a single line in the log, which is why it is cleared before each start.
  const std::tuple<const char*, int, const char*, int> cases[] = {{"noRedCards", 3, "clearTab", 1},
                                                                  {"streak", 0, "streak", 5},
                                                                  {"streak", 1000000, "streak", 5},
                                                                  {"getScore", 1000000, "getScore", 1000}};
  for (const auto& [type, param, built, target] : cases) {
    log.clear();
    start(type, param, "5C 6C");
    EXPECT_THAT(log, testing::Contains(testing::HasSubstr("challenge")).Times(1)) << type << param;
    EXPECT_EQ(challenge().type, built);
    EXPECT_EQ(challenge().progress().target, target);
    moves("5C 6C");
    seconds(1);
    EXPECT_EQ(board->CurrentRound, 1);
  }
}

}  // namespace
