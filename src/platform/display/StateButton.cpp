/*
 * Shows one look at a time as its child and swaps it when mouse events arrive. setUp() must run
 * first: it adds the listeners and shows the look for up.
 */
#include "platform/display/StateButton.h"

#include <utility>

StateButton::StateButton(std::shared_ptr<DisplayObject> up, std::shared_ptr<DisplayObject> over,
                         std::shared_ptr<DisplayObject> down, std::shared_ptr<DisplayObject> hitShape)
    : up(std::move(up)), over(std::move(over)), down(std::move(down)), hitShape(std::move(hitShape)) {}

void StateButton::setUp() {
  mouseChildren = false;
  addEventListener("mouseDown", bind(&StateButton::onDown));
  addEventListener("mouseUp", bind(&StateButton::onOver));
  addEventListener("rollOver", bind(&StateButton::onOver));
  addEventListener("rollOut", bind(&StateButton::onUp));
  show(up);
}

void StateButton::show(const std::shared_ptr<DisplayObject>& look) {
  const std::shared_ptr<DisplayObject>& shown = look ? look : up;
  // A look already shown stays, also when it serves two states.
  if (shown && shown->parent() == this) return;
  removeChildren();
  if (shown) addChild(shown);
}

bool StateButton::covers(Point local) const {
  if (!hitShape) return DisplayContainer::covers(local);
  const auto point = hitShape->reachedBy(local);
  return point && hitShape->covers(*point);
}

// Answers with the button itself, not with a look.
DisplayObject* StateButton::hit(Point local) {
  return mouseEnabled && covers(local) ? this : nullptr;
}

// Looks not on show aren't children, so they are reached through the fields.
void StateButton::stopAll() {
  for (const auto& look : {up, over, down})
    if (look) look->stopAll();
}
