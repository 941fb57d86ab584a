#pragma once

#include <array>
#include <memory>

#include "renderer/elements/VortElementContainer.h"

class VortEmitter;
class VortImage;

// The darezo of the rampage with his zapper: a bolt of lightning from a gun that he swings about, a gear that
// turns on his backpack, and a bulb on his head.
class DarezoFigure : public VortElementContainer {
 public:
  void setUp() override;

  const std::shared_ptr<VortElementContainer>& gunArm() const { return _gunArm; }

  void startGear();
  void startZapper();  // he flickers and shakes, and the bolt crackles
  void switchOff();    // all of it, but the sparks at both ends of the bolt

  void stretchBolt(double length, double seconds);
  // Turns the gun and stretches the bolt until it ends at a point of the parent.
  void aimAt(Point target, double seconds, const Callback<>& onAimed);

 private:
  void addBody();
  void addGunArm();
  std::shared_ptr<VortEmitter> addSparks(double x);
  void turnGear();
  void flicker();
  void showGlare(bool glare);

  std::shared_ptr<VortElementContainer> _shaken, _gunArm, _bolt;
  std::shared_ptr<VortImage> _gear, _bulbOff, _bulbOn, _glare;
  std::array<std::shared_ptr<VortImage>, 5> _zaps;
  std::shared_ptr<VortEmitter> _tipSparks;
  std::size_t _shotFrame = 0;  // one more than there are zaps: the last shows none
};
