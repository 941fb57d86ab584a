#pragma once

#include "Page.h"

// Every style of button, with the label that it mostly bears.
class ButtonsPage : public Page {
 public:
  explicit ButtonsPage(bool enabled) : _enabled(enabled) {}
  void setUp() override;
  std::vector<Moment> moments() override;

 private:
  bool _enabled;
};
