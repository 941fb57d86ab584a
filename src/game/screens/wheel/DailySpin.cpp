/*
 * Builds the prize wheel's screen, slides it in and out together with the scenery, and turns
 * swipes and clicks into spins. What may happen at a given moment hangs on `_state`: it begins as
 * Entering, becomes Ready when the scenery has arrived, and `startSpin` accepts no other state.
 * `resetState` brings a spin to its end and calls in the paid wheel once the free spin is gone.
 * `close` takes back the display and frame listeners, and `transitionToGameDone` clears the screen
 * away after the ride up.
 */
#include "game/screens/wheel/DailySpin.h"

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/assets/Background.h"
#include "game/kit/assets/Music.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/Textures.h"
#include "game/screens/title/TitleScreen.h"
#include "game/screens/wheel/CoinStream.h"
#include "game/screens/wheel/Darezo.h"
#include "game/screens/wheel/PipeLights.h"
#include "game/screens/wheel/SpinButton.h"
#include "game/screens/wheel/SpinSigns.h"
#include "game/screens/wheel/Wheel.h"
#include "game/screens/wheel/WheelArt.h"
#include "game/screens/wheel/WheelCloseButton.h"
#include "game/screens/wheel/WheelPointer.h"
#include "game/screens/wheel/WheelSwap.h"
#include "game/screens/wheel/Zephrine.h"
#include "platform/core/Memory.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr Point WheelHub{428, 354}, PointerPivot{750, 361}, SpinSignPlace{445, 567};
constexpr Point DarezoPlace{500, 330}, ZephrinePlace{850, 440}, CoinsFlyTo{905, 80};

// Hands the element back, so that placing it can be nested inside `addChild`.
template <class Element>
std::shared_ptr<Element> placedAt(Point place, std::shared_ptr<Element> element) {
  element->setX(place.x);
  element->setY(place.y);
  return element;
}

double belowScreenY() {
  return Background::UndergroundPos + Background::UndergroundOffset;
}

}  // namespace

// Coming and going.

void DailySpin::showDailySpin() {
  // While a wheel is open a second call does nothing. Otherwise the card and power-up textures are
  // given up before the new screen is built, which makes room for it.
  if (Instance) return;
  Textures::Cards->dispose();
  Textures::Powerups->dispose();
  returnFreeMemory();
  make<DailySpin>()->show();
}

void DailySpin::setUp() {
  name = "dailySpin";
  _wheel = addChild(placedAt(WheelHub, makeWheel(PlayerItems::hasDailySpin())));
  _wheel->setRotation(Util::randSpread(180));
  addImage(Textures::SpinWheel1->getTexture("DailySpin_Frame"))->interactive = true;  // swipes begin on it
  _pointer = addChild(placedAt(PointerPivot, make<WheelPointer>()));
  _darezo = addChild(placedAt(DarezoPlace, make<Darezo>()));
  _zephrine = addChild(placedAt(ZephrinePlace, make<Zephrine>()));
  _darezo->setScaleX(-1);
  _zephrine->setScaleX(-1);
  _zephrine->startIdle();
  _pipeLights = make<PipeLights>();
  _pipeLights->addToWheel(*_wheel);
  _spinSign = addChild(placedAt(SpinSignPlace, make<SpinButton>()));
  _closeButton = addChild(make<WheelCloseButton>());
  _closeButton->addEventListener("click", bind(&DailySpin::close));
  _coinStream = addChild(make<CoinStream>(CoinsFlyTo.x, CoinsFlyTo.y));
  _coinStream->StartScale = 1.75;
  _coinStream->EndScale = 0.75;
  SoundEffects::initWheelSounds();
}

DailySpin::~DailySpin() {
  // `close` clears `Instance` as soon as the ride up begins, so another screen may have taken it
  // before this one dies. That one's pointer must stay.
  if (Instance == this) Instance = nullptr;
}

