#pragma once

#include <memory>
#include <vector>

#include "framework/easing/GenericEaser.h"
#include "renderer/elements/VortElementContainer.h"

class VortEmitter;
class VortImage;
class VortTexture;

// The glow behind a reward: two sets of rays that turn against each other around an ellipse, and stars that
// burst from the middle. It is built unseen and takes itself away at the end.
//
//   auto rays = banner->addChild(make<RewardAnimation>());
//   rays->start(true);
//   rays->stop(true);
class RewardAnimation : public VortElementContainer {
 public:
  static constexpr double FADE_INOUT_TIME = 0.4;
  static constexpr double DEFAULT_ELLIPSE_HALFWIDTH = 160;
  static constexpr double DEFAULT_ELLIPSE_HALFHEIGHT = 80;

  // No texture: the game's own ray. rotationRate in degrees / s.
  explicit RewardAnimation(std::shared_ptr<VortTexture> rayTexture = nullptr, int numRays = 15,
                           int rotationRate = 30, double widthOffset = DEFAULT_ELLIPSE_HALFWIDTH,
                           double heightOffset = DEFAULT_ELLIPSE_HALFHEIGHT, bool useEmitter = true);
  void setUp() override;

  void start(bool fade = false);
  void stop(bool fade = false);
  // Every ray shoots out and back, once.
  void raySurge();

  // The scale of the rays; the stars take the mean of both.
  double scaleX() const override;
  double scaleY() const override;
  void setScaleX(double scale) override;
  void setScaleY(double scale) override;

 private:
  struct Ray {
    std::shared_ptr<VortElementContainer> holder;  // turned to its place in the set
    std::shared_ptr<VortImage> image;
  };
  struct RaySet {
    std::shared_ptr<VortElementContainer> container;
    std::vector<Ray> rays;
  };

  void addRay(RaySet& set, double angle, double maxAlpha, bool isWhitened);
  void addGlow();
  void placeRays(const RaySet& set) const;
  void onFrameUpdate(UpdateEvent& event);
  void fadeTo(double alpha, const Callback<>& onDone = nullptr);
  void endFade();
  void fitEmitter();
  void cleanUp();

  std::shared_ptr<VortTexture> _rayTexture;
  bool _ownsRayTexture;
  int _numRays;
  double _rotationRate;
  double _halfWidth, _halfHeight;  // of the ellipse on which the rays begin
  bool _useEmitter;

  std::shared_ptr<VortElementContainer> _rayContainer;
  RaySet _clockwise, _counterClockwise;
  std::vector<GenericEaser::Ptr> _pulses;
  std::shared_ptr<VortEmitter> _emitter;
  std::weak_ptr<GenericEaser> _fade;  // the clock keeps it
};
