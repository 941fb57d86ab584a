#pragma once

#include <memory>

#include "framework/UpdateEvent.h"
#include "platform/core/Callback.h"
#include "platform/core/Geometry.h"

class PlayBoard;
class GameCard;
class VortElementContainer;
class VortEmitter;

// The price of a rough card: the last discard leaves its pile, swings out to the edge of the screen, whirling
// like a mower's blade, and cuts through the rough on its way back.
class RoughKnockBack : public Object {
 public:
  using Card = std::shared_ptr<GameCard>;
  using Blade = std::shared_ptr<VortElementContainer>;

  static void start(PlayBoard& board, const Card& rough);

  RoughKnockBack(Blade blade, Card card, Card rough);
  void setUp() override;

 private:
  void onFrameUpdate(UpdateEvent& event);
  void fly();
  void mow();
  bool isOutOfSight() const;

  const Blade _blade;  // flies, flattened as if seen from the side
  const Card _card;    // whirls in it
  const Card _rough;
  const Point _start, _target;
  const double _side;  // of the screen where the rough lies: -1 left, 1 right
  double _seconds = 0;
  bool _hasMown = false;
  std::weak_ptr<VortEmitter> _clippings;
};
