#pragma once

#include <memory>

class VortEmitterConfig;
class VortTexture;

// How the sparks, flames and splashes of the game's effects look: one configuration for each effect, read
// from data/particles. They are never changed; whoever needs another colour or gravity clones one.
class Particles {
 public:
  using Config = std::shared_ptr<VortEmitterConfig>;
  using Texture = std::shared_ptr<VortTexture>;

  Particles() = delete;

  static inline Texture FlameTexture, EmberTexture, DiscoLightsTexture, SoilTexture, BeamTexture, BombTexture,
      StarTexture;

  // Cards.
  static inline Config FlameConfig;  // a burning card; started with EmberTexture
  static inline Config BombConfig, LuckyConfig, FlawlessCardConfig, JokerWildConfig;
  static inline Config FlameTrailConfig, FlameTrailExplosionConfig;
  static inline Config BullseyeSmokeConfig, BullseyeCardDebrisConfig;
  static inline Config DefuseSparkleConfig, DefuseSparkleGreenConfig;
  static inline Config XRayActivateConfig, XRayVortexConfig;
  // The board.
  static inline Config FireWideConfig, SmokeConfig, FlawlessVignetteConfig;
  static inline Config BeamConfig, PlasmaConfig, DiscoLightsConfig;
  static inline Config CoinConfig, WaterConfig, SandConfig, RoughConfig;  // hazards that go
  // Rewards.
  static inline Config SmallBurstConfig, LargeBurstConfig, FireworksConfig, PlacardMultiplierTrailConfig;

  // Once, when the game's sheets are described.
  static void init();
};
