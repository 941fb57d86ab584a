/*
 * Turns a layout document into a checked list of card positions, and that list into cards for a
 * board. Reading has a fixed order: readCard fills Cards, readCovers links them by id, checkCovers
 * refuses circles, and then come the pars and the draw pile; what cannot be played throws through
 * refuse. Dealing leaves the layout unchanged. dealCard picks each card, and coverCards and
 * lockCards then link the new cards by index, because the dealt list runs parallel to Cards.
 */
#include "game/hole/layouts/HoleLayout.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <stdexcept>

#include "framework/Util.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/HazardKind.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/core/settings/ValueConversion.h"
#include "game/hole/board/DrawDeck.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/hazards/Hazard.h"
#include "platform/data/ByteArray.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"
#include "platform/services/Locale.h"

namespace {

using Card = std::shared_ptr<GameCard>;
using CardList = std::vector<Card>;

constexpr std::string_view LockedBySand = HoleLayout::TYPE_SAND_WEDGE;
constexpr std::string_view LockedByWater = HoleLayout::TYPE_WATER_HAZARD;

constexpr Rect Table{-100, -100, 1224, 968};  // where the middle of a card can be seen on some display
constexpr double MostRotation = 3600;         // degrees

int wholeNumber(const Value& value) {
  return toWholeNumber(numberOf(value));
}

// NaN and infinity become 0. A NaN rotation would otherwise pass the check in readCard, since
// comparing it with a limit is false.
double finiteNumber(const Value& value) {
  const double number = numberOf(value);
  return std::isfinite(number) ? number : 0;
}

[[noreturn]] void refuse(const std::string& why) {
  throw std::runtime_error("malformed layout: " + why);
}

int cardValue(const Value& text) {
  const int value = wholeNumber(text);
  if (value < 0 || value > GameCard::KING) refuse("card value " + std::to_string(value));
  return value;
}

// None for what the table does not name.
template <std::size_t Size>
std::optional<int> numberIn(const HoleLayout::Name (&names)[Size], std::string_view text) {
  for (const auto& name : names) {
    if (name.text == text) return name.number;
  }
  return std::nullopt;
}

std::optional<int> suitOf(std::string_view letter) {
  return numberIn(HoleLayout::Suits, letter);
}

int randomSuit() {
  return Util::randRangeInt(GameCard::SUIT_CLUBS, GameCard::SUIT_HEARTS + 1);
}

bool liesUnderNothing(const ValueList& covers) {
  return covers.empty() || textOf(covers.front()) == "-1";
}

// One of the cards that may be the wedge becomes it when all of them lie.
void layHazard(HazardKind kind, const Card& card) {
  if (kind == HazardKind::CRABGRASS) return Hazard::convertCardToCrabgrass(card);
  if (kind != HazardKind::SANDWEDGE) card->HazardType = kind;
}

// Whether the lock replaces the cover.
bool isLockPair(const LayoutCardPosition& locked, const LayoutCardPosition& lock) {
  return !locked.HazardLock.empty() && locked.HazardLock == lock.Type;
}

}  // namespace

bool HoleLayout::isKnownType(std::string_view type) {
  return type == TYPE_NORMAL || type == TYPE_SAND_TRAP || type == TYPE_POWERUP_RANDOM ||
         findHazardInLayout(type) || findCritterInLayout(type);
}

HoleLayout::HoleLayout(const Bytes& json) : HoleLayout(toText(json)) {}

void HoleLayout::initFromJSON(std::string_view json) {
  const auto document = parseJson(json);
  if (!document) refuse("no JSON");
  init(valueFromJson(*document).map());
}

void HoleLayout::init(const ValueMap& document) {
  const ValueMap& hole = document["hole"].map();
  const ValueList& cards = hole["cards"].list();
  if (cards.empty()) refuse("no cards");
  if (cards.size() > MaxCards) refuse("too many cards");
  for (const Value& card : cards) readCard(card.map());
  // Needs every card in Cards first: covers may name cards that come later, and the pointers that
  // readCovers takes into the vector would not outlive its growth.
  readCovers(cards);
  checkCovers();

  if (hole.contains("par")) setPar1(wholeNumber(hole["par"]));
  if (hole.contains("par2")) setPar2(wholeNumber(hole["par2"]));
  if (hole.contains("DrawPileSize")) setDrawPileSize(wholeNumber(hole["DrawPileSize"]));
  readDrawPileTop(hole["DrawPileTop"].list());
}

void HoleLayout::readCard(const ValueMap& card) {
  LayoutCardPosition position;
  position.ID = wholeNumber(card["id"]);
  position.PosX = finiteNumber(card["x"]);
  position.PosY = finiteNumber(card["y"]);
  position.Rotation = finiteNumber(card["rotation"]);
  if (!Table.contains(position.PosX, position.PosY)) refuse("a card off the screen");
  if (std::abs(position.Rotation) > MostRotation) refuse("a card turned round and round");
  position.Value = cardValue(card["value"]);
  position.Suit = suitOf(card["suit"].text()).value_or(0);
  position.Type = card["type"].text();
  position.Facedown = textOf(card["faceUp"]) != "1";
  // Any text locks the card, whatever it says, and sand comes before water if both are set.
  if (!textOf(card["sandLocked"]).empty()) {
    position.HazardLock = LockedBySand;
  } else if (!textOf(card["waterLocked"]).empty()) {
    position.HazardLock = LockedByWater;
  }
  Cards.push_back(std::move(position));
}

