/*
 * Holds the hole's one mega in a registry and passes each operation on to it. A preview cleans up
 * the old mega, makes a new one and starts it; endPreview() then lets it loose or stops it. The
 * active flag and the purchase are kept beside the mega: cleanup() resets the flag but leaves the
 * purchase.
 */
#include "game/hole/powerups/MegaPowerup.h"

#include <utility>

#include "game/hole/OfHole.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/powerups/CardsGoneWild.h"
#include "game/hole/powerups/mega/DarezoRampage.h"
#include "game/hole/powerups/mega/LuckyShot.h"

namespace {

struct MegaRegistry {
  std::shared_ptr<MegaPowerupBase> current;
  bool isActive = false;
  std::optional<MegaPowerup::Type> purchase;
};

OfHole<MegaRegistry> megaRegistry;

// Type::None gives null, so setting that type empties the registry.
std::shared_ptr<MegaPowerupBase> makeMega(MegaPowerup::Type type, PlayBoard& board) {
  switch (type) {
    case MegaPowerup::Type::CardsGoneWild:
      return make<CardsGoneWild>(board);
    case MegaPowerup::Type::DarezoRampage:
      return make<DarezoRampage>(board);
    case MegaPowerup::Type::LuckyShot:
      return make<LuckyShot>(board);
    default:
      return nullptr;
  }
}

}  // namespace

void MegaPowerup::setType(Type type) {
  // Without a board there is nothing to build on, and the registry is left empty.
  const auto board = PlayBoard::current();
  megaRegistry->current = board ? makeMega(type, *board) : nullptr;
}

const std::shared_ptr<MegaPowerupBase>& MegaPowerup::getPowerUp() {
  return megaRegistry->current;
}

// Each operation holds the mega while it runs: it may take itself out of the registry.

void MegaPowerup::start(double powerLevel, const Callback<>& onComplete, bool startInPreview) {
  const auto mega = getPowerUp();
  if (!mega) return;
  // Set before the start, so that a mega which finishes during start() can already report it.
  mega->setOnComplete(onComplete);
  mega->start(powerLevel, startInPreview);
}

void MegaPowerup::preview(Type type, double powerLevel) {
  cleanup();
  setType(type);
  start(powerLevel, nullptr, true);
}

void MegaPowerup::endPreview(bool startMega, const Callback<>& onMegaComplete) {
  const auto mega = getPowerUp();
  if (!mega) return;
  // An empty callback leaves the one from the start in place.
  if (onMegaComplete) mega->setOnComplete(onMegaComplete);
  startMega ? mega->endPreview() : mega->stop();
}

void MegaPowerup::activate() {
  if (const auto mega = getPowerUp()) mega->activate();
}

void MegaPowerup::setPaused(bool paused) {
  if (const auto mega = getPowerUp()) mega->setPaused(paused);
}

void MegaPowerup::stop() {
  if (const auto mega = getPowerUp()) mega->stop();
}

void MegaPowerup::cleanup() {
  megaRegistry->isActive = false;
  // Takes the mega out before cleaning it up: whatever calls back in here meanwhile finds no mega,
  // and the local pointer keeps it alive until its cleanup is done.
  if (const auto mega = std::exchange(megaRegistry->current, nullptr)) mega->cleanup();
}

void MegaPowerup::setCurrentlyActive(bool active) {
  megaRegistry->isActive = active;
}

bool MegaPowerup::isCurrentlyActive() {
  return megaRegistry->isActive;
}

void MegaPowerup::setCurrentPurchase(std::optional<Type> type) {
  megaRegistry->purchase = type;
}

std::optional<MegaPowerup::Type> MegaPowerup::getCurrentPurchase() {
  return megaRegistry->purchase;
}
