#pragma once

#include <memory>

#include "game/core/player/PremiumItems.h"
#include "renderer/elements/VortElementContainer.h"

class AttentionGlow;

// A power-up as a playing card in a golden border, around its origin. It takes no taps.
class PowerupCard : public VortElementContainer {
 public:
  // tutorial: the card introduces its item.
  explicit PowerupCard(const PremiumItems::Item& item, bool tutorial = false, bool facedown = false);
  void setUp() override;

  const PremiumItems::Item& item() const { return _item; }
  int itemID() const { return _item.item_id(); }
  bool tutorial() const { return _tutorial; }
  double cardHeight() const { return _cardHeight; }

  void flipFaceUp();
  void startGlow();
  void stopGlow();
  void cleanup();  // the glow ends, and the card leaves its parent

 private:
  PremiumItems::Item _item;
  bool _tutorial, _facedown;
  double _cardHeight = 0;
  std::shared_ptr<VortElementContainer> _face;
  std::shared_ptr<VortImage> _back;
  std::shared_ptr<AttentionGlow> _glow;
};