// The document lists what lies on a card; a position also knows what it lies on.
void HoleLayout::readCovers(const ValueList& cards) {
  std::map<int, LayoutCardPosition*> byId;
  for (LayoutCardPosition& position : Cards) {
    if (!byId.emplace(position.ID, &position).second) refuse("two cards " + std::to_string(position.ID));
  }
  for (std::size_t i = 0; i < Cards.size(); ++i) {
    const Value& covers = cards[i].map()["covers"];
    if (covers.kind() != Value::Kind::List) refuse("a card without covers");
    if (liesUnderNothing(covers.list())) continue;
    for (const Value& id : covers.list()) {
      const auto above = byId.find(wholeNumber(id));
      if (above == byId.end()) refuse("covers names no card: " + textOf(id));
      if (isLockPair(Cards[i], *above->second)) continue;
      // Both directions are kept in step: if card 1 lists 2 and 3, its Coverage is 2, and 2 and 3
      // each get 1 into Covering.
      ++Cards[i].Coverage;
      above->second->Covering.push_back(Cards[i].ID);
    }
  }
}

// Cards that cover or lock each other in a circle would never become free: takes away free cards until none
// is left.
void HoleLayout::checkCovers() const {
  std::vector<const LayoutCardPosition*> left;
  std::map<int, int> coverage;
  std::map<std::string, int> ofType;
  for (const LayoutCardPosition& position : Cards) {
    left.push_back(&position);
    coverage[position.ID] = position.Coverage;
    ++ofType[position.Type];
  }
  // Free means nothing left on top and no card of the locking type left. For sand this waits for
  // all candidates, though dealing makes only one of them the wedge, so the result holds whichever
  // is chosen.
  const auto isFree = [&](const LayoutCardPosition* card) {
    return coverage[card->ID] == 0 && (card->HazardLock.empty() || ofType[card->HazardLock] == 0);
  };
  while (!left.empty()) {
    const auto taken = std::find_if(left.begin(), left.end(), isFree);
    // Example: 1 lies on 2 and 2 on 1; both have coverage 1, none is free, and the layout is
    // refused.
    if (taken == left.end()) refuse("cards cover or lock each other in a circle");
    for (const int below : (*taken)->Covering) --coverage[below];
    --ofType[(*taken)->Type];
    left.erase(taken);
  }
}

void HoleLayout::readDrawPileTop(const ValueList& entries) {
  // Makes one empty place for each entry, so a card without an index goes behind them: of two
  // entries, one with index 0 and one with none, the first lands in place 0 and the second in
  // place 2.
  FoundationCards.resize(entries.size());
  for (const Value& item : entries) {
    const ValueMap& entry = item.map();
    if (!entry.contains("value")) continue;
    const std::string text = textOf(entry["value"]);
    // The text holds the value in its first two characters and may go on with a suit: "12H" is
    // value 12, suit 4.
    const int value = cardValue(text.substr(0, 2));
    int suit = 0;
    if (text.size() > 2 && value > 0) suit = suitOf(plainUpperCase(text.substr(2))).value_or(0);
    suit = suitOf(entry["suit"].text()).value_or(suit);
    if (suit == 0) suit = randomSuit();

    auto card = std::make_shared<DeckCard>(value, suit);
    card->Scripted = true;
    const int index = entry.contains("index") ? wholeNumber(entry["index"]) : -1;
    if (index > static_cast<int>(entries.size())) refuse("index " + std::to_string(index));
    if (index < 0) {
      FoundationCards.push_back(std::move(card));
    } else {
      const auto place = static_cast<std::size_t>(index);
      FoundationCards.resize(std::max(FoundationCards.size(), place + 1));
      FoundationCards[place] = std::move(card);
    }
  }
}

// The deal.

CardList HoleLayout::dealLayout(DrawDeck& deck, bool ignoreValueAndSuit) const {
  CardList cards;
  for (const LayoutCardPosition& position : Cards) {
    const Card card = dealCard(position, deck, !ignoreValueAndSuit);
    card->CoverCount = position.Coverage;
    card->setX(position.PosX * SCREEN_SCALE + SCREEN_OFFSET_X);
    card->setY(position.PosY * SCREEN_SCALE + SCREEN_OFFSET_Y);
    card->setRotation(position.Rotation);
    card->Facedown = card->StartedFacedown = position.Facedown;
    if (hazardsEnabled) {
      // Set before coverCards, which hands the flag on to the cards below.
      if (position.Type == TYPE_SAND_TRAP) card->IsSandTrap = true;
      if (const auto* hazard = findHazardInLayout(position.Type)) layHazard(hazard->kind, card);
    }
    cards.push_back(card);
  }
  coverCards(cards);
  if (hazardsEnabled) lockCards(cards);
  for (const Card& card : cards) card->setCardImage();
  return cards;
}

