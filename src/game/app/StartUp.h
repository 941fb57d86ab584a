#pragma once

#include "platform/core/Callback.h"

// The loading steps behind the loading screen, in their order: one a displayed frame, so that the screen
// lives on between them. Each reads what the ones before have set. See the table in the source.
class StartUp {
 public:
  StartUp() = delete;
  static void run(const Callback<>& onDone);
};
