// Taking back the last move: a draw, or the play of a plain card.

#include <algorithm>

#include "game/hole/HoleTime.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/board/Scoring.h"
#include "game/hole/cards/FlipToDiscard.h"
#include "game/hole/cards/SpinArc.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "game/hole/modes/GreatShotMeter.h"
#include "game/hole/prompts/HoleFailScreen2.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/ObjectSpinArc.h"

GameBoard::CardPtr GameBoard::getNextPlayedCard(bool leftDraw) const {
  const CardPtr& shown = leftDraw ? VisibleDiscard2 : VisibleDiscard;
  const auto found = std::find_if(PlayedPile.rbegin(), PlayedPile.rend(), [&](const CardPtr& card) {
    return card->IsLeftDiscard == leftDraw && card != shown;
  });
  return found == PlayedPile.rend() ? nullptr : *found;
}

bool GameBoard::canMulliganLastCard() const {
  return LastCard && (LastCard == DrawButton || LastCard == CurrentDiscard || LastCard == CurrentDiscard2);
}

void GameBoard::mulliganLastCard() {
  if (!canMulliganLastCard() || !LastCardClone || PlayedPile.empty()) return;
  if (LastCard == DrawButton) {
    mulliganDraw();
  } else {
    mulliganPlay();
  }
  LastCard = LastCardClone = nullptr;
}

// The second pile's card lands first, so that both lie in the order in which they were drawn.
void GameBoard::mulliganDraw() {
  if (DoubleDeal && CurrentDiscard2 && _lastDrawDealtLeft) returnDrawnCard(true);
  if (CurrentDiscard) returnDrawnCard(false);
  if (_holeFailScreen) _holeFailScreen->close(false);
  FlawlessMode::mulligan();
  if (Holechallenge) Holechallenge->cardMulligan(LastCard);
  GreatShot->cardMulligan(LastCard);
}

void GameBoard::returnDrawnCard(bool leftDiscard) {
  const CardPtr card = leftDiscard ? CurrentDiscard2 : CurrentDiscard;
  std::erase(PlayedPile, card);
  _returningCards.push_back(drawing.hold("mulligan"));
  card->setDiscarded(false);  // a flight that still brings it finds no pile
  FlipToDiscard::flipCardToDraw(card, self(this), NumDiscarded, drawX(), discardX(leftDiscard), leftDiscard);
  uncoverPreviousDiscard(leftDiscard);
}

void GameBoard::mulliganPlay() {
  const CardPtr played = LastCard, card = LastCardClone;
  const bool leftDiscard = played != CurrentDiscard;
  std::erase(PlayedPile, played);
  flyBackToTableau(card, played);
  SpinArc::stopSpinArc(*played);
  played->removeFromParent();
  uncoverPreviousDiscard(leftDiscard);

  // What the play gave, at the drive of that time. Points for an empty tableau stay.
  Longdrive->subtractDrive();
  Score->addPoints(-Scoring::getShotPoints(*played));
  Score->addPoints(-Scoring::getClearStackPoints(*played));
  FlawlessMode::mulligan();
  if (Holechallenge) Holechallenge->cardMulligan(played);
  GreatShot->cardMulligan(played);
  SoundEffects::play(SoundEffects::UseMulligan);
}

void GameBoard::withdrawDiscard(const CardPtr& card) {
  std::erase(PlayedPile, card);
  card->setDiscarded(false);
  uncoverPreviousDiscard(false);
  if (CurrentDiscard || !Running) return;  // before play the first draw is still to come
  NextDiscardIsFree = true;
  drawMissingDiscard();
}

// The pile's newest card that is left becomes its open one.
void GameBoard::uncoverPreviousDiscard(bool leftDiscard) {
  CardPtr& current = leftDiscard ? CurrentDiscard2 : CurrentDiscard;
  int& shownIndex = leftDiscard ? VisibleDiscard2Index : VisibleDiscardIndex;
  const auto previous =
      std::find_if(PlayedPile.rbegin(), PlayedPile.rend(),
                   [leftDiscard](const CardPtr& card) { return card->IsLeftDiscard == leftDiscard; });
  if (previous == PlayedPile.rend()) {
    current.reset();
    (leftDiscard ? VisibleDiscard2 : VisibleDiscard).reset();
    shownIndex = 0;
    return;
  }
  current = *previous;
  shownIndex = static_cast<int>(PlayedPile.rend() - previous) - 1;
  SpinArc::stopSpinArc(*current);  // it may not have landed yet
  if (setVisibleDiscard(current, shownIndex + 1, leftDiscard)) current->setCardImage();
}

// The copy flies: it still knows where the card lay and what it covered.
void GameBoard::flyBackToTableau(const CardPtr& card, const CardPtr& played) {
  constexpr double TurnTime = 0.1;
  const Point place{card->x(), card->y()}, scale{card->scaleX(), card->scaleY()};
  const double alpha = card->alpha();
  const double rotation = card->getRotationSaved() ? card->getOriginalRotation() : card->rotation();
  replaceCard(card);
  CardEffects->addChild(card);
  card->setX(played->x());
  card->setY(played->y());
  card->setScaleX(played->scaleX());
  card->setScaleY(played->scaleY());
  card->setRotation(played->rotation());
  card->setAlpha(played->alpha());

  const auto land = [board = self(this), card, rotation] {
    if (card->IsPlayed) return;  // a critter has taken it from the air
    board->CardHolder->addChild(card);
    HoleEaser::rotateTo(card, rotation, TurnTime, nullptr, [card] {
      if (!card->IsPlayed) card->setClickable();
    });
  };
  HoleTime::own(ObjectSpinArc::arcTo(card, place.x, place.y, scale.x, scale.y, alpha, land));
}
