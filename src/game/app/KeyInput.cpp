#include "game/app/KeyInput.h"

#include "game/core/shell/KestrinTarvo.h"
#include "game/core/shell/OpenStack.h"
#include "game/hole/tutorial/TutorialDialog.h"
#include "game/kit/loading/RefreshingData.h"
#include "game/screens/menus/PauseMenu.h"
#include "game/screens/wheel/DailySpin.h"
#include "game/screens/wheel/DailySpinLoader.h"
#include "game/services/purchases/InAppPurchase.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"
#include "platform/services/Application.h"

void KeyInput::init() {
  static std::shared_ptr<KeyInput> input;
  input = make<KeyInput>();
  // Keys that nothing on the display took.
  EventDispatcher& root = *Platform::the().display->root();
  root.addEventListener("keyDown", input->bind(&KeyInput::onKeyDown));
  root.addEventListener("keyUp", input->bind(&KeyInput::onKeyUp));
  Platform::the().application->addEventListener("deactivate", input->bind(&KeyInput::releaseAll));
}

void KeyInput::onKeyDown(KeyEvent& event) {
  if (_held.insert(event.keyCode).second && event.keyCode == key::Back) onBackKey(event);
}

void KeyInput::onBackKey(KeyEvent& event) {
  // During a purchase the scene takes no taps, and its offer is all that tells the player why.
  const bool isPurchasing = InAppPurchase::isPurchasing();
  // A suspend opens the menu over any dialog, and a long one the spinner over both.
  const auto top = OpenStack::top();
  const bool areDialogsCovered =
      (top && top->kind() == OpenStack::Kind::Menu) || (PauseMenu::isVisible() && RefreshingData::isShown());
  bool handled = !isPurchasing && !areDialogsCovered && OpenStack::closeAll();
  // A purchase or a lesson keeps the menu from opening. A menu that is open over it can still be closed.
  if ((isPurchasing || TutorialDialog::tutorialDialogShowing()) && !PauseMenu::isVisible()) handled = true;
  if (!handled && PauseMenu::isVisible()) {
    if (!RefreshingData::isShown()) PauseMenu::close();  // or the hole would run where no tap reaches it
    handled = true;
  } else if (!handled && KestrinTarvo::isGameInProgress()) {
    PauseMenu::showPauseMenu();
    handled = true;
  } else if (!handled && DailySpinLoader::isAway()) {
    if (DailySpin::Instance) DailySpin::Instance->close();
    handled = true;
  }
  if (!handled) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}
