#include "game/hole/board/FlawlessCardBurst.h"

#include <algorithm>
#include <deque>

#include "game/hole/HoleTime.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/CardBoard.h"
#include "game/kit/effects/Sparks.h"

namespace {

// Emitters at rest, the longest at rest first. They stay on the stage.
using Pool = std::deque<std::shared_ptr<VortEmitter>>;

std::shared_ptr<Pool>& currentPool() {
  static std::shared_ptr<Pool> pool;
  return pool;
}

std::shared_ptr<VortEmitter> takeEmitter(Pool& pool) {
  if (pool.empty()) return Sparks::make(Particles::FlawlessCardConfig, Particles::StarTexture);
  const auto emitter = pool.front();
  pool.pop_front();
  return emitter;
}

// An emitter may say more than once that its last star has gone.
void comeToRest(const std::shared_ptr<VortEmitter>& emitter, const std::weak_ptr<Pool>& home) {
  const auto pool = home.lock();
  if (!pool) return emitter->removeFromParent();
  if (std::find(pool->begin(), pool->end(), emitter) == pool->end()) pool->push_back(emitter);
}

}  // namespace

void FlawlessCardBurst::start(const std::shared_ptr<GameCard>& card) {
  auto& pool = currentPool();
  if (!pool) pool = std::make_shared<Pool>();
  const auto emitter = takeEmitter(*pool);
  if (!emitter) return;
  CardBoard::current()->StageEffects->addChild(emitter);
  emitter->follow(card);

  const Callback<> onDone = [stars = std::weak_ptr(emitter), home = std::weak_ptr(pool)] {
    if (const auto held = stars.lock()) comeToRest(held, home);
  };
  // In the next frame, when the emitter has found the card.
  HoleTime::callAfter([emitter, onDone] { emitter->start(BURST_DURATION, false, onDone); }, 0);
}

void FlawlessCardBurst::cleanup() {
  const auto pool = std::exchange(currentPool(), nullptr);
  if (!pool) return;
  for (const auto& emitter : *pool) emitter->removeFromParent();
}
