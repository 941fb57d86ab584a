#pragma once

#include "Page.h"

// The message boxes.
class MessagesPage : public Page {
 public:
  void setUp() override;
  std::vector<Moment> moments() override;
};
