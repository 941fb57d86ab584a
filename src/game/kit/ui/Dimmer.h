#pragma once

#include <memory>

#include "platform/core/Event.h"
#include "platform/display/DisplayContainer.h"

// Darkens everything below it on the modal overlay and keeps all input from it. Taps can be handed to a
// handler.
//
//   _dimmer = Dimmer::addDimmer();
//   ...
//   _dimmer->clear();
class Dimmer : public DisplayContainer {
 public:
  explicit Dimmer(const Listener& onClick = {}, double alpha = 0.6);
  void setUp() override;

  // A dimmer on top of the modal overlay.
  static std::shared_ptr<Dimmer> addDimmer(const Listener& onClick = {}, double alpha = 0.6);
  void clear();

 protected:
  void stageChanged(bool onStage) override;

 private:
  void swallow(Event& event) { event.stopImmediatePropagation(); }
  void onTap(Event& event) { _onClick(event); }
  void removeListeners();

  Listener _onClick;
  double _alpha;
};
