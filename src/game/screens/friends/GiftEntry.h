#pragma once

#include <memory>

#include "game/screens/friends/FriendRow.h"
#include "messages/Messages.h"
#include "net/NetError.h"

// A row of the inbox of the lives dialog: a life that a friend has sent, to be accepted before it expires, or
// his request for one.
class GiftEntry : public FriendRow {
 public:
  GiftEntry(Sheet sheet, std::shared_ptr<FriendData> player, std::shared_ptr<messages::Gift> gift,
            std::shared_ptr<VortTexture> heart, const Callback<>& onChange);
  void setUp() override;
  void cleanup() override;

  const std::shared_ptr<messages::Gift>& gift() const { return _gift; }
  bool isRequest() const { return _isRequest; }
  // Not from the tap on, unless the server refuses.
  bool canSend() const { return _isRequest && _gift->state() == messages::Gift::REQUESTED; }
  bool canAccept() const { return !_isRequest && _gift->state() == messages::Gift::SENT; }
  void sendGift();
  void acceptGift();
  void onListed();  // the server's list says what has become of a life whose answer was lost

 private:
  void offer();
  void addHeart();
  void updateTimeRemaining();
  void onClickAccept();
  void onSent(const NetError* error);
  void onAccepted(const NetError* error);
  void showCheck();

  std::shared_ptr<messages::Gift> _gift;
  std::shared_ptr<VortTexture> _heartTexture;
  bool _isRequest;
  bool _isInDoubt = false;  // the server's answer was lost
  std::shared_ptr<Button> _button;
  std::shared_ptr<VortImage> _heart;
};
