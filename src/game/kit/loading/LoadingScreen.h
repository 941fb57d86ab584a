#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "framework/Gate.h"
#include "platform/core/Callback.h"
#include "platform/display/DisplayContainer.h"

class Clip;
class TextField;
class Timer;

// The clouds, the cast and a line of encouragement, shown while the game starts. It also paces the start:
// every step waits for the next displayed frame, so that the screen lives on between them.
class LoadingScreen : public DisplayContainer {
 public:
  static constexpr double MIN_BLURB_TIME = 2;  // seconds between two tips

  static void show(bool showPresents);
  // Runs the step on the next displayed frame; at once when there is no loading screen.
  static void advance(const Callback<>& step);
  // In place of the tips, for the rest of the screen's life.
  static void setLoadingText(std::string_view text);
  static void clear();
  static bool isShown();

  void setUp() override;

 private:
  void nextBlurb();
  void stopBlurbs();
  std::shared_ptr<TextField> tipField() const;

  Gate::Hold _noWays;
  std::shared_ptr<Clip> _art;
  std::vector<std::string> _blurbs;  // shuffled
  std::size_t _nextBlurb = 0;
  std::shared_ptr<Timer> _timer;
};
