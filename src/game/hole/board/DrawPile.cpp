/*
 * Builds the draw pile on the table, keeps what is seen of it in step with the deck, and slides it
 * in and out. buildTapArea must come after buildPile, because it places and switches the elements
 * made there. addCards changes the deck card by card through change and then calls showCount,
 * which passes the new length to the frame. The builders store the heights at rest, _frameY and
 * _areaY, and slideIn, slideBack and hide take their targets from them.
 */
#include "game/hole/board/DrawPile.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/Buffs.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/hud/CardFrame.h"
#include "game/hole/store/ItemBuying.h"
#include "renderer/elements/VortTarget.h"

namespace {

constexpr double PileSlideDistance = 300;

}  // namespace

void DrawPile::buildFrame(VortElementContainer& layer) {
  constexpr double FrameRise = 50, WideFrameRise = 40;
  const bool isWide = DevicePlatform::current().layoutScale > 1;
  _frame = layer.addChild(make<CardFrame>(_board));
  // The height at rest, 50 above the bottom of the screen, or 40 where the layout is scaled up.
  _frameY = AppBase::ScreenHeight - (isWide ? WideFrameRise : FrameRise);
  _frame->setY(_frameY);
  _frame->setCardCount(2);
  _frame->visible = false;
}

// A few backs, each a little higher and further right than the one below; the top one is the button.
void DrawPile::buildPile(const Layer& area) {
  constexpr int Backs = 7;
  constexpr double FirstX = -13, StepX = 2.7, FirstY = 12, StepY = -2, Turn = -7;
  _area = area;
  _areaY = area->y();
  _backs = area->addChild(make<VortElementContainer>());
  _backs->interactive = false;
  // The last back, i = 6, lands at x = -13 + 6 * 2.7 = 3.2 and y = 12 - 6 * 2 = 0. place uses that
  // same 3.2 for the button, so a change to these numbers must be carried over there.
  for (int i = 0; i < Backs; ++i) {
    _button = make<GameCard>(0, GameCard::SUIT_NONE);
    _button->MyBoard = _board.shared();
    _button->setX(FirstX + i * StepX);
    _button->setY(FirstY + i * StepY);
    _button->setRotation(Turn);
    _button->setScaleX(GameBoard::DECK_SCALE);
    _button->setScaleY(GameBoard::DECK_SCALE);
    _backs->addChild(_button);
  }
  _backs->setY(GameBoard::DECK_Y);
  // _button is now the last back made. It goes into the area itself, as _backs takes no taps, and
  // its y of 0 within _backs becomes DECK_Y here.
  area->addChild(_button);
  _button->setY(GameBoard::DECK_Y);
}

void DrawPile::buildTapArea(VortElementContainer& layer) {
  constexpr double Width = 150, Height = 140, Top = 620;
  _tapArea = layer.addChild(make<VortTarget>(Width, Height));
  _tapArea->setOffsetX(Width / 2);
  _tapArea->setY(Top);
  _tapArea->addEventListener(Util::TouchClickEvent, bind(&DrawPile::onTap));
  place(GameBoard::DRAW_X);
  // The elements are captured by value, so the follower does not need the pile, and all three open
  // and close together.
  _board.drawing.follow([button = _button, area = _area, tapArea = _tapArea](bool isOpen) {
    button->interactive = area->interactive = tapArea->interactive = isOpen;
  });
}

void DrawPile::onTap(Event& event) {
  event.stopPropagation();
  _board.cardClicked(_button);
}

// The deck.

void DrawPile::renew(const std::shared_ptr<SeededRand>& rand) {
  _deck = std::make_shared<DrawDeck>(rand);
}

void DrawPile::showCount() {
  _frame->setCardsLeft(_deck->length());
  _backs->visible = _button->visible = _deck->length() > 0;
}

void DrawPile::setXRayCard() {
  if (Buffs::isActive(Buffs::XRAYVISION)) _frame->setXRayCard(_deck->peekTopCard());
}

// They go under the pile. A negative count takes cards off its top.
void DrawPile::addCards(int howMany, std::vector<DeckCard> cards, bool animate) {
  constexpr double Interval = 0.13, TimeToXRay = 2;
  // With 3 cards in the deck a count of -5 becomes -3; on an empty deck it becomes 0 and nothing
  // happens.
  howMany = std::max(howMany, -_deck->length());
  if (howMany == 0) return;
  // Skipped when a removal takes the last card.
  if (_deck->length() + howMany > 0) {
    _board.hideHoleFailMini();
    if (ItemBuying::isActive(PremiumItems::getItemByName(Buffs::XRAYVISION))) {
      HoleTime::callAfter([frame = _frame] { frame->activateXRayVision(true); }, TimeToXRay);
    }
  }

  for (int i = 0; i < std::abs(howMany); ++i) {
    std::optional<DeckCard> given;
    if (static_cast<std::size_t>(i) < cards.size()) given = cards[static_cast<std::size_t>(i)];
    // The first card changes at once and the others follow 0.13 apart, so three cards come at 0,
    // 0.13 and 0.26. Each delayed step holds the pile and its own copy of the card, and shows the
    // count itself, since the showCount below runs without waiting for it.
    if (animate && i > 0) {
      HoleTime::callAfter(
          [pile = self(this), isRemoval = howMany < 0, given] {
            pile->change(isRemoval, given);
            pile->showCount();
          },
          i * Interval);
    } else {
      change(howMany < 0, given);
    }
  }
  showCount();
}

