#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/hole/cards/CardElement.h"
#include "game/kit/effects/Resting.h"

class PlayBoard;
class GenericEaser;
class Shake;
class VortTextRendered;
enum class CritterKind;

// One card of the hole in play: on the tableau, on a discard pile, or as a back of the draw pile. It knows
// the one play rule, which other cards it lies on and what locks it, and it draws itself from its fields.
// What a tap does is the board's.
//
// Fields may be written freely; the picture follows at the next `setCardImage`.
class GameCard : public CardElement, public Resting {
 public:
  static constexpr int SUIT_NONE = 0;  // shows its back for ever
  static constexpr int SUIT_CLUBS = 1;
  static constexpr int SUIT_SPADES = 2;
  static constexpr int SUIT_DIAMONDS = 3;
  static constexpr int SUIT_HEARTS = 4;
  static constexpr int SUIT_BONUS = 5;    // a critter card; its value is its CritterKind
  static constexpr int SUIT_POWERUP = 6;  // its value is the id of an item

  static constexpr int ACE = 1;
  static constexpr int KING = 13;

  using Ptr = std::shared_ptr<GameCard>;
  using List = std::vector<Ptr>;
  using LockList = std::vector<std::weak_ptr<GameCard>>;

  GameCard(int value, int suit) : CardElement(value, suit) {}
  void setUp() override;

  static Ptr getRandomCard();
  static Ptr makeCritter(CritterKind kind);
  // How a card lies, for a mulligan. The clone takes no taps until `setClickable`.
  static Ptr cloneCard(const Ptr& card);

  // Suit 0 keeps the suit.
  void setValue(int value, int suit = 0);

  std::weak_ptr<PlayBoard> MyBoard;  // hears the taps

  // The tableau: how many cards lie on this one, and those that it lies on.
  int CoverCount = 0;
  List Covering;
  bool StartedFacedown = false;
  bool IsPlayed = false;  // has left the tableau
  bool IsScored = false;  // has given its points
  bool Clickable = false;

  std::weak_ptr<GameCard> DiscardCard;  // where the hint last found it to play

  int HazardTimer = 0;                      // of crabgrass: plays until it spreads
  std::optional<LockList> LockedByHazards;  // none: no hazard can lock the card
  bool IsSandTrap = false;                  // shows sand while it lies face down

  // Any card one above or below, Ace and King being neighbours; suits never matter.
  bool isPlayableOn(const GameCard* discard) const;
  bool isOneAway(const GameCard* discard) const;
  bool isPlayableOn(const Ptr& discard) const { return isPlayableOn(discard.get()); }

  bool isPlain() const { return Suit >= SUIT_CLUBS && Suit <= SUIT_HEARTS; }
  bool isNormalCard() const { return isPlain() && !hasHazard() && !isLocked(); }
  bool isLocked() const { return LockedByHazards && !LockedByHazards->empty(); }
  bool isCritter() const { return Suit == SUIT_BONUS; }
  bool isCritter(CritterKind kind) const { return isCritter() && Value == static_cast<int>(kind); }
  void turnIntoCritter(CritterKind kind) { setValue(static_cast<int>(kind), SUIT_BONUS); }

  bool hasHazard() const { return HazardType != HazardKind{}; }
  int getHazard() const { return static_cast<int>(HazardType); }
  void removeHazard() { HazardType = HazardKind{}; }
  // True when nothing locks the card any more.
  bool removeHazardLock(const GameCard& lock);
  int timeValue() const { return 0; }  // seconds for the hole's clock

  // Taking taps turns a face-down card over.
  void setClickable(bool clickable = true);
  void onClicked();

  void setDiscarded(bool discarded, bool leftDiscard = false);

  void setCardImage() override;
  // The face or back itself, without what lies over it. None when there is no art for the card.
  const std::shared_ptr<VortImage>& cardImage() const { return _cardImage; }
  std::shared_ptr<VortElementContainer> effectsLayer() const override;
  void setHazardTimer(int count);
  void decrementHazardTimer();
  void removeHazardOverlay();
  void removeGlow();
  void setHorseshoe(bool on);
  bool isHorseshoe() const { return _horseshoe; }
  void shake();

  // Where the card rests on the tableau, in size 1. However its motions end, they lead there.
  void setOriginalPlace(Point place, double rotation);
  Point getOriginalPlace() const { return _originalPlace; }
  double getOriginalRotation() const { return _originalRotation; }
  std::optional<double> atRest(std::string_view property) const override;

  std::string toString() const;

 protected:
  void attach() override;

 private:
  void checkIdentity() const;
  HazardKind lockKind() const;
  std::shared_ptr<VortTexture> baseTexture(HazardKind lockKind) const;
  void addOverlay(HazardKind hazard);
  void addFaceUpMarks();
  void addLockMarks(HazardKind lockKind);
  void addHazardTimer();
  void addGlow();
  void startGlow();
  void addCentred(const std::shared_ptr<VortTexture>& texture, double x = 0, double y = 0);

  bool _horseshoe = false;
  bool _hasPlace = false;
  Point _originalPlace;
  double _originalRotation = 0;
  std::shared_ptr<VortImage> _cardImage, _hazardOverlay, _glow;
  std::shared_ptr<VortTextRendered> _hazardTimerDisplay;
  std::weak_ptr<GenericEaser> _glowEase;  // the clock keeps it
  std::weak_ptr<Shake> _shaking;
};
