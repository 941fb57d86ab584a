/*
 * Keeps the single map sign and takes it through its cycle: built below the screen, slid in, slid
 * out, and taken off the stage when closed. The strip, the cart's driver and the postcard camera
 * do the work inside; the sign passes calls on to them and brings them up to date with the
 * player's progress. _isShowing and _isLeaving tell where in the cycle it is, and callbacks at the
 * end of a slide lead to the next stage. After a hole, another chain runs from the postcard over
 * the drive to the next hole's panel.
 */
#include "game/screens/map/MapSign.h"

#include <stdexcept>
#include <utility>

#include "framework/AppBase.h"
#include "framework/easing/GenericEaserStepProp.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/Daily.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/hole/store/BundleDialog.h"
#include "game/kit/assets/Background.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/ui/DialogBase.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/screens/map/CartDriver.h"
#include "game/screens/map/Map.h"
#include "game/screens/map/MapScrollSounds.h"
#include "game/screens/map/MapStrip.h"
#include "game/screens/map/PlayerCart.h"
#include "game/screens/map/PostcardCamera.h"
#include "game/screens/menus/NotificationStrip.h"
#include "game/screens/panels/HoleSummaryScreen.h"
#include "game/screens/title/TitleScreen.h"
#include "game/screens/wheel/DailySpinLoader.h"
#include "game/services/marketing/PlayHavenInterface.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortRect.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr Point MapWindowAt{99, 97};  // on the board

std::shared_ptr<MapSign> theMapSign;

}  // namespace

// The one sign.

std::shared_ptr<MapSign> MapSign::build() {
  constexpr double BelowScreen = 1000;
  if (theMapSign) return theMapSign;
  // setUp fills theMapSign, so the new sign need not be stored here. setY comes after setUp
  // because it reaches into _strip.
  KestrinTarvo::GameStage->getLayerBase()->addChild(make<MapSign>())->setY(BelowScreen);
  return theMapSign;
}

const std::shared_ptr<MapSign>& MapSign::instance() {
  return theMapSign;
}

void MapSign::setUp() {
  constexpr double PivotX = 530;
  if (theMapSign) throw std::logic_error("already have MapSign instance");
  name = "mapSign";
  visible = false;
  setOffsetX(PivotX);
  // The strip comes first: driver and camera are given it, and buildBoard places it on the board.
  _strip = make<MapStrip>(bind(&MapSign::onScroll));
  _driver = make<CartDriver>(_strip, bind(&MapSign::updateLocate));
  _camera = make<PostcardCamera>(_strip);
  buildBoard();
  // From here on instance() answers, so whatever the calls below reach can find the sign, though
  // the cart has no place yet.
  theMapSign = self(this);

  placePlayerByProgress();
  for (const auto& map : _strip->maps()) map->updateFriends();
  _driver->cart().updatePic();
  _camera->moveToNextPostcard();
}

void MapSign::buildBoard() {
  constexpr double BoardWidth = 925, ShadeY = 617;
  constexpr std::uint32_t BareBoard = 0xC69D55;
  const auto picture = [](const char* name) { return Textures::CampaignSign->getTexture(name); };
  addImage(picture("post"), 480, 680);
  // The scale stretches the picture to 925 units whatever its own width: one 500 wide gets 1.85.
  addImage(picture("sign"), 75, 100, BoardWidth / picture("sign")->Width());

  const auto backdrop =
      make<VortRect>(static_cast<int>(MapStrip::WindowWidth), MapStrip::WindowHeight, BareBoard);
  backdrop->interactive = false;
  for (const auto& piece : std::initializer_list<std::shared_ptr<VortElement>>{backdrop, _strip}) {
    piece->setX(MapWindowAt.x);
    piece->setY(MapWindowAt.y);
    addChild(piece);
  }
  addImage(picture("lower_shade"), MapWindowAt.x, ShadeY,
           MapStrip::WindowWidth / picture("lower_shade")->Width());
  addImage(picture("header"), 1000, 18, 1, 1, 90);
}

