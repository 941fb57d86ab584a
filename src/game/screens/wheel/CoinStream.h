#pragma once

#include <memory>
#include <vector>

#include "renderer/elements/VortElementContainer.h"

// A burst of coins that fly to one place, each on its own path, and vanish at its height. The owner moves
// them on every frame.
class CoinStream : public VortElementContainer {
 public:
  CoinStream(double destX, double destY, int coinCapacity = 10);
  void setUp() override;

  double StartScale = 1, EndScale = 1;  // of a coin at the source's height, and at the destination's

  // Takes the place of a burst that is still under way.
  void streamCoins(int numCoins, double sourceX, double sourceY);
  // coinHit is called for every coin that arrives.
  void frameUpdate(double seconds, const Callback<>& coinHit = nullptr);
  int coinsUnderWay() const { return _underWay; }

 private:
  struct Coin {
    std::shared_ptr<VortImage> image;
    bool active = false;
    Point speed = {};  // units a second
    double spin = 0;   // degrees a second
    double delaySeconds = 0;
  };

  void growPool(int size);
  bool fly(Coin& coin, double seconds) const;  // true: it has arrived

  Point _dest;
  int _capacity;
  std::vector<Coin> _coins;
  int _underWay = 0;
  double _maxDist = 0;  // between the two heights
};
