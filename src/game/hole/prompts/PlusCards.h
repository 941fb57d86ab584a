#pragma once

#include <memory>
#include <string>

#include "platform/core/Callback.h"

class PlayBoard;
class VortElementContainer;

// The item that adds cards to an empty draw pile, as the out-of-cards bar and the upsell sell it.
struct PlusCards {
  static int perUse();         // at least 1
  static std::string label();  // "5 more"

  // Uses a unit in the running hole, and buys it first unless the player has one. The cards are the caller's
  // to give, in one of the two ways below.
  static void buy(const Callback<bool>& onUsed);

  // All at once, and the first is drawn.
  static void give(PlayBoard& board);

  // Backs that stand for the cards: one each, or one for all when they are many.
  static void addBacks(VortElementContainer& fan);
  // They leave their fan and fly onto the pile one after the other; then the first is drawn. The board takes
  // no input until then.
  static void flyIn(const std::shared_ptr<PlayBoard>& board, VortElementContainer& fan);
};
