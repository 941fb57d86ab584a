/*
 * Shows the frame around the draw pile, with its pail, the count of cards left and the X-ray card.
 * It is built in two layers, the back in this element and the rest in a separate front container,
 * which have to be moved and removed together. Set-up builds both before it sets their width. The
 * counter's texts are made when it is first shown, and counts that come earlier are ignored. X-ray
 * vision runs on a frame listener from its activation until it is turned off, at the latest by
 * cleanup().
 */
#include "game/hole/hud/CardFrame.h"

#include <algorithm>
#include <string>

#include "framework/AppBase.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/DrawDeck.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/hud/HudPicture.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/assets/Textures.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortText.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTexture.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double PailX = 90, PailY = -50;
constexpr double Seam = 1;       // by which the footer reaches under the left end
constexpr double CountTilt = 7;  // degrees
constexpr int FewCards = 5;

}  // namespace

void CardFrame::setUp() {
  constexpr double BackX = 190, BackY = 7;
  _back = addImage(hudPicture("drawPile_behind"), BackX, BackY);
  buildFront();
  // Comes last, because the width stretches the footer and moves the front, which buildFront() has
  // just made.
  setCardCount();
}

void CardFrame::buildFront() {
  constexpr double FooterX = 178, FooterY = 30, LeftX = 78, LeftY = 14, CountX = 119, CountY = -30,
                   WideFrameDrop = 10;
  constexpr double XRayX = 162, XRayY = -22, XRayTilt = -8;
  _front = make<VortElementContainer>();

  // Added first, so that the pail and the frame are drawn over it. Value 0 without a suit only
  // fills the place until setXRayCard() names the card.
  _xRayVisionCard = _front->addChild(make<GameCard>(0, GameCard::SUIT_NONE));
  _xRayVisionCard->setX(XRayX);
  _xRayVisionCard->setY(XRayY);
  _xRayVisionCard->setRotation(XRayTilt);
  _xRayVisionCard->setScaleX(DevicePlatform::current().cardPDAdjust());
  _xRayVisionCard->setScaleY(DevicePlatform::current().cardPDAdjust());
  _xRayVisionCard->interactive = false;
  showXRayCard(false);

  _pail = _front->addImage(hudPicture("pail"), PailX, PailY);
  // Added before the left end, which thus covers the seam.
  _footer = _front->addImage(hudPicture("drawPile_footer"), FooterX - Seam, FooterY);
  _front->addImage(hudPicture("drawPile_L"), LeftX, LeftY);

  _drawPileCount = _front->addChild(make<VortElementContainer>());
  _drawPileCount->name = "counter";
  _drawPileCount->setX(CountX);
  // Wide displays show the frame lower, but the counter must stay on the screen.
  _drawPileCount->setY(DevicePlatform::current().layoutScale > 1 ? CountY - WideFrameDrop : CountY);
  _drawPileCount->visible = false;
  _manyLeft = _drawPileCount->addImage(hudPicture("cardsLeft_num0001"));
  _fewLeft = _drawPileCount->addImage(hudPicture("cardsLeft_num0002"));
  _fewLeft->visible = false;
}

void CardFrame::setY(double y) {
  VortElementContainer::setY(y);
  // The front is no child of this element and doesn't follow by itself. It is still null if the
  // frame is placed before set-up.
  if (_front) _front->setY(y);
}

void CardFrame::setCardCount(int cardCount) {
  if (cardCount == 3) {
    setWidth(580, -80);
  } else {
    setWidth(450, -70);
  }
}

// Stretches only the middle pieces; the ends keep their size. A width of 580 leaves 331 for the
// footer, seam included, and 344 for the back, and puts the left edge 370 left of the screen's
// middle. At 450 these are 201, 214 and 295.
void CardFrame::setWidth(double width, double offset) {
  constexpr double BesideFooter = 250, BesideBack = 236;
  const double x = AppBase::ScreenWidth / 2.0 - width / 2 + offset;
  _footer->setScaleX((width - BesideFooter + Seam) / _footer->texture()->Width());
  _back->setScaleX((width - BesideBack) / _back->texture()->Width());
  setX(x);
  _front->setX(x);
}

// The counter.

