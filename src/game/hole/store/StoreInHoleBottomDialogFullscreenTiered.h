#pragma once

#include "game/core/player/PremiumItems.h"
#include "platform/core/Callback.h"

// Three offers of one power-up for money. Nothing is for sale yet: it closes at once.
class StoreInHoleBottomDialogFullscreenTiered {
 public:
  StoreInHoleBottomDialogFullscreenTiered() = delete;
  static void show(const PremiumItems::Item& /*item*/, const Callback<>& onClose = nullptr) { onClose(); }
  static bool isShowing() { return false; }
};
