/*
 * Fills an effect's settings from XML and uses them to start and move particles. Two tables tie
 * element names to members, so the constructor reads most values in loops and then corrects those
 * that need limits. initParticle draws the starting values and turns the end values into changes
 * per second, which advanceParticle adds up step by step. The values for both emitter types are
 * drawn at birth; the type only matters when the particle is advanced.
 */
#include "renderer/particle/VortEmitterConfig.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>
#include <string>

#include "platform/core/DebugOutput.h"
#include "platform/core/Platform.h"
#include "platform/core/Random.h"
#include "platform/data/Xml.h"
#include "renderer/elements/VortEmitter.h"
#include "renderer/particle/Particle.h"
#include "renderer/texture/VortTexture.h"

namespace {

using Config = VortEmitterConfig;

constexpr double ShortestLife = 1.0 / 30;
// Ends the search when the settings can't yield a valid life, as with a life span of 0.01 and no
// variance.
constexpr int MaxLifeDraws = 100;
constexpr double SmallestSize = 0.1;
constexpr double SmallestDistance = 0.01;

// The file.

constexpr double Radians = std::numbers::pi / 180;

// One value of the file: the number read is multiplied by factor and stored through the member
// pointer. An angle of 90 with the factor -Radians becomes -pi / 2. The names are lookup keys, so
// their spelling counts, down to the capital in FinishParticleSizeVariance.
struct Number {
  const char* element;
  const char* attribute;
  double Config::*value;
  double factor;
};
// In the file y and angles point the other way.
constexpr Number Numbers[] = {
    {"sourcePositionVariance", "x", &Config::mEmitterXVariance, 1},
    {"sourcePositionVariance", "y", &Config::mEmitterYVariance, 1},
    {"particleLifeSpan", "value", &Config::mLifespan, 1},
    {"particleLifespanVariance", "value", &Config::mLifespanVariance, 1},
    {"startParticleSize", "value", &Config::mStartSize, 1},
    {"startParticleSizeVariance", "value", &Config::mStartSizeVariance, 1},
    {"finishParticleSize", "value", &Config::mEndSize, 1},
    {"FinishParticleSizeVariance", "value", &Config::mEndSizeVariance, 1},
    {"angle", "value", &Config::mEmitAngle, -Radians},
    {"angleVariance", "value", &Config::mEmitAngleVariance, Radians},
    {"rotationStart", "value", &Config::mStartRotation, -Radians},
    {"rotationStartVariance", "value", &Config::mStartRotationVariance, Radians},
    {"rotationEnd", "value", &Config::mEndRotation, -Radians},
    {"rotationEndVariance", "value", &Config::mEndRotationVariance, Radians},
    {"speed", "value", &Config::mSpeed, 1},
    {"speedVariance", "value", &Config::mSpeedVariance, 1},
    {"gravity", "x", &Config::mGravityX, 1},
    {"gravity", "y", &Config::mGravityY, -1},
    {"radialAcceleration", "value", &Config::mRadialAcceleration, 1},
    {"radialAccelVariance", "value", &Config::mRadialAccelerationVariance, 1},
    {"tangentialAcceleration", "value", &Config::mTangentialAcceleration, -1},
    {"tangentialAccelVariance", "value", &Config::mTangentialAccelerationVariance, 1},
    {"maxRadius", "value", &Config::mMaxRadius, 1},
    {"maxRadiusVariance", "value", &Config::mMaxRadiusVariance, 1},
    {"minRadius", "value", &Config::mMinRadius, 1},
    {"rotatePerSecond", "value", &Config::mRotatePerSecond, Radians},
    {"rotatePerSecondVariance", "value", &Config::mRotatePerSecondVariance, Radians},
};

struct Color {
  const char* element;
  ColorArgb Config::*value;
};
constexpr Color Colors[] = {
    {"startColor", &Config::mStartColor},
    {"startColorVariance", &Config::mStartColorVariance},
    {"finishColor", &Config::mEndColor},
    {"finishColorVariance", &Config::mEndColorVariance},
};

BlendFactor blendFactor(const XmlNode& value, BlendFactor missing) {
  if (!value) return missing;
  // The numbers of OpenGL.
  const int number = value.attribute("value").as_int();
  switch (number) {
    case 0:
      return BlendFactor::Zero;
    case 1:
      return BlendFactor::One;
    case 768:
      return BlendFactor::SourceColor;
    case 769:
      return BlendFactor::OneMinusSourceColor;
    case 770:
      return BlendFactor::SourceAlpha;
    case 771:
      return BlendFactor::OneMinusSourceAlpha;
    case 772:
      return BlendFactor::DestinationAlpha;
    case 773:
      return BlendFactor::OneMinusDestinationAlpha;
    case 774:
      return BlendFactor::DestinationColor;
    case 775:
      return BlendFactor::OneMinusDestinationColor;
    default:
      // Leaves the constructor too, so no config comes of such a file.
      throw std::invalid_argument("unsupported blending function: " + std::to_string(number));
  }
}

// Chance.

double varied(double middle, double variance) {
  // For numbers from 0 to 1 the bracket runs from -1 to 1: middle 10, variance 4 and a draw of
  // 0.25 give 8. A number is drawn even when the variance is 0.
  return middle + variance * (2 * Platform::the().random->next() - 1);
}

ColorArgb varied(ColorArgb color, const ColorArgb& variance) {
  for (const auto channel : {&ColorArgb::red, &ColorArgb::green, &ColorArgb::blue, &ColorArgb::alpha}) {
    // A channel without variance draws no number. The sum isn't clamped, so a channel may leave
    // the range from 0 to 1.
    if (variance.*channel != 0) color.*channel = varied(color.*channel, variance.*channel);
  }
  return color;
}

}  // namespace

