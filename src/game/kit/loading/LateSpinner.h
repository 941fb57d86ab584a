#pragma once

#include "platform/core/Callback.h"

// The spinner for a wait that is over at once on a good line: it comes when that takes longer, and goes with
// its owner.
//
//   _spinner = make<LateSpinner>();
class LateSpinner : public Object {
 public:
  ~LateSpinner() override;
  void setUp() override;

 private:
  void show();

  bool _isShown = false;  // by this one
};