void CardFrame::showCardCount() {
  constexpr int LabelWidth = 58, LabelHeight = 28;
  constexpr double LabelX = 27, LabelY = 56, CountX = 30, CountY = 32, CountPivot = 20;
  constexpr double RaisedLabel = 5;
  const TextFormat format{
      .font = TextStyles::EMBEDDED_FONT_GAME, .size = 22.5, .color = 0x660000, .align = TextAlign::Center};
  _drawPileCount->visible = true;
  // Later calls only make the counter visible again; a second pair of texts would lie over the
  // first.
  if (_cardsLeftCount) return;

  _cardsLeftLabel = make<VortTextRendered>(LabelWidth, LabelHeight, L["LEFT"], format);
  _cardsLeftLabel->setFilters(
      {GlowFilter{.color = 0xFFFFCC, .alpha = 1, .blurX = 3, .blurY = 3, .strength = 10}});
  _cardsLeftLabel->center();
  _cardsLeftLabel->visible = false;  // "left" says nothing before the deal has brought a number
  _cardsLeftCount = make<VortText>(Textures::CardsLeftFont);
  _cardsLeftCount->setCentered(true);
  _cardsLeftCount->setOffsetY(CountPivot);

  // "3 left", but "quedan 3".
  const bool isLabelFirst = LocalizedStrings::Language == "es" || LocalizedStrings::Language == "it";
  // The two texts swap places: the number goes from the upper to the lower one, and the label to
  // the upper, 5 higher than the number would stand.
  _cardsLeftLabel->setX(isLabelFirst ? CountX : LabelX);
  _cardsLeftLabel->setY(isLabelFirst ? CountY - RaisedLabel : LabelY);
  _cardsLeftCount->setX(isLabelFirst ? LabelX : CountX);
  _cardsLeftCount->setY(isLabelFirst ? LabelY : CountY);
  _cardsLeftLabel->setRotation(CountTilt);
  _cardsLeftCount->setRotation(CountTilt);
  _drawPileCount->addChild(_cardsLeftLabel);
  _drawPileCount->addChild(_cardsLeftCount);
}

void CardFrame::setCardsLeft(int count) {
  constexpr std::uint32_t UsualTint = 0x001100, WarningTint = 0x330000;
  constexpr double PulseSeconds = 0.12, PulseScale = 1.25;
  const std::string text = std::to_string(count);
  // An unchanged count ends here, so the number pulses only when it changes. Before
  // showCardCount() the call does nothing at all, and the stack of backs isn't updated either.
  if (!_cardsLeftCount || text == _cardsLeftCount->getText()) return;

  updateCardStack(count);
  // At 6 the usual picture and tint still show, at 5 those of the warning.
  const bool isFew = count <= FewCards;
  _manyLeft->visible = !isFew;
  _fewLeft->visible = isFew;
  _cardsLeftLabel->visible = true;
  _cardsLeftCount->setText(text);
  _cardsLeftCount->setTintAdd(isFew ? WarningTint : UsualTint);
  _cardsLeftLabel->setTintAdd(isFew ? WarningTint : UsualTint);

  _cardsLeftCount->setScaleX(1);  // of a pulse that still runs
  _cardsLeftCount->setScaleY(1);
  const auto pulse = HoleEaser::ease(_cardsLeftCount, PulseSeconds, GenericEaser::WAVE);
  pulse->Reset = true;
  pulse->addProp("scaleX", 1, PulseScale)->addProp("scaleY", 1, PulseScale);
}

// Thins out the drawn stack as the pile shrinks. With 8 cards the first three backs are hidden and
// those for 7, 4 and 2 show. With one card the whole stack is hidden and only the button is left,
// and with none that goes too.
void CardFrame::updateCardStack(int count) const {
  constexpr std::array Thresholds = {20, 15, 10,
                                     7,  4,  2};  // cards from which each back shows, the lowest first
  const auto& stack = *_board.DrawButtonContainer;
  // Bounded by both lengths, as the container may hold fewer or more backs than there are
  // thresholds.
  for (int i = 0; i < std::min<int>(stack.numChildren(), Thresholds.size()); ++i) {
    stack.getChildAt(i)->visible = count >= Thresholds[static_cast<std::size_t>(i)];
  }
  _board.DrawButtonContainer->visible = count >= Thresholds.back();
  _board.DrawButton->visible = count >= 1;
}

