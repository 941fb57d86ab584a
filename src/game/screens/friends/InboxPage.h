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
  // Lives and requests without a row get one, and the others stay as they are. isList: the server's, which
  // says what has become of those whose answer was lost.
  void onGiftNews(bool isList);

 private:
  void addRows();
  void addRow(const std::shared_ptr<messages::Gift>& gift);
  void showActionButton();
  void update();
  void onSendAll();
  void onAcceptAll();
  void finishSoon();

  Callback<> _onAllDone;
  bool _requestsFirst = false;
  std::vector<std::shared_ptr<GiftEntry>> _rows;  // the messages' are below them
  std::shared_ptr<Button> _acceptAll, _sendAll;
};
