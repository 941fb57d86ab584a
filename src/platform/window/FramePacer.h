#pragma once

// Keeps the game's steps to the wall clock, at the rate that the application declared. It trusts neither the
// screen's beat nor that showing a picture waits for it: steps that would come early are waited for, and
// where pictures come too slowly each is given several steps. Only the time of a single long hitch is
// not made up for.
//
//   sleep(pacer.waitMs(now(), rate));
//   for (int steps = pacer.takeSteps(now(), rate); steps > 0; --steps) step();
//   show();
class FramePacer {
 public:
  double waitMs(double nowMs, double frameRate) const;
  int takeSteps(double nowMs, double frameRate);  // one at least

 private:
  double _nextStepAtMs = 0;
  bool _isLate = false;  // the last picture
};
