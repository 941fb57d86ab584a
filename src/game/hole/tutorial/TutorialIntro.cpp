/*
 * Runs a panel from its arrival to the filling of the draw pile. moveIn() starts a timer and
 * onVisible() adds a mask for taps; whichever comes first calls leave(), and onLeaving() puts an
 * end to both. moveOut() then hands the cards over to the board's DrawArea, where they fly on
 * independently of the panel. land() counts them, raises the pile's display step by step and calls
 * the continuation with the last one. The board is held weakly and asked for anew at each stage,
 * so a finished hole stops the sequence.
 */
#include "game/hole/tutorial/TutorialIntro.h"

#include <algorithm>
#include <utility>

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/CardBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hud/CardFrame.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/assets/CardImages.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/effects/BezierTranslate.h"
#include "game/kit/ui/ScreenCover.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortTarget.h"

std::shared_ptr<TutorialIntro> TutorialIntro::showHole3Intro(const Callback<>& continueFunction) {
  constexpr double BramwickX = 220;
  constexpr int Cards = 7;
  const auto panel = make<TutorialIntro>(L["HOLE3_INTRO"], "link_bramwick_peek02", BramwickX, Cards);
  panel->_continue = continueFunction.weak();
  panel->show();
  return panel;
}

TutorialIntro::TutorialIntro(std::string text, std::string bramwick, double bramwickX, int numCards)
    : HoleDialogBase(true),
      _text(std::move(text)),
      _bramwickSymbol(std::move(bramwick)),
      _bramwickX(bramwickX),
      _cardCount(numCards),
      _board(CardBoard::current()) {}

std::shared_ptr<CardBoard> TutorialIntro::board() const {
  // A board that still exists but whose game is over counts as none, so callers need a single
  // check.
  const auto board = _board.lock();
  return board && !board->GameOver ? board : nullptr;
}

// Building.

void TutorialIntro::setUp() {
  constexpr int Width = 620, Height = 400;
  constexpr double TextSize = 40, BramwickScale = 0.66, BramwickY = 300;
  constexpr Rect TextBox{395, 170, 380, 250};
  HoleDialogBase::setUp();
  setWidth(Width);
  setHeight(Height);
  const Point middle{TextBox.x + TextBox.width / 2, TextBox.y + TextBox.height / 2};
  const auto sheet = Platform::the().symbols->create("link_darkSheet");
  StoreLook::place(*addImage(VortUtils::displayObjectToTexture(sheet)), middle);
  StoreLook::addText(*this, _text, {TextStyles::YELLOW_GAME, TextSize, TextAlign::Center, true},
                     TextBox.width, TextBox.height, middle);

  const auto art = Platform::the().symbols->create(_bramwickSymbol);
  art->setScaleX(BramwickScale);
  art->setScaleY(BramwickScale);
  // Index 0 puts him behind the sheet and the text, so that he can come out from behind them.
  _bramwick = addChildAt(make<VortImage>(VortUtils::displayObjectToTexture(art)), 0);
  StoreLook::place(*_bramwick, {_bramwickX, BramwickY});
  _bramwick->visible = false;
  buildCards();
}

void TutorialIntro::buildCards() {
  constexpr double X = 315, Scatter = 10, Y = 230, LeastTurn = 3, MostTurn = 16;
  constexpr int Length = 170;
  // Whole units: 7 cards give a step of 24, and the last one lies at 230 + 6 * 24 = 374.
  const int step = Length / _cardCount;
  for (int i = 0; i < _cardCount; ++i) {
    const Point place{X + Util::randNumber(Scatter), Y + i * step};
    _cards.push_back(
        StoreLook::addCentered(*this, CardImages::CardBackTexture, place, CardBoard::DECK_SCALE));
    // The side alternates, so that neighbours cross: even cards turn by a negative angle, odd ones
    // by a positive one.
    _cards.back()->setRotation(Util::randRange(LeastTurn, MostTurn) * (i % 2 == 1 ? 1 : -1));
  }
}

// Coming.

// Under the draw pile, which stays bright with all that lies over it.
void TutorialIntro::addToScene() {
  HoleDialogBase::addToScene();
  const auto board = this->board();
  if (!board) return;
  VortElementContainer& stage = *board->CardStage;
  stage.addChildAt(_darken, stage.getChildIndex(board->DrawArea.get()));
  // The index is asked for again, because inserting the darkening has moved DrawArea up. The order
  // is then darkening, panel, DrawArea.
  stage.addChildAt(self(this), stage.getChildIndex(board->DrawArea.get()));
}

void TutorialIntro::moveIn(const Callback<>& onArrived) {
  constexpr double ShownSeconds = 3;
  HoleDialogBase::moveIn(onArrived);
  SoundEffects::play(SoundEffects::HoleTutorialDrop);
  // The time counts from the start of the way in, not from the arrival.
  HoleTime::callAfter(bind(&TutorialIntro::leave), ShownSeconds);
}

