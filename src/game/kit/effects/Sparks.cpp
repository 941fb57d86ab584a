/*
 * Builds particle emitters and places short bursts of them in a layer. Both ways give null when
 * there is no configuration or no texture, so callers must check the result.
 */
#include "game/kit/effects/Sparks.h"

#include "renderer/particle/VortEmitterConfig.h"

std::shared_ptr<VortEmitter> Sparks::make(const Particles::Config& config, const Particles::Texture& texture,
                                          bool useGpu) {
  if (!config || !(texture || config->mDefaultTexture)) return nullptr;
  return ::make<VortEmitter>(config, texture, useGpu);
}

std::shared_ptr<VortEmitter> Sparks::burst(VortElementContainer& layer, Point place, double seconds,
                                           const Particles::Config& config, const Burst& options) {
  const auto emitter = make(config, options.texture, options.useGpu);
  if (!emitter) return nullptr;
  emitter->setX(place.x);
  emitter->setY(place.y);
  emitter->setScaleX(options.scale);
  emitter->setScaleY(options.scale);
  // Inserting at the index of `below` pushes that child one up, so the sparks are drawn under it;
  // without one they go on top.
  layer.addChildAt(emitter, options.below ? layer.getChildIndex(options.below) : layer.numChildren());
  emitter->start(seconds);
  return emitter;
}
