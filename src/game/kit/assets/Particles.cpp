/*
 * Fills the shared particle textures and then one emitter config for each entry of a table, which
 * pairs a packaged .pex file with the texture its particles are drawn with. Textures::MiscGame
 * must be loaded before init(), as several pictures are taken from that sheet. A file that is
 * missing or can't be parsed is logged, and its config is made from empty text instead.
 */
#include "game/kit/assets/Particles.h"

#include <stdexcept>

#include "framework/Console.h"
#include "game/kit/assets/Textures.h"
#include "platform/core/Platform.h"
#include "platform/data/ByteArray.h"
#include "platform/data/Files.h"
#include "renderer/particle/VortEmitterConfig.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

// Holds references, not copies: `config` is the static field that init() assigns through, and
// `texture` has to be filled by the time the entry is read.
struct Entry {
  Particles::Config& config;
  const char* file;
  const Particles::Texture& texture;
};

// "beam" is read from data/particles/beam.pex. The package is named outright, so a copy in the
// game's storage doesn't replace the file, as it would with GameAssets.
Particles::Config read(const std::string& name, const Particles::Texture& texture) {
  const std::string file = "data/particles/" + name + ".pex";
  const auto document = Platform::the().files->read(Files::Root::Package, file);
  if (!document) Console::warning("No particles " + file);
  try {
    return std::make_shared<VortEmitterConfig>(document ? toText(*document) : "", texture);
  } catch (const std::invalid_argument& error) {
    // Only std::invalid_argument is handled here; any other exception leaves init(). The texture
    // is passed on, so the substitute still has its picture.
    Console::error("Broken particles " + file, &error);
    return std::make_shared<VortEmitterConfig>("", texture);
  }
}

// `size` serves as width and height, so these pictures are square: "flame" with 64 is
// textures/flame.png at 64 by 64. The density stays 1 unless given.
Particles::Texture picture(const char* name, int size, double pixelDensity = 1) {
  return Textures::addTextureFromFile(std::string("textures/") + name + ".png", size, size,
                                      {.pixelDensity = pixelDensity});
}

}  // namespace

void Particles::init() {
  FlameTexture = picture("flame", 64);
  EmberTexture = picture("ember", 32);
  DiscoLightsTexture = picture("particleDiscoSquare", 32);
  SoilTexture = picture("texture_soil", 128, 2);  // seen as a thing, not as a spark
  const auto inGame = [](const char* name) { return Textures::MiscGame->getTexture(name); };
  // Both names share one texture from the sheet, so a change to its content would show in bombs,
  // beams and plasma alike.
  BombTexture = BeamTexture = inGame("beam");
  StarTexture = inGame("particleStar");
  // These have no static field of their own; they reach the game only through the configs below.
  const Texture coin = inGame("Coin"), water = inGame("water_particle"), sand = inGame("sand_particle"),
                grass = inGame("grass"), burn = inGame("burnmask");

  // A new effect needs a line here, with its static config, the file's name without folder and
  // ending, and a texture loaded above.
  const Entry entries[] = {
      {FlameConfig, "particle_flameburst", FlameTexture},
      {FireWideConfig, "particle_OnFireWide", FlameTexture},
      {BeamConfig, "beam", BeamTexture},
      {PlasmaConfig, "plasma", BeamTexture},
      {BombConfig, "particle_Bomb", BombTexture},
      {DiscoLightsConfig, "particle_Discoball", DiscoLightsTexture},
      {LuckyConfig, "particle_Lucky", EmberTexture},
      {CoinConfig, "particle_coins", coin},
      {FlawlessVignetteConfig, "particle_VignetteFlawless", StarTexture},
      {FlawlessCardConfig, "particle_CardFlawless", StarTexture},
      {SmokeConfig, "particle_smoke", EmberTexture},
      {WaterConfig, "particle_water", water},
      {SandConfig, "particle_sand", sand},
      {RoughConfig, "particle_rough", grass},
      {SmallBurstConfig, "particle_small_burst", EmberTexture},
      {LargeBurstConfig, "particle_large_burst", EmberTexture},
      {FireworksConfig, "particle_fireworks", StarTexture},
      {FlameTrailConfig, "particle_flameTrail", FlameTexture},
      {FlameTrailExplosionConfig, "particle_cardTrailExplosion", FlameTexture},
      {BullseyeSmokeConfig, "particle_bullseyeSmoke", EmberTexture},
      {BullseyeCardDebrisConfig, "particle_bullseyeCardDebris", burn},
      {DefuseSparkleConfig, "particle_defuserSparkle", StarTexture},
      {DefuseSparkleGreenConfig, "particle_defuserSparkleGreen", StarTexture},
      {XRayActivateConfig, "particle_xrayActivate", FlameTexture},
      {XRayVortexConfig, "particle_xrayVortex", EmberTexture},
      {JokerWildConfig, "particle_jokerWild", EmberTexture},
      {PlacardMultiplierTrailConfig, "placardMultiTrail", StarTexture},
  };
  // Each run makes new config objects. Whoever still holds one from an earlier init() keeps the
  // old object, with its old texture.
  for (const Entry& entry : entries) entry.config = read(entry.file, entry.texture);
}
