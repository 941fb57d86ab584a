#pragma once

#include <memory>

#include "platform/core/Callback.h"

class BezierTranslate;
class GenericEaser;
class MapStrip;
class PlayerCart;

// Puts the player's cart on the map and drives it from hole to hole. The map scrolls along.
class CartDriver : public Object {
 public:
  // onPlaced is called whenever the cart was put at a hole; its object is held weakly.
  CartDriver(std::shared_ptr<MapStrip> strip, const Callback<>& onPlaced);

  PlayerCart& cart() { return *_cart; }
  int holeId() const { return _holeId; }  // where the cart stands, or has last passed; 0: nowhere yet

  // Each of these ends a drive under way.
  void place(int holeId, bool scrolls);  // at once; an unknown hole counts as the first
  void port(int holeId);                 // scrolls there first; a locked hole leaves the cart where it is
  void driveTo(
      int holeId);  // along the road, a second a hole; a closed gate comes into view and bounces instead

  bool isInView() const;
  void scrollToCart(bool animate);

 private:
  void stop();
  void putAt(int holeId, bool scrolls);
  double distanceTo(int holeId) const;
  void scrollToHole(int holeId, const Callback<>& onDone = nullptr);
  void driveOn();
  void crossOver();
  void arriveAtCourse();

  std::shared_ptr<MapStrip> _strip;
  std::shared_ptr<PlayerCart> _cart;
  Callback<> _onPlaced;
  int _holeId = 0;

  // The drive under way.
  int _targetId = 0;           // 0: none
  std::size_t _nextCurve = 0;  // of the road from `_holeId` on
  std::weak_ptr<BezierTranslate> _curve;
  std::weak_ptr<GenericEaser> _crossing;
};
