#pragma once

#include "game/core/shell/WhereAsked.h"
#include "platform/core/Callback.h"

// The spinner for a wait that is over at once on a good line: it comes when that takes longer, and goes with
// its owner, or when a link has led the player elsewhere.
//
//   _spinner = make<LateSpinner>();
class LateSpinner : public Object {
 public:
  ~LateSpinner() override;
  void setUp() override;

 private:
  void show();
  void watch();
  void clear();

  const WhereAsked _asked;
  bool _isShown = false;  // by this one
};
