/*
 * Lets the player choose a card back from a row that moves behind a window. Once the images are
 * loaded, build() makes the row, and slideIn(), slideBack() and allowChoice() follow one another,
 * the last one turning on scrolling and taps. From then on both change _selected through
 * highlightCard(); it is the index in _cards and the design's number alike. The choice is written
 * to the settings in cleanup(), and a null _row tells the steps of the way in that the module has
 * closed.
 */
#include "game/screens/menus/CardBackSelectorModule.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "framework/easing/GenericEaser.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/Settings.h"
#include "game/kit/assets/CardImages.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/ui/TouchScroll.h"
#include "game/screens/menus/MenuArt.h"
#include "platform/display/Input.h"
#include "platform/display/Picture.h"
#include "platform/display/Shape.h"
#include "renderer/VortUtils.h"

namespace {

constexpr int CardBackSpacing = 75;
constexpr double CardBackWidth = 64, ChosenCardScale = 1.05;
constexpr double RowTurnsAtX = 50;  // on its way in

GenericEaser::Ptr easeOnRealTime(const GenericEaser::Target& target, double seconds, const Easer& easer,
                                 const Callback<>& onDone = nullptr) {
  const auto motion = make<GenericEaser>(target, seconds, easer, onDone.weak(), false, true);
  motion->MeasuredTime = true;
  return motion;
}

// Takes a speed, not a time: 150 units at 500 a second last 0.3 s.
GenericEaser::Ptr slideRow(const std::shared_ptr<DisplayObject>& row, double toX, double unitsPerSecond,
                           const Easer& easer, const Callback<>& onDone = nullptr) {
  return easeOnRealTime(row, std::abs(toX - row->x()) / unitsPerSecond, easer, onDone)
      ->addProp("x", row->x(), toX);
}

void resizeCard(const std::shared_ptr<DisplayObject>& card, double scale) {
  constexpr double Seconds = 0.2;
  // Starts from the present scale, so a card chosen again while it shrinks doesn't jump.
  easeOnRealTime(card, Seconds, GenericEaser::LINEAR)
      ->addProp("scaleX", card->scaleX(), scale)
      ->addProp("scaleY", card->scaleY(), scale);
}

std::shared_ptr<DisplayContainer> centeredCard(const std::shared_ptr<Bitmap>& pixels) {
  const auto picture = make<Picture>(pixels);
  picture->setScaleX(CardBackWidth / pixels->width());
  picture->setScaleY(picture->scaleX());
  // With the picture's middle at the card's origin, the card grows evenly to all sides, and its x
  // is that of its middle.
  picture->setX(-picture->width() / 2);
  picture->setY(-picture->height() / 2);
  const auto card = make<DisplayContainer>();
  card->addChild(picture);
  return card;
}

std::shared_ptr<Shape> glowAround(const Rect& card) {
  constexpr double Rim = 2, Corner = 16;
  constexpr std::uint32_t Yellow = 0xFFF000;
  const double blur = 10 * VortUtils::ScreenPixelDensity;
  const auto glow = make<Shape>();
  glow->roundedRectangle({card.x - Rim, card.y - Rim, card.width + 2 * Rim, card.height + 2 * Rim}, Corner,
                         Corner, {.color = Yellow});
  glow->setFilters({GlowFilter{.color = Yellow, .blurX = blur, .blurY = blur, .strength = 2}});
  return glow;
}

}  // namespace

void CardBackSelectorModule::setUp() {
  addArt("PauseOptionsCardBackModule");
  MenuArt::write(*_art, "CardBackLabel", L["CARDBACKS"]);
  // The module may be gone, or cleaned up with _art empty, when the images come; then they are
  // given back at once.
  CardImages::loadCardbackData([weak = std::weak_ptr(self(this))] {
    const auto module = weak.lock();
    module && module->_art ? module->build() : CardImages::disposeCardbackData();
  });
}

void CardBackSelectorModule::cleanup() {
  // Emptied first, so that steps of the way in that are still to come find no row and stop.
  if (const auto row = std::exchange(_row, nullptr)) TouchScroll::clearTouchScroll(row);
  removeAllListeners();
  removeChildren();
  _art.reset();
  // Both are -1 if the row was never built, so nothing is stored then.
  if (_selected != _storedAtFirst) {  // else a login in the meantime may have brought another player's
    Settings::CardBack = _selected;
    CardImages::updateCardback();
  }
  CardImages::disposeCardbackData();
  UIModuleBase::cleanup();
}

// Building, and the way in.

