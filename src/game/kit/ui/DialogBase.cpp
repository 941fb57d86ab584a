/*
 * Runs the life of a dialog from its entry on the stack to its cleanup. Showing passes through
 * beforeShow, a wait for large art and moveIn; closing passes through beforeClose, the departure
 * from the stack and moveOut, and ends in cleanup and the callbacks. Since these steps can be put
 * off, overlap or be cut short by discard, a set of flags lets the main ones run once and makes
 * late callbacks harmless. Focus follows the stack: the dialog beneath is told when another is
 * shown above it and when that one leaves.
 */
#include "game/kit/ui/DialogBase.h"

#include <typeinfo>
#include <utility>

#include "framework/AppBase.h"
#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/ScreenCover.h"
#include "renderer/elements/VortStage.h"

namespace {

constexpr double Darkness = 0.4, DarkenSeconds = 0.3, LightenSeconds = 0.2;
constexpr double CloseButtonMargin = 18;
constexpr double SinkBy = 15, SinkSeconds = 0.05;
constexpr double RiseTo = -1000, RiseSeconds = 0.3;

// The easer is held weakly, so a motion that is over and released is simply skipped.
void terminate(std::weak_ptr<GenericEaser>& motion) {
  if (const auto running = motion.lock()) running->terminate();
  motion.reset();
}

}  // namespace

// The stack.

DialogBase::DialogList DialogBase::openDialogs() {
  // Builds a new list on each call, so callers can close dialogs while they walk through it. The
  // cast relies on every item of kind Dialog being a DialogBase.
  DialogList dialogs;
  for (const auto& item : OpenStack::items()) {
    if (item->kind() == OpenStack::Kind::Dialog)
      dialogs.push_back(std::static_pointer_cast<DialogBase>(item));
  }
  return dialogs;
}

std::shared_ptr<DialogBase> DialogBase::currentDialog() {
  const DialogList dialogs = openDialogs();
  return dialogs.empty() ? nullptr : dialogs.back();
}

bool DialogBase::isActive() {
  return currentDialog() != nullptr;
}

void DialogBase::closeCurrent(const Callback<>& onClose) {
  if (const auto dialog = currentDialog()) dialog->close(onClose);
}

void DialogBase::closeAll() {
  DialogList dialogs = openDialogs();
  for (auto dialog = dialogs.rbegin(); dialog != dialogs.rend(); ++dialog) {
    // Closing one dialog can take others with it, so each is checked against the live stack before
    // its turn.
    if (OpenStack::isOpen(**dialog) && !(*dialog)->isClosing()) (*dialog)->close();
  }
}

// Must run before this dialog is pushed, or it would find itself in the list. It also needs setUp
// rather than the constructor, where typeid would not yet give the derived class.
void DialogBase::closeOthers() {
  if (_closesOpenDialogs) return closeAll();
  const DialogList dialogs = openDialogs();
  for (auto dialog = dialogs.rbegin(); dialog != dialogs.rend(); ++dialog) {
    const DialogBase& other = **dialog;
    if (typeid(other) == typeid(*this)) (*dialog)->close();
  }
}

void DialogBase::leaveStack() {
  // Read before the removal, after which this dialog can no longer be on top. One that leaves from
  // the middle of the stack changes nobody's focus.
  const bool wasOnTop = currentDialog().get() == this;
  OpenStack::remove(*this);
  if (!wasOnTop) return;
  if (const auto below = currentDialog()) below->onGotFocus();
}

// Life of a dialog.

DialogBase::DialogBase(bool darken, bool closeOpenDialogs)
    : _wantsDarkness(darken), _closesOpenDialogs(closeOpenDialogs) {}

void DialogBase::setUp() {
  closeOthers();
  if (_wantsDarkness) _darken = makeScreenCover(0x000000, 0);
  OpenStack::push(self(this));
  initDialog();
}

void DialogBase::initDialog() {
  initCloseButton(ButtonStyle::RedX, "", AppBase::ScreenWidth / 2, 0);
}

void DialogBase::show(const Callback<>& onShow) {
  // A closing dialog drops onShow, and a visible one calls it at once. Otherwise it waits in the
  // list, and repeated calls before the arrival still start only one entrance.
  if (_closing) return;
  if (_isVisible) return onShow();
  _onShow.push_back(onShow);
  if (!std::exchange(_showing, true)) beforeShow(bind(&DialogBase::appear));
}

void DialogBase::appear() {
  if (_closing) return;
  addToScene();
  takeFocus();
  visible = false;
  // Registered before the direct call, so that a first try that succeeds can unregister it again.
  // The other way round the listener would remain.
  TimeMan::frameListen(bind(&DialogBase::startMoving), true);
  startMoving();
}

// Large art is drawn aside: the dialog sets out when it is whole.
void DialogBase::startMoving() {
  // A dialog that closes while it waits for its art passes this test, so that the frame listener
  // is still removed below.
  if (!_closing && awaitsDrawing()) return;
  TimeMan::stopFrameListen(bind(&DialogBase::startMoving), true);
  if (_closing) return;
  visible = true;
  moveIn(bind(&DialogBase::arrive));
}

void DialogBase::addToScene() {
  const auto layer = KestrinTarvo::GameStage->getLayerBase();
  if (_darken) {
    layer->addChild(_darken);
    _darkenAnim = GenericEaser::fadeIn(_darken, DarkenSeconds, Darkness);
  }
  layer->addChild(self(this));
}

void DialogBase::takeFocus() {
  const DialogList dialogs = openDialogs();
  // Only the dialog directly beneath loses focus, and only if this one is the latest.
  if (dialogs.size() >= 2 && dialogs.back().get() == this) dialogs[dialogs.size() - 2]->onLostFocus();
}

