/*
 * Shows won goods as a heap that flies to the middle of the screen or a given point, then sends
 * them one by one to their destination: a given point, the strip or the store's shelf. For the
 * shelf they go in groups of equal neighbours, and the shelf is told to show each group's item
 * first. The count of items sent, the current item and the group's final icon carry this sequence
 * through delayed calls. It can be cut short when the clock is cleared, so finish runs once and
 * settles what is still outstanding.
 */
#include "game/kit/ui/DispensePowerupCards.h"

#include <algorithm>
#include <map>
#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "framework/easing/GenericEaser.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/effects/BezierTranslate.h"
#include "game/kit/effects/Sparks.h"
#include "game/kit/ui/GoodsTargets.h"
#include "platform/core/Platform.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortRect.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

// Used twice: the life is drawn with this much more detail, and its icon is then enlarged by the
// same factor.
constexpr double LifeIconScale = 2;
// Where goods go if the strip or shelf they are meant for is absent.
constexpr Point BelowTheScreen{700, 800};

// Null if the library lacks the symbol, which lets drawItem fall back to a card.
std::shared_ptr<VortTexture> drawSymbol(const std::string& name, double scale = 1) {
  SymbolLibrary& symbols = *Platform::the().symbols;
  const auto art = symbols.has(name) ? symbols.create(name) : nullptr;
  return art ? VortUtils::displayObjectToTexture(art, VortUtils::drawingDensity() * scale) : nullptr;
}

// Items without a picture of their own show their card.
std::shared_ptr<VortTexture> drawItem(int item) {
  const bool isLife = item == DispensePowerupCards::LIFE;
  const auto picture =
      isLife ? drawSymbol("link_lifeIcon", LifeIconScale) : drawSymbol(PremiumItems::imageClass(item));
  if (picture) return picture;
  const auto card = Textures::getPremiumItemIconLargeTexture(item);
  return card ? card : Textures::Cards->getTexture("card_blank");
}

// Wide displays show larger cards; what they shrink to stays the same.
double cardSizeAdjustment() {
  constexpr double PlainCardDensity = 2;
  // At a pixel density of 2 the factor is 1, and at 3 it is 1.5.
  return Textures::Cards->textureSource()->pixelDensity() / PlainCardDensity;
}

}  // namespace

DispensePowerupCards::DispensePowerupCards(const std::vector<int>& cards, const std::vector<int>& quantities,
                                           Point startingPos, double startingScale,
                                           std::optional<Point> endingPos, double endingScale,
                                           std::optional<Point> cardDest, double cardDestScale,
                                           Callback<> onComplete)
    : _startingPos(startingPos),
      _endingPos(endingPos.value_or(Point{AppBase::ScreenWidth / 2.0, AppBase::ScreenHeight / 2.0})),
      _startingScale(startingScale),
      _endingScale(endingScale),
      _givenDest(cardDest),
      _cardDestScale(cardDestScale),
      _onComplete(std::move(onComplete)),
      _stage(KestrinTarvo::GameStage),
      _strip(GoodsTargets::strip()) {
  for (std::size_t i = 0; i < cards.size(); ++i) {
    // Each unit becomes an entry of its own. A missing quantity counts as 1 and a negative one as
    // 0: cards {5, 8} with quantities {2} give 5, 5, 8.
    const int quantity = i < quantities.size() ? quantities[i] : 1;
    _items.insert(_items.end(), static_cast<std::size_t>(std::max(quantity, 0)), cards[i]);
  }
  _numLives = static_cast<int>(std::count(_items.begin(), _items.end(), LIFE));
  // Settled once, by whether the layer for card effects exists now. A given point overrides both
  // choices.
  if (!_givenDest) _destination = GoodsTargets::cardEffects() ? Destination::Shelf : Destination::Strip;
}

