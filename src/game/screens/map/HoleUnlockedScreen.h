#pragma once

#include "game/screens/map/CourseGateDialog.h"

// Tells that a course has just opened, and leads to its first hole.
class HoleUnlockedScreen : public CourseGateDialog {
 public:
  using CourseGateDialog::CourseGateDialog;

 protected:
  void initDialog() override;

 private:
  void onPlay();
};