void CardBackSelectorModule::build() {
  if (CardImages::getCardbackTextures().size() <= 1) return;
  const auto middle = _art->findAs<DisplayContainer>("CardBackDummy");
  const auto window = make<Shape>();
  window->rectangle(_art->find("CardWindow")->boundsIn(middle->parent()), {});
  middle->parent()->addChild(window);
  middle->setMask(window);

  _row = make<DisplayContainer>();
  _row->name = "cardBacks";
  _row->visible = false;
  middle->addChild(_row);
  addCards();
  if (_cards.empty()) return;
  _highlight = glowAround(_cards.front()->localBounds());
  _storedAtFirst = Settings::CardBack;
  // A stored number beyond the row is pulled in: 7 with five cards becomes 4, which differs from
  // _storedAtFirst and so is saved in cleanup().
  _selected = std::clamp(Settings::CardBack, 0, count() - 1);
  TimeMan::callAfterNextFrame(Callback<>(bind(&CardBackSelectorModule::slideIn)).weak());
}

void CardBackSelectorModule::addCards() {
  for (const auto& design : CardImages::getCardbackTextures()) {
    const auto pixels = CardImages::getCardbackPicture(*design);
    // Stops instead of skipping: a gap would shift the later cards away from their design numbers.
    if (!pixels) return;
    const auto card = centeredCard(pixels);
    card->name = "cardBack" + std::to_string(count());
    // count() is read before the card joins the list, so the first lies at 0 and the second at 75.
    card->setX(CardBackSpacing * count());
    _row->addChild(card);
    _cards.push_back(card);
  }
}

void CardBackSelectorModule::slideIn() {
  constexpr double RunUp = 100, UnitsPerSecond = 1200;
  if (!_row) return;
  _row->visible = true;
  // Five cards start at -(375 + 100) = -475 and run past their goal to 50 before slideBack().
  _row->setX(-(CardBackSpacing * count() + RunUp));
  SoundEffects::play(SoundEffects::CardbackEnter);
  slideRow(_row, RowTurnsAtX, UnitsPerSecond, GenericEaser::ACCELDEACCEL,
           bind(&CardBackSelectorModule::slideBack));
}

void CardBackSelectorModule::slideBack() {
  constexpr double UnitsPerSecond = 500;
  if (!_row) return;
  slideRow(_row, -CardBackSpacing * _selected, UnitsPerSecond, GenericEaser::ACCELDEACCEL,
           bind(&CardBackSelectorModule::allowChoice));
}

void CardBackSelectorModule::allowChoice() {
  if (!_row) return;
  highlightCard(_selected);
  const double x = _row->x();
  _row->setX(0);  // scrolling starts from where the row stands now
  TouchScroll::setTouchScroll(_row, 0, CardBackSpacing * (count() - 1), self(this),
                              bind(&CardBackSelectorModule::onScroll), true, {-CardBackSpacing});
  _row->setX(x);
  addEventListener("mouseDown", bind(&CardBackSelectorModule::onPress));
  addEventListener("mouseUp", bind(&CardBackSelectorModule::onRelease));
}

// Choosing.

void CardBackSelectorModule::highlightCard(int index) {
  // A tap beside the cards comes as -1, and a row pulled too far can give a number outside the
  // list; the choice then stays.
  if (index < 0 || index >= count()) return;
  if (index != _selected) {
    SoundEffects::play(SoundEffects::CardbackSelect);
    resizeCard(_cards[static_cast<std::size_t>(_selected)], 1);
  }
  _selected = index;
  const auto& card = _cards[static_cast<std::size_t>(index)];
  // There is one glow: adding it here takes it from the card chosen before, and index 0 puts it
  // under the picture.
  card->addChildAt(_highlight, 0);
  resizeCard(card, ChosenCardScale);
}

void CardBackSelectorModule::centerSelectedCard() {
  constexpr double UnitsPerSecond = 400;
  if (const auto running = _centering.lock()) running->terminate();
  _centering = slideRow(_row, -CardBackSpacing * _selected, UnitsPerSecond, GenericEaser::POWERINOUT);
}

void CardBackSelectorModule::onScroll() {
  // Otherwise the centring would keep pulling at the row while it is scrolled.
  if (const auto running = _centering.lock()) running->terminate();
  // Adding half a spacing finds the nearest card: x = -120 gives 157.5 / 75 = 2.1, so card 2; x =
  // -100 gives 1.8, so card 1.
  const int nearest = static_cast<int>((-_row->x() + CardBackSpacing / 2.0) / CardBackSpacing);
  if (nearest != _selected) highlightCard(nearest);
}

void CardBackSelectorModule::onPress(PointerEvent& press) {
  _pressedAtX = press.localX;
}

// A tap beside the cards centres the row, too: it may have stopped a fling between two of them.
void CardBackSelectorModule::onRelease(PointerEvent& release) {
  constexpr double LongestTap = 15;
  const auto pressedAtX = std::exchange(_pressedAtX, std::nullopt);
  if (!pressedAtX || std::abs(release.localX - *pressedAtX) >= LongestTap) return;
  const auto* const touched = dynamic_cast<const DisplayObject*>(release.target);
  // What was hit is a picture or glow inside a card, so its parent is looked up in the row.
  const int index = touched ? _row->childIndex(touched->parent()) : -1;
  if (index != _selected) highlightCard(index);
  centerSelectedCard();
}
