#pragma once

#include <string>

#include "game/kit/ui/PopUpDialog.h"

// Asks whether the game may send push messages. A device that has said yes is never asked again; a refusal
// holds for some sessions.
class PushEnrollDialog : public PopUpDialog {
 public:
  // What it promises: news, more courses, tournaments; or that a message to a friend needs it.
  enum { PUSH_DIALOG_MESSAGE_1 = 1, PUSH_DIALOG_MESSAGE_2, PUSH_DIALOG_MESSAGE_3, PUSH_DIALOG_MESSAGE_4 };

  // Asks, if it is time to; forceDialog: also soon after a refusal. The closure runs exactly once: when the
  // prompt has gone, or at once without one. ZIREvaInterface::pushNotificationEnabled tells the answer.
  static void showDialog(int messageType, bool forceDialog = false, const Callback<>& closure = nullptr,
                         const std::string& friendName = "");
  static void show(int messageType, const Callback<>& onShow = nullptr);  // whatever was answered before
  using PopUpDialog::show;

  PushEnrollDialog(int messageType, const Callback<>& closure, std::string friendName);

 protected:
  void initDialog() override;
  void onClickClose(Event& tap) override;
  void cleanup() override;

 private:
  void onYes();
  void onNotNow();

  int _messageType;
  std::string _friendName;
};
