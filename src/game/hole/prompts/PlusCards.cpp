/*
 * Sells the extra cards for an empty draw pile and hands them out. A caller first goes through the
 * purchase and, once told that a unit was used, gives the cards either at once or as card backs
 * that fly from a fan to the pile. For the flight the fan must hold just the backs added here,
 * since their number decides how many cards one back stands for. Both ways announce the cards,
 * fill the pile, insert the power-ups and then draw, in that order.
 */
#include "game/hole/prompts/PlusCards.h"

#include <algorithm>

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/StoreSettings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/DrawDeck.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/hud/CardFrame.h"
#include "game/hole/store/ItemBuying.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/assets/CardImages.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/BezierTranslate.h"
#include "renderer/elements/VortImage.h"

namespace {

bool hasBackForEachCard() {
  return PlusCards::perUse() <= GameSettings::MaxNumPlusCardsToShow;
}

void announcePlusCards(PlayBoard& board) {
  board.guaranteePlayable(GameSettings::MaxGuaranteedPlayable);
  SoundEffects::play(SoundEffects::UseFiveCards);
}

// One back on its way to the pile. Later ones fly higher.
struct BackFlight {
  std::shared_ptr<PlayBoard> board;
  std::shared_ptr<VortElement> back;
  int order;
  int cards;  // that it stands for
  bool isLast;
  Gate::Hold noTaps;  // on the board, until the last has landed

  void start() const {
    constexpr double Seconds = 0.5, ShrinkSeconds = 0.3, SpinShare = 0.95, FullTurn = 360;
    constexpr double Rise = 200, RiseStep = 10, Overshoot = 70;
    const Point from{back->x(), back->y()}, to{board->DrawButtonContainer->x(), PlayBoard::DECK_Y};
    // The upper control points of the path lie 200 above the start for order 0, and 240 for order
    // 4.
    const double top = from.y - Rise - RiseStep * order;
    HoleEaser::scaleTo(back, PlayBoard::DECK_SCALE, PlayBoard::DECK_SCALE, ShrinkSeconds,
                       GenericEaser::LINEAR);
    // The spin takes 0.475 of the 0.5 seconds and ends a full turn below the button's angle, so
    // the back lands lying like the pile.
    HoleEaser::ease(back, Seconds * SpinShare, GenericEaser::LINEAR)
        ->addProp("rotation", back->rotation(), board->DrawButton->rotation() - FullTurn);
    // The callback holds a copy of the flight, which keeps board and back alive until the landing.
    HoleTime::own(make<BezierTranslate>(back, from, Point{from.x, top}, Point{to.x - Overshoot, top}, to,
                                        Seconds, nullptr, Callback<>([flight = *this] { flight.land(); })));
  }

  void land() const {
    constexpr double SecondsToDraw = 0.2;
    back->removeFromParent();
    board->addCardsToDrawPile(cards);
    board->_cardFrame->cardHitPail();
    if (!isLast) return;
    board->Draw->checkAndInsertPlusFivePowerups();
    // The hole may end during these 0.2 seconds: the hold is released either way, but a card is
    // drawn only if the game still runs.
    const auto goOn = [board = board, noTaps = noTaps]() mutable {
      noTaps.release();
      if (!board->GameOver) board->drawDiscard();
    };
    HoleTime::callAfter(goOn, SecondsToDraw);
  }
};

}  // namespace

int PlusCards::perUse() {
  return std::max(1, GameSettings::NumPlusCardsPerUse);
}

std::string PlusCards::label() {
  return LocalizedStrings::fill(L["PLUS_CARDS_UPSELL"], {{"%quantity%", std::to_string(perUse())}});
}

void PlusCards::buy(const Callback<bool>& onUsed) {
  const PremiumItems::Item* const item = PremiumItems::getItem(PremiumItems::ITEMID_PLUS5);
  // Without a catalogue entry the caller still gets its answer: false.
  item ? ItemBuying::buyItemWithCallback(*item, onUsed) : onUsed(false);
}

void PlusCards::give(PlayBoard& board) {
  announcePlusCards(board);
  board.addCardsToDrawPile(perUse());
  board.Draw->checkAndInsertPlusFivePowerups();
  board.drawDiscard();
}

void PlusCards::addBacks(VortElementContainer& fan) {
  constexpr double FanScale = 1.35, StepX = 10, StepY = 7, FirstTurn = -0.7, TurnStep = 7.2;
  constexpr double SingleScale = 1.5, SingleTurn = 10;
  const auto addBack = [&fan](Point place, double scale, double turn) {
    StoreLook::addCentered(fan, CardImages::CardBackTexture, place, scale * StoreLook::cardScale())
        ->setRotation(turn);
  };
  if (!hasBackForEachCard()) return addBack({}, SingleScale, SingleTurn);
  for (int i = 0; i < perUse(); ++i) {
    // Spreads the backs evenly about the fan's middle: of 5, the first lies at (-20, -14), the
    // third at (0, 0) and the last at (20, 14), with turns from -0.7 to 28.1 degrees.
    const double fromMiddle = i - (perUse() - 1) / 2.0;
    addBack({fromMiddle * StepX, fromMiddle * StepY}, FanScale, FirstTurn + i * TurnStep);
  }
}

void PlusCards::flyIn(const std::shared_ptr<PlayBoard>& board, VortElementContainer& fan) {
  constexpr double StaggerSeconds = 0.1;
  announcePlusCards(*board);
  const Gate::Hold noTaps = board->taps.hold("bought cards");
  board->resetIdleness();
  // Counted before the backs leave the fan. A single back carries the whole gift, so the cards add
  // up to perUse() either way.
  const int backs = fan.numChildren(), cardsEach = backs == 1 ? perUse() : 1;
  for (int i = 0; i < backs; ++i) {
    // Taking them from the end keeps the remaining indices valid as the fan empties: of 5, child 4
    // leaves first and child 0 last.
    const BackFlight flight{board, fan.getChildAt(backs - 1 - i), i, cardsEach, i == backs - 1, noTaps};
    StoreLook::lift(flight.back, *board->DrawArea, 0);
    HoleTime::callAfter([flight] { flight.start(); }, i * StaggerSeconds);
  }
}
