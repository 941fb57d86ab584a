#pragma once

#include <memory>

#include "game/core/player/PremiumItems.h"
#include "game/hole/store/ItemDialogBase.h"

class StoreInHoleBase;

// Introduces the power-up that a hole gives away. However it is closed, the card first jumps out of its gift
// box and down into the store, which then opens the item's dialog as a lesson.
class StoreInHoleBottomDialogTutorial : public ItemDialogBase {
 public:
  explicit StoreInHoleBottomDialogTutorial(const PremiumItems::Item& item, Callback<> onClose = nullptr);
  void setUp() override;

  static std::shared_ptr<StoreInHoleBottomDialogTutorial> show(const PremiumItems::Item& item,
                                                               const Callback<>& onClose = nullptr,
                                                               const Callback<>& onShow = nullptr);
  // The open one: none from the moment that it begins to close.
  static std::shared_ptr<StoreInHoleBottomDialogTutorial> dialog();
  static bool isShowing() { return dialog() != nullptr; }
  static void closeOpenDialog();

  using ItemDialogBase::show;

 protected:
  void beforeClose(const Callback<>& goOn) override;
  void cleanup() override;

 private:
  void onOkayPressed() { close(); }
  void handOver();
  std::shared_ptr<StoreInHoleBase> store() const;  // none once its hole is over

  int _itemId;
  std::weak_ptr<StoreInHoleBase> _store;
  std::shared_ptr<VortTexture> _picture;  // on a sheet of its own
};
