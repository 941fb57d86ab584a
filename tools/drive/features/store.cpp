// The store within a hole.

#include <stdexcept>

#include "drive/Feature.h"
#include "drive/Script.h"
#include "drive/Sight.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/powerups/premium/PremiumPowerupBase.h"
#include "game/hole/store/FreePowerupContainer.h"
#include "game/hole/store/PowerupCard.h"
#include "game/hole/store/StoreInHoleBottomItem_v2.h"
#include "game/hole/store/StoreInHoleBottom_v2.h"
#include "game/hole/store/StoreInHoleItemDialogBase.h"
#include "platform/core/Platform.h"
#include "platform/data/Json.h"
#include "platform/display/Display.h"

namespace {

// Null outside a hole, and also when the board's store is of another class; callers must check.
std::shared_ptr<StoreInHoleBottom_v2> storeInPlay() {
  return Session::board() ? std::dynamic_pointer_cast<StoreInHoleBottom_v2>(Session::board()->Store)
                          : nullptr;
}

// Without a store in play the key "store" is left out altogether, so a script can tell that from a
// store that is hidden.
void describeStore(Json& state) {
  const auto store = storeInPlay();
  if (!store || !store->board()) return;
  // The array keeps the sequence of the slots, which the object, keyed by item id, does not
  // promise.
  Json order = Json::array(), slots = Json::object();
  for (const auto& slot : store->slots()) {
    // A slot of another class has no count or glow to ask for and reports 0 and false; the lock
    // and the use are known for every slot.
    const auto stack = std::dynamic_pointer_cast<StoreInHoleBottomItem_v2>(slot);
    order.push_back(slot->itemID());
    slots[std::to_string(slot->itemID())] = {{"count", stack ? stack->shownCount() : 0},
                                             {"glows", stack && stack->hasAttention()},
                                             {"locked", slot->isLocked()},
                                             {"inUse", slot->inUse}};
  }
  const auto& freeCard = store->freeSlot()->card();
  const auto dialog = StoreInHoleItemDialogBase::dialog();
  // For "free", "dialog" and "powerup" the id 0 means that there is none.
  state["store"] = {{"showing", store->showing()},
                    {"available", store->available()},
                    {"takesTaps", store->taps.isOpen()},
                    {"canDraw", store->board()->drawing.isOpen()},
                    {"turning", store->isTurning()},
                    {"order", order},
                    {"slots", slots},
                    {"free", freeCard ? freeCard->itemID() : 0},
                    {"dialog", dialog ? dialog->item().item_id() : 0},
                    {"powerup", store->isPowerupActive() ? store->currPowerup()->itemID() : 0},
                    {"hint", store->hint()}};
}

Feature::Target::Nodes findItem(const Line& line) {
  const auto store = storeInPlay();
  if (!store) return {};
  // This comes before the word is read as a number, because "free" isn't one.
  if (line.word(0) == "free") return Sight().named("freeSlot");
  const auto slot = store->getStoreItem(line.integer(0));
  return slot ? Feature::Target::Nodes{slot} : Feature::Target::Nodes{};
}

// Drags the drum to the left, slot by slot, until the item is wholly on the screen.
void turnToItem(Session& session, const Line& line) {
  // The rest is used twice: as the drag's last argument, and as the time that passes before the
  // drum's position is read again.
  constexpr double DragSeconds = 0.15, RestSeconds = 0.3;
  const auto store = storeInPlay();
  const auto slot = store ? store->getStoreItem(line.integer(0)) : nullptr;
  if (!slot) throw std::runtime_error("it isn't there");
  // The limit grows with the number of slots, so a drum that fails to move ends in the error below
  // instead of an endless loop.
  for (std::size_t drags = 0; drags <= store->slots().size(); ++drags) {
    // The position is checked before each drag, so an item already in view causes no drag.
    if (slot->localToGlobal({}).x <= Platform::the().display->width()) return;
    const double width = store->iconWidth();
    // The slot is asked for anew in each round, since its place on the screen is where the next
    // drag begins. A store with fewer than two slots makes at() throw.
    const auto second = store->slots().at(1);
    // The finger travels 1.3 icon widths to the left: with icons 100 wide, from 30 to 130 left of
    // the slot's origin.
    session.drag(second->localToGlobal({-0.3 * width, -width / 2}),
                 second->localToGlobal({-1.6 * width, -width / 2}), DragSeconds, RestSeconds);
    session.passSeconds(RestSeconds);
  }
  throw std::runtime_error("the drum does not turn");
}

// Marks the pile's top card as carrying the power-up, and keeps the pile's own count in step with
// its cards.
void putPowerupOnPile(Script& script, const Line& line) {
  script.session();
  DeckCard* const top = Session::board() ? Session::board()->Draw->getTopCard() : nullptr;
  if (!top) throw std::runtime_error("there is no draw pile");
  DrawDeck& pile = *Session::board()->Draw;
  // A negative InsertedPowerup means that the card carries none, and only then does the count
  // rise. With a count of 2, the first command on a bare card makes it 3; a second one on the same
  // card swaps the id and leaves 3.
  if (top->InsertedPowerup < 0) pile.setNumPowerups(pile.numPowerups() + 1);
  top->InsertedPowerup = line.integer(0);
}

// Registration happens as a side effect of initialising this constant. The target "item" has two
// functions: findItem looks the slot up, and turnToItem brings it into view.
const bool hasStore = Feature::add(
    {.commands = {{"powerup", "1009", "the next draw gives the card of this power-up", &putPowerupOnPile}},
     .targets = {{"item", "1005", &findItem, &turnToItem}},
     .describe = &describeStore});

}  // namespace
