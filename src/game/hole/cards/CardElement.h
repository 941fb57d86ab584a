#pragma once

#include "renderer/elements/VortElementContainer.h"

enum class HazardKind;

// A card as its motions see it: an element whose picture follows a few fields, its origin in the middle. The
// board's card derives from it.
class CardElement : public VortElementContainer {
 public:
  CardElement(int value, int suit) : Value(value), Suit(suit) {}

  int Value;
  int Suit;  // 0: a blank card, which shows its back
  bool Facedown = false;
  bool Shown = false;  // the player has seen it

  bool IsDiscard = false;  // lies on a discard pile, or flies there
  bool IsLeftDiscard = false;
  HazardKind HazardType{};  // none

  // Draws the card anew after a change of the fields.
  virtual void setCardImage() = 0;
  // Where sparks around the card are shown, in the coordinates of its place; none while it is on no board.
  virtual std::shared_ptr<VortElementContainer> effectsLayer() const = 0;
};
