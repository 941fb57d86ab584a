/*
 * Shows the earned bonus cards as a fan that changes one card at a time. `setCount` sets a goal,
 * and each finished animation calls `step` again until the list has that length. Every change from
 * outside first brings the running step to its end state through `endStep`, so `_cards` and the
 * children agree again.
 */
#include "game/hole/modes/StreakCardStack.h"

#include <utility>

#include "game/hole/HoleTime.h"
#include "game/hole/hud/HudPicture.h"
#include "game/kit/assets/Textures.h"

namespace {

constexpr double StackStepSeconds = 0.2, StackSmallScale = 0.7;

}  // namespace

void StreakCardStack::setCount(int count) {
  endStep();
  _count = count;
  step();
}

void StreakCardStack::clear() {
  endStep();
  removeChildren();
  _cards.clear();
  _count = 0;
}

StreakCardStack::Cards StreakCardStack::liftOut(VortElementContainer& layer) {
  endStep();
  while (std::ssize(_cards) < _count) addCard();
  _cards.resize(static_cast<std::size_t>(_count));
  const Matrix toLayer = globalTransform().then(layer.globalTransform().inverse());
  const Cards cards = _cards;
  clear();
  // The newest goes in first, so the oldest ends up on top, as it was in the stack.
  for (auto newest = cards.rbegin(); newest != cards.rend(); ++newest) {
    const auto& card = *newest;
    const Point place = toLayer.apply({card->x(), card->y()});
    layer.addChild(card);
    card->setX(place.x);
    card->setY(place.y);
    card->setScaleX(toLayer.a);
    card->setScaleY(toLayer.d);
  }
  return cards;
}

// Leaves just the cards of the list, at rest.
void StreakCardStack::endStep() {
  if (const auto running = _step.lock()) running->terminate();
  while (numChildren() > std::ssize(_cards)) removeChildAt(0);
  if (_cards.empty()) return;
  _cards.back()->setScaleX(1);
  _cards.back()->setScaleY(1);
  _cards.back()->setAlpha(1);
}

void StreakCardStack::step() {
  if (std::ssize(_cards) < _count) {
    popIn();
  } else if (std::ssize(_cards) > _count) {
    shrinkAway();
  }
}

std::shared_ptr<VortElementContainer> StreakCardStack::addCard() {
  constexpr double Offset = -5;
  const auto card = addChildAt(make<VortElementContainer>(), 0);
  _cards.push_back(card);
  card->addImage(hudPicture(Textures::Cards, "card_chance"), 0, 0, 1, 1, 0, true, false, true);
  // The card is a child already, so the first sits at -5 and the second at -10, each behind the
  // one before.
  card->setX(Offset * numChildren());
  card->setY(Offset * numChildren());
  return card;
}

void StreakCardStack::popIn() {
  constexpr double LargeScale = 1.2;
  const auto card = addCard();
  const auto settle = [stack = self(this), card] {
    stack->_step = HoleEaser::scaleTo(card, 1, 1, StackStepSeconds, GenericEaser::ACCEL,
                                      stack->bind(&StreakCardStack::step));
  };
  _step = HoleEaser::ease(card, StackStepSeconds, GenericEaser::ACCELDEACCEL, settle)
              ->addProp("scaleX", StackSmallScale, LargeScale)
              ->addProp("scaleY", StackSmallScale, LargeScale)
              ->addProp("alpha", 0, 1);
}

void StreakCardStack::shrinkAway() {
  const auto card = _cards.back();
  // Off the list before it shrinks, so a `liftOut` meanwhile doesn't return it.
  _cards.pop_back();
  _step = HoleEaser::scaleTo(card, StackSmallScale, StackSmallScale, StackStepSeconds, GenericEaser::ACCEL,
                             bind(&StreakCardStack::step), true);
}
