#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "framework/Gate.h"
#include "game/core/player/PremiumItems.h"
#include "platform/core/Event.h"
#include "platform/core/Geometry.h"

class Button;
class DisplayContainer;
class DisplayObject;
class StoreInHoleBase;

// What the dialogs that sell power-ups for money have in common: prices, art, and the way of bought goods.
struct Offer {
  struct Goods {
    int itemId, count;  // item 0: lives
    bool operator==(const Goods&) const = default;
  };

  // Calls `build` once the product has its price, or will not get one soon. Meanwhile the dialog holds a
  // spinner, which it releases in `build`, or when it closes before.
  static void awaitPrice(const std::string& sku, bool dimmer, Gate::Hold& spinner, const Callback<>& build);
  // A product without a price or without goods is not for sale: the button says so and is off.
  static void showPrice(Button& button, const std::string& sku);

  static std::string description(const PremiumItems::Item& item);
  // Into a text field of the art, in the middle of its height.
  static void write(DisplayContainer& art, std::string_view field, std::string_view text);
  // The item's picture in place of every card of the art, centred on it.
  static void showCards(DisplayContainer& art, int itemId, double scale);
  static std::shared_ptr<Button> takeButton(DisplayObject& placeholder, const Listener& onPress);

  static std::shared_ptr<StoreInHoleBase> store();  // of the hole in play, or none
  // The item's slot keeps its count during a purchase. It catches up when the cards arrive, or at once.
  static void holdCount(int itemId);
  static void releaseCount(int itemId, bool cardsFollow);
  static void deal(const std::vector<Goods>& goods, Point from);  // a point of the base layer
  static void openBundle();                                       // the one on offer now
};
