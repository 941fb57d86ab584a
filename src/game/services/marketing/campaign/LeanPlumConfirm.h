#pragma once

#include "game/services/marketing/campaign/LeanPlumAlert.h"

// A campaign message that asks: the message box with a button for no and one for yes, each with its action.
class LeanPlumConfirm : public LeanPlumAlert {
 public:
  explicit LeanPlumConfirm(const ValueMap& vars);

 protected:
  std::vector<Choice> choices() override;

 private:
  void onClickCancel(Event& tap);

  std::string _acceptText, _cancelText;
  Action _cancelAction;
};
