// The second discard pile. It opens with a show of three seconds, in which the hole stands still, and closes
// at once.

#include "framework/AppBase.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/hud/CardFrame.h"
#include "game/hole/hud/TimerDisplay.h"
#include "game/hole/modes/GreatShotMeter.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/kit/assets/Background.h"
#include "renderer/elements/VortRect.h"

namespace {

// The second pile opens through a chain in which the end of one animation starts the next: darken,
// raise the discard, draw a second one beside it, lower both, brighten. The clock is paused at the
// first step and goes on at the last, so the chain must run through. Its times add up to 0.5 + 1 +
// 0.5 + 0.5 + 0.5 = 3 seconds. Closing needs no chain.
constexpr double DoubleDealDarkeningTime = 0.5;
constexpr double SlideTime = 0.5;
constexpr double MiddleY = AppBase::ScreenHeight / 2.0;

}  // namespace

void GameBoard::enableDoubleDeal() {
  constexpr double Darkness = 0.5;
  FlawlessMode::setSuperFlawlessAnimating(true);
  TimeKeeper->pause();
  _doubleDealDarken->visible = true;
  HoleEaser::fadeIn(_doubleDealDarken, DoubleDealDarkeningTime, Darkness, bind(&GameBoard::raiseDiscard));
}

void GameBoard::raiseDiscard() {
  constexpr double RiseTime = 1;
  // With nothing to raise, the show is a second shorter.
  if (!VisibleDiscard) return openSecondPile();
  HoleEaser::translateTo(VisibleDiscard, VisibleDiscard->x(), MiddleY, RiseTime, GenericEaser::ACCELDEACCEL,
                         bind(&GameBoard::openSecondPile));
}

void GameBoard::openSecondPile() {
  if (GameOver) return;
  // This comes before the draw, since `setVisibleDiscard` turns away cards for the left pile while
  // the flag is off.
  DoubleDeal = true;
  // `lowerDiscards` tells by this pointer whether the draw brought a card.
  CurrentDiscard2.reset();  // of an earlier double deal
  placeDrawPile(DOUBLEDRAW_X);
  if (VisibleDiscard) HoleEaser::translateTo(VisibleDiscard, DOUBLEDISCARD2_X, MiddleY, SlideTime);
  _cardFrame->setCardCount(3);
  Store->keepPlace();
  GreatShot->keepPlace();
  drawLeftDiscard(true);
  HoleTime::callAfter(bind(&GameBoard::lowerDiscards), SlideTime);
}

void GameBoard::lowerDiscards() {
  const auto lower = [this](const CardPtr& card, const Callback<>& onDone) {
    HoleEaser::ease(card, SlideTime, GenericEaser::ACCELDEACCEL, onDone)->addProp("y", card->y(), DECK_Y);
  };
  if (CurrentDiscard) lower(CurrentDiscard, nullptr);
  // The chain hangs on the second card's landing; without that card it must be carried on by hand,
  // or the clock would stay paused.
  if (!CurrentDiscard2) return doubleDealReady();
  lower(CurrentDiscard2, bind(&GameBoard::doubleDealReady));
}

void GameBoard::doubleDealReady() {
  if (Background::Singleton) Background::Singleton->undarken();
  FlawlessMode::setSuperFlawlessAnimating(false);
  HoleEaser::fadeOut(_doubleDealDarken, DoubleDealDarkeningTime, bind(&GameBoard::goOnAfterDoubleDeal));
}

void GameBoard::goOnAfterDoubleDeal() {
  TimeKeeper->unpause();
  _doubleDealDarken->visible = false;
}

void GameBoard::endDoubleDeal() {
  constexpr double CloseTime = 0.2;
  // From here on a left card still in flight is removed when it lands.
  DoubleDeal = false;
  placeDrawPile(DRAW_X);
  if (VisibleDiscard) HoleEaser::translateTo(VisibleDiscard, DISCARD_X, DECK_Y, CloseTime);
  _cardFrame->setCardCount(2);
  Store->keepPlace();
  GreatShot->keepPlace();
  if (VisibleDiscard2) VisibleDiscard2->removeFromParent();
  VisibleDiscard2.reset();
}
