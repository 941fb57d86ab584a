#pragma once

#include <optional>
#include <vector>

#include "game/screens/menus/UIModuleBase.h"

class GenericEaser;
class PointerEvent;
class Shape;

// A row of all card backs to drag or tap. The one in the middle is the choice, and becomes the game's card
// back when the menu closes.
class CardBackSelectorModule : public UIModuleBase {
 public:
  void setUp() override;
  void cleanup() override;

 private:
  void build();
  void addCards();
  void slideIn();
  void slideBack();
  void allowChoice();

  void highlightCard(int index);
  void centerSelectedCard();
  void onScroll();
  void onPress(PointerEvent& press);
  void onRelease(PointerEvent& release);

  int count() const { return static_cast<int>(_cards.size()); }

  std::shared_ptr<DisplayContainer> _row;  // its x is 0 while the first card stands in the middle
  std::vector<std::shared_ptr<DisplayContainer>> _cards;
  std::shared_ptr<Shape> _highlight;
  int _selected = -1, _storedAtFirst = -1;  // until the row is built
  std::weak_ptr<GenericEaser> _centering;
  std::optional<double> _pressedAtX;
};
