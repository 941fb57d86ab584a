#pragma once

#include "game/hole/store/StoreInHoleBottomItem_v2.h"

// The slot of the Great Shots that the streak meter pays out. They can't be bought: its stack shows the free
// units.
class StoreInHoleBottomItemGreatShot_v2 : public StoreInHoleBottomItem_v2 {
 public:
  using StoreInHoleBottomItem_v2::StoreInHoleBottomItem_v2;
  void setUp() override {
    StoreInHoleBottomItem_v2::setUp();
    setAttention(true);
  }

  int purchasedCount() const override { return StoreInHoleBottomItem_v2::freeCount(); }
  int freeCount() const override { return StoreInHoleBottomItem_v2::purchasedCount(); }

 protected:
  bool isForSale() const override { return false; }
};
