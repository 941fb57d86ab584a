#pragma once

#include <array>
#include <span>
#include <vector>

#include "renderer/texture/VortTexture.h"

struct Particle;

// What a particle of scale 1 shows, about its own middle.
VortTexture::Picture particlePicture(const VortTexture& texture);

// Particles that the GPU moves by itself: for each the four corners of its quad, with all that tells where it
// is at any time. What stands where: VortProgram.h.
class VertexData {
 public:
  // Reals of a vertex in each slot, one slot after another.
  static constexpr std::array SlotSizes{2, 2, 4, 3, 2, 2, 4, 4};
  static constexpr int FloatsPerVertex = 23;

  void clear(int capacity);  // particles
  // A particle lives its life again and again from startTime to stopTime.
  void initGravityParticle(const Particle& particle, const VortTexture& texture, double startTime,
                           double stopTime);
  void initRadialParticle(const Particle& particle, const VortTexture& texture, double startTime,
                          double stopTime);

  int numParticles() const { return static_cast<int>(_reals.size()) / FloatsPerParticle; }
  double startTime(int particle) const { return _reals[first(particle) + StartTime]; }
  double lifeTime(int particle) const { return _reals[first(particle) + LifeTime]; }
  void setStopTime(int particle, double stopTime);

  std::span<const float> rawData() const { return _reals; }

 private:
  static constexpr int FloatsPerParticle = 4 * FloatsPerVertex;
  static constexpr std::size_t StartTime = 8, LifeTime = 9, StopTime = 10;

  static std::size_t first(int particle) { return static_cast<std::size_t>(particle * FloatsPerParticle); }
  void add(const Particle& particle, const VortTexture& texture, double startTime, double stopTime,
           const double (&position)[2], const double (&positionDelta)[2]);

  std::vector<float> _reals;
};
