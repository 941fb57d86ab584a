#pragma once

#include <array>
#include <cstdint>
#include <memory>

#include "framework/UpdateEvent.h"
#include "platform/core/Callback.h"

class HUDContainer;

// The score of the hole in play. The number in the top bar rolls up to it, and the star meter follows what is
// shown.
class ScoreDisplay : public Object {
 public:
  explicit ScoreDisplay(std::shared_ptr<HUDContainer> hud) : _hud(std::move(hud)) {}
  void setUp() override { reset(); }

  int getScore() const { return _score; }
  int displayScore() const { return static_cast<int>(_shown); }  // on its way to the score
  int addPoints(int points, bool rollup = true);                 // answers the points
  void setScore(int score);                                      // shown at once
  void reset() { setScore(0); }

  // The proof that goes with every reported score.
  static std::array<std::int32_t, 4> getChecksum(std::int32_t score);

 private:
  void onFrameUpdate(UpdateEvent& event);
  void writeScore();

  std::shared_ptr<HUDContainer> _hud;
  int _score = 0;
  double _shown = 0;
  double _scorePerSecond = 0;
};
