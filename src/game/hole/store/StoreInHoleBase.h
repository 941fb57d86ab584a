#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/Gate.h"
#include "game/kit/ui/GoodsTargets.h"
#include "renderer/elements/VortElementContainer.h"

class PlayBoard;
class GameCard;
class PremiumPowerupBase;
class StoreInHoleItemBase;

// The store of power-ups under the board, for one hole: a slot for each item, the power-up that waits for its
// target, and the hint about it. This class holds the rules; how the store looks and moves is
// StoreInHoleBottom_v2's.
//
// The dialog of an item starts its power-up. The first tap that the power-up accepts spends a unit and makes
// the store unavailable, until the power-up hands it back with `enableStore` and `resetCurrentPowerup`.
class StoreInHoleBase : public VortElementContainer, public ItemShelf {
 public:
  using Slot = std::shared_ptr<StoreInHoleItemBase>;
  using Icons = std::vector<std::shared_ptr<VortElement>>;

  explicit StoreInHoleBase(const std::shared_ptr<PlayBoard>& board) : _board(board) {}
  void setUp() override;
  // The hole is over. A power-up that waits is stopped; from now on nothing starts, and there is no board.
  virtual void cleanup();
  std::shared_ptr<PlayBoard> board() const { return _board.lock(); }

  // Has the player come far enough for a store in the hole in play?
  static bool storeUnlocked();
  bool isLocked() const { return !storeUnlocked(); }

  // Coming and going. A store that has no reason to move completes at once.
  virtual void show(const Callback<>& onShow = nullptr) = 0;
  virtual void hide(const Callback<>& onHide = nullptr) = 0;
  virtual void closeStore(const Callback<>& onClose = nullptr) = 0;      // with its hint and its free card
  virtual void showFreePowerup(const Callback<>& onShow = nullptr) = 0;  // no free card: no completion
  virtual void keepPlace() = 0;  // after the frame of the piles has moved sideways
  bool showing() const { return _showing; }
  virtual bool isComingIn() const = 0;  // the draw pile takes no taps meanwhile

  // Input.
  Gate taps;  // on slots and free card
  // While it lasts, neither the store nor the draw pile takes taps.
  struct Lockout {
    Gate::Hold store, drawPile;
    void release();
  };
  [[nodiscard]] Lockout disableGame(const std::string& reason);
  // Unavailable while a power-up is at work: presses on slots are ignored.
  virtual void enableStore() { _available = board() != nullptr; }
  virtual void disableStore() { _available = false; }
  bool available() const { return _available; }

  // Slots. An operation that names an item without a slot does nothing.
  std::vector<Slot> slots() const;  // from the front
  Slot getStoreItem(int itemId) const;
  void setStoreItemInUse(bool inUse, int itemId);
  bool isStoreItemInUse(int itemId) const;
  // The slot keeps its count as it is, while bought cards are on their way.
  void pauseStoreItemDisplayUpdate(int itemId);
  void unpauseStoreItemDisplayUpdate(int itemId, bool update = true);
  void showAttention();
  void hideAttention();
  virtual void resetIconStates();  // builds them anew
  virtual void removeItemFromStore(int itemId, const Callback<>& onComplete = nullptr) = 0;

  // ItemShelf. `getPolePosition` is the middle of the front slot.
  void showPowerup(int itemId, const Callback<>& onComplete = nullptr) override = 0;
  void itemArrived(int itemId) override;
  std::shared_ptr<VortElement> element() const override;

  // Dialogs. Each opens once its slot stands in front. One that is refused, because its like is open, never
  // calls onClose.
  virtual void showStoreItemDialog(int itemId, bool tutorial = false, bool freePowerup = false,
                                   const Callback<>& onClose = nullptr) = 0;
  virtual void showFullscreenItemDialog(int itemId, const Callback<>& onClose = nullptr) = 0;  // the offer
  virtual void showBundleItemDialog(const std::string& sku, const Callback<>& onClose = nullptr) = 0;
  virtual bool isStoreItemDialogShowing() const = 0;  // the bundle's does not count

  // Cards that fly in, from places of the board's CardEffects. False: the store does not take the item.
  virtual bool movePowerupCardToFreeSlot(int itemId, double startX, double startY, bool tutorial = false) = 0;
  // icon: flies in place of a card of the store's own making.
  virtual bool movePowerupCardToStore(int itemId, double startX, double startY, double delay = 0,
                                      const std::shared_ptr<VortElement>& icon = nullptr,
                                      bool hideStoreOnComplete = false) = 0;
  // Icons of a locked item are taken away.
  virtual bool movePowerupArrayToStore(int itemId, const Icons& icons, double startDelay = 0,
                                       double pauseDelay = 0, bool hideStoreOnComplete = false) = 0;

  // The current power-up.
  void startPowerup(int itemId);
  void hidePowerup(const Callback<>& onHideComplete = nullptr);  // stops one that has not been used
  // A tap on a card, or on the board. False: the board plays the card as usual.
  bool setPowerupHit(const std::shared_ptr<GameCard>& card = nullptr);
  void onItemUsed(int itemId);
  bool isPowerupActive() const { return _currPowerup != nullptr; }
  const std::shared_ptr<PremiumPowerupBase>& currPowerup() const { return _currPowerup; }
  void resetCurrentPowerup() { _currPowerup.reset(); }  // forgets it without stopping it

  // The hint about it, which takes its turn among the messages of the top bar. No text: no hint.
  static std::optional<std::string> getStoreItemTutorialText(int itemId);
  static std::optional<std::string> getStoreItemUnavailableText(int itemId);
  static std::optional<std::string> getStoreItemBurnFreePowerupText(int itemId);
  static std::string getStoreItemLockedText(int itemId);
  void queueDropdownDialog(const std::string& text);
  void queueDropdownTutorialDialog(int itemId);  // only for an item that the player has
  void queueDropdownLockedDialog(int itemId);
  void queueDropdownUnavailableDialog(int itemId);
  void queueDropdownBurnDialog(int itemId);
  void dequeueDropdownDialog();  // leaves a sign where it is
  virtual void hideDropdownDialog(const Callback<>& onHideComplete = nullptr);

 protected:
  virtual void initStoreItems() = 0;
  virtual bool consumePowerup();  // one unit of the current power-up's item
  virtual void showDropdownDialog(const std::string& text) = 0;
  void replaceDropdownDialog(const std::string& text);  // queues it once the hint in sight has gone

  std::shared_ptr<VortElementContainer> _storeItemContainer;  // the slots, and nothing else
  bool _showing = false;
  bool _dropdownDialogShowing = false;

 private:
  void startXRay();

  std::weak_ptr<PlayBoard> _board;
  std::shared_ptr<PremiumPowerupBase> _currPowerup;
  bool _isPowerupStopped = false;  // it only waits for its preview to go: a tap must spend nothing
  bool _available = true;
  int _dropdownDialogQueueId = -1;
};
