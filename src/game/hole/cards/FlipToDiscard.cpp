#include "game/hole/cards/FlipToDiscard.h"

#include <algorithm>
#include <cmath>

#include "framework/AppBase.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/Landing.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/BezierTranslate.h"

void FlipToDiscard::flipCardToDiscard(const Card& card, const Board& board, int indexPos, double drawX,
                                      double discardX, bool leftDiscard, bool doubleInit) {
  const Way way = doubleInit ? Way::AppearAsSecondPile : Way::ToDiscard;
  // The x values passed in are dropped: start and end are the same spot.
  if (doubleInit) drawX = discardX = CardBoard::DOUBLEDISCARD1_X;
  make<FlipToDiscard>(card, board, Flight{way, drawX, discardX, indexPos, leftDiscard});
}

void FlipToDiscard::flipCardToDraw(const Card& card, const Board& board, int indexPos, double drawX,
                                   double discardX, bool leftDiscard) {
  // The parameters keep the names of the piles, so the start is discardX and the end drawX.
  make<FlipToDiscard>(card, board, Flight{Way::ToDraw, discardX, drawX, indexPos, leftDiscard});
}

FlipToDiscard::FlipToDiscard(Card card, Board board, const Flight& flight)
    : _card(std::move(card)),
      _board(std::move(board)),
      _flight(flight),
      _duration(flight.way == Way::ToDraw && !flight.leftDiscard ? REVERSE_FLIP_TIME : FLIP_TIME),
      _startScale(_card->scaleX()) {}

void FlipToDiscard::setUp() {
  HoleTime::addEventListener(UpdateEvent::UPDATE, bind(&FlipToDiscard::onFrameUpdate));
  if (_flight.way == Way::AppearAsSecondPile) {
    constexpr double FadeTime = 0.5;
    _shown = _card;
    _board->CardEffects->addChild(_shown);
    HoleEaser::fadeIn(_shown, FadeTime);
    fly({_flight.fromX, AppBase::ScreenHeight / 2.0});
  } else {
    const bool isReturn = _flight.way == Way::ToDraw;
    // A drawn card starts as a blank, back up; a returning one starts as a copy of its face.
    _shown = isReturn ? _board->newCard(_card->Value, _card->Suit) : _board->newCard(0, 0);
    _shown->setScaleX(CardBoard::DECK_SCALE);
    _shown->setScaleY(CardBoard::DECK_SCALE);
    if (isReturn) {
      _card->removeFromParent();  // the stand-in takes its place
      // Turned while off the stage, so that it shows its back when it takes over halfway.
      _card->Facedown = true;
      _card->setCardImage();
    }
    _board->CardEffects->addChild(_shown);
    fly({_flight.fromX, CardBoard::DECK_Y});
  }
  if (_flight.way != Way::ToDraw) _board->cardHitPail();
  SoundEffects::playCardDrawSound();
}

void FlipToDiscard::fly(Point start) {
  constexpr double Rise = 140, Bend = 20;
  // The curve climbs straight up and comes down from the side it started on. From 375 to 512 at y
  // 695 the control points are (375, 555) and (492, 555).
  const double bendX = _flight.toX + (_flight.way == Way::ToDraw ? Bend : -Bend), top = start.y - Rise;
  // Linear, to stay in step with the turn, which follows the plain share of time passed.
  _path = HoleTime::own(make<BezierTranslate>(_shown, start, Point{start.x, top}, Point{bendX, top},
                                              Point{_flight.toX, start.y}, _duration, GenericEaser::LINEAR,
                                              bind(&FlipToDiscard::arrived)));
}

void FlipToDiscard::onFrameUpdate(UpdateEvent& event) {
  _currTime = std::min(_currTime + event.UpdateIdealDelta, _duration);
  // The card that appears neither turns nor narrows.
  const double turned = _flight.way == Way::AppearAsSecondPile ? 1 : _currTime / _duration;
  _shown->setRotation(_flight.way == Way::ToDraw ? -360 * turned : 360 * turned);
  // Once the card is the shown one, this is not entered again.
  if (_shown != _card && turned >= 0.5) takeOver();
  _shown->setScaleX(std::abs(std::cos(M_PI * turned)) * _startScale);
}

void FlipToDiscard::takeOver() {
  _card->setX(_shown->x());
  _card->setY(_shown->y());
  _card->setRotation(_shown->rotation());
  _shown->removeFromParent();
  _board->CardEffects->addChild(_card);
  _shown = _card;
  if (const auto path = _path.lock()) path->DispObj = _card;
}

void FlipToDiscard::arrived() {
  HoleTime::removeEventListener(UpdateEvent::UPDATE, bind(&FlipToDiscard::onFrameUpdate));
  // Full width and no rotation are set outright, whatever the last frame left; a whole turn would
  // stand at 360 or -360.
  _card->setScaleX(_startScale);
  _card->setRotation(0);
  if (_flight.way == Way::ToDraw) {
    _card->removeFromParent();
    return _board->returnToDrawPile(*_card);
  }
  const bool isShown = _board->setVisibleDiscard(_card, _flight.indexPos, _flight.leftDiscard,
                                                 _flight.way == Way::AppearAsSecondPile);
  settleOrFall(_card, *_board, isShown);
}
