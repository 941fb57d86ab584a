#pragma once

#include "platform/core/Callback.h"

// Asks whether the game may send push messages. It never asks yet.
class PushEnrollDialog {
 public:
  PushEnrollDialog() = delete;
  static void showDialog(int /*messageType*/, bool /*force*/, const Callback<>& closure) { closure(); }
};
