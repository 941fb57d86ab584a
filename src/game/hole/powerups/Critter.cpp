/*
 * Common ground for the power-ups that move over the board and take cards from it. A derived class
 * calls startUpdates() to be run each frame, looks for cards with tableau() and isOpen(), and
 * passes them to hit() or clear(). The answer tells it what became of the card.
 */
#include "game/hole/powerups/Critter.h"

#include "framework/AppBase.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/cards/SpinArc.h"
#include "game/hole/hazards/Hazard.h"
#include "game/kit/assets/SoundEffects.h"

Critter::Critter(std::shared_ptr<PlayBoard> board, Card card)
    : _board(std::move(board)), _card(std::move(card)) {}

void Critter::startUpdates() {
  HoleTime::frameListen(bind(&Critter::onFrameUpdate));
}

void Critter::stopUpdates() {
  // Must bind the same method as startUpdates(), as that is how the listener is found.
  HoleTime::stopFrameListen(bind(&Critter::onFrameUpdate));
}

std::vector<Critter::Card> Critter::tableau() const {
  return _board->tableauCards();
}

// When the hole is over a critter finishes its course, but takes nothing more.
bool Critter::isOpen(const GameCard& card) const {
  return !_board->GameOver && !card.IsPlayed && card.CoverCount == 0;
}

Critter::Hit Critter::hit(const Card& card) {
  // The lock is tested first, so a locked card never gets as far as its hazard.
  if (card->isLocked() || !Hazard::playHazard(card, _card)) return Hit::Refused;
  return clear(card);
}

Critter::Hit Critter::clear(const Card& card) {
  // Another critter is set off rather than cleared, which can start a chain. Callers that throw
  // cards aside leave such a card alone.
  if (card->isCritter()) {
    _board->playBonusCard(card);
    return Hit::SetOff;
  }
  _board->helperPlayCard(card);
  return Hit::Cleared;
}

void Critter::throwAside(const Card& card, bool toTheRight) const {
  SpinArc::arcTo(card, _board, card->x() + (toTheRight ? THROW_DISTANCE : -THROW_DISTANCE),
                 AppBase::ScreenHeight);
}

void Critter::tossCard() const {
  constexpr double Seconds = 0.3, AboveScreen = -50, FullTurn = 360;
  _board->StageEffects->addChild(_card);
  HoleEaser::ease(_card, Seconds, GenericEaser::ACCEL, nullptr, true)
      ->addProp("y", _card->y(), AboveScreen)
      ->addProp("rotation", _card->rotation(), _card->rotation() + FullTurn);
}

// Only the pointer is kept, so the text must outlive the delay, as a constant does.
void Critter::playAfter(const char* sound, double seconds) {
  HoleTime::callAfter([sound] { SoundEffects::play(sound); }, seconds);
}
