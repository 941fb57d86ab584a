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

  // Neither while the server's answer is awaited, nor after the row has done its part.
  bool canSend() const { return _isRequest && isOpen(messages::Gift::REQUESTED); }
  bool canAccept() const { return !_isRequest && isOpen(messages::Gift::SENT); }
  void sendGift();
  void acceptGift();
  // The server's answer was lost: its next list says what has become of the life.
  bool isInDoubt() const { return _isInDoubt; }

 private:
  bool isOpen(messages::Gift::GiftState state) const {
    return !_isWaiting && !_isInDoubt && _gift->state() == state;
  }
  void addHeart();
  void updateTimeRemaining();
  void onClickAccept();
  void onSent(const NetError* error);
  void onAccepted(const NetError* error);
  void showCheck();

  std::shared_ptr<messages::Gift> _gift;
  std::shared_ptr<VortTexture> _heartTexture;
  bool _isRequest;
  bool _isWaiting = false, _isInDoubt = false;
  std::shared_ptr<Button> _button;
  std::shared_ptr<VortImage> _heart;
};
