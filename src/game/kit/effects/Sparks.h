#pragma once

#include <memory>

#include "game/kit/assets/Particles.h"
#include "platform/core/Geometry.h"
#include "renderer/elements/VortElementContainer.h"
#include "renderer/elements/VortEmitter.h"

// Emitters of the game's particle catalogue. A picture that could not be loaded costs its sparks, nothing
// else: there is no emitter then.
struct Sparks {
  static std::shared_ptr<VortEmitter> make(const Particles::Config& config,
                                           const Particles::Texture& texture = nullptr, bool useGpu = false);

  struct Burst {
    Particles::Texture texture = nullptr;  // in place of the configuration's own
    double scale = 1;
    bool useGpu = false;
    const VortElement* below = nullptr;  // a child of the layer; none: on top
  };
  // Sparks for a moment. They take themselves away.
  static std::shared_ptr<VortEmitter> burst(VortElementContainer& layer, Point place, double seconds,
                                            const Particles::Config& config, const Burst& options);
  static std::shared_ptr<VortEmitter> burst(VortElementContainer& layer, Point place, double seconds,
                                            const Particles::Config& config) {
    return burst(layer, place, seconds, config, Burst());
  }
};
