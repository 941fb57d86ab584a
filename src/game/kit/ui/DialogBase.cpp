#include "game/kit/ui/DialogBase.h"

#include <algorithm>
#include <typeinfo>

#include "framework/AppBase.h"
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

// Dialogs belong to the display tree and to whoever made them.
std::vector<std::weak_ptr<DialogBase>>& stack() {
  static std::vector<std::weak_ptr<DialogBase>> stack;
  return stack;
}

void terminate(std::weak_ptr<GenericEaser>& motion) {
  if (const auto running = motion.lock()) running->terminate();
  motion.reset();
}

}  // namespace

// The stack.

DialogBase::DialogList DialogBase::openDialogs() {
  std::erase_if(stack(), [](const auto& dialog) { return dialog.expired(); });
  DialogList dialogs;
  for (const auto& dialog : stack()) dialogs.push_back(dialog.lock());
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
    const DialogList left = openDialogs();
    const bool isOpen = std::find(left.begin(), left.end(), *dialog) != left.end();
    if (isOpen && !(*dialog)->isClosing()) (*dialog)->close();
  }
  stack().clear();
}

void DialogBase::closeOthers() {
  if (_closesOpenDialogs) return closeAll();
  const DialogList dialogs = openDialogs();
  for (auto dialog = dialogs.rbegin(); dialog != dialogs.rend(); ++dialog) {
    const DialogBase& other = **dialog;
    if (typeid(other) == typeid(*this)) (*dialog)->close();
  }
}

void DialogBase::removeFromOpenDialogList() {
  const DialogList dialogs = openDialogs();
  const auto place = std::find(dialogs.begin(), dialogs.end(), self(this));
  if (place == dialogs.end()) return;
  const bool wasOnTop = place + 1 == dialogs.end();
  stack().erase(stack().begin() + (place - dialogs.begin()));
  if (!wasOnTop) return;
  if (const auto below = currentDialog()) below->onGotFocus();
}

// Life of a dialog.

DialogBase::DialogBase(bool darken, bool closeOpenDialogs)
    : _wantsDarkness(darken), _closesOpenDialogs(closeOpenDialogs) {}

void DialogBase::setUp() {
  closeOthers();
  if (_wantsDarkness) _darken = makeScreenCover(0x000000, 0);
  stack().push_back(self(this));
  initDialog();
}

void DialogBase::initDialog() {
  initCloseButton(ButtonStyle::RedX, "", AppBase::ScreenWidth / 2, 0);
}

void DialogBase::show(const Callback<>&) {
  if (_showing) return;
  const auto layer = KestrinTarvo::GameStage->getLayerBase();
  stopFadingDarkness();
  if (_darken) {
    layer->addChild(_darken);
    if (!_darken->visible || _darken->alpha() != Darkness) {
      _darken->visible = true;
      _darkenAnim = GenericEaser::fadeIn(_darken, DarkenSeconds, Darkness);
    }
  }
  layer->addChild(self(this));
  visible = true;
  _showing = true;

  const DialogList dialogs = openDialogs();
  if (dialogs.size() >= 2 && dialogs.back().get() == this) dialogs[dialogs.size() - 2]->onLostFocus();
}

void DialogBase::close(const Callback<>&) {
  _showing = false;
  _closing = true;
  interactive = false;
  stopFadingDarkness();
  if (_darken && _darken->onStage()) {
    _darkenAnim = GenericEaser::fadeOut(_darken, LightenSeconds, nullptr, true);
  }
  terminate(_showEaser);
  removeFromOpenDialogList();
}

void DialogBase::cleanup() {
  const auto keepAlive = shared_from_this();
  stopFadingDarkness();
  if (_darken) _darken->removeFromParent();
  _darken.reset();
  removeChildren();
  removeFromParent();
  cleanupCloseButton();
  if (KestrinTarvo::GameStage) {
    KestrinTarvo::GameStage->removeEventListener(Util::TouchClickEvent, bind(&DialogBase::onClickClose));
  }
}

void DialogBase::stopFadingDarkness() {
  terminate(_darkenAnim);
}

// Closing by hand.

void DialogBase::initCloseButton(const ButtonStyle& style, const std::string& label, double x, double y) {
  if (_closeButton) _closeButton->removeFromParent();
  cleanupCloseButton();
  _closeButton = make<Button>(style, label, bind(&DialogBase::onClickClose), CloseButtonMargin,
                              TextStyles::RED_GAME, true);
  _closeButton->setX(x);
  _closeButton->setY(y);
}

void DialogBase::cleanupCloseButton() {
  if (_closeButton) _closeButton->cleanup();
  _closeButton.reset();
}

void DialogBase::showCloseButton() {
  if (_closeButton) addChild(_closeButton);
}

void DialogBase::setClickToDismiss() {
  KestrinTarvo::GameStage->addEventListener(Util::TouchClickEvent, bind(&DialogBase::onClickClose));
}

void DialogBase::onClickClose(Event& tap) {
  interactive = false;
  close();
  if (tap.currentTarget) {
    tap.currentTarget->removeEventListener(Util::TouchClickEvent, bind(&DialogBase::onClickClose));
  }
}

// Motions. They belong to the screen and not to the hole: a dialog that closes as a hole ends still leaves.

void DialogBase::dropIn(const Easer& easer, double timeSeconds, const Callback<>& onDone) {
  if (!_showEaser.expired()) return;
  const auto landed = [dialog = self(this), onDone] {
    dialog->_showEaser.reset();
    onDone();
  };
  _showEaser = GenericEaser::ease(self(this), timeSeconds, easer ? easer : GenericEaser::BOUNCE, landed)
                   ->addProp("y", -AppBase::ScreenHeight, y());
}

void DialogBase::riseUp(const Callback<>& onDone) {
  const auto rise = [dialog = self(this), onDone] {
    GenericEaser::ease(dialog, RiseSeconds, GenericEaser::ACCEL, onDone)->addProp("y", dialog->y(), RiseTo);
  };
  GenericEaser::ease(self(this), SinkSeconds, GenericEaser::DEACCEL, rise)->addProp("y", y(), y() + SinkBy);
}
