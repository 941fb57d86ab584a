// Random holes, played beside a model of the rules: every hazard, both discard piles, all modes, mulligans
// and mistakes, at any pace. After each move board and rules must stand the same, and what has come to rest
// must lie in its place.

#include <numeric>

#include "RandomHoleTest.h"
#include "Rules.h"
#include "game/core/player/PlayerState.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/modes/GreatShotMeter.h"

namespace {

// Plays each hole on the real board and on the Rules model at once. move() chooses from what the
// model says is playable, the move goes to both, and expectAgreement() compares their Standing.
// The model is told what it cannot know, such as the drawn cards and the fire mode, and goes on
// from there. `moves` collects the moves for the failure messages.
class RulesTest : public RandomHoleTest {
 protected:
  RulesTest() : RandomHoleTest(40) {
    GameSettings::UnlockFireAtHole = GameSettings::UnlockFlawlessAtHole = 0;
    GameSettings::FlawlessTrigger = Rules::FlawlessFrom;
    GameSettings::SuperFlawlessTrigger = Rules::DoubleDealFrom;
    GameSettings::GreatShotCount = {Rules::PlaysPerFill};
  }

  // Later cards lie on earlier ones, and no key on what it locks.
  std::vector<Placed> randomTableau() {
    // Card i can be covered by i + 1 to i + 4 at most. Types W and D start at 10 and locks end at
    // 5, so the highest card that can lie on a locked one is 9. A wedge equal to Count matches no
    // card and means that there is none.
    constexpr int Count = 20, FirstKey = 10, Reach = 4;
    std::vector<int> deck(52);
    std::iota(deck.begin(), deck.end(), 0);
    std::shuffle(deck.begin(), deck.end(), random);
    const int wedge = chance(50) ? FirstKey + upTo(Count - FirstKey) : Count;
    std::vector<Placed> cards;
    for (int i = 0; i < Count; ++i) {
      const int face = deck[static_cast<std::size_t>(i)];
      // A face from 0 to 51 gives value and suit: 51 / 4 + 1 is 13 and 51 % 4 is 3, so "13H". The
      // deck is a permutation, so a name occurs once in a tableau and find() can go by it.
      Placed card{std::to_string(face / 4 + 1) + "CSDH"[face % 4], 70 + 95 * (i % 10), 200 + 150 * (i / 10)};
      card.isFaceUp = chance(60);
      card.type = i == wedge                    ? "D"
                  : chance(8)                   ? "R"
                  : chance(8)                   ? "GG"
                  : i >= FirstKey && chance(15) ? "W"
                                                : "N";
      if (i + Reach < FirstKey && chance(20)) card.lock = chance(50) ? "waterLocked" : "sandLocked";
      for (int above = i + 1; above <= i + Reach && above < Count; ++above) {
        if (chance(15)) card.under += (card.under.empty() ? "" : " ") + std::to_string(above);
      }
      cards.push_back(card);
    }
    return cards;
  }

  // Suit counts from 1, hence the - 1. No card gives an empty name, so an empty discard pile can
  // be compared like a full one.
  static std::string nameOf(const GameCard::Ptr& card) {
    return card ? std::to_string(card->Value) + "CSDH"[card->Suit - 1] : "";
  }
  // The second discard is read only in a double deal; otherwise its name stays empty, whatever
  // CurrentDiscard2 holds.
  Standing standing() const {
    const GreatShotMeter& meter = *board->GreatShot;
    Standing now{.score = score(),
                 .drive = board->Longdrive->getCurrentDrive(),
                 .flawlessRun = FlawlessMode::getFlawlessRun(),
                 .mistakes = board->Minilog.NumMistakes,
                 .streak = meter.totalStreak(),
                 .towardsFill = meter.progress() % Rules::PlaysPerFill,
                 .pile = board->Draw->length(),
                 .discard = nameOf(board->CurrentDiscard),
                 .leftDiscard = board->DoubleDeal ? nameOf(board->CurrentDiscard2) : "",
                 .mayTakeBack = board->canMulliganLastCard()};
    for (const auto& card : board->ClickableCards) now.freeCards.insert(nameOf(card));
    return now;
  }

  std::string anyOf(const std::set<std::string>& cards) {
    return *std::next(cards.begin(), upTo(static_cast<int>(cards.size())));
  }
  // The chances are tried in turn. With no mulligan open and a playable card there, about 92 moves
  // in 100 tap a playable card, 0.8 tap a free one that may not fit, and 7.2 draw.
  void move() {
    constexpr double SecondPileSeconds = 5;
    const bool wasDoubleDeal = rules.isDoubleDeal();
    const auto playable = rules.playableCards();
    if (rules.mayTakeBack() && chance(12)) {
      takeBack();
    } else if (!playable.empty() && chance(92)) {
      tapCard(anyOf(playable));
    } else if (chance(10)) {
      tapCard(anyOf(rules.freeCards()));
    } else {
      drawCards();
    }
    // Only the move that begins a double deal gets past here: the second pile needs time to be
    // dealt before its card can be told to the model.
    if (wasDoubleDeal || !rules.isDoubleDeal()) return;
    seconds(SecondPileSeconds);
    rules.drawn(nameOf(board->CurrentDiscard2), true);
  }