void MapSign::setY(double y) {
  VortElementContainer::setY(y);
  // The clip is in screen units, so it has to be worked out again with each move and depends on
  // the scale being set before y. At y -70 and scale 1.2 it starts at -70 + 97 * 1.2 = 46.4 and is
  // 672 high. It spans the full visible width, as only top and bottom need cutting.
  _strip->setScissorRect(Rect{0, y + MapWindowAt.y * scaleY(), static_cast<double>(AppBase::VisibleWidth),
                              MapStrip::WindowHeight * scaleY()});
}

// Coming and going.

std::shared_ptr<MapSign> MapSign::show() {
  build()->slideIn();
  if (const auto course = MapCourses::getCourseByID(GameSettings::DefaultBackground))
    Background::setGameBackground(course->background());
  return theMapSign;
}

void MapSign::hide() {
  // A sign that is leaving is let be: slideOut would replace the slide that ends in remove with
  // one that ends in nothing.
  if (theMapSign && !theMapSign->_isLeaving) theMapSign->slideOut();
}

void MapSign::close(const Callback<>& onReallyClosed) {
  // Without a sign the callback runs at once, before the dialog is closed; with one it waits for
  // remove.
  theMapSign ? theMapSign->leave(onReallyClosed) : onReallyClosed();
  DialogBase::closeCurrent();
}

bool MapSign::mapShowing() {
  return theMapSign && theMapSign->_isShowing;
}

void MapSign::slideIn() {
  constexpr double ShownX = 555;
  if (_isShowing) return;
  const double scale = DevicePlatform::current().mapScale;
  setScaleX(scale);
  setScaleY(scale);
  setX(ShownX);

  const auto layer = KestrinTarvo::GameStage->getLayerBase();
  layer->addChild(self(this));
  const int dialogIndex = layer->getChildIndex(DialogBase::currentDialog().get());
  // addChild has put the sign on top. Taking the dialog's index pushes the dialog one up, so it
  // stays in front: with the dialog at 3, the sign gets 3 and the dialog 4.
  if (dialogIndex >= 0) layer->setChildIndex(this, dialogIndex);
  visible = true;
  _strip->interactive = false;  // where the pins come, the last screen's buttons were
  _isLeaving = false;
  // A sign that returns has not gone, so whoever waited for that is dropped.
  _onGone = nullptr;

  stopSliding();
  setY(AppBase::ScreenHeight);
  Background::Singleton->darken();
  // _isShowing is still false, so updateMap loads no fine pictures itself and swapMaps has to
  // follow.
  updateMap();
  _strip->swapMaps();
  _strip->sounds().start();
  _isShowing = true;
  // The listener is for a sheet that is not ready yet. The direct call spares a frame if it is,
  // and takes the listener off again.
  TimeMan::frameListen(bind(&MapSign::rise));
  rise();
}

// The board's own sheet was freed when the map left, and is read again.
void MapSign::rise() {
  constexpr double EnlargedY = -70, Overshoot = -30, Rebound = 15;
  const bool isComing = _isShowing && !_isLeaving;
  // Leaves the listener on, so the next frame tries again.
  if (isComing && Textures::CampaignSign->isBound() && !Textures::CampaignSign->bindAttempted()) return;
  TimeMan::stopFrameListen(bind(&MapSign::rise));
  // The sign was hidden or closed while it waited; the listener is off by now and no slide starts.
  if (!isComing) return;
  SoundEffects::play(SoundEffects::MapAppear);
  // The slide overshoots upwards, falls back a little and settles: -30, 15, 0 at normal size, and
  // -100, -55, -70 for an enlarged sign.
  const double restingY = scaleY() > 1 ? EnlargedY : 0;
  _slide = GenericEaser::stepProp(self(this), "y", {restingY + Overshoot, restingY + Rebound, restingY},
                                  {0.25, 0.1, 0.05}, GenericEaser::ACCELDEACCEL, bind(&MapSign::onSlidIn));
}

