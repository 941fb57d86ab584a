#pragma once

#include <memory>
#include <string>

#include "game/kit/ui/ButtonStyle.h"
#include "platform/core/Callback.h"
#include "platform/core/Event.h"

class Button;
class ButtonBase;
class DisplayObject;
class SceneNode;
class VortElement;
class VortImage;

// Press feedback for anything that can be tapped, in the GPU scene and on the display tree, and ways to make
// buttons of what is there.
class ButtonUtils {
 public:
  ButtonUtils() = delete;

  static constexpr double STEP_TIME = 0.1;    // seconds; one swing of the bounce
  static constexpr double PULSE_DELAY = 0.2;  // seconds from the press to what it does

  // Plays "button", bounces the element and takes its input away; 0.2 s later gives it back, unless
  // disableOnClick, and calls onDone. Without an element only onDone is called, at once. Screens that are up
  // while the game is paused pass normalEase = false.
  static void pulseButton(const std::shared_ptr<SceneNode>& element, const Callback<>& onDone = {},
                          bool normalEase = true, bool disableOnClick = false);
  static void jiggleButton(const std::shared_ptr<SceneNode>& element, const Callback<>& onDone = {},
                           bool normalEase = true, bool disableOnClick = false) {
    pulseButton(element, onDone, normalEase, disableOnClick);
  }

  // A press on a picture that is no button. It counts as a button's does: not when what the picture stands on
  // has gone, or ceased to take taps, in those 0.2 s.
  static void pressPicture(const std::shared_ptr<VortElement>& picture, const Callback<>& onPressed);
  static bool standsOnLiveGround(const VortElement& element);

  static void enableButton(SceneNode& element, bool enabled);

  // A button in place of an authored one: same place, scale and turn. The caller adds it to the scene. None
  // without a placeholder.
  static std::shared_ptr<Button> swapMCForButton(const std::shared_ptr<DisplayObject>& placeholder,
                                                 const ButtonStyle& style,
                                                 std::optional<std::string> label = {},
                                                 const Listener& onClick = {}, double textMargin = 18,
                                                 int textStyle = -1, bool disableOnClick = false,
                                                 bool removeClip = true);
  // Makes a button of an image, in its place.
  static std::shared_ptr<ButtonBase> vortImageToButton(const std::shared_ptr<VortImage>& image,
                                                       const Listener& onClick);
};