std::shared_ptr<Wheel> DailySpin::makeWheel(bool isFree) {
  return make<Wheel>(isFree ? WheelTable(true, FREE_REWARD_SLOT_VALUES, FREE_REWARD_SLOT_ICONS)
                            : WheelTable(false, REWARD_SLOT_VALUES, REWARD_SLOT_ICONS));
}

void DailySpin::show() {
  Instance = this;
  Background::goTo(Background::UNDERGROUND, bind(&DailySpin::startFunction));
  setY(belowScreenY());
  KestrinTarvo::GameStage->getLayerBase()->addChild(self(this));
  TimeMan::frameListen(bind(&DailySpin::onFrame));
  SoundEffects::play(SoundEffects::UndergroundTransition);
  moveWithScenery(0, GenericEaser::POWERINOUT);
}

// It starts in the same frame as the scenery, or the wheel would slide over the floor.
void DailySpin::moveWithScenery(double y, const Easer& easer) {
  constexpr double Seconds = Background::TransitionTime * Background::UNDERGROUND_TIME_MULTIPLIER;
  // The starting height is read when the call runs, not when it is booked, and the captured
  // pointer keeps the screen alive until then.
  TimeMan::callAfterNextFrame([screen = self(this), y, easer] {
    GenericEaser::ease(screen, Seconds, easer)->addProp("y", screen->y(), y);
  });
}

void DailySpin::startFunction() {
  _signs = addChild(make<SpinSigns>());
  _signs->animateIn();
  // It has been a child since `setUp`; it is added once more so that it comes after the signs.
  addChild(_coinStream);
  _spinSign->addEventListener("click", bind(&DailySpin::onSpinSignClick));
  addEventListener("mouseDown", bind(&DailySpin::onPress));
  EventDispatcher& display = *Platform::the().display->root();
  display.addEventListener("mouseMove", bind(&DailySpin::onMove));
  display.addEventListener("mouseUp", bind(&DailySpin::onRelease));
  Music::play(Music::Cave);
  SoundEffects::play(SoundEffects::CaveLand);
  // This has to come before `resetState`, which returns at once while the state is still Entering.
  _state = State::Ready;
  resetState();
}

void DailySpin::close() {
  // A wheel that is turning still has a spin to act out, so the click is dropped.
  if (!_closeButton->interactive || _wheel->rotating()) return;
  _state = State::Leaving;
  Instance = nullptr;
  interactive = false;
  _closeButton->press();
  Music::stop();
  EventDispatcher& display = *Platform::the().display->root();
  display.removeEventListener("mouseMove", bind(&DailySpin::onMove));
  display.removeEventListener("mouseUp", bind(&DailySpin::onRelease));
  _pipeLights->stop();
  TimeMan::stopFrameListen(bind(&DailySpin::onFrame));
  // `onFrame` no longer moves the coins, and those under way would hang still in the air.
  _coinStream->visible = false;

  const double goneY = belowScreenY();  // the way up changes it
  SoundEffects::play(SoundEffects::AbovegroundTransition);
  SoundEffects::unloadWheelSounds();
  Background::goTo(Background::GAME, bind(&DailySpin::transitionToGameDone));
  moveWithScenery(goneY, GenericEaser::POWERIN);
}

void DailySpin::transitionToGameDone() {
  _signs->destroy();
  _spinSign->destroy();
  // `DailySpinLoader::isAway` looks for this screen in the base layer, so the player counts as
  // away up to here.
  removeFromParent();
  WheelArt::release();
  TitleScreen::spinComplete();
}

void DailySpin::onFrame(UpdateEvent& event) {
  constexpr double FreeDegreesPerSecond = 360;
  const double seconds = event.UpdateIdealDelta;
  // While the server is asked, the wheel turns at an even pace with no target: at 60 frames a
  // second that is 6 degrees a frame. The angle is kept normalized however long the answer takes,
  // and `finishSpin` eases on from wherever the wheel then stands.
  if (_state == State::Claiming) {
    const double turn = (_clockwise ? FreeDegreesPerSecond : -FreeDegreesPerSecond) * seconds;
    _wheel->setRotation(Util::normalizeAngle(_wheel->rotation() + turn));
  }
  _coinStream->frameUpdate(seconds);
  // `_wheel` comes to mean another wheel in the middle of a swap, so the pointer rests until that
  // is over.
  if (_state != State::SwitchingWheels) _pointer->follow(*_wheel, _clockwise);
}