void MapSign::onSlidIn() {
  _strip->interactive = true;
  const auto event = TournamentEvent::getCurrentEvent();
  // The event is announced once per sign, and the bundle dialog gives way to it that time so that
  // the two don't meet.
  const bool announcesEvent = !_hasShownEventInterstitial && event && event->canPlay();
  if (announcesEvent) {
    _hasShownEventInterstitial = true;
    PlayHavenInterface::requestContent(GameSettings::PlayHavenPlacement_EnterMap);
  }
  TitleScreen::showNotificationStrip();
  if (ShouldShowBundleDialog && !announcesEvent) BundleDialog::introduce();
}

void MapSign::slideOut(const Callback<>& onHidden) {
  constexpr double Seconds = 0.3;
  stopSliding();
  _slide = GenericEaser::ease(self(this), Seconds, GenericEaser::ACCEL, onHidden)
               ->addProp("y", y(), AppBase::ScreenHeight);
  TitleScreen::hideFooter();
  // Cleared at the start of the slide, not at its end, so that slideIn can turn the sign round
  // halfway. The sign stays a child of the layer unless onHidden is remove.
  _isShowing = _strip->interactive = false;
}

void MapSign::leave(const Callback<>& onGone) {
  constexpr double SinkSeconds = 2;
  Background::Singleton->undarken();
  _strip->sounds().stop();
  _strip->interactive = false;
  cancelAutoShow();
  // A second close without a callback must not wipe out the one still waiting.
  if (onGone) _onGone = onGone;
  _isLeaving = true;
  if (!DailySpinLoader::isLoading()) return slideOut(bind(&MapSign::remove));

  // On the way to the prize wheel the map stays behind with the scenery.
  const auto sink = [](const std::shared_ptr<VortElement>& element, const Callback<>& onDone) {
    return GenericEaser::ease(element, SinkSeconds, GenericEaser::POWERINOUT, onDone)
        ->addProp("y", element->y(), element->y() + Background::UndergroundTranslate);
  };
  stopSliding();
  TitleScreen::hideFooter();
  _slide = sink(self(this), bind(&MapSign::remove));
  // The panel's character sinks by the same distance and time as the sign. Only the sign's slide
  // has a callback, so remove runs once.
  const auto panel = HoleSummaryScreen::instance();
  if (panel && panel->character()) sink(panel->character(), nullptr);
}

void MapSign::stopSliding() {
  if (const auto slide = _slide.lock()) slide->terminate();
}

void MapSign::remove() {
  removeFromParent();
  _isShowing = _isLeaving = false;
  Textures::CampaignSign->dispose();
  _strip->release();
  // Emptied as it is handed over, so each callback runs at most once, and only after the pictures
  // have been freed.
  if (_onGone) TimeMan::callAfterNextFrame(std::exchange(_onGone, nullptr));
}

// Keeping up with the player.

void MapSign::update(bool resetPlayer) {
  if (!theMapSign) return;
  MapSign& sign = *theMapSign;
  sign.updateMap();
  sign._driver->cart().updatePic();
  const int holeId = sign.holeidPlayer();
  // The cart is moved when asked to, when it stands nowhere (0), or when its hole is not unlocked
  // by progress. Otherwise it stays where the player left it.
  if (resetPlayer || holeId == 0 || !PlayerItems::isHoleUnlockedByProgress(holeId))
    sign.placePlayerByProgress();
  sign.updateLocate();
  TitleScreen::getNotificationStrip()->updateTournament();
  sign._camera->moveToNextPostcard();
  if (const auto panel = HoleSummaryScreen::instance(); panel && panel->isOutdated()) closeHoleSummary();
}

