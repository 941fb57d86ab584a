#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/settings/HazardKind.h"
#include "game/hole/board/DeckCard.h"
#include "platform/data/Value.h"

class DrawDeck;
class GameCard;

// One card of a tableau, as its document places it.
struct LayoutCardPosition {
  int ID = 0;
  double PosX = 0, PosY = 0;  // of its centre, in units of the logical screen
  double Rotation = 0;        // degrees
  bool Facedown = false;
  int Coverage = 0;           // how many cards lie on this one
  std::vector<int> Covering;  // ids of those that it lies on
  std::string HazardLock;     // "D": locked by the sand wedge, "W": by the water cards
  std::string Type;
  int Value = 0;  // 0: whatever the deck gives, likewise the suit
  int Suit = 0;
};

// A tableau: where its cards lie, which lie on which, which are hazards, critters or locked, and what comes
// first from the draw pile meanwhile. data/layouts/README.md describes the documents.
//
//   const auto layout = std::make_shared<HoleLayout>(text);
//   cards = layout->dealLayout(*board.Draw);
//
// Reading a document that cannot be played throws std::runtime_error. A layout is a record so that the list
// of a hole's layouts can hold it in place of its id.
class HoleLayout : public StoredRecord {
 public:
  // Types of cards; those of critters stand in AllCritters.
  static constexpr std::string_view TYPE_NORMAL = "N";
  static constexpr std::string_view TYPE_SAND_TRAP = "S";
  static constexpr std::string_view TYPE_SAND_WEDGE =  // one of them, by chance; the others are plain
      traitsOf(HazardKind::SANDWEDGE).layoutType;
  static constexpr std::string_view TYPE_WATER_HAZARD = traitsOf(HazardKind::WATER).layoutType;
  static constexpr std::string_view TYPE_ROUGH = traitsOf(HazardKind::ROUGH).layoutType;
  static constexpr std::string_view TYPE_CRABGRASS = traitsOf(HazardKind::CRABGRASS).layoutType;
  static constexpr std::string_view TYPE_POWERUP_RANDOM = "P_RANDOM";
  static bool isKnownType(std::string_view type);  // cards of any other are dealt as plain ones

  // What the documents call the suits.
  struct Name {
    std::string_view text;
    int number;
  };
  static constexpr Name Suits[] = {{"H", 4}, {"D", 3}, {"C", 1}, {"S", 2}, {"R", 0}};  // 0: any

  static constexpr int MaxCards = 200;  // more is no tableau

  static inline double SCREEN_SCALE = 1, SCREEN_OFFSET_X = 0, SCREEN_OFFSET_Y = 0;
  static inline bool hazardsEnabled = true;

  HoleLayout() = default;
  explicit HoleLayout(std::string_view json) { initFromJSON(json); }
  explicit HoleLayout(const Bytes& json);
  explicit HoleLayout(const ValueMap& document) { init(document); }

  void initFromJSON(std::string_view json);
  void init(const ValueMap& document);

  // New cards, in the document's order: later ones lie above earlier ones. Fixed cards are taken out of the
  // deck, if it has them.
  std::vector<std::shared_ptr<GameCard>> dealLayout(DrawDeck& deck, bool ignoreValueAndSuit = false) const;
  // Writes the scripted cards onto the top of the draw pile.
  void insertFoundationCards(DrawDeck& deck) const;
  // Points that clearing the tableau brings at least.
  int getBaseScore() const;

  int getPar1() const { return _par1; }
  void setPar1(int par) { _par1 = par < 0 ? 0 : par; }
  int getPar2() const { return _par2; }
  void setPar2(int par) { _par2 = par < 0 ? 0 : par; }
  int getDrawPileSize() const { return _drawPileSize; }  // -1: the document names none
  void setDrawPileSize(int size) { _drawPileSize = size <= 0 ? -1 : size; }

  std::vector<LayoutCardPosition> Cards;
  std::vector<std::shared_ptr<DeckCard>> FoundationCards;  // from the top; a place may be empty

  std::string recordType() const override { return "HoleLayout"; }
  Bytes encode() const override { return {}; }  // lives for the run only

 private:
  void readCard(const ValueMap& card);
  void readCovers(const ValueList& cards);
  void checkCovers() const;
  void readDrawPileTop(const ValueList& entries);
  void coverCards(const std::vector<std::shared_ptr<GameCard>>& cards) const;
  void lockCards(const std::vector<std::shared_ptr<GameCard>>& cards) const;
  std::shared_ptr<GameCard> dealCard(const LayoutCardPosition& position, DrawDeck& deck,
                                     bool isScripted) const;

  int _par1 = 0, _par2 = 0, _drawPileSize = -1;
};
