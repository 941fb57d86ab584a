#pragma once

#include "framework/Gate.h"
#include "game/core/shell/WhereAsked.h"
#include "platform/core/Callback.h"

// The spinner for a wait that is over at once on a good line: it comes when that takes longer, and goes with
// its owner, or when a link has led the player elsewhere.
//
//   _spinner = make<LateSpinner>();
class LateSpinner : public Object {
 public:
  // Without a dimmer the player may go on, and it also goes with what was open.
  explicit LateSpinner(bool dimmer = true) : _dims(dimmer) {}
  void setUp() override;

 private:
  void show();
  void watch();

  const WhereAsked _asked;
  const bool _dims;
  Gate::Hold _spinner;
};