void MapSign::updateMap() {
  const bool hasNewCourses = _strip->update();
  // Passing false keeps the scroll position, which the strip has just adjusted to its new height.
  if (hasNewCourses && holeidPlayer() != 0)
    setPlayerAtHole(holeidPlayer(), false);  // its map may be new, too
  if (hasNewCourses && _isShowing) _strip->swapMaps();
}

void MapSign::placePlayerByProgress() {
  const int holeId = PlayerItems::getLowestIncompleteHole();
  // If hole 21 is the lowest incomplete one and still locked, the cart waits at 20.
  setPlayerAtHole(PlayerItems::isHoleLocked(holeId) ? holeId - 1 : holeId);
}

// A player who has won the last hole and pulls for more is told why there is none.
void MapSign::onScroll() {
  constexpr double PulledPastTop = 40;
  updateLocate();
  // A scroll position above 0 means that the strip is pulled down past its top end. The flag is
  // never cleared, so the message comes once per sign.
  if (_hasShownCourseLoadError || _strip->scrollY() <= PulledPastTop) return;
  if (PlayerItems::getHighestHoleCompleted() < MapCourses::MaxHoleID) return;
  _hasShownCourseLoadError = true;
  GenericDialog::showDialog("", L["COURSE_LOAD_ERROR"],
                            {.onClose = [] { Gateway::refreshAfterSleep(false, true); }});
}

void MapSign::updateLocate() {
  TitleScreen::getNotificationStrip()->updateLocate();
}

// Cart and camera.

int MapSign::holeidPlayer() const {
  return _driver->holeId();
}

void MapSign::setPlayerAtHole(int holeId, bool updateMapPosition) {
  _driver->place(holeId, updateMapPosition);
}

void MapSign::portPlayerToHole(int holeId) {
  _driver->port(holeId);
}

void MapSign::movePlayerToHole(int holeId) {
  _driver->driveTo(holeId);
}

bool MapSign::isPlayerVisible() const {
  return _driver->isInView();
}

void MapSign::centerMapToPlayer(bool animate) {
  _driver->scrollToCart(animate);
}

void MapSign::addCameraToHole(int holeId, bool onTop) {
  _camera->addToHole(holeId, onTop);
}

bool MapSign::shouldShowGag(int holeId) const {
  return _camera->holeId() == holeId;
}

void MapSign::movePlayerToNextHole() {
  *_nextHole = MapCourses::getHoleByID(holeidPlayer() + 1);
  // Every way out of the chain has to let this hold go: both early returns of driveToNextHole,
  // autoShowHoleSummary, and cancelAutoShow.
  _noWays = KestrinTarvo::Singleton->ways.hold("next hole");
  // Taps are off only while the picture is taken; driveToNextHole turns them on again before
  // anything else, even when there is nowhere to drive.
  interactive = false;
  _camera->takePicture(holeidPlayer(), bind(&MapSign::driveToNextHole));
}

void MapSign::driveToNextHole() {
  interactive = true;
  if (!onStage() || !*_nextHole) return _noWays.release();
  movePlayerToHole((*_nextHole)->id);
  // A setting of 0 or less means that the cart drives but no panel opens by itself.
  if (GameSettings::AutoOpenHoleSummaryAfter <= 0) return _noWays.release();
  TimeMan::callAfter(bind(&MapSign::autoShowHoleSummary), GameSettings::AutoOpenHoleSummaryAfter);
}

// Unless the player has chosen something else on the way.
void MapSign::autoShowHoleSummary() {
  _noWays.release();
  // Taken out whether or not the panel opens: if there is no room now, it is not tried again
  // later.
  const auto hole = std::exchange(*_nextHole, nullptr);
  if (OpenStack::hasRoom() && !Daily::isAwaited()) showHoleSummary(hole);
}

void MapSign::cancelAutoShow() {
  _noWays.release();
  // The call is found by an equal binding, so it must name the same method as the callAfter in
  // driveToNextHole.
  TimeMan::cancelCall(bind(&MapSign::autoShowHoleSummary));
}
