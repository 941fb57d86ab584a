/*
 * Splits the frame time into beats and rests, carrying what overshoots one into the next so that
 * the rhythm doesn't drift.
 */
#include "game/kit/effects/BeatEffect.h"

void BeatEffect::animate(SceneNode& object, double seconds) {
  if (_restLeftSeconds > 0) {
    if (_stopping) return onDone();
    _restLeftSeconds -= seconds;
    return;
  }
  // A rest that ended at -0.02 starts the beat 0.02 seconds further on.
  _secondsIntoBeat += seconds - _restLeftSeconds;
  _restLeftSeconds = 0;
  if (_secondsIntoBeat >= _beatSeconds) {
    _restLeftSeconds = _restSeconds - (_secondsIntoBeat - _beatSeconds);
    _secondsIntoBeat = 0;
    beatEnded();
    if (_stopping) return onDone();
  }
  showBeat(object, _secondsIntoBeat);
}
