/*
 * Takes back one move, a draw or a play, and with it the points and drive that a play gave.
 * setLastCard notes the card and a clone of it; mulliganLastCard tells a draw by the draw button
 * and sends the dealt cards back to the pile, or else flies the clone back to the tableau in place
 * of the played card. The last card is a reference to the board's own field. It is cleared
 * afterwards, so a second mulligan needs a new move.
 */
#include "game/hole/board/LastMove.h"

#include "game/hole/HoleTime.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/board/Scoring.h"
#include "game/hole/cards/FlipToDiscard.h"
#include "game/hole/cards/SpinArc.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "game/hole/modes/GreatShotMeter.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/ObjectSpinArc.h"

void LastMove::setLastCard(const GameCard::Ptr& card) {
  _lastCard = card;
  // Cloned before the card leaves the tableau, since the way back needs its place there.
  _lastCardClone = GameCard::cloneCard(card);
}

bool LastMove::canMulliganLastCard() const {
  // A played card can come back only while it is the current one of a discard pile; a later card
  // on top of it ends that.
  return _lastCard && (_lastCard == _board.DrawButton || _lastCard == _board.CurrentDiscard ||
                       _lastCard == _board.CurrentDiscard2);
}

void LastMove::mulliganLastCard() {
  if (!canMulliganLastCard() || _board.PlayedPile.empty()) return;
  if (_lastCard == _board.DrawButton) {
    mulliganDraw();
  } else {
    mulliganPlay();
  }
  setLastCard(nullptr);
}

// The second pile's card lands first, so that both lie in the order in which they were drawn.
void LastMove::mulliganDraw() {
  // Without _dealtLeft, a card that an earlier draw left on the second pile would be taken back
  // too.
  if (_board.DoubleDeal && _board.CurrentDiscard2 && _dealtLeft) returnDrawnCard(true);
  if (_board.CurrentDiscard) returnDrawnCard(false);
  _board.hideHoleFailMini();
  FlawlessMode::mulligan();
  if (_board.Holechallenge) _board.Holechallenge->cardMulligan(_lastCard);
  _board.GreatShot->cardMulligan(_lastCard);
}

void LastMove::returnDrawnCard(bool leftDiscard) {
  const GameCard::Ptr card = leftDiscard ? _board.CurrentDiscard2 : _board.CurrentDiscard;
  _board.discards.remove(card);
  // One hold for each flying card: a draw of two takes two holds, and cardReturned must run twice
  // to drop both.
  _returningCards.push_back(_board.drawing.hold("mulligan"));
  card->setDiscarded(false);  // a flight that still brings it finds no pile
  FlipToDiscard::flipCardToDraw(card, _board.shared(), _board.NumDiscarded, _board.drawPile->x(),
                                _board.discards.x(leftDiscard), leftDiscard);
  _board.discards.uncoverPrevious(leftDiscard);
}

void LastMove::cardReturned() {
  if (!_returningCards.empty()) _returningCards.pop_back();
}

void LastMove::mulliganPlay() {
  const GameCard::Ptr played = _lastCard;
  // Settled before the card leaves its pile, as the board's current discard may change with that.
  const bool leftDiscard = played != _board.CurrentDiscard;
  _board.discards.remove(played);
  // Before removeFromParent, because the clone takes position, scale, rotation and alpha from the
  // played card.
  flyBackToTableau(_lastCardClone, played);
  SpinArc::stopSpinArc(*played);
  played->removeFromParent();
  _board.discards.uncoverPrevious(leftDiscard);

  // What the play gave, at the drive of that time. Points for an empty tableau stay.
  _board.Longdrive->subtractDrive();
  // The drive has gone back first: from 5 to 4, say, and the points are then asked at 4.
  _board.Score->addPoints(-Scoring::getShotPoints(*played));
  _board.Score->addPoints(-Scoring::getClearStackPoints(*played));
  // After the points, whose multiplier depends on the Flawless mode.
  FlawlessMode::mulligan();
  if (_board.Holechallenge) _board.Holechallenge->cardMulligan(played);
  _board.GreatShot->cardMulligan(played);
  SoundEffects::play(SoundEffects::UseMulligan);
}

void LastMove::flyBackToTableau(const GameCard::Ptr& card, const GameCard::Ptr& played) const {
  constexpr double TurnTime = 0.1;
  _board.replaceCard(card);
  _board.CardEffects->addChild(card);
  card->setX(played->x());
  card->setY(played->y());
  card->setScaleX(played->scaleX());
  card->setScaleY(played->scaleY());
  card->setRotation(played->rotation());
  card->setAlpha(played->alpha());

  // The card can be taken in flight or while it turns, so both steps check IsPlayed. Taps count
  // only after the turn.
  const auto takeTaps = [card] {
    if (card->IsPlayed) return;  // a critter has taken it
    card->setRotation(card->getOriginalRotation());
    card->setClickable();
  };
  const auto land = [tableau = _board.CardHolder, card, takeTaps] {
    if (card->IsPlayed) return;
    tableau->addChild(card);
    HoleEaser::ease(card, TurnTime, nullptr, takeTaps)
        ->addRotation(card->rotation(), card->getOriginalRotation());
  };
  const Point place = card->getOriginalPlace();
  HoleTime::own(ObjectSpinArc::arcTo(card, place.x, place.y, 1, 1, 1, land));
}