void DispensePowerupCards::setUp() {
  constexpr double BurstTime = 0.2;
  buildHeap();
  Sparks::burst(*_stage->getLayerBase(), _startingPos, BurstTime, Particles::BombConfig,
                {.texture = Particles::BombTexture});
  // Before the goods are added to the top layer: if the darkness goes there too, it must lie
  // beneath them.
  darken();

  setX(_startingPos.x);
  setY(_startingPos.y);
  setScaleX(_startingScale);
  setScaleY(_startingScale);
  _stage->getLayer(VortStage::LAYER_TOP)->addChild(self(this));
  TimeMan::addEventListener("clear", bind(&DispensePowerupCards::clockCleared));
  // The strip's count drops by all arriving lives now and regains one at each landing. With three
  // lives it falls by 3, then climbs back in steps.
  if (_strip && _numLives > 0) _strip->decrementLives(_numLives);

  flyToEndingPos();
}

void DispensePowerupCards::attach() {
  // Taps are held only while the goods are on stage and still under way.
  if (!_finished) _noTaps = stage()->taps.hold("arriving goods");
}
void DispensePowerupCards::detach() {
  _noTaps.release();
}

void DispensePowerupCards::buildHeap() {
  constexpr double Spread = 20, Turn = 8;
  _heap = addChild(make<VortElementContainer>());
  // Added after the heap, so goods in flight are drawn above those that wait.
  _inFlight = addChild(make<VortElementContainer>());
  std::map<int, std::shared_ptr<VortTexture>> textures;
  for (const int item : _items) {
    auto& texture = textures[item];
    // Equal items share one texture. Those drawn are also listed for finish, which frees them.
    if (!texture && (texture = drawItem(item))) _textures.push_back(texture);
    // Each new icon goes underneath, so the first item ends on top. sendNext takes the topmost
    // child, which keeps the icons in step with _items.
    const auto icon = _heap->addChildAt(make<VortImage>(texture), 0);
    if (texture) {
      // Puts the origin in the middle of the picture, about which it then turns and shrinks.
      icon->setOffsetX(texture->OffsetX + texture->Width() / 2);
      icon->setOffsetY(texture->OffsetY + texture->Height() / 2);
    }
    if (item == LIFE) {
      icon->setScaleX(LifeIconScale);
      icon->setScaleY(LifeIconScale);
    }
    icon->setX(Util::randSpread(Spread));
    icon->setY(Util::randSpread(Spread));
    icon->setRotation(Util::randSpread(Turn));
  }
}

// The darkness lies below all that the goods fly to.
void DispensePowerupCards::darken() {
  const Rect area = AppBase::fullScreen();
  _darkness = make<VortRect>(static_cast<int>(area.width), static_cast<int>(area.height), 0);
  _darkness->interactive = false;

  // With a given destination this choice stands: the darkness joins the top layer, just below the
  // goods that are added next.
  std::shared_ptr<VortElementContainer> layer = _stage->getLayer(VortStage::LAYER_TOP);
  int index = layer->numChildren();
  if (_destination == Destination::Strip) {
    layer = _stage->getLayerBase();
    index = layer->numChildren();
  } else if (goesToShelf()) {
    const auto target = shelf();
    const auto store = target ? target->element() : nullptr;
    if (VortElementContainer* const parent = store ? store->parent() : nullptr) {
      layer = std::static_pointer_cast<VortElementContainer>(parent->shared_from_this());
      // Takes the store's own index, which pushes the store one up and leaves it bright above the
      // darkness.
      index = layer->getChildIndex(store.get());
    } else {
      layer = GoodsTargets::cardEffects();
      index = layer->numChildren();
    }
  }
  layer->addChildAt(_darkness, index);
  // The chosen layer may be shifted against the stage, so the screen's corner is converted to its
  // coordinates.
  const Point corner = layer->globalToLocal(_stage->localToGlobal({area.x, area.y}));
  _darkness->setX(corner.x);
  _darkness->setY(corner.y);
  _darkness->setAlpha(0);
  fadeDarkness(0.4, false);
}

void DispensePowerupCards::fadeDarkness(double alpha, bool remove) {
  constexpr double FadeTime = 0.2;
  GenericEaser::ease(_darkness, FadeTime, GenericEaser::LINEAR, nullptr, remove)
      ->addProp("alpha", _darkness->alpha(), alpha);
}

