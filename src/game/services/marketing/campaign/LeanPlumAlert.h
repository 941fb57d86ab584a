#pragma once

#include "game/services/marketing/LeanPlumMessage.h"

class DisplayContainer;

// A campaign message in the game's message box, with one button.
class LeanPlumAlert : public LeanPlumMessage {
 public:
  explicit LeanPlumAlert(const ValueMap& vars);

 protected:
  struct Choice {
    std::string name, label;
    Listener onTap;
  };

  LeanPlumAlert(const ValueMap& vars, std::string_view acceptActionKey);
  void display() override;
  virtual std::vector<Choice> choices();  // the row of buttons, from the left

 private:
  std::shared_ptr<DisplayContainer> buildButtons();

  std::string _dismissText;
};
