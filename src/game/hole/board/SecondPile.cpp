/*
 * Opening plays a chain of timed steps, each started by the end of the one before: darken 0.5 s,
 * lift the shown discard 1 s, slide and deal 0.5 s, lower 0.5 s, lighten 0.5 s. The timekeeper is
 * paused from the first step to the last, while the animating flag of the flawless mode already
 * falls when the lightening begins. Closing has no chain: it starts one short move and returns.
 */
#include "game/hole/board/SecondPile.h"

#include <utility>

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

constexpr double DoubleDealDarkeningTime = 0.5;
constexpr double SecondPileSlideTime = 0.5;
constexpr double MiddleY = AppBase::ScreenHeight / 2.0;

}  // namespace

SecondPile::SecondPile(GameBoard& board, std::shared_ptr<VortRect> darkening)
    : _board(board), _darkening(std::move(darkening)) {}

void SecondPile::open() {
  constexpr double Darkness = 0.5;
  FlawlessMode::setSuperFlawlessAnimating(true);
  _board.TimeKeeper->pause();
  _darkening->visible = true;
  HoleEaser::fadeIn(_darkening, DoubleDealDarkeningTime, Darkness, bind(&SecondPile::raiseDiscard));
}

void SecondPile::raiseDiscard() {
  constexpr double RiseTime = 1;
  const auto& shown = _board.VisibleDiscard;
  // With no discard to lift the rise is skipped, and the deal follows within the same call.
  if (!shown) return dealFirstCard();
  HoleEaser::translateTo(shown, shown->x(), MiddleY, RiseTime, GenericEaser::ACCELDEACCEL,
                         bind(&SecondPile::dealFirstCard));
}

void SecondPile::dealFirstCard() {
  if (_board.GameOver) return;
  _board.discards.openLeft();
  _board.drawPile->place(GameBoard::DOUBLEDRAW_X);
  if (const auto& shown = _board.VisibleDiscard)
    HoleEaser::translateTo(shown, GameBoard::DOUBLEDISCARD2_X, MiddleY, SecondPileSlideTime);
  _board._cardFrame->setCardCount(3);
  _board.Store->keepPlace();
  _board.GreatShot->keepPlace();
  _board.drawLeftDiscard(true);
  // The wait is as long as the slide, so the first pile has reached its x before the lowering,
  // which moves only y.
  HoleTime::callAfter(bind(&SecondPile::lowerDiscards), SecondPileSlideTime);
}

void SecondPile::lowerDiscards() {
  const auto lower = [](const GameCard::Ptr& card, const Callback<>& onDone) {
    HoleEaser::ease(card, SecondPileSlideTime, GenericEaser::ACCELDEACCEL, onDone)
        ->addProp("y", card->y(), GameBoard::DECK_Y);
  };
  // Both cards take the same time, but only the second carries the callback, so the chain goes on
  // once. Without a second card nothing would call back, hence the direct call.
  if (_board.CurrentDiscard) lower(_board.CurrentDiscard, nullptr);
  if (!_board.CurrentDiscard2) return undarken();
  lower(_board.CurrentDiscard2, bind(&SecondPile::undarken));
}

void SecondPile::undarken() {
  if (Background::Singleton) Background::Singleton->undarken();
  FlawlessMode::setSuperFlawlessAnimating(false);
  HoleEaser::fadeOut(_darkening, DoubleDealDarkeningTime, bind(&SecondPile::goOn));
}

void SecondPile::goOn() {
  _board.TimeKeeper->unpause();
  _darkening->visible = false;
}

void SecondPile::close() {
  constexpr double CloseTime = 0.2;
  _board.discards.closeLeft();
  _board.drawPile->place(GameBoard::DRAW_X);
  // The shown discard may stand off its resting place, so both x and y are given. The calls below
  // don't wait for this move.
  if (const auto& shown = _board.VisibleDiscard)
    HoleEaser::translateTo(shown, GameBoard::DISCARD_X, GameBoard::DECK_Y, CloseTime);
  _board._cardFrame->setCardCount(2);
  _board.Store->keepPlace();
  _board.GreatShot->keepPlace();
}
