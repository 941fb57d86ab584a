#pragma once

#include <memory>
#include <vector>

#include "game/core/player/PlayerItems.h"
#include "game/screens/friends/GiftPage.h"

class GiftEntry;

// The inbox of the lives dialog: lives to accept, requests to answer, messages to read, and one button for
// all lives or all requests. What the player has more use for comes first.
class InboxPage : public GiftPage {
 public:
  static bool hasNews();

  // onAllDone: that button has left nothing to do. Its object is held weakly.
  InboxPage(Shared shared, const Callback<>& onAllDone)
      : GiftPage(std::move(shared)), _onAllDone(onAllDone.weak()) {}
  void setUp() override;

  void open() override;
  void leave() override;
  bool isInDoubt() const;  // what has become of a row's life

 private:
  void addRows(const PlayerItems::Gifts& gifts);
  void showActionButton();
  void update();
  void onSendAll();
  void onAcceptAll();
  void finishSoon();

  Callback<> _onAllDone;
  PlayerItems::Gifts _claims, _requests;  // also those without a row
  std::vector<std::shared_ptr<GiftEntry>> _rows;
  std::shared_ptr<Button> _acceptAll, _sendAll, _action;
};