void DispensePowerupCards::flyToEndingPos() {
  // Two thirds of the way across but only one third down: from (0, 0) to (300, 300) the curve
  // bends towards (200, 100).
  const Point bend{_startingPos.x + (_endingPos.x - _startingPos.x) * 2 / 3,
                   _startingPos.y + (_endingPos.y - _startingPos.y) / 3};
  make<BezierTranslate>(self(this), _startingPos, bend, _endingPos, MOVE_TO_POSITION_TIME,
                        GenericEaser::ACCEL, bind(&DispensePowerupCards::dispense));
  GenericEaser::scaleTo(self(this), _endingScale, _endingScale, MOVE_TO_POSITION_TIME, GenericEaser::BOUNCE);
}

void DispensePowerupCards::dispense() {
  constexpr double TimeForStrip = 0.8, TimeToFirst = 0.4;
  if (_finished) return;
  if (_items.empty()) return finish();
  _currentItem = itemToSend();
  const bool needsStrip = !_givenDest && (_numLives > 0 || !goesToShelf());
  // A hidden strip gets 0.8 seconds to appear before this method runs again. The flag keeps the
  // second pass from waiting once more and records that the strip must be hidden afterwards.
  if (needsStrip && _strip && !_strip->isVisible() && !_hidesStrip) {
    _strip->show(true);
    _hidesStrip = true;
    return TimeMan::callAfter(bind(&DispensePowerupCards::dispense), TimeForStrip);
  }
  chooseDestinations();
  TimeMan::callAfter(bind(&DispensePowerupCards::sendNext), TimeToFirst);
}

// Runs only once the heap has arrived, because the targets are converted to the coordinates of
// _inFlight, which moves and scales with this container.
void DispensePowerupCards::chooseDestinations() {
  constexpr double FromAvatarToLives = 80;
  const Point avatar = _strip ? _strip->getProfilePicPos() : BelowTheScreen;
  Point cards = _givenDest.value_or(avatar), lives = cards;
  // On the strip, lives land 80 units to the right of the cards. A given destination takes both at
  // one point.
  if (!_givenDest) lives = {avatar.x + FromAvatarToLives, avatar.y};
  if (goesToShelf()) {
    const auto target = shelf();
    cards = target ? target->getPolePosition() : BelowTheScreen;
    if (target) target->showPowerup(_currentItem, nullptr);
  }
  const auto toFlight = [this](Point p) { return _inFlight->globalToLocal(_stage->localToGlobal(p)); };
  _cardDest = toFlight(cards);
  _lifeDest = toFlight(lives);
}

void DispensePowerupCards::sendNext() {
  constexpr double TimeToNext = 0.08;
  const auto icon = std::static_pointer_cast<VortImage>(_heap->getChildAt(_heap->numChildren() - 1));
  // The icon keeps its place on the screen, since neither container is moved or scaled within this
  // one. Later icons pass beneath earlier ones.
  _inFlight->addChildAt(icon, 0);
  const int item = itemToSend();
  ++_numSent;
  const bool isLast = _numSent == _items.size();
  // The test for the last item comes first, so that no item is asked for past the end. For items
  // 7, 7, 9 on the way to a shelf, the second 7 closes its group and the 9 waits for the shelf;
  // without a shelf all three leave 0.08 seconds apart.
  if (isLast || (goesToShelf() && shelf() && itemToSend() != item)) {
    _finalIcon = icon;
  } else {
    TimeMan::callAfter(bind(&DispensePowerupCards::sendNext), TimeToNext);
  }
  fly(icon, item);
}

void DispensePowerupCards::fly(const Icon& icon, int item) {
  const bool isLife = item == LIFE;
  const Point from{icon->x(), icon->y()}, to = isLife ? _lifeDest : _cardDest;
  const double dx = to.x - from.x, dy = to.y - from.y;
  // y grows downwards. From (0, 0) to a target at (300, 200) the bends are (200, -200) and (240,
  // 100), so the item goes up before it falls. To (300, -200) they are (60, -150) and (150, -300),
  // which carries it towards a point above the target.
  const bool rises = dy < 0;  // what falls is tossed up first
  const Point bend1 = rises ? Point{from.x + dx / 5, from.y + dy * 3 / 4} : Point{to.x - dx / 3, from.y - dy};
  const Point bend2 = rises ? Point{to.x - dx / 2, to.y + dy / 2} : Point{to.x - dx / 5, from.y + dy / 2};
  make<BezierTranslate>(icon, from, bend1, bend2, to, CARD_DISPENSE_TIME, GenericEaser::ACCEL,
                        [dispenser = self(this), icon, item] { dispenser->landed(icon, item); });

  // Factors on the icon's present scale: a life, enlarged to 2, ends at 1, and a card at a quarter
  // for the strip or half elsewhere, before the adjustments.
  const double cardScale = (_destination == Destination::Strip ? 0.25 : 0.5) * cardSizeAdjustment();
  const double scale = (isLife ? 0.5 : cardScale) * _cardDestScale;
  // One full turn and a random part of another, in a direction left to chance.
  const double turn = 360 + Util::randNumber(180);
  GenericEaser::scaleTo(icon, icon->scaleX() * scale, icon->scaleY() * scale,
                        rises ? CARD_DISPENSE_TIME : 1 / 3.0)
      ->addProp("rotation", icon->rotation(), Util::randNumber(1) < 0.5 ? turn : -turn);
}

