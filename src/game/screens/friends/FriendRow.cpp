/*
 * Sets up the name and an empty status line at once, but leaves the picture until the row comes in
 * sight.
 */
#include "game/screens/friends/FriendRow.h"

#include "game/screens/map/FriendOnMap.h"
#include "game/services/friends/FriendData.h"
#include "renderer/elements/VortTextRendered.h"

FriendRow::FriendRow(Sheet sheet, Paper paper, std::shared_ptr<FriendData> player, const Callback<>& onChange)
    : GiftRow(std::move(sheet), paper), _friend(std::move(player)), _onChange(onChange.weak()) {}

void FriendRow::setUp() {
  GiftRow::setUp();
  name = _friend->Name;
  addHeadline(_friend->Name);
  _status = addSmallPrint("", RedInk);
  _status->name = "status";
}

void FriendRow::onInSight() {
  constexpr double Size = 50, Left = 16, AboveMiddle = 31;
  // The flag is set on the first call even if the friend has no picture, so later calls do nothing
  // and no second picture is added.
  if (std::exchange(_hasPicture, true) || !_friend->hasProfilePic()) return;
  const auto picture = addChild(make<FriendOnMap>(_friend, Size));
  picture->name = "picture";
  picture->setX(Left);
  picture->setY(getHeight() / 2.0 - AboveMiddle);
}
