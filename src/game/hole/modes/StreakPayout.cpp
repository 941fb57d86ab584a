/*
 * Pays out a row of cards by starting one animation per card, 0.2 seconds apart, and answers
 * straight away with the time to allow for them. On the way to the draw pile, each card gets a
 * flight object that carries it along a curve, turns it over halfway and adds a card to the pile
 * as it lands. The store takes the whole row in one call, and if it refuses, the cards shrink
 * instead. These paths share the same spacing, so their answers all build on the wait for the last
 * card.
 */
#include "game/hole/modes/StreakPayout.h"

#include <algorithm>
#include <utility>

#include "game/core/player/PremiumItems.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/kit/assets/CardImages.h"
#include "game/kit/effects/BezierTranslate.h"
#include "game/kit/effects/Sparks.h"

namespace {

constexpr double PayoutInterval = 0.2;  // seconds

// Four cards start at 0, 0.2, 0.4 and 0.6, so the answer is 0.6. The size is unsigned: without the
// lower bound of 1, an empty row would wrap around to a huge number instead of giving 0.
double secondsToLastCard(const StreakCardStack::Cards& cards) {
  return PayoutInterval * static_cast<double>(std::max<std::size_t>(cards.size(), 1) - 1);
}

// A card's arc to the draw pile, on which it turns face down.
class PlusCardFlight : public Object {
 public:
  PlusCardFlight(PlayBoard& board, std::shared_ptr<VortElementContainer> card)
      : _board(board), _card(std::move(card)) {}

  void start() {
    constexpr double Rise = 300;
    VortElementContainer& layer = *_board.DrawArea;
    // Must be worked out before addChildAt gives the card a new parent, because localToGlobal
    // depends on the old one.
    const Point from = layer.globalToLocal(_card->localToGlobal({0, 0}));
    const Point to{_board.DrawButtonContainer->x(), PlayBoard::DECK_Y};
    const Point bend{(from.x + to.x) / 2, from.y - Rise};
    layer.addChildAt(_card, 0);
    HoleTime::own(make<BezierTranslate>(_card, from, bend, bend, to, Seconds, GenericEaser::LINEAR,
                                        bind(&PlusCardFlight::land)));
    // In the first 0.35 seconds the card narrows to almost nothing, so that showBack() can swap
    // the picture while it is edge-on.
    HoleEaser::ease(_card, Seconds / 2, GenericEaser::POWERIN, bind(&PlusCardFlight::showBack))
        ->addProp("scaleX", _card->scaleX(), EdgeOn)
        ->addProp("rotation", 0, FullTurn);
  }

 private:
  static constexpr double Seconds = 0.7, EdgeOn = 0.01, FullTurn = 360;

  void showBack() {
    constexpr double BurstSeconds = 0.2, BurstScale = 0.5;
    _card->removeChildren();
    _card->addImage(CardImages::CardBackTexture, 0, 0, 1, 1, 0, true, false, true);
    HoleEaser::ease(_card, Seconds / 2, GenericEaser::POWEROUT)
        ->addProp("scaleX", EdgeOn, PlayBoard::DECK_SCALE)
        ->addProp("scaleY", _card->scaleY(), PlayBoard::DECK_SCALE)
        ->addProp("rotation", 0, FullTurn + _board.DrawButton->rotation());
    Sparks::burst(*_board.CardEffects, _board.CardEffects->globalToLocal(_card->localToGlobal({0, 0})),
                  BurstSeconds, Particles::FireworksConfig, {.scale = BurstScale});
  }

  void land() {
    ++_board.Minilog.NumSuperStreakPlusCardsEarned;
    _board.addCardsToDrawPile(1, {}, true);
    _card->removeFromParent();
  }

  PlayBoard& _board;
  std::shared_ptr<VortElementContainer> _card;
};

}  // namespace

double StreakPayout::toDrawPile(PlayBoard& board, const StreakCardStack::Cards& cards) {
  constexpr double LastCardSeconds = 0.8;
  double delay = 0;
  for (const auto& card : cards) {
    HoleTime::callAfter(make<PlusCardFlight>(board, card)->bind(&PlusCardFlight::start), delay);
    delay += PayoutInterval;
  }
  // For three cards this is 0.4 + 0.8 = 1.2 seconds; the last one lands after 0.4 + 0.7 = 1.1.
  return secondsToLastCard(cards) + LastCardSeconds;
}

double StreakPayout::toStore(PlayBoard& board, const StreakCardStack::Cards& cards) {
  constexpr double LastCardSeconds = 1;
  const bool isTaken = board.Store->movePowerupArrayToStore(PremiumItems::ITEMID_GREATSHOT,
                                                            {cards.begin(), cards.end()}, 0, PayoutInterval);
  return isTaken ? secondsToLastCard(cards) + LastCardSeconds : toNowhere(cards);
}

double StreakPayout::toNowhere(const StreakCardStack::Cards& cards) {
  double delay = 0;
  for (const auto& card : cards) {
    // The copy of the shared pointer keeps the card alive until its delayed call.
    const auto shrink = [card] {
      constexpr double Scale = 0.8, Seconds = 0.2;
      HoleEaser::scaleTo(card, card->scaleX() * Scale, card->scaleY() * Scale, Seconds, nullptr, nullptr,
                         true);
    };
    HoleTime::callAfter(shrink, delay);
    delay += PayoutInterval;
  }
  // Counts up to the start of the last shrink, without the 0.2 seconds that it lasts.
  return secondsToLastCard(cards);
}
