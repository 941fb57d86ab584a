/*
 * Asks for a GPU context, draws the two layers with it once per call of draw, and passes pointer
 * events from the display's root into the scene. The first usable context, or the final failure to
 * get one, calls onReady once. Each later context starts a restore: the tree is parked, and two
 * timers in turn attach it and show it again. Clearing the stage parks the tree in the same list,
 * so _cleared and _restoring both have a say in when it comes back.
 */
#include "renderer/elements/VortStage.h"

#include <algorithm>
#include <utility>

#include "framework/Console.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/LowerCase.h"
#include "platform/core/Timer.h"
#include "platform/display/Display.h"
#include "renderer/texture/VortTextureAtlas.h"

double VortStage::ContentScaleFactor = 1;

namespace {
constexpr double RetryDelayMs = 100;
constexpr double AttachAgainDelayMs = 300;  // after the new context has come
constexpr double ShowAgainDelayMs = 200;    // after that: sheets have been uploaded
}  // namespace

VortStage::VortStage(std::shared_ptr<Display> display, std::shared_ptr<Gpu> gpu, Callback<> onReady)
    : _display(std::move(display)), _gpu(std::move(gpu)), _onReady(std::move(onReady)) {
  const double width = _display->width(), height = _display->height();
  _viewport = {0, 0, width, height};
  // Turns y over on the way to clip space: on a display of 800 by 600, (0, 0) goes to (-1, 1) and
  // (800, 600) to (1, -1).
  _toClip = {2 / width, 0, 0, -2 / height, -1, 1};
  _fromClip = _toClip.inverse();
}

void VortStage::setUp() {
  VortElementContainer::setUp();
  _stage = this;
  _addingOwnChildren = true;
  for (auto& layer : _layers) {
    layer = addChild(make<VortElementContainer>());
    layer->_joinedAt = Shown;  // what the game begins with shows piece by piece
  }
  _addingOwnChildren = false;

  _gpu->addEventListener("contextCreated", bind(&VortStage::onContextCreated));
  _gpu->addEventListener("error", bind(&VortStage::onContextError));
  for (const auto kind : {"mouseDown", "mouseUp", "click"}) {
    _display->root()->addEventListener(kind, bind(&VortStage::onPointer));
  }
  // The listeners are in place by now, so an answer that comes at once isn't missed.
  _gpu->requestContext(false);
}

VortStage::~VortStage() {
  if (_restoreTimer) _restoreTimer->stop();
  // Children leave here, while the stage's members still exist; the base destructor runs only
  // after those are gone.
  removeChildren();
}

void VortStage::checkChild(const VortElement&) const {
  if (_addingOwnChildren) return;
  debugOutput(
      "A child is being added directly to the stage, please add to a proper layer or getLayerBase().");
}

// The context.

void VortStage::onContextCreated() {
  _context = _gpu->context();
  if (!_context || !_context->level()) return contextFailed("no usable level");

  const bool extended = _context->level() == GpuLevel::Extended;
  Console::info(std::string("VortStage onCreate: ") + (extended ? "extended" : "basic") + " " +
                _context->driverDescription());
  _context->configureBackBuffer(static_cast<int>(_viewport.width), static_cast<int>(_viewport.height));
  VortTextureAtlas::MaxTextureWidth = VortTextureAtlas::MaxTextureHeight = extended ? 4096 : 2048;
  // Each usable context allows one more retry after a later failure.
  _mayRetry = true;
  if (!std::exchange(_ready, true)) return _onReady();
  startRestoring();
}

void VortStage::onContextError(Event& event) {
  const auto failure = dynamic_cast<const TextEvent*>(&event);
  contextFailed(failure ? failure->text : "");
}

// The first failure asks for a basic context after 100 ms. A second one in a row gives up: it ends
// a restore that may be under way and calls onReady without a context, unless that has been called
// before.
void VortStage::contextFailed(const std::string& reason) {
  Console::error("Failed to create the GPU context: " + reason);
  _context.reset();
  if (std::exchange(_mayRetry, false)) {
    Timer::once(RetryDelayMs, Callback<>(bind(&VortStage::requestBasicContext)).weak());
    return;
  }
  showAgain();
  if (!std::exchange(_ready, true)) _onReady();
}

void VortStage::requestBasicContext() {
  _gpu->requestContext(true);
}

void VortStage::disposeContext() {
  if (_context) _context->dispose();
}

bool VortStage::isSoftwareRendering() const {
  if (!_context) return false;
  return lowerCase(_context->driverDescription()).find("software") != std::string::npos;
}

