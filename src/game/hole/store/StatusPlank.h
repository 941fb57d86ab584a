#pragma once

#include <memory>
#include <string>

#include "framework/easing/Motion.h"
#include "renderer/elements/VortElementContainer.h"

// A plank with one line, which rises at the lower edge of the screen and sinks again by itself.
class StatusPlank : public VortElementContainer {
 public:
  explicit StatusPlank(std::string text) : _text(std::move(text)) {}
  void setUp() override;

  void raise();  // one that is up stays for its whole time again
  void lower(const Callback<>& onGone = nullptr);

 private:
  void stay();
  void sink() { lower(); }
  void slideTo(double y, const Callback<>& onDone);

  std::string _text;
  std::shared_ptr<VortImage> _picture;
  Motion _slide;
};
