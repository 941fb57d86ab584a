#pragma once

#include <memory>
#include <vector>

#include "game/hole/powerups/previews/PreviewCards.h"
#include "platform/core/Callback.h"

class EffectBase;

// Shows what a power-up will do while it waits for its tap: every target loops a small motion, and the other
// cards take no taps. It is shown once and hidden once, and leaves every card as it was.
class PrevisAnimationBase : public Object {
 public:
  using Card = std::shared_ptr<GameCard>;

  explicit PrevisAnimationBase(std::shared_ptr<PreviewCards> cards);

  virtual void show();
  // Lets every card come to rest. A later callback replaces an earlier one.
  virtual void hide(const Callback<>& onComplete = nullptr);
  bool removeObject(const Card& card);  // its motion ends at once; false: it had none

 protected:
  // An endless motion.
  virtual std::shared_ptr<EffectBase> addEffect(const Card& card, const Callback<>& onDone) = 0;
  bool isRunning() const { return !_animations.empty(); }

 private:
  struct Animation {
    Card card;
    std::weak_ptr<EffectBase> effect;  // the clock keeps it, and it keeps the preview
  };

  void onDone(const Card& card);
  void finish();

  std::shared_ptr<PreviewCards> _cards;
  std::vector<Animation> _animations;
  Callback<> _onComplete;
  bool _done = false;
};
