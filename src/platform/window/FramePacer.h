#pragma once

// Keeps frames from coming faster than the application declared, whatever the screen's own beat: the game
// moves by one step a frame.
class FramePacer {
 public:
  // refreshRate: frames a second that showing a picture already waits for; 0: it doesn't wait.
  explicit FramePacer(double refreshRate) : _refreshRate(refreshRate) {}

  // Milliseconds to wait before the next frame begins.
  double waitMs(double nowMs, double frameRate);

 private:
  double _refreshRate;
  double _nextFrameAtMs = 0;
};
