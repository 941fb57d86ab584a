#pragma once

#include <functional>
#include <memory>

#include "platform/core/Callback.h"
#include "platform/core/Geometry.h"
#include "renderer/elements/VortElementContainer.h"

// Where lives and bought items fly to, as their flights see it.

// The notification strip. It shows a count of lives of its own, which flights and spent hearts change before
// or after the player's true one.
class LivesStrip {
 public:
  virtual ~LivesStrip() = default;
  virtual bool isVisible() const = 0;
  virtual void show(bool hideFooter) = 0;
  virtual void hide() = 0;
  virtual void pledgeLives(int count) = 0;  // to the hole that begins: they are the player's until he plays
  // So many of the player's lives are still on their way to the strip: it shows each as it arrives.
  virtual void decrementLives(int count) = 0;
  virtual void incrementLives() = 0;
  virtual void enableLivesUpdate(bool follows) = 0;  // false: the count stays where it is put
  virtual Point getProfilePicPos() const = 0;        // the middle of the avatar, in units of the GPU stage
};

// The store within a hole.
class ItemShelf {
 public:
  virtual ~ItemShelf() = default;
  virtual Point getPolePosition() const = 0;  // where items fly in, in units of the GPU stage
  virtual void showPowerup(int itemId, const Callback<>& onDone) = 0;  // brings the item's slot into view
  // The item's slot gives under it and shows its new count, unless that is held back.
  virtual void itemArrived(int itemId) = 0;
  virtual std::shared_ptr<VortElement> element() const = 0;
};

// Those that are there now; each may be none. The application knows them, and sets these at its start.
struct GoodsTargets {
  GoodsTargets() = delete;

  static inline std::function<std::shared_ptr<LivesStrip>()> strip;
  static inline std::function<std::shared_ptr<ItemShelf>()> shelf;
  static inline std::function<std::shared_ptr<VortElementContainer>()> cardEffects;  // of the hole in play
};
