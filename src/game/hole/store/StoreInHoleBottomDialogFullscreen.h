#pragma once

#include "game/core/player/PremiumItems.h"
#include "platform/core/Callback.h"

// The offer of one power-up for money. Nothing is for sale yet: it closes at once.
class StoreInHoleBottomDialogFullscreen {
 public:
  StoreInHoleBottomDialogFullscreen() = delete;
  static void show(const PremiumItems::Item& /*item*/, const Callback<>& onClose = nullptr) { onClose(); }
  static bool isShowing() { return false; }
};
