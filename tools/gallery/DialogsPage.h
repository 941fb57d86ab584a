#pragma once

#include "Page.h"

// A dialog over another one, each darkening what is beneath.
class DialogsPage : public Page {
 public:
  void setUp() override;
  std::vector<Moment> moments() override;
};