// Tries the cases in turn: critters, which leave the deck alone, then a fixed value, then a fixed
// suit, then whatever the deck draws. Without isScripted value and suit count as 0, so the deck
// decides on all but critters.
Card HoleLayout::dealCard(const LayoutCardPosition& position, DrawDeck& deck, bool isScripted) const {
  if (position.Type == TYPE_POWERUP_RANDOM) {
    using enum CritterKind;
    static constexpr CritterKind Choice[] = {BONUS_SKYBALL, BONUS_WORM, BONUS_EXPLOSIVE};
    return GameCard::makeCritter(Choice[Util::randRangeInt(0, std::size(Choice))]);
  }
  if (const auto* critter = findCritterInLayout(position.Type)) return GameCard::makeCritter(critter->kind);

  // A fixed card is dealt whether the deck has it or not; taking it out keeps it from coming twice.
  const int value = isScripted ? position.Value : 0, suit = isScripted ? position.Suit : 0;
  if (value > 0) {
    const auto taken = deck.removeCard(value, suit);
    // For value 7 without a suit, a seven found in the deck lends its suit; if there is none, the
    // suit is random.
    return make<GameCard>(value, suit > 0 ? suit : taken ? taken->Suit : randomSuit());
  }
  // Here the deck's card keeps its value and only the suit is replaced, by the fixed one if there
  // is one.
  if (GameSettings::RandomlyAssignSuit) {
    const Card card = deck.drawCard();
    card->setValue(card->Value, suit > 0 ? suit : randomSuit());
    return card;
  }
  if (suit > 0) {
    const auto taken = deck.removeCard(0, suit);
    return make<GameCard>(taken ? taken->Value : Util::randRangeInt(GameCard::ACE, GameCard::KING + 1), suit);
  }
  return deck.drawCard();
}

// Sand spreads down a pile, as far as the last card that lies on each tells.
void HoleLayout::coverCards(const CardList& cards) const {
  std::map<int, Card> byId;
  for (std::size_t i = 0; i < Cards.size(); ++i) byId[Cards[i].ID] = cards[i];
  for (std::size_t i = 0; i < Cards.size(); ++i) {
    for (const int id : Cards[i].Covering) {
      const Card& below = byId[id];
      cards[i]->Covering.push_back(below);
      // Overwritten rather than gathered: with two cards on one, the later in Cards decides.
      below->IsSandTrap = cards[i]->IsSandTrap;
    }
  }
}

void HoleLayout::lockCards(const CardList& cards) const {
  CardList wedges;
  GameCard::LockList sandLocks, waterLocks;
  for (std::size_t i = 0; i < Cards.size(); ++i) {
    if (Cards[i].Type == TYPE_SAND_WEDGE) wedges.push_back(cards[i]);
    if (Cards[i].Type == TYPE_WATER_HAZARD) waterLocks.push_back(cards[i]);
  }
  if (!wedges.empty()) {
    // With three candidates, a draw of 1 makes the second the wedge; cards locked by sand then
    // wait for this one alone, while those locked by water get all the water cards.
    const Card& wedge =
        wedges[static_cast<std::size_t>(Util::randRangeInt(0, static_cast<int>(wedges.size())))];
    wedge->HazardType = HazardKind::SANDWEDGE;
    sandLocks.push_back(wedge);
  }
  for (std::size_t i = 0; i < Cards.size(); ++i) {
    if (Cards[i].HazardLock == LockedBySand) cards[i]->LockedByHazards = sandLocks;
    if (Cards[i].HazardLock == LockedByWater) cards[i]->LockedByHazards = waterLocks;
  }
}

// The draw pile.

void HoleLayout::insertFoundationCards(DrawDeck& deck) const {
  const int length = deck.length();
  if (length == 0) return;
  // The end of the deck is its top, and a card already shown there is left alone: with 30 cards
  // and the top one shown, the first scripted card goes to 28, the next to 27. An empty place
  // leaves the deck's own card.
  const int top = length - 1 - (deck.getTopCard()->Shown ? 1 : 0);
  for (int i = 0; i < length && i < static_cast<int>(FoundationCards.size()); ++i) {
    if (const auto& card = FoundationCards[static_cast<std::size_t>(i)]) deck.replaceCard(*card, top - i);
  }
}

int HoleLayout::getBaseScore() const {
  // Cards that lie on nothing are the bottoms of the stacks. A pile of three and a single card
  // give 4 times CardPoints and 2 times ClearStackPoints, besides the points for the tableau.
  const auto lowest =
      std::count_if(Cards.begin(), Cards.end(), [](const auto& card) { return card.Covering.empty(); });
  return GameSettings::ClearTableauPoints + GameSettings::CardPoints * static_cast<int>(Cards.size()) +
         GameSettings::ClearStackPoints * static_cast<int>(lowest);
}
