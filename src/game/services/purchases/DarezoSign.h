#pragma once

#include <memory>
#include <string>

#include "framework/easing/Motion.h"
#include "renderer/elements/VortElementContainer.h"

class VortTextRendered;

// The sign that a darezo holds up from the lower edge of the screen while a purchase runs. There is one,
// above all dialogs; it takes no input, and outlasts a hole.
class DarezoSign : public VortElementContainer {
 public:
  static void show(const std::string& text, bool spinner);
  static void showBriefly(const std::string& text);            // a press hides it earlier
  static void setText(const std::string& text, bool spinner);  // of a sign that is there
  static void hide();
  static void setCloseOnAnyClick();  // until the next `show` or `hide`
  static bool isOpen();
  static std::string text();  // empty while it is not open

  void setUp() override;

 private:
  static inline std::weak_ptr<DarezoSign> _instance;  // the stage keeps it

  void setSpinning(bool spins);
  void slideOut();
  void leave();

  std::shared_ptr<VortTextRendered> _label;
  std::shared_ptr<VortImage> _spinner;
  double _labelHeight = 0;
  Motion _slide, _spin;
  bool _isOpen = false;
};