VortEmitterConfig::VortEmitterConfig(std::string_view file, std::shared_ptr<VortTexture> defaultTexture)
    : mDefaultTexture(std::move(defaultTexture)) {
  const auto document = parseXml(file);
  // The members then keep their defaults, among them a maximum of 0 particles.
  if (!document) {
    debugOutput("unreadable particle file");
    return;
  }
  const XmlNode root = document->document_element();

  for (const Number& number : Numbers) {
    this->*number.value = root.child(number.element).attribute(number.attribute).as_double() * number.factor;
  }
  for (const Color& color : Colors) {
    const XmlNode node = root.child(color.element);
    this->*color.value = {node.attribute("red").as_double(), node.attribute("green").as_double(),
                          node.attribute("blue").as_double(), node.attribute("alpha").as_double()};
  }
  mEmitterType = root.child("emitterType").attribute("value").as_int();
  mMaxNumParticles = std::clamp(root.child("maxParticles").attribute("value").as_int(), 0, MaxParticles);
  mLifespan = std::max(mLifespan, 0.01);
  // The factor in the table turns positive angles negative: 90 in the file is -pi / 2 and becomes
  // 3 pi / 2 here. Just one turn is added.
  if (mEmitAngle < 0) mEmitAngle += 2 * std::numbers::pi;
  // The member's present value is passed as the fallback, so a file without the element keeps the
  // default.
  mBlendFactorSource = blendFactor(root.child("blendFuncSource"), mBlendFactorSource);
  mBlendFactorDestination = blendFactor(root.child("blendFuncDestination"), mBlendFactorDestination);
}

double VortEmitterConfig::drawLifespan(bool forceValidLifespan) const {
  double life = varied(mLifespan, mLifespanVariance);
  for (int draws = 1; forceValidLifespan && life < ShortestLife; ++draws) {
    // The first draw counts, so this is reached after 100 draws that were all too short.
    if (draws == MaxLifeDraws) return ShortestLife;
    life = varied(mLifespan, mLifespanVariance);
  }
  return life;
}

