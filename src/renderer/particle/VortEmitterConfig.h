#pragma once

#include <memory>
#include <string_view>

#include "platform/gpu/Gpu.h"
#include "renderer/particle/ColorArgb.h"

struct Particle;
class VortEmitter;
class VortTexture;

// How the particles of one effect are born, move and fade; read from a particle file (XML) and shared by the
// emitters of the effect. Whoever needs other values changes a clone.
//
//   const auto config = std::make_shared<VortEmitterConfig>(fileText, texture);
//   const auto emitter = make<VortEmitter>(config);
//
// Lengths are layout units, y grows downwards, angles are radians, times seconds. Every value may vary by its
// variance to both sides.
class VortEmitterConfig {
 public:
  static constexpr int EMITTER_TYPE_GRAVITY = 0;  // thrown, then pulled
  static constexpr int EMITTER_TYPE_RADIAL = 1;   // circling about the emission point, inwards
  static constexpr int MaxParticles = 8192;

  VortEmitterConfig() = default;
  // Throws std::invalid_argument for blend factors that don't exist.
  explicit VortEmitterConfig(std::string_view file, std::shared_ptr<VortTexture> defaultTexture = nullptr);
  std::shared_ptr<VortEmitterConfig> clone() const { return std::make_shared<VortEmitterConfig>(*this); }

  int mEmitterType = EMITTER_TYPE_GRAVITY;
  int mMaxNumParticles = 0;
  double mLifespan = 0, mLifespanVariance = 0;
  double mEmitterXVariance = 0, mEmitterYVariance = 0;  // of the place of birth

  double mStartSize = 0, mStartSizeVariance = 0;  // width
  double mEndSize = 0, mEndSizeVariance = 0;
  double mStartRotation = 0, mStartRotationVariance = 0;
  double mEndRotation = 0, mEndRotationVariance = 0;

  double mEmitAngle = 0, mEmitAngleVariance = 0;
  // Thrown.
  double mSpeed = 0, mSpeedVariance = 0;
  double mGravityX = 0, mGravityY = 0;
  double mRadialAcceleration = 0, mRadialAccelerationVariance = 0;  // away from the emission point
  double mTangentialAcceleration = 0, mTangentialAccelerationVariance = 0;
  // Circling.
  double mMaxRadius = 0, mMaxRadiusVariance = 0;
  double mMinRadius = 0;  // nearer ones vanish
  double mRotatePerSecond = 0, mRotatePerSecondVariance = 0;

  ColorArgb mStartColor, mStartColorVariance;
  ColorArgb mEndColor, mEndColorVariance;
  BlendFactor mBlendFactorSource = BlendFactor::SourceAlpha;
  BlendFactor mBlendFactorDestination = BlendFactor::OneMinusSourceAlpha;
  std::shared_ptr<VortTexture> mDefaultTexture;

  // A new life. False when it would be too short to be seen: the particle isn't born. With forceValidLifespan
  // it always is.
  bool initParticle(Particle& particle, const VortEmitter& emitter, bool forceValidLifespan = false) const;
  void advanceParticle(Particle& particle, const VortEmitter& emitter, double passedTime) const;

 private:
  double drawLifespan(bool forceValidLifespan) const;
};
