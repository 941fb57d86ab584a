/*
 * Checks how a tableau document becomes playable cards and how a hole picks its documents.
 * HoleLayout reads the JSON and throws on a tableau that cannot be played; dealLayout then takes
 * cards out of a DrawDeck, and insertFoundationCards puts scripted ones into the pile. HoleLayouts
 * finds documents by number, takes a stored copy before the packaged one and hands them out in
 * turn. The fixture puts its own files, random source and log into process-wide state, which has
 * to be restored after each test.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <stdexcept>

#include "framework/Console.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/HazardKind.h"
#include "game/hole/board/DrawDeck.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/layouts/HoleLayout.h"
#include "game/hole/layouts/HoleLayouts.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Platform.h"
#include "platform/core/Random.h"
#include "platform/data/MemoryFiles.h"

namespace {

using testing::ElementsAre;
using Root = Files::Root;
using Cards = std::vector<std::shared_ptr<GameCard>>;

// The two documents use both accepted spellings: ids as text or as numbers, and "-1" or an empty
// list for a card with nothing on it. Their card counts, 1 and 2, tell the tests which one was
// read.
constexpr const char* OneCard = R"({"hole": {"cards": [{"id": "0", "covers": ["-1"]}]}})";
constexpr const char* TwoCards =
    R"({"hole": {"cards": [{"id": 0, "covers": ["1"]}, {"id": 1, "covers": []}]}})";

class LayoutTest : public testing::Test {
 protected:
  void SetUp() override {
    GameSettings::restoreDefaults();
    captureDebugOutput([](std::string_view) {});
    Console::setSink([this](const Console::LogItem& item) { log.push_back(item.text); });
    Platform::the().files = files;
    Platform::the().random = std::make_shared<SeededRandom>(3);
  }
  void TearDown() override {
    HolesOwn::renewAll();
    // The sink captures this fixture, so it has to go before the fixture does; a later message
    // would otherwise write into a log that no longer exists.
    Console::setSink({});
    captureDebugOutput({});
    Platform::the() = Platform();
  }

  // The seed is the same on each call, so two decks made here lie in the same order.
  static DrawDeck deck() { return DrawDeck(std::make_shared<SeededRand>(1)); }
  // A value or suit of 0 matches any, so countOf(deck, 5, 0) counts the fives of all suits.
  static int countOf(DrawDeck& deck, int value, int suit) {
    int found = 0;
    for (int i = 0; i < deck.length(); ++i) {
      const DeckCard& card = *deck.getCardAt(i);
      found += (value == 0 || card.Value == value) && (suit == 0 || card.Suit == suit);
    }
    return found;
  }

  std::shared_ptr<MemoryFiles> files = std::make_shared<MemoryFiles>(nullptr);
  std::vector<std::string> log;
};

TEST_F(LayoutTest, TableausThatCannotBePlayedAreMalformed) {
  // In the first tableau the two cards wait for each other: water card 0 lies under card 1, and
  // card 1 is locked until the water is gone. The other two have a position and a rotation far out
  // of range.
  for (const std::string cards :
       {R"({"id": 0, "type": "W", "covers": [1]}, {"id": 1, "waterLocked": "1", "covers": []})",
        R"({"id": 0, "x": 5000, "covers": []})", R"({"id": 0, "rotation": 1e300, "covers": []})"}) {
    const std::string document = R"({"hole": {"cards": [)" + cards + "]}}";
    EXPECT_THROW(HoleLayout{std::string_view(document)}, std::runtime_error) << cards;
  }
}

TEST_F(LayoutTest, WaterLocksUntilItIsGone) {
  const HoleLayout layout(std::string_view(R"({"hole": {"cards": [
      {"id": "0", "type": "W", "covers": ["-1"]}, {"id": "1", "type": "W", "covers": ["-1"]},
      {"id": "2", "type": "N", "covers": ["-1"]},
      {"id": "3", "type": "N", "waterLocked": "1", "faceUp": "1", "covers": ["0", "1", "2"]}]}})"));
  EXPECT_EQ(layout.getBaseScore(), 1500);
  DrawDeck pile = deck();
  const Cards cards = layout.dealLayout(pile);
  // "covers" names the cards that lie on this one. Card 3 lists three, but as it is water-locked
  // the two water cards act as locks and not as covers, which leaves card 2 as the one cover.
  EXPECT_EQ(cards[3]->CoverCount, 1);
  EXPECT_EQ(cards[2]->Covering, Cards{cards[3]});
  EXPECT_TRUE(cards[0]->Covering.empty());
  // The result tells whether this call opened the card: false while the second water card still
  // holds it, true for the last.
  EXPECT_FALSE(cards[3]->removeHazardLock(*cards[0]));
  EXPECT_TRUE(cards[3]->isLocked());
  EXPECT_TRUE(cards[3]->removeHazardLock(*cards[1]));
  EXPECT_FALSE(cards[3]->isLocked());
  // Each of the four cards dealt came out of the deck: 52 - 4 = 48.
  EXPECT_EQ(pile.length(), 48);
}

TEST_F(LayoutTest, OneWedgeAndSandThatSpreadsDown) {
  const HoleLayout layout(std::string_view(R"({"hole": {"cards": [
      {"id": "0", "covers": ["3"]}, {"id": "1", "covers": ["3", "4"]}, {"id": "2", "sandLocked": "0", "covers": []},
      {"id": "3", "type": "S", "covers": []}, {"id": "4", "covers": []},
      {"id": "5", "type": "D", "covers": []}, {"id": "6", "type": "D", "covers": []}]}})"));
  DrawDeck pile = deck();
  const Cards cards = layout.dealLayout(pile);
  EXPECT_TRUE(cards[0]->IsSandTrap);
  EXPECT_FALSE(cards[1]->IsSandTrap);  // the last card on it tells
  // Two cards are of type D, but one of them alone becomes the wedge, and the lock of card 2
  // points to it. The lock is a weak pointer, so the cards must be kept alive while it is used.
  const auto wedge = cards[2]->LockedByHazards->front().lock();
  EXPECT_EQ(cards[2]->LockedByHazards->size(), 1u);
  EXPECT_EQ(wedge->HazardType, HazardKind::SANDWEDGE);
  EXPECT_NE(cards[5]->hasHazard(), cards[6]->hasHazard());
}

TEST_F(LayoutTest, FixedCardsComeOutOfTheDeck) {
  const HoleLayout layout(std::string_view(R"({"hole": {"cards": [
      {"id": "0", "value": "12", "suit": "H", "covers": []}, {"id": "1", "value": "12", "suit": "H", "covers": []},
      {"id": "2", "value": "5", "covers": []}, {"id": "3", "suit": "S", "covers": []},
      {"id": "4", "type": "P05", "value": "3", "covers": []}, {"id": "5", "type": "P_RANDOM", "covers": []}]}})"));
  DrawDeck pile = deck();
  const Cards cards = layout.dealLayout(pile);
  // Cards 0, 2 and 3 leave the deck, 52 - 3 = 49. The second queen of hearts is no longer there to
  // take, and the two critters take none.
  EXPECT_EQ(pile.length(), 49);  // the second queen is dealt though the deck has none
  EXPECT_EQ(countOf(pile, 12, GameCard::SUIT_HEARTS), 0);
  EXPECT_EQ(countOf(pile, 5, 0), 3);
  // Card 3 takes one of the 13 spades. Card 2 is a five of any suit and may have taken another,
  // which is added back to make 12 either way.
  EXPECT_EQ(countOf(pile, 0, GameCard::SUIT_SPADES) + (cards[2]->Suit == GameCard::SUIT_SPADES), 12);
  EXPECT_EQ(cards[1]->Value, 12);
  EXPECT_TRUE(cards[4]->isCritter(CritterKind::BONUS_LUCKYBOUNCE));
  EXPECT_LE(cards[5]->Value, valueOf(CritterKind::BONUS_EXPLOSIVE));

  DrawDeck fresh = deck();
  // Copied by value, because dealing takes the card out of the deck before the comparison. With
  // the flag set, card 0 gets this top card instead of its fixed queen, while card 4 stays a
  // critter.
  const auto top = *fresh.getTopCard();
  const Cards plain = layout.dealLayout(fresh, true);
  EXPECT_EQ(plain[0]->Value, top.Value);
  EXPECT_TRUE(plain[4]->isCritter());
}

TEST_F(LayoutTest, ScriptedCardsLieOnTopOfThePile) {
  const HoleLayout layout(std::string_view(R"({"hole": {"cards": [{"id": "0", "covers": []}], "DrawPileTop": [
      {"value": "04", "index": "0"}, {"value": "12h", "index": "1"}, {"value": "12h", "suit": "S"}, {"suit": "C"}]}})"));
  // Four entries make five slots, because a slot may be left empty; at such a place the pile keeps
  // its own card.
  ASSERT_EQ(layout.FoundationCards.size(), 5u);
  DrawDeck pile = deck();
  pile.getTopCard()->Shown = true;
  layout.insertFoundationCards(pile);
  // Depth 0 is the top of the pile. The top card is already shown and has to stay there, so slot 0
  // is found at depth 1 and slot 1 at depth 2.
  const auto drawn = [&](int depth) { return *pile.getCardAt(pile.length() - 1 - depth); };
  EXPECT_FALSE(drawn(0).Scripted);
  EXPECT_EQ(drawn(1).Value, 4);
  EXPECT_EQ(drawn(1).Suit, layout.FoundationCards[0]->Suit);  // drawn once, when the document was read
  EXPECT_EQ(drawn(2).Suit, GameCard::SUIT_HEARTS);
  EXPECT_FALSE(drawn(3).Scripted);
  EXPECT_EQ(drawn(5).Suit, GameCard::SUIT_SPADES);

  // With nothing under the shown card, inserting must still leave that card on top.
  pile.setLength(1);
  pile.getTopCard()->Shown = true;
  const DeckCard last = *pile.getTopCard();
  layout.insertFoundationCards(pile);
  EXPECT_EQ(pile.getTopCard()->Value, last.Value);
}

TEST_F(LayoutTest, ADownloadThatCannotBePlayedGivesWay) {
  // Besides unreadable or empty documents these hold a missing "covers", an unknown id, a card
  // that lies on itself, a ring of two cards neither of which can come free, an id used twice, and
  // values or an index out of range.
  const char* const documents[] = {
      "no JSON",
      "{}",
      R"({"hole": {"cards": []}})",
      R"({"hole": {"cards": [{"id": "0"}]}})",
      R"({"hole": {"cards": [{"id": "0", "covers": ["7"]}]}})",
      R"({"hole": {"cards": [{"id": "0", "covers": ["0"]}]}})",
      R"({"hole": {"cards": [{"id": "0", "covers": ["1"]}, {"id": "1", "covers": ["0"]}]}})",
      R"({"hole": {"cards": [{"id": "0", "covers": []}, {"id": "0", "covers": []}]}})",
      R"({"hole": {"cards": [{"id": "0", "covers": [], "value": "14"}]}})",
      R"({"hole": {"cards": [{"id": "0", "covers": []}], "DrawPileTop": [{"value": "04", "index": "2"}]}})",
      R"({"hole": {"cards": [{"id": "0", "covers": []}], "DrawPileTop": [{"value": "-1", "index": "0"}]}})",
  };
  files->put(Root::Package, "data/layouts/Tarvo007_layout.json", TwoCards);
  for (const char* document : documents) {
    // The stored copy comes before the packaged one, so each document is tried first and then has
    // to give way to the two good cards.
    files->put(Root::Storage, "layouts/Tarvo007_layout.json", document);
    log.clear();
    const auto layout = HoleLayouts::makeLayout(7);
    ASSERT_TRUE(layout) << document;
    EXPECT_EQ(layout->Cards.size(), 2u) << document;
    // Two of the bad documents also have two cards, so the size alone would not show a refusal;
    // the single log line does. find() returns npos when the words are missing, which is larger
    // than any size.
    EXPECT_EQ(std::count_if(log.begin(), log.end(),
                            [](const auto& line) { return line.find("not used") < line.size(); }),
              1)
        << document;
  }
}

TEST_F(LayoutTest, AHolePlaysItsLayoutsInTurnAndReadsThemOnce) {
  files->put(Root::Package, "data/layouts/Tarvo007_layout.json", OneCard);
  files->put(Root::Package, "data/layouts/Tarvo045_layout.json", TwoCards);
  files->put(Root::Package, "data/secret_layout.json", OneCard);
  ValueList layouts = {7, 45};
  HoleLayouts::setCourses(layouts);
  EXPECT_THAT(HoleLayouts::getCourseCardCounts(), ElementsAre(1, 2));
  const auto first = HoleLayouts::getNextLayout();
  EXPECT_EQ(*HoleLayouts::CurrentLayoutIndex, 1);
  EXPECT_EQ(HoleLayouts::getNextLayout()->Cards.size(), 2u);
  // After the last layout the turn goes back to the first, and the same object comes back, which
  // shows that the document was not read again.
  EXPECT_EQ(HoleLayouts::getNextLayout(), first);

  // What arrives meanwhile counts when new settings name the layout again.
  files->put(Root::Storage, "layouts/Tarvo007_layout.json", TwoCards);
  // Naming the same list again keeps what was read, so layout 7 still counts one card. The changed
  // list below reads it anew and finds the stored copy with two.
  HoleLayouts::setCourses(layouts);
  EXPECT_EQ(HoleLayouts::getCourseCardCounts().front(), 1);
  layouts = {7, "/../../secret", 7.5, -1, 1000};
  HoleLayouts::setCourses(layouts);
  // Entries that name no usable layout count 0 and keep their place, so the counts still line up
  // with the list.
  EXPECT_THAT(HoleLayouts::getCourseCardCounts(), ElementsAre(2, 0, 0, 0, 0));
  EXPECT_EQ(HoleLayouts::getLayout(7)->Cards.size(), 1u);
  EXPECT_EQ(HoleLayouts::getLayout(8), nullptr);
}

}  // namespace
