#pragma once

#include "platform/core/Callback.h"

// Lives to accept, to send and to ask for, and the inbox. There is no such dialog yet.
class GiftDialog {
 public:
  GiftDialog() = delete;
  static void show(bool /*asking*/, const Callback<>& onClose = nullptr) { onClose(); }
};