void DispensePowerupCards::landed(const Icon& icon, int item) {
  constexpr double TimeToNextGroup = 0.1;
  icon->removeFromParent();
  // After finish the remaining lives have already been credited, so a late landing must not count
  // again.
  if (_finished) return;
  if (item == LIFE) {
    lifeArrived();
  } else if (const auto target = goesToShelf() ? shelf() : nullptr) {
    target->itemArrived(_currentItem);
  }
  // The other icons only report their arrival. The final one, which left last in its group, moves
  // the sequence on.
  if (icon != _finalIcon) return;

  if (_numSent < _items.size()) {
    _currentItem = itemToSend();
    return TimeMan::callAfter(bind(&DispensePowerupCards::showNextGroup), TimeToNextGroup);
  }
  hideStrip();
  TimeMan::callAfterNextFrame(bind(&DispensePowerupCards::finish));
}

void DispensePowerupCards::lifeArrived() {
  --_numLives;
  if (_strip) _strip->incrementLives();
}

void DispensePowerupCards::hideStrip() {
  // Hides the strip only if this object made it appear, and only once.
  if (std::exchange(_hidesStrip, false)) _strip->hide();
}

void DispensePowerupCards::showNextGroup() {
  const auto target = shelf();
  if (!target) return finish();  // the store has gone: nobody would call back
  target->showPowerup(_currentItem, bind(&DispensePowerupCards::nextGroupShown));
}

void DispensePowerupCards::nextGroupShown() {
  constexpr double TimeToSend = 0.1;
  // The shelf's callback is not among the calls that finish cancels, so it may still come
  // afterwards.
  if (!_finished) TimeMan::callAfter(bind(&DispensePowerupCards::sendNext), TimeToSend);
}

// With a hole go its store and the layer that the goods fly through.
void DispensePowerupCards::clockCleared() {
  TimeMan::callAfterNextFrame(bind(&DispensePowerupCards::finish));
}

void DispensePowerupCards::finish() {
  // The normal end, an empty list, a cleared clock and a vanished store all lead here, and more
  // than one may do so.
  if (std::exchange(_finished, true)) return;
  // The scene may hold the last reference, and the members are still needed after
  // removeFromParent.
  const auto keepAlive = shared_from_this();
  TimeMan::removeEventListener("clear", bind(&DispensePowerupCards::clockCleared));
  // Drops the delayed calls that do not test _finished themselves. The lives not yet landed are
  // then credited, so the strip's count comes out right even when the flight is cut short.
  TimeMan::cancelCall(bind(&DispensePowerupCards::sendNext));
  TimeMan::cancelCall(bind(&DispensePowerupCards::showNextGroup));
  while (_numLives > 0) lifeArrived();
  hideStrip();
  _onComplete();
  fadeDarkness(0, true);
  removeFromParent();
  removeChildren();
  // Waits until the images that use the textures are gone. The card sheet is shared with the rest
  // of the game and must survive.
  for (const auto& texture : _textures) {
    if (&texture->Atlas != Textures::Cards.get()) texture->Atlas.dispose();
  }
}

// Looked up afresh each time, because the store can disappear between two steps. Callers have to
// expect null.
std::shared_ptr<ItemShelf> DispensePowerupCards::shelf() const {
  return GoodsTargets::shelf();
}
