#pragma once

#include "game/hole/store/StoreInHoleBottomDialog_v2.h"

// The dialog of the Great Shots that the streak meter pays out: it counts the free units and has no price.
class StoreInHoleBottomDialogGreatShot_v2 : public StoreInHoleBottomDialog_v2 {
 public:
  using StoreInHoleBottomDialog_v2::StoreInHoleBottomDialog_v2;

  int purchased() const override { return StoreInHoleBottomDialog_v2::free(); }
  int free() const override { return StoreInHoleBottomDialog_v2::purchased(); }

 protected:
  bool isForSale() const override { return false; }
};