// The given card matters for an addition only; without one, a card is made up.
void DrawPile::change(bool isRemoval, const std::optional<DeckCard>& given) {
  if (isRemoval) {
    _deck->setLength(_deck->length() - 1);
  } else {
    _deck->addCard(given ? *given : makeExtraCard());
  }
}

// Any card; where the deck is a real one, one that was played.
DeckCard DrawPile::makeExtraCard() {
  if (_board.shouldUse52CardDeckRules() && GameSettings::Setting52Card_PullPlusCardsFromDraw) {
    // If there is no old card to take, a random one is made below.
    if (const auto played = _board.discards.takeOldCard()) return *played;
  }
  const int value = Util::randRangeInt(GameCard::ACE, GameCard::KING + 1);
  return DeckCard(value, Util::randRangeInt(GameCard::SUIT_CLUBS, GameCard::SUIT_HEARTS + 1));
}

// Its place.

void DrawPile::place(double x) {
  constexpr double TopCardOffset = 3.2;
  _backs->setX(x);
  _button->setX(x + TopCardOffset);
  _tapArea->setX(x);
}

double DrawPile::x() const {
  // Super flawless counts as double even while DoubleDeal is not yet set.
  const bool isDouble = _board.DoubleDeal || FlawlessMode::isSuperFlawless();
  return isDouble ? GameBoard::DOUBLEDRAW_X : GameBoard::DRAW_X;
}

// Both parts start 300 below their rest and take the same time, so onDone hangs on the frame's
// slide alone.
void DrawPile::slideIn(const Callback<>& onDone) {
  constexpr double SlideTime = 0.6;
  HoleEaser::ease(_frame, SlideTime, GenericEaser::ACCELDEACCEL, onDone)
      ->addProp("y", _frameY + PileSlideDistance, _frameY);
  HoleEaser::ease(_area, SlideTime, GenericEaser::ACCELDEACCEL)
      ->addProp("y", _areaY + PileSlideDistance, _areaY);
}

// Starts from where the parts are now and keeps weak handles to both slides, so that slideBack can
// stop them midway.
void DrawPile::slideOut() {
  constexpr double SlideTime = 1;
  _frameSlide = HoleEaser::ease(_frame, SlideTime, GenericEaser::ACCEL, [frame = _frame] {
                  frame->visible = false;
                })->addProp("y", _frame->y(), _frame->y() + PileSlideDistance);
  _areaSlide = HoleEaser::ease(_area, SlideTime, GenericEaser::ACCEL)
                   ->addProp("y", _area->y(), _area->y() + PileSlideDistance);
}

void DrawPile::slideBack() {
  constexpr double SlideTime = 0.1;
  // The old slides must end first, or they would go on moving the same y. A handle is empty if
  // slideOut has not run or its slide is gone.
  for (const auto& slide : {_frameSlide.lock(), _areaSlide.lock()}) {
    if (slide) slide->terminate();
  }
  // A slideOut that ran to its end has hidden the frame.
  _frame->visible = true;
  HoleEaser::ease(_frame, SlideTime)->addProp("y", _frame->y(), _frameY);
  HoleEaser::ease(_area, SlideTime)->addProp("y", _area->y(), _areaY);
}

// Targets are counted from the rest position, so hiding twice still ends 200 below it, and hide =
// false leads back to it.
void DrawPile::hide(bool hide, bool remove) {
  constexpr double SlideTime = 0.3, HiddenDistance = 200;
  const double distance = hide ? HiddenDistance : 0;
  HoleEaser::ease(_area, SlideTime, GenericEaser::LINEAR, nullptr, remove)
      ->addProp("y", _area->y(), _areaY + distance);
  const Callback<> onDone = remove ? Callback<>(_frame->bind(&CardFrame::remove)) : nullptr;
  HoleEaser::ease(_frame, SlideTime, GenericEaser::LINEAR, onDone)
      ->addProp("y", _frame->y(), _frameY + distance);
  // The tap area does not slide with the pile, so it is switched at once.
  _tapArea->visible = !hide;
}
