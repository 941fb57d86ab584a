/*
 * Keeps the score itself, which changes at once, apart from the number shown, which the frames
 * bring closer until both are equal and the listening stops.
 */
#include "game/hole/hud/ScoreDisplay.h"

#include <algorithm>

#include "framework/Util.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/Scoring.h"
#include "game/hole/hud/HUDContainer.h"
#include "messages/ScoreChecksum.h"

int ScoreDisplay::addPoints(int points, bool rollup) {
  constexpr double RollupSeconds = 0.4;
  if (!rollup) {
    // The sum is made in doubles, as two ints could overflow before it is bounded.
    setScore(Scoring::bounded(1.0 * _score + points));
    return points;
  }
  _score = Scoring::bounded(1.0 * _score + points);
  _shown = displayScore();
  // The whole gap closes in 0.4 s: 300 points roll at 750 a second.
  _scorePerSecond = (_score - _shown) / RollupSeconds;
  HoleTime::frameListen(bind(&ScoreDisplay::onFrameUpdate));
  return points;
}

void ScoreDisplay::setScore(int score) {
  _score = score;
  _shown = score;
  writeScore();
}

void ScoreDisplay::onFrameUpdate(UpdateEvent& event) {
  constexpr double Rounding = 1e-6;  // what the sum of the frames may lack
  const double next = _shown + _scorePerSecond * event.UpdateIdealDelta + Rounding;
  // The roll stops exactly at the score; a score below the shown number is taken over at once.
  _shown = _shown < _score ? std::min<double>(next, _score) : _score;
  writeScore();
  _hud->updateStarMeter(displayScore());
  if (_shown == _score) HoleTime::stopFrameListen(bind(&ScoreDisplay::onFrameUpdate));
}

void ScoreDisplay::writeScore() {
  _hud->setScoreText(Util::numberFormat(displayScore()));
}

std::array<std::int32_t, 4> ScoreDisplay::getChecksum(std::int32_t score) {
  return scoreChecksum(score);
}
