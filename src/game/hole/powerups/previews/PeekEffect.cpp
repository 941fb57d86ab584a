/*
 * Alternates move and pause, frame by frame, until a stop finds the card restored.
 */
#include "game/hole/powerups/previews/PeekEffect.h"

#include <algorithm>
#include <utility>

#include "game/hole/board/GameCard.h"

PeekEffect::PeekEffect(const std::shared_ptr<GameCard>& card,
                       std::initializer_list<std::string_view> properties, Callback<> onComplete)
    : EffectBase(card, properties, FOREVER, std::move(onComplete)) {}

std::shared_ptr<GameCard> PeekEffect::card() const {
  return std::static_pointer_cast<GameCard>(Obj.lock());
}

void PeekEffect::animate(SceneNode& object, double seconds) {
  if (_pauseLeftSeconds > 0) {
    if (_stopping && !_isMoveBack) return onDone();
    // A stop while the change is shown cuts the pause short, and the move back follows.
    _pauseLeftSeconds = _stopping ? 0 : _pauseLeftSeconds - seconds;
    if (_pauseLeftSeconds <= 0) pauseEnded(_isMoveBack);
    return;
  }
  _secondsIntoMove += seconds - std::exchange(_pauseLeftSeconds, 0);
  showMove(static_cast<GameCard&>(object), std::min(1.0, _secondsIntoMove / FLIP_TIME), _isMoveBack);
  if (_secondsIntoMove < FLIP_TIME) return;

  if (_stopping && _isMoveBack) return onDone();
  // Time past the end shortens the pause: a move that ends at 0.27 leaves 0.38 of 0.4 seconds.
  const double excess = std::exchange(_secondsIntoMove, 0) - FLIP_TIME;
  _isMoveBack = !_isMoveBack;
  if (!_stopping) _pauseLeftSeconds = (_isMoveBack ? FLIP_BACK_PAUSE : TIME_BETWEEN_FLIP) - excess;
  // The next frame then draws the move back at its end and finishes.
  if (_stopping && snapsBack()) _secondsIntoMove = FLIP_TIME;
}
