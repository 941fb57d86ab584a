#pragma once

#include <string>

#include "game/hole/store/StoreInHoleItemBase.h"

// The slot that opens the bundle on offer. It leaves the store when the offer has ended.
class StoreInHoleBottomItemBundle_v2 : public StoreInHoleItemBase {
 public:
  StoreInHoleBottomItemBundle_v2(const PremiumItems::Item& item, std::string sku,
                                 const std::shared_ptr<StoreInHoleBase>& store)
      : StoreInHoleItemBase(item, store), _sku(std::move(sku)) {}
  void setUp() override;

  std::string sku() const override { return _sku; }
  bool isLocked() const override { return false; }
  void showDialog() override;
  void setDisplay(bool animate = true) override;

 private:
  std::string _sku;
};
