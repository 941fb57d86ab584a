#pragma once

#include <memory>

#include "game/kit/ui/DialogBase.h"

class VortImage;

// A dialog on a wooden panel that hangs from two ropes. It bounces in from above and is lifted out. A derived
// class builds its content in `initDialog` or after the base's `setUp`, and may resize the panel:
//
//   void GiftDialog::setUp() {
//     HoleDialogBase::setUp();
//     setWidth(888);
//     setHeight(650);
//   }
class HoleDialogBase : public DialogBase {
 public:
  explicit HoleDialogBase(bool darken = false) : DialogBase(darken) {}
  void setUp() override;

  // The top of the stack, if it is a dialog of this kind.
  static std::shared_ptr<HoleDialogBase> currentDialog();

  void showCloseButton() override;  // it springs up to the panel's lower edge
  void setWidth(int width) override;
  void setHeight(int height) override;
  void show(const Callback<>& onShow = nullptr) override;
  void close(const Callback<>& onClosed = nullptr) override;

 protected:
  // Beneath all that `initDialog` has added. The panel's top middle is at (512, 100).
  std::shared_ptr<VortImage> _background, _leftChain, _rightChain;
};
