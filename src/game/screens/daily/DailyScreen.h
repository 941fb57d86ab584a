#pragma once

#include <memory>

#include "renderer/elements/VortElementContainer.h"

// The panel before and after the daily hole. There is no such hole yet.
class DailyScreen : public VortElementContainer {
 public:
  static std::shared_ptr<DailyScreen> instance() { return nullptr; }  // the open one
  void show() {}
  void close() {}
};