// Pail and button dip together by 4 and return. Both ends are fixed positions, not offsets from
// the present one, so hits in quick succession can't make them drift.
void CardFrame::cardHitPail() {
  constexpr double Depth = 4, Seconds = 0.05;
  HoleEaser::ease(_pail, Seconds)->addProp("y", PailY + Depth, PailY);
  HoleEaser::ease(_board.DrawButton, Seconds)->addProp("y", PlayBoard::DECK_Y + Depth, PlayBoard::DECK_Y);
}

void CardFrame::remove() {
  removeChildren();
  removeFromParent();
  // Has to be taken off separately, or the pail and the counter would stay on the screen.
  _front->removeFromParent();
}

void CardFrame::cleanup() {
  activateXRayVision(false);
}

// X-ray vision: the next card comes and goes beside the pail.

void CardFrame::showXRayCard(bool visible) {
  _xRayVisionCard->visible = visible;
  // Starts transparent, so that the card fades in with the next updates instead of flashing up.
  _xRayVisionCard->setAlpha(0);
}

void CardFrame::activateXRayVision(bool on) {
  // Nothing happens if the state is the same already, or if there is no card left to show.
  if (on == _useXRayVision || (on && _board.Draw->length() == 0)) return;
  _useXRayVision = on;
  _xRaySeconds = 0;
  showXRayCard(on && !_xRayPaused);
  if (on) {
    // The flag and the listener are set before the board is asked for a card. If it answers
    // through setXRayCard(), a card ends at the test above instead of starting over, and a null
    // one turns everything off again, listener included.
    HoleTime::frameListen(bind(&CardFrame::onXRayUpdate));
    _board.setXRayCard();
  } else {
    HoleTime::stopFrameListen(bind(&CardFrame::onXRayUpdate));
  }
}

void CardFrame::setXRayCard(const std::shared_ptr<GameCard>& card) {
  if (!card) return activateXRayVision(false);
  _xRayVisionCard->setValue(card->Value, card->Suit);
  // The glow is left out while the card textures aren't loaded.
  if (const auto glow = Textures::Cards ? Textures::Cards->getTexture("CardGlow") : nullptr) {
    _xRayVisionCard->addImage(glow, 0, 0, 1, 1, 0, true, false, true);
  }
  // Set here as well, because activateXRayVision() returns early when the vision is on already;
  // the new card then fades in from the start.
  _xRaySeconds = 0;
  activateXRayVision(true);
}

void CardFrame::onXRayUpdate(UpdateEvent& event) {
  constexpr double FadeSeconds = 1, ShowSeconds = 1.5, HiddenSeconds = 3.5, FullAlpha = 0.5;
  constexpr double FadeOutAt = FadeSeconds + ShowSeconds,
                   CycleSeconds = FadeOutAt + FadeSeconds + HiddenSeconds;
  if (_xRayPaused) return;
  _xRaySeconds += event.UpdateIdealDelta;
  if (_xRaySeconds >= CycleSeconds) _xRaySeconds = 0;
  // One cycle lasts 7 seconds, and the lower of the two ramps sets the alpha. At 0.5 seconds the
  // fade-in gives half of 0.5, so 0.25; at 2 both ramps are above 1 and are cut to the full 0.5;
  // at 3 the fade-out is back at 0.25; from 3.5 on it is below 0 and the card stays unseen.
  const double fadedIn = _xRaySeconds / FadeSeconds, fadedOut = (_xRaySeconds - FadeOutAt) / FadeSeconds;
  _xRayVisionCard->setAlpha(FullAlpha * std::clamp(std::min(fadedIn, 1 - fadedOut), 0.0, 1.0));
}

// The listener stays on but the clock stands still, so the cycle goes on from the same point after
// the pause.
void CardFrame::xRayPause() {
  _xRayPaused = true;
  _xRayVisionCard->visible = false;
}

void CardFrame::xRayResume() {
  _xRayPaused = false;
  // Vision may have been turned on or off during the pause, so the flag decides whether the card
  // comes back.
  _xRayVisionCard->visible = _useXRayVision;
}