// After a lost context. The display tree hides with the scene, so that both come back together.

void VortStage::startRestoring() {
  // Set before park, so that comesBack already answers true to the elements that leave.
  _restoring = true;
  _display->root()->visible = false;
  park();
  GpuResident::tellContextLost();
  if (_restoreTimer) _restoreTimer->stop();  // lost again meanwhile
  _restoreTimer = Timer::once(AttachAgainDelayMs, Callback<>(bind(&VortStage::attachAgain)).weak());
}

void VortStage::attachAgain() {
  // The children of a cleared stage stay parked.
  if (!_cleared) unpark();
  VortTextureAtlas::bindAwaited(*this);
  _restoreTimer = Timer::once(ShowAgainDelayMs, Callback<>(bind(&VortStage::showAgain)).weak());
}

void VortStage::showAgain() {
  _restoring = false;
  _display->root()->visible = true;
}

void VortStage::clearStage() {
  if (std::exchange(_cleared, true)) return;
  park();
  VortTextureAtlas::disposeAll();
}

void VortStage::restoreStage() {
  if (std::exchange(_cleared, false) && !_restoring) unpark();
}

void VortStage::park() {
  const auto parked = children();
  removeChildren();
  // Appends, because a context lost while the stage is cleared parks a second time, and the layers
  // put aside the first time must stay in the list.
  _parked.insert(_parked.end(), parked->begin(), parked->end());
}

void VortStage::unpark() {
  _addingOwnChildren = true;
  // The list is emptied before the adding starts, and a child that has got another parent
  // meanwhile is left there.
  for (const auto& child : std::exchange(_parked, {})) {
    if (!child->parent()) addChild(child);
  }
  _addingOwnChildren = false;
}

// Drawing.

void VortStage::draw() {
  const bool isSeen = _context && visible && !_restoring && !_context->disposed() && !_display->isUnseenStep;
  if (isSeen) drawScene();
  // Counted after the drawing, so that elements see one number during the whole picture; frames
  // that aren't drawn don't count.
  if (isSeen) ++_frameNumber;
  ownDrawing->endFrame();
}

void VortStage::drawScene() {
  _context->clear(0, 0, 0, 1);
  _clip.reset();
  _context->setClip(_clip);
  _quads.begin(_context);
  render(_toClip, 1);
  _quads.end();
  _context->present();
  _programs.makeNext(*_context);
}

void VortStage::setScissorRect(const std::optional<Rect>& px) {
  if (px == _clip) return;
  // Quads collected so far belong to the old clip and must be drawn before it changes.
  _quads.flush();
  _clip = px;
  _context->setClip(px);
}

bool VortStage::narrowClip(const Rect& px) {
  // With a clip 100 wide, a rectangle that begins at x = 99.5 leaves half a pixel: the answer is
  // false and the old clip stays. After true, a caller that needs the former clip back has to set
  // it itself.
  const Rect narrowed = px.intersection(_clip.value_or(_viewport)).intersection(_viewport);
  if (narrowed.width < 1 || narrowed.height < 1) return false;
  setScissorRect(narrowed);
  return true;
}

void VortStage::hideGpuStage() {
  visible = false;
  _gpu->visible = false;
}

void VortStage::showGpuStage() {
  visible = true;
  _gpu->visible = true;
}

// Pointer. The display tree lies above the scene: what one of its nodes has taken is none of ours.

void VortStage::onPointer(PointerEvent& event) {
  if (event.target != _display->root().get() || !taps.isOpen() || !visible || _restoring) return;
  if (!hitTest(event.stageX, event.stageY)) return;
  const Point point = globalToLocal({event.stageX, event.stageY});
  PointerEvent tap(event.type, event.stageX, event.stageY, event.buttonDown);
  handleMouseEvent(tap, point.x, point.y);
}

VortElement* VortStage::hitTest(double px, double py) {
  return _viewport.contains(px, py) ? this : nullptr;
}

void VortStage::enableMouseOver() {
  _display->root()->addEventListener("mouseMove", bind(&VortStage::onPointerMove));
}

void VortStage::onPointerMove(PointerEvent& event) {
  if (!taps.isOpen() || !visible) return;
  const Point point = globalToLocal({event.stageX, event.stageY});
  // Every move sends both events, mouseOut before mouseOver.
  PointerEvent out("mouseOut", event.stageX, event.stageY, event.buttonDown);
  handleMouseOutEvent(out, point.x, point.y);
  PointerEvent over("mouseOver", event.stageX, event.stageY, event.buttonDown);
  handleMouseOverEvent(over, point.x, point.y);
}
