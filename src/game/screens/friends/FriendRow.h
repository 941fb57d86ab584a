#pragma once

#include <memory>

#include "game/screens/friends/GiftRow.h"

class FriendData;

// A row of the lives dialog with a friend's picture and name, and below the name a line for what has
// happened.
class FriendRow : public GiftRow {
 public:
  // onChange: the dialog's buttons may have to change. Its object is held weakly.
  FriendRow(Sheet sheet, Paper paper, std::shared_ptr<FriendData> player, const Callback<>& onChange);
  void setUp() override;

  const std::shared_ptr<FriendData>& friendData() const { return _friend; }
  void onInSight() override;

 protected:
  std::shared_ptr<FriendData> _friend;
  Callback<> _onChange;
  std::shared_ptr<VortTextRendered> _status;

 private:
  bool _hasPicture = false;
};
