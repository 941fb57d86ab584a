#pragma once

#include <memory>

#include "game/kit/ui/DialogBase.h"

class VortImage;

// A dialog on a wooden panel that hangs from two ropes, with a white button at its lower edge. A class puts
// its content on the panel, and may resize that:
//
//   class Notice : public HoleDialogBase {
//    public:
//     void setUp() override {
//       HoleDialogBase::setUp();
//       setWidth(620);
//       setHeight(400);
//       const auto format = TextStyles::getTextFormat(TextStyles::YELLOW_GAME, 44, TextAlign::Center);
//       const auto text = addChild(make<VortTextRendered>(500, 60, L["GET_MORE_LIVES"], format));
//       text->setX(262);
//       text->setY(250);
//       showCloseButton();
//     }
//   };
//
//   make<Notice>()->show();
class HoleDialogBase : public DialogBase {
 public:
  explicit HoleDialogBase(bool darken = false) : DialogBase(darken) {}
  void setUp() override;

  // The top of the stack, if it is a dialog of this kind.
  static std::shared_ptr<HoleDialogBase> currentDialog();

  void showCloseButton() override;  // it springs up to the panel's lower edge
  void setWidth(int width) override;
  void setHeight(int height) override;

 protected:
  void moveIn(const Callback<>& onArrived) override;

  double _dialogY = 0;  // where it comes to rest
  // Beneath all that `initDialog` has added. The panel's top middle is at (512, 100).
  std::shared_ptr<VortImage> _background, _leftChain, _rightChain;
};
