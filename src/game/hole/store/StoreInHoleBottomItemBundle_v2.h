#pragma once

#include <string>

#include "game/hole/store/StoreInHoleItemBase.h"

// The slot that opens the bundle on offer. It leaves the store when the offer has ended.
class StoreInHoleBottomItemBundle_v2 : public StoreInHoleItemBase {
 public:
  using StoreInHoleItemBase::StoreInHoleItemBase;
  void setUp() override;

  std::string sku() const override;
  bool isLocked() const override { return false; }
  void showDialog() override;
  void setDisplay(bool animate = true) override;

 private:
  void onOfferChanged();
};
