#pragma once

#include <memory>
#include <string_view>

#include "framework/easing/IEaser.h"
#include "game/kit/ui/ButtonBase.h"

class GenericEaser;

// The sign at the lower left of a hole: opens the pause menu and tells which stroke is played. There is one
// for all holes.
class PauseButton : public ButtonBase {
 public:
  static const std::shared_ptr<PauseButton>& instance();

  PauseButton();
  void setUp() override;

  void setText(std::string_view text);
  void show();
  void hide();

 private:
  void onTap();
  void onHidden();
  void slideTo(double toY, double seconds, const Easer& easer, const Callback<>& onDone = nullptr);

  std::shared_ptr<VortTextRendered> _pauseText;
  std::weak_ptr<GenericEaser> _slide;  // the clock keeps it
};
