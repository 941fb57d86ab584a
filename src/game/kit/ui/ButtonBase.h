#pragma once

#include <memory>

#include "platform/core/Event.h"
#include "renderer/elements/VortElementContainer.h"

class PointerEvent;
class VortImage;
class VortTextRendered;

// A picture, with a label if wanted, that gives under the finger and calls its handler 0.2 s after the press.
// The handler gets the press; its object is held weakly, so a dialog may own the buttons that call it. A
// press counts for nothing when what the button stands on takes no more taps by then: the dialog has begun to
// close, say, or another choice was made.
//
// The pivot is the middle of the picture's width and a quarter of its height.
class ButtonBase : public VortElementContainer {
 public:
  explicit ButtonBase(std::shared_ptr<VortImage> background,
                      std::shared_ptr<VortTextRendered> label = nullptr, const Listener& onClick = {},
                      bool disableOnClick = false);
  void setUp() override;

  // Drops the press listener.
  virtual void cleanup();

  // The element whose presses press the button: the button itself, unless another is set. None: nothing does.
  // One that lies outside the button takes presses also while the button is disabled.
  void setHit(const std::shared_ptr<EventDispatcher>& hit);

  // The size of the picture. A label keeps its own and stays in the middle.
  void scale(double scaleX, double scaleY);
  double width() const;
  double height() const;
  void setWidth(double width);
  void setHeight(double height);

  void enable();
  void disable();  // grey, and no input

  const Listener& onClick() const { return _onClick; }
  void setOnClick(const Listener& onClick) { _onClick = onClick.weak(); }
  // A press disables the button, until somebody enables it.
  bool disableOnClick() const { return _disableOnClick; }
  void setDisableOnClick(bool disable) { _disableOnClick = disable; }

  const std::shared_ptr<VortTextRendered>& label() const { return _label; }
  const std::shared_ptr<VortImage>& background() const { return _bg; }

 protected:
  virtual void onClickButton(PointerEvent& event);

  std::shared_ptr<VortImage> _bg;  // the first child
  std::shared_ptr<VortTextRendered> _label;
  Listener _onClick;
  bool _disableOnClick;

 private:
  void tint(std::uint32_t color);

  std::weak_ptr<EventDispatcher> _hit;
};
