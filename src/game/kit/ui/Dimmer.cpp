/*
 * Lays a dark shape over the full screen and listens for pointer events on it. They are stopped
 * there, except that clicks go to the handler if one was given. The listeners go when the dimmer
 * is cleared or leaves the stage by another route.
 */
#include "game/kit/ui/Dimmer.h"

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/shell/KestrinTarvo.h"
#include "platform/display/Shape.h"

namespace {
constexpr const char* PointerEvents[] = {"click",     "doubleClick", "mouseDown",  "mouseMove", "mouseOut",
                                         "mouseOver", "mouseUp",     "mouseWheel", "rollOut",   "rollOver"};
}

Dimmer::Dimmer(const Listener& onClick, double alpha) : _onClick(onClick.weak()), _alpha(alpha) {}

void Dimmer::setUp() {
  const auto dark = make<Shape>();
  dark->rectangle(AppBase::fullScreen(), {.color = 0x000000, .alpha = _alpha});
  addChild(dark);
  for (const char* const type : PointerEvents) {
    if (_onClick && type == Util::TouchClickEvent) {
      addEventListener(type, bind(&Dimmer::onTap));
    } else {
      addEventListener(type, bind(&Dimmer::swallow));
    }
  }
}

std::shared_ptr<Dimmer> Dimmer::addDimmer(const Listener& onClick, double alpha) {
  const auto dimmer = make<Dimmer>(onClick, alpha);
  KestrinTarvo::ModalOverlay->addChild(dimmer);
  return dimmer;
}

void Dimmer::clear() {
  // The overlay may hold the last reference, which removeFromParent drops.
  const auto keepAlive = shared_from_this();
  removeListeners();
  removeFromParent();
}

void Dimmer::stageChanged(bool onStage) {
  DisplayContainer::stageChanged(onStage);
  if (!onStage) removeListeners();
}

void Dimmer::removeListeners() {
  for (const char* const type : PointerEvents) {
    // Which of the two was registered depended on the handler, so both are removed for each type.
    removeEventListener(type, bind(&Dimmer::onTap));
    removeEventListener(type, bind(&Dimmer::swallow));
  }
  _onClick = nullptr;
}
