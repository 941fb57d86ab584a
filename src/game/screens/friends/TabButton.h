#pragma once

#include <memory>

#include "framework/easing/Motion.h"
#include "renderer/elements/VortElementContainer.h"

// A tab of the lives dialog. One that is not active is grey, and drawn up a little behind its mask.
class TabButton : public VortElementContainer {
 public:
  TabButton(std::shared_ptr<VortElement> picture, std::shared_ptr<VortImage> mask, bool active);
  void setUp() override;

  void activate(bool active);
  bool isActive() const { return _active; }

 private:
  std::shared_ptr<VortElement> _picture;
  std::shared_ptr<VortImage> _mask;
  bool _active;
  Motion _slide;
};