  void tapCard(const std::string& name) {
    const auto card = find(name);
    if (!card || !card->Clickable) return;  // a mulligan still brings it, or its grass is about to spread
    moves += " " + name;
    const HazardKind hazard = card->HazardType;
    const bool isPlayable = rules.isPlayable(name);
    EXPECT_EQ(board->cardClicked(card), isPlayable) << moves;
    if (!isPlayable) return rules.miss();
    rules.play(name, hazard, board->fireMode());
    if (!rules.standing().discard.empty()) return;
    seconds(1);  // the rough card has cost the only one, and the next comes by itself
    hearDrawnCards();
  }

  void drawCards() {
    constexpr double PayOutSeconds = 4;
    if (!board->drawing.isOpen()) return;
    moves += " draw";
    const bool waits = rules.earnedCards() > 0;
    rules.beginDraw();
    board->cardClicked(board->DrawButton);
    if (waits) seconds(PayOutSeconds);
    hearDrawnCards();
  }
  // The order of the pile is unknown to the model, so it takes over the board's cards as they turn
  // up.
  void hearDrawnCards() {
    rules.drawn(nameOf(board->CurrentDiscard), false);
    if (rules.isDoubleDeal()) rules.drawn(nameOf(board->CurrentDiscard2), true);
  }

  void takeBack() {
    constexpr double SecondsToOpenTheItem = 0.7;
    seconds(SecondsToOpenTheItem);
    moves += " back";
    // The model gets the fire mode as it stands before the board's mulligan; in tapCard() it gets
    // the one after the click.
    rules.takeBack(board->fireMode());
    board->mulliganLastCard();
  }

  // It may take a moment: cards fly back to the pile, and the streak's meter rises.
  void expectAgreement() {
    for (int i = 0; i < 60 && standing() != rules.standing(); ++i) frames(1);
    EXPECT_EQ(standing(), rules.standing()) << moves;
  }
  void expectAtRest() {
    seconds(3);
    expectCardsAtRest();
    EXPECT_EQ(nameOf(board->VisibleDiscard), rules.standing().discard) << moves;
    EXPECT_EQ(nameOf(board->VisibleDiscard2), rules.standing().leftDiscard) << moves;
    EXPECT_TRUE(board->VisibleDiscard->onStage()) << moves;
  }

  void playTableau() {
    // Stops while cards are left in the pile, so a tableau that cannot be cleared ends here and
    // not by running dry.
    while (rules.standing().pile > 5 && !HasFailure()) {
      move();
      if (rules.isCleared()) return;
      expectAgreement();
      if (chance(10)) expectAtRest();
      frames(1 + upTo(chance(70) ? 12 : 90));
    }
  }

  void playHole(int number) {
    constexpr double LongestEndSeconds = 10;
    GameBoard::clearBoard();
    startChance(number);
    DevicePlatform::current().layoutScale = chance(50) ? 1.15 : 1;  // wide: cards are smaller on the piles
    PlayerState::the().currentHoleId = 60;                          // the streak meter is unlocked
    const std::vector tableaus{randomTableau(), randomTableau()};
    startHole({placed(tableaus[0], ""), placed(tableaus[1], "")}, R"("draw_pile_count":60)");
    waitForPlay();
    // Made once for both tableaus, so that the model's state carries over; deal() then adds each
    // tableau when its turn comes.
    rules = Rules(board->Draw->length(), nameOf(board->CurrentDiscard));
    moves.clear();
    for (const auto& tableau : tableaus) {
      waitForPlay();
      rules.deal(tableau);
      const int round = board->CurrentRound;
      playTableau();
      if (!rules.isCleared()) return;
      ++cleared;
      for (int i = 0; i < LongestEndSeconds * 60 && board->CurrentRound == round; ++i) frames(1);
      ASSERT_GT(board->CurrentRound, round) << moves;
    }
  }

  Rules rules;
  std::string moves;
  int cleared = 0;
};

TEST_F(RulesTest, HoldInRandomHoles) {
  for (int hole = firstHole; hole < firstHole + holes && !HasFailure(); ++hole) {
    SCOPED_TRACE(hole);
    playHole(hole);
  }
  // Guards against holes that break off early and check little. Tableaus are counted, two to a
  // hole: with 40 holes, 21 of the 80 must be cleared.
  EXPECT_GT(cleared, holes / 2);
}

}  // namespace
