#pragma once

#include "platform/core/Callback.h"

// Says that there is no life left to play with, and when the next one comes. Ways to get more are still to
// come.
class GetMoreLivesDialog {
 public:
  GetMoreLivesDialog() = delete;
  static void show(const Callback<>& onClose = nullptr);
  static void close() {}
};