void DialogBase::arrive() {
  if (std::exchange(_isVisible, true) || _closing) return;
  onVisible();
  for (const Callback<>& callback : std::exchange(_onShow, {})) callback();
}

void DialogBase::close(const Callback<>& onClose) {
  // A second close does not wait for the dialog to go: its onClose is called at once, while the
  // first caller's waits for the end.
  if (_closing) return onClose();
  if (!agreesToClose()) return;
  // The callback is queued and the flag set before beforeClose, which by default goes straight on
  // to startLeaving.
  callOnClose(onClose);
  _closing = true;
  interactive = false;
  beforeClose(bind(&DialogBase::startLeaving));
}

void DialogBase::startLeaving() {
  // Whoever comes second stops here, such as a delayed beforeClose that goes on after discard.
  if (std::exchange(_isLeaving, true)) return;
  _showing = false;
  _onShow.clear();
  stopFadingDarkness();
  if (_darken && _darken->onStage()) {
    _darkenAnim = GenericEaser::fadeOut(_darken, LightenSeconds, nullptr, true);
  }
  terminate(_wayIn);
  // Off the stack before the way out begins, so the dialog beneath has focus again while this one
  // is still moving.
  leaveStack();
  onLeaving();
  moveOut(bind(&DialogBase::end));
}

void DialogBase::discard() {
  // Leaving the stack and the scene may drop the last references, so the object holds itself until
  // the end.
  const auto keepAlive = shared_from_this();
  _closing = true;
  _showing = interactive = false;
  _onShow.clear();
  // Emptied before end, whose tellClosed would otherwise call them.
  _onClose.clear();
  terminate(_wayIn);
  leaveStack();
  // If the dialog was already on its way out, onLeaving has been called and is not repeated.
  if (!std::exchange(_isLeaving, true)) onLeaving();
  end();
}

void DialogBase::end() {
  // Both the end of moveOut and discard lead here; the first one does the work.
  if (std::exchange(_hasEnded, true)) return;
  const auto keepAlive = shared_from_this();
  cleanup();
  tellClosed();
}

void DialogBase::callOnClose(const Callback<>& onClose) {
  _onClose.push_back(onClose);
}

void DialogBase::tellClosed() {
  // The list is taken out first, so a class that calls tellClosed early does not have its
  // callbacks called again at the end. The latest goes first: after callOnClose(A) and close(B), B
  // is told before A.
  const Callbacks callbacks = std::exchange(_onClose, {});
  for (auto callback = callbacks.rbegin(); callback != callbacks.rend(); ++callback) (*callback)();
}

void DialogBase::cleanup() {
  stopFadingDarkness();
  if (_darken) _darken->removeFromParent();
  _darken.reset();
  removeChildren();
  removeFromParent();
  if (_closeButton) _closeButton->cleanup();
  _closeButton.reset();
  // The stage may already be gone. Otherwise this undoes setClickToDismiss, with a bind that names
  // the same object and method.
  if (KestrinTarvo::GameStage) {
    KestrinTarvo::GameStage->removeEventListener(Util::TouchClickEvent, bind(&DialogBase::onClickClose));
  }
}

void DialogBase::stopFadingDarkness() {
  terminate(_darkenAnim);
}

// Closing by hand.

void DialogBase::initCloseButton(const ButtonStyle& style, const std::string& label, double x, double y) {
  if (_closeButton) {
    _closeButton->removeFromParent();
    _closeButton->cleanup();
  }
  _closeButton = make<Button>(style, label, bind(&DialogBase::onClickClose), CloseButtonMargin,
                              TextStyles::RED_GAME, true);
  _closeButton->setX(x);
  _closeButton->setY(y);
}

void DialogBase::showCloseButton() {
  if (_closeButton) addChild(_closeButton);
}

void DialogBase::setClickToDismiss() {
  KestrinTarvo::GameStage->addEventListener(Util::TouchClickEvent, bind(&DialogBase::onClickClose));
}

void DialogBase::onClickClose(Event&) {
  close();
}

// Motions.

void DialogBase::moveIn(const Callback<>& onArrived) {
  dropIn(onArrived);
}

void DialogBase::moveOut(const Callback<>& onGone) {
  riseUp(onGone);
}

void DialogBase::slideIn(double fromY, double toY, double seconds, const Callback<>& onArrived,
                         const Easer& easer) {
  // Kept so that closing can cut the entrance short before the way out takes over y.
  _wayIn = GenericEaser::ease(self(this), seconds, easer, onArrived)->addProp("y", fromY, toY);
}

void DialogBase::dropIn(const Callback<>& onArrived, double seconds) {
  // The goal is the y the dialog has now, so a class must set its place before it is shown.
  slideIn(-AppBase::ScreenHeight, y(), seconds, onArrived);
}

void DialogBase::slideOut(double toY, double seconds, const Callback<>& onGone) {
  GenericEaser::ease(self(this), seconds, GenericEaser::ACCEL, onGone)->addProp("y", y(), toY);
}

void DialogBase::riseUp(const Callback<>& onGone) {
  // A short dip, then the exit: from y = 300 it sinks to 315 in 0.05 seconds and rises to -1000 in
  // 0.3. The second motion reads y when it starts, so it continues from the dip.
  const auto rise = [dialog = self(this), onGone] { dialog->slideOut(RiseTo, RiseSeconds, onGone); };
  GenericEaser::ease(self(this), SinkSeconds, GenericEaser::DEACCEL, rise)->addProp("y", y(), y() + SinkBy);
}
