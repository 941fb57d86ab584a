#pragma once

#include <string>

#include "game/kit/ui/TapOrDrag.h"
#include "game/screens/friends/FriendRow.h"
#include "net/NetError.h"

// A friend on the friends tab of the lives dialog. One who may be asked for a life has a check box, which a
// tap anywhere on the row flips; the others say why not.
class FriendEntry : public FriendRow {
 public:
  FriendEntry(Sheet sheet, std::shared_ptr<FriendData> player, const Callback<>& onChange)
      : FriendRow(std::move(sheet), Paper::Friend, std::move(player), onChange) {}
  void setUp() override;
  void cleanup() override;

  bool enabled() const { return _checkBox != nullptr; }
  bool isChecked() const;
  void setChecked(bool checked);
  void setGiftRequestStatus(const NetError* error);  // the answer to the request for his life

  static std::string playedAgoText(double agoMs);  // empty after two weeks

 private:
  void onPress(PointerEvent& press);
  void onRelease(PointerEvent& release);
  void hideStatus();

  std::shared_ptr<Button> _checkBox;
  std::shared_ptr<VortTextRendered> _playedAgo;
  TapOrDrag _tap;
};