void TutorialIntro::onVisible() {
  constexpr double PeekDistance = 100, PeekSeconds = 0.5, FadeSeconds = 0.1;
  const auto board = this->board();
  if (!board) return;
  _bramwick->visible = true;
  HoleEaser::fadeIn(_bramwick, FadeSeconds);  // the panel is too narrow a place to hide his horns
  HoleEaser::ease(_bramwick, PeekSeconds, GenericEaser::DEACCEL)
      ->addProp("x", _bramwickX, _bramwickX - PeekDistance);

  const Rect screen = AppBase::fullScreen();
  // It covers the full screen and is added last, above DrawArea too, so a tap anywhere, even on
  // the pile, means leaving.
  _clickMask = board->CardStage->addChild(make<VortTarget>(screen.width, screen.height));
  StoreLook::place(*_clickMask, {screen.x, screen.y});
  _clickMask->addEventListener(Util::TouchClickEvent, bind(&TutorialIntro::leave));
}

// Going.

void TutorialIntro::onLeaving() {
  // After a tap the timer is still pending and would call leave() a second time.
  HoleTime::cancelCall(bind(&TutorialIntro::leave));
  if (const auto mask = std::exchange(_clickMask, nullptr)) mask->removeFromParent();
}

void TutorialIntro::moveOut(const Callback<>& onGone) {
  // Without a board no card flies, so land() is not reached and the continuation does not run.
  if (const auto board = this->board()) {
    int turn = 0;
    // The top card goes first and has the shortest flight. Since each card is put at index 0 of
    // DrawArea, the next one slips under it and the order of the stack is kept.
    for (auto card = _cards.rbegin(); card != _cards.rend(); ++card) flyToPile(*card, turn++, *board);
    SoundEffects::play(SoundEffects::FillUpCards);
  }
  HoleDialogBase::moveOut(onGone);
}

// All cards set out together and land one after another.
void TutorialIntro::flyToPile(const std::shared_ptr<VortImage>& card, int turn, CardBoard& board) {
  constexpr double FirstSeconds = 0.3, Interval = 0.1;
  constexpr double FirstRise = 80, MoreRise = 10, Swerve = 70;
  constexpr double TurningShare = 0.95;  // of the flight
  // For seven cards the flights last 0.3, 0.4 and so on up to 0.9 seconds.
  const double seconds = FirstSeconds + Interval * turn;
  const Point start{card->x(), card->y()}, pile{CardBoard::DRAW_X, CardBoard::DECK_Y};
  const double top = start.y - FirstRise - MoreRise * turn;

  board.DrawArea->addChildAt(card, 0);
  // The callback holds both the panel and the card, as cleanup() may empty _cards while some are
  // still in the air.
  HoleTime::own(make<BezierTranslate>(card, start, Point{start.x, top}, Point{pile.x - Swerve, top}, pile,
                                      seconds, nullptr, [panel = self(this), card] { panel->land(*card); }));
  // One full turn backwards ends at the same angle as the draw button. The turn is over a little
  // before the flight, so the card lies straight when it lands.
  HoleEaser::ease(card, seconds * TurningShare, GenericEaser::LINEAR)
      ->addProp("rotation", card->rotation(), board.DrawButton->rotation() - 360);
}

void TutorialIntro::land(VortImage& card) {
  constexpr int EndlessPileLook = 30;  // cards
  card.removeFromParent();
  const auto board = this->board();
  if (!board) return;
  ++_cardsLanded;
  if (const int pileSize = board->Hole->drawPileCount(); pileSize > 0) {
    // Rounded up, so that the last card reaches the full number: a pile of 20 and 7 cards give a
    // step of 3 and the counts 3, 6, 9, 12, 15, 18 and, capped, 20.
    const int step = (pileSize + _cardCount - 1) / _cardCount;
    board->_cardFrame->setCardsLeft(std::min(_cardsLanded * step, pileSize));
  } else {
    // A hole without a pile size has no number to show, only a growing stack: 4, 8, 12, 17, 21,
    // 25, 30.
    board->_cardFrame->updateCardStack(_cardsLanded * EndlessPileLook / _cardCount);
  }
  board->DrawButtonContainer->visible = true;
  board->cardHitPail();
  // The continuation is taken out before it is called, so it cannot run twice.
  if (_cardsLanded == _cardCount) std::exchange(_continue, nullptr)();
}

// The panel has left the screen; its cards fly on by themselves.
void TutorialIntro::cleanup() {
  // Cards in flight live on through their callbacks.
  _bramwick.reset();
  _cards.clear();
  HoleDialogBase::cleanup();
}