// The player's hand.

Point DailySpin::fromHub(const PointerEvent& event) const {
  // Swipes are judged as turns about the hub, so the point is first made local and then counted
  // from there: a local (528, 354) becomes (100, 0).
  const Point point = globalToLocal({event.stageX, event.stageY});
  return {point.x - WheelHub.x, point.y - WheelHub.y};
}

void DailySpin::onPress(PointerEvent& event) {
  if (_state == State::Ready) _swipe.press(fromHub(event));
}

void DailySpin::onMove(PointerEvent& event) {
  const WheelSwipe::Turn turn = _swipe.move(fromHub(event));
  // A swipe pressed while Ready may be completed later; `startSpin` checks the state again and
  // ignores it then.
  if (turn != WheelSwipe::Turn::None) startSpin(turn == WheelSwipe::Turn::Clockwise);
}

void DailySpin::onSpinSignClick() {
  SoundEffects::play(SoundEffects::Button);
  startSpin(true);
}

// Between spins.

void DailySpin::resetState() {
  // These four states are left by an event of their own: the scenery arriving, the server's
  // answer, the end of the swap, or the removal of the screen. Resetting in the middle would let a
  // new spin start too early. From Ready, Landing, BetweenSteps and PayingOut the reset goes
  // through.
  for (const State endsByItself : {State::Entering, State::Claiming, State::SwitchingWheels, State::Leaving})
    if (_state == endsByItself) return;
  // Calls booked by the old spin must go before the state is Ready, or they would act on the next
  // one.
  cancelSpin();
  _state = State::Ready;
  _signs->setMultiplier(1);
  _signs->setTotalSpinScore(_coinsWon);
  recallCharacters();
  _closeButton->slideIn();
  _spinSign->update();
  _spinSign->enable();
  // This comes last because it moves the state on from Ready: the sign has just been enabled, but
  // `startSpin` refuses until the paid wheel is in place.
  if (_wheel->isFree() && !PlayerItems::hasDailySpin()) switchToPaidWheel();
}

void DailySpin::updateSpinBtnText() {
  _spinSign->update();
}

void DailySpin::recallCharacters() {
  constexpr double SlideSeconds = 0.5, SlideDistance = 256;
  // The state must be looked at before `startIdle` overwrites it. After a spin he slides in from
  // 256 units to the left of his place; on the first reset he is already idle there and stays put.
  if (_darezo->getState() != Darezo::STATE_IDLE) {
    _darezo->setX(DarezoPlace.x - SlideDistance + AppBase::VisibleOffset);
    _darezoSlide.moveTo(_darezo, "x", DarezoPlace.x, SlideSeconds, GenericEaser::POWERINOUT);
  }
  _darezo->startIdle();
  _zephrine->startIdle();
}

void DailySpin::switchToPaidWheel() {
  _state = State::SwitchingWheels;
  // The old wheel may still be settling from its last landing.
  _turning.halt();
  const auto paid = makeWheel(false);
  // Run by the swap, not here: until then `_wheel` remains the free wheel. The pipe lights are the
  // same objects and move over to the new wheel.
  const auto takeOver = [screen = self(this), paid] {
    screen->_wheel = paid;
    screen->_pipeLights->addToWheel(*paid);
  };
  make<WheelSwap>(_wheel, paid, takeOver, bind(&DailySpin::onWheelsSwitched));
}

void DailySpin::onWheelsSwitched() {
  // If the player has closed the screen during the swap, the state is Leaving and must stay so.
  if (_state == State::SwitchingWheels) _state = State::Ready;
}