bool VortEmitterConfig::initParticle(Particle& particle, const VortEmitter& emitter,
                                     bool forceValidLifespan) const {
  const double life = drawLifespan(forceValidLifespan);
  // Comes before the first write, so a refused particle stays as it was. It also keeps life
  // positive for the divisions below.
  if (life < ShortestLife) return false;
  Particle& p = particle;
  p.currentTime = 0;
  p.totalTime = life;

  p.x = varied(emitter.emitterX, mEmitterXVariance);
  p.y = varied(emitter.emitterY, mEmitterYVariance);
  p.startX = emitter.emitterX;
  p.startY = emitter.emitterY;
  const double angle = varied(mEmitAngle, mEmitAngleVariance);
  const double speed = varied(mSpeed, mSpeedVariance);
  p.velocityX = speed * std::cos(angle);
  p.velocityY = speed * std::sin(angle);

  p.emitRadius = varied(mMaxRadius, mMaxRadiusVariance);
  // Based on the middle radius, not the drawn one: with mMaxRadius 100 and a life of 2 it is -50
  // per second, so a particle born at 120 would end at 20.
  p.emitRadiusDelta = -mMaxRadius / life;
  // Drawn separately from the angle of the velocity, so the two usually differ.
  p.emitRotation = varied(mEmitAngle, mEmitAngleVariance);
  p.emitRotationDelta = varied(mRotatePerSecond, mRotatePerSecondVariance);
  p.radialAcceleration = varied(mRadialAcceleration, mRadialAccelerationVariance);
  p.tangentialAcceleration = varied(mTangentialAcceleration, mTangentialAccelerationVariance);

  const double startSize = std::max(varied(mStartSize, mStartSizeVariance), SmallestSize);
  const double endSize = std::max(varied(mEndSize, mEndSizeVariance), SmallestSize);
  const double width = emitter.texture()->Width();
  // Sizes are widths, scale is relative to the texture, which the emitter must already have. From
  // 32 to 16 on a texture 64 wide in 2 seconds, scale starts at 0.5 and changes by -0.125 per
  // second.
  p.scale = startSize / width;
  p.scaleDelta = (endSize - startSize) / life / width;

  p.color = varied(mStartColor, mStartColorVariance);
  const ColorArgb endColor = varied(mEndColor, mEndColorVariance);
  p.colorDelta = {(endColor.red - p.color.red) / life, (endColor.green - p.color.green) / life,
                  (endColor.blue - p.color.blue) / life, (endColor.alpha - p.color.alpha) / life};

  p.rotation = varied(mStartRotation, mStartRotationVariance);
  p.rotationDelta = (varied(mEndRotation, mEndRotationVariance) - p.rotation) / life;
  return true;
}

void VortEmitterConfig::advanceParticle(Particle& particle, const VortEmitter& emitter,
                                        double passedTime) const {
  Particle& p = particle;
  // Cuts the last step at the end of the life, so that nothing runs past its end value: with 0.03
  // seconds left, a step of 0.1 counts as 0.03.
  const double t = std::min(passedTime, p.totalTime - p.currentTime);
  p.currentTime += t;

  if (mEmitterType == EMITTER_TYPE_RADIAL) {
    p.emitRotation += p.emitRotationDelta * t;
    p.emitRadius += p.emitRadiusDelta * t;
    // Uses the emitter's present place, so circling particles follow a moving emitter; thrown ones
    // refer to where it stood at their birth.
    p.x = emitter.emitterX - std::cos(p.emitRotation) * p.emitRadius;
    p.y = emitter.emitterY - std::sin(p.emitRotation) * p.emitRadius;
    // Ends the life early by using up its time; the changes below are still applied for this step.
    if (p.emitRadius < mMinRadius) p.currentTime = p.totalTime;
  } else {
    const double dx = p.x - p.startX, dy = p.y - p.startY;
    // A particle still on its starting point has no direction; the minimum makes it 0 / 0.01 = 0
    // rather than a division by zero.
    const double distance = std::max(std::sqrt(dx * dx + dy * dy), SmallestDistance);
    const double radialX = dx / distance, radialY = dy / distance;
    // The tangent is the radial direction turned by a quarter: for (1, 0) it is (0, 1), downwards.
    p.velocityX += t * (mGravityX + radialX * p.radialAcceleration - radialY * p.tangentialAcceleration);
    p.velocityY += t * (mGravityY + radialY * p.radialAcceleration + radialX * p.tangentialAcceleration);
    // Uses the velocity just changed, so the path depends on the step: from rest with a pull of
    // 10, one step of 1 second moves 10 units, two of 0.5 move 2.5 + 5 = 7.5.
    p.x += p.velocityX * t;
    p.y += p.velocityY * t;
  }

  p.scale += p.scaleDelta * t;
  p.rotation += p.rotationDelta * t;
  p.color.red += p.colorDelta.red * t;
  p.color.green += p.colorDelta.green * t;
  p.color.blue += p.colorDelta.blue * t;
  p.color.alpha += p.colorDelta.alpha * t;
}
