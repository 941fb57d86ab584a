/*
 * Builds a veil over the whole display with a form panel on it, and hangs both into the display's
 * root. Mouse events stop at the scene, while keys are caught at the root by a listener with a
 * very high priority. `close` undoes this and then reports by timer, so the caller's code has
 * returned before the game hears of it.
 */
#include "platform/standin/ServiceScene.h"

#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/display/Display.h"
#include "platform/display/Shape.h"
#include "platform/services/Application.h"

namespace {

constexpr int BeforeTheGame = 100000;  // a listener's priority

Rect wholeDisplay() {
  const Display& display = *Platform::the().display;
  return {0, 0, static_cast<double>(display.width()), static_cast<double>(display.height())};
}

void keepFromGame(Event& event) {
  event.stopPropagation();
}

}  // namespace

std::shared_ptr<ServiceScene> ServiceScene::open(Form form, const FormPanel::Handler& onButton) {
  const auto scene = make<ServiceScene>();
  scene->name = "serviceScene";
  scene->_onButton = onButton;
  const auto veil = make<Shape>();
  veil->rectangle(wholeDisplay(), {.color = 0x101826, .alpha = 0.72});
  scene->addChild(veil);
  for (const char* type : {"mouseDown", "mouseUp", "click", "mouseWheel"})
    scene->addEventListener(type, &keepFromGame);

  DisplayContainer& root = *Platform::the().display->root();
  root.addEventListener("keyDown", scene->bind(&ServiceScene::onKey), {.priority = BeforeTheGame});
  root.addChild(scene);
  scene->show(std::move(form));
  // A scene that is closed before this timer fires must not take the focus any more.
  Timer::once(0, [scene] {
    if (scene->onStage()) Platform::the().application->loseFocus();
  });
  return scene;
}

void ServiceScene::show(Form form) {
  form.smallPrint = "This is a stand-in. Nothing leaves this machine.";
  if (_panel) _panel->removeFromParent();
  _panel = make<FormPanel>(std::move(form), _onButton);
  _panel->centerIn(wholeDisplay());
  addChild(_panel);
}

void ServiceScene::close(const Callback<>& report) {
  if (!onStage()) return;
  // The owner and the display may both let go of the scene below, while this method still uses it.
  const auto keepAlive = shared_from_this();
  root()->removeEventListener("keyDown", bind(&ServiceScene::onKey));
  removeFromParent();
  removeChildren();
  _panel = nullptr;
  _onButton = nullptr;
  Timer::once(0, report);
  Timer::once(0, [] { Platform::the().application->gainFocus(); });
}

void ServiceScene::onKey(KeyEvent& event) {
  event.stopImmediatePropagation();
  if (event.keyCode != key::Back) return;
  event.preventDefault();
  // A copy is called, because the handler may call `close`, which empties `_onButton` in the
  // middle of the call.
  FormPanel::Handler{_onButton}(Cancel, {});
}
