#pragma once

#include <memory>
#include <vector>

#include "renderer/elements/VortElementContainer.h"

class GenericEaser;

// The bonus cards that a streak has earned, fanned out behind the streak meter.
class StreakCardStack : public VortElementContainer {
 public:
  using Cards = std::vector<std::shared_ptr<VortElementContainer>>;

  void setCount(int count);  // cards pop in, or shrink away, one at a time
  void clear();
  // Moves all cards to another layer, each to the same place on the screen. The oldest comes first.
  Cards liftOut(VortElementContainer& layer);

 private:
  void step();
  void endStep();
  std::shared_ptr<VortElementContainer> addCard();
  void popIn();
  void shrinkAway();

  int _count = 0;  // to be reached
  Cards _cards;    // the oldest first
  std::weak_ptr<GenericEaser> _step;
};
