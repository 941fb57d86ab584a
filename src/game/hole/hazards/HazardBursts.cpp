/*
 * Starts brief particle bursts at a card's place, in the effects layer of the current board, so a
 * board has to be in play. Sand, water and rough pass their shared settings on as they are, while
 * crabgrass alters a copy of the coins' settings. Where grass is cut, a delayed step also takes
 * the overlay off the card.
 */
#include "game/hole/hazards/HazardBursts.h"

#include "game/hole/HoleTime.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/CardBoard.h"
#include "game/hole/hud/HudPicture.h"
#include "game/kit/effects/Sparks.h"

namespace {

constexpr double ShortBurstSeconds = 0.2;

std::shared_ptr<VortEmitter> burstAt(const GameCard& card, double seconds, const Particles::Config& config,
                                     const Particles::Texture& texture = nullptr) {
  return Sparks::burst(*CardBoard::current()->StageEffects, {card.x(), card.y()}, seconds, config,
                       {.texture = texture});
}

// Blades of grass that spring up as coins do.
void throwGrass(const GameCard& card, double seconds, int blades, double lifeSeconds) {
  constexpr double LifeVariance = 0.5;
  if (!Particles::CoinConfig) return;
  // A clone, because the changes below would otherwise reach the bursts of coins as well.
  const auto config = Particles::CoinConfig->clone();
  config->mMaxNumParticles = blades;
  config->mLifespan = lifeSeconds;
  config->mLifespanVariance = LifeVariance;
  burstAt(card, seconds, config, hudPicture("grass"));
}

void stripGrass(const HazardBursts::Card& card) {
  constexpr double Delay = 0.1;
  HoleTime::callAfter(
      [card] {
        // The test comes 0.1 seconds after the burst starts, so callers may clear the hazard just
        // before or just after starting it. A card struck anew by then keeps its overlay; a played
        // one loses it whatever its hazard.
        const bool hasGrownAgain = !card->IsPlayed && card->hasHazard();
        if (!hasGrownAgain) card->removeHazardOverlay();
      },
      Delay);
}

}  // namespace

void HazardBursts::startSandAnimation(const GameCard& card) {
  constexpr double Seconds = 0.3;
  burstAt(card, Seconds, Particles::SandConfig);
}

void HazardBursts::startWaterAnimation(const GameCard& card) {
  burstAt(card, ShortBurstSeconds, Particles::WaterConfig);
}

// The emitter is handed back so that the knock-back can move it along with the blade.
std::shared_ptr<VortEmitter> HazardBursts::startRoughAnimation(const Card& card) {
  stripGrass(card);
  return burstAt(*card, ShortBurstSeconds, Particles::RoughConfig);
}

void HazardBursts::startCrabgrassAnimation(const Card& card) {
  constexpr int Blades = 200;
  constexpr double LifeSeconds = 0.5;
  throwGrass(*card, ShortBurstSeconds, Blades, LifeSeconds);
  stripGrass(card);
}

// Takes no overlay off: the card has just turned rough and keeps its new picture.
void HazardBursts::startCrabgrassTrigger(const GameCard& card) {
  constexpr int Blades = 300;
  constexpr double Seconds = 0.4, LifeSeconds = 2.5;
  throwGrass(card, Seconds, Blades, LifeSeconds);
}
