/*
 * Gives pressed elements their sound, bounce and short loss of input, and makes buttons out of
 * placeholders and images. A press runs through pulseButton, which shuts the element, starts the
 * bounce and leaves the rest to a delayed call. The bounces under way are kept in a shared list
 * with each element's scale at rest, so that a new press can begin from there.
 */
#include "game/kit/ui/ButtonUtils.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "framework/easing/GenericEaserStepProp.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/ui/Button.h"
#include "platform/display/DisplayContainer.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"

namespace {

// The references are weak, so an entry keeps neither its element nor its motion alive.
struct Bounce {
  std::weak_ptr<SceneNode> element;
  double scaleX, scaleY;  // at rest
  std::weak_ptr<GenericEaser> motion;
};

std::vector<Bounce>& bounces() {
  static std::vector<Bounce> bounces;
  return bounces;
}

// A second press may come while the element still bounces from the first: it starts from rest again, or the
// element would keep the size it just had.
void stopBouncing(SceneNode& element) {
  std::erase_if(bounces(), [&](const Bounce& bounce) {
    const auto motion = bounce.motion.lock();
    // Entries whose motion has gone are swept out on the way, so the list doesn't grow with every
    // press.
    if (!motion) return true;
    if (bounce.element.lock().get() != &element) return false;
    // Stopped before the scales are put back, or the motion could overwrite them.
    motion->terminate();
    element.setProperty("scaleX", bounce.scaleX);
    element.setProperty("scaleY", bounce.scaleY);
    return true;
  });
}

void bounce(const std::shared_ptr<SceneNode>& element, bool runsInPause) {
  // Has to come before the scales are read: an element caught at 1.1 would take that for its rest
  // and end there.
  stopBouncing(*element);
  const double scaleX = element->property("scaleX").value_or(1),
               scaleY = element->property("scaleY").value_or(1);
  const auto swings = [](double scale) {
    // The last swing is exactly the scale at rest: 0.8 goes through 0.88, 0.76, 0.82 and 0.78 back
    // to 0.8.
    return std::vector{scale * 1.1, scale * 0.95, scale * 1.025, scale * 0.975, scale};
  };
  // Five swings of 0.1 s take 0.5 s, so onDone, after 0.2 s, comes while the element is still
  // moving.
  const auto motion = GenericEaser::stepProp(element, "scaleX", swings(scaleX),
                                             std::vector<double>(5, ButtonUtils::STEP_TIME));
  motion->addStepProp("scaleY", swings(scaleY));
  motion->MeasuredTime = true;
  motion->setRunsInPause(runsInPause);
  bounces().push_back({element, scaleX, scaleY, motion});
}

}  // namespace

void ButtonUtils::pulseButton(const std::shared_ptr<SceneNode>& element, const Callback<>& onDone,
                              bool normalEase, bool disableOnClick) {
  if (!element) return onDone();
  SoundEffects::play(SoundEffects::Button);
  enableButton(*element, false);
  bounce(element, !normalEase);
  const auto afterPress = [element, onDone, disableOnClick] {
    // Input comes back before onDone, so a handler that shuts the element has the last word.
    if (!disableOnClick) enableButton(*element, true);
    onDone();
  };
  // The pause flag is the same as for the bounce, so both go on in a pause or neither does.
  TimeMan::callAfter(afterPress, PULSE_DELAY, 1, !normalEase);
}

void ButtonUtils::pressPicture(const std::shared_ptr<VortElement>& picture, const Callback<>& onPressed) {
  pulseButton(picture, [picture, onPressed] {
    // The stage is checked separately: a picture without a parent would pass standsOnLiveGround,
    // whose climb ends at once.
    if (picture->stage() && standsOnLiveGround(*picture)) onPressed();
  });
}

bool ButtonUtils::standsOnLiveGround(const VortElement& element) {
  // Starts at the parent, since the element itself may be shut by its own press. The climb stops
  // at the first ancestor that takes no input; if that is a dialog, the answer is false.
  const VortElementContainer* ground = element.parent();
  while (ground && ground->interactive) ground = ground->parent();
  return !ground || ground == element.stage();  // the stage is shut for moments, and opens again
}

void ButtonUtils::enableButton(SceneNode& element, bool enabled) {
  // Separate tests rather than a chain, because a container on the display tree needs both of its
  // flags set.
  if (auto* const inScene = dynamic_cast<VortElement*>(&element)) inScene->interactive = enabled;
  if (auto* const onTree = dynamic_cast<DisplayObject*>(&element)) onTree->mouseEnabled = enabled;
  if (auto* const container = dynamic_cast<DisplayContainer*>(&element)) container->mouseChildren = enabled;
}

std::shared_ptr<Button> ButtonUtils::swapMCForButton(const std::shared_ptr<DisplayObject>& placeholder,
                                                     const ButtonStyle& style,
                                                     std::optional<std::string> label,
                                                     const Listener& onClick, double textMargin,
                                                     int textStyle, bool disableOnClick, bool removeClip) {
  if (!placeholder) return nullptr;
  const auto button = make<Button>(style, std::move(label), onClick, textMargin, textStyle, disableOnClick);
  // The button is placed by its pivot: a placeholder at x 50 and a texture 200 wide give 150.
  button->setX(placeholder->x() + button->offsetX());
  button->setY(placeholder->y() + button->offsetY());
  button->setRotation(placeholder->rotation());
  button->setScaleX(placeholder->scaleX());
  button->setScaleY(placeholder->scaleY());
  if (removeClip) placeholder->removeFromParent();
  return button;
}

std::shared_ptr<ButtonBase> ButtonUtils::vortImageToButton(const std::shared_ptr<VortImage>& image,
                                                           const Listener& onClick) {
  // Parent and place are read first, because ButtonBase::setUp makes the image its own child and
  // moves it to 0, 0.
  VortElementContainer* const parent = image->parent();
  const double x = std::trunc(image->x()), y = std::trunc(image->y());
  const auto button = make<ButtonBase>(image, nullptr, onClick);
  button->setX(x + button->offsetX());
  button->setY(y + button->offsetY());
  if (parent) parent->addChild(button);
  return button;
}
