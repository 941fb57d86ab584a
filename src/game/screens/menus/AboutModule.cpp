/*
 * Opens the about box from a sign in the menu, one at a time, and closes it when the module goes.
 */
#include "game/screens/menus/AboutModule.h"

#include "game/core/locale/LocalizedStrings.h"
#include "game/screens/menus/AboutDialog.h"
#include "game/screens/menus/MenuArt.h"

void AboutModule::setUp() {
  addArt("PauseOptionsAboutModule");
  MenuArt::write(*_art, "inst_ButtonText", L["ABOUT"]);
  MenuArt::makeButton(_art->find("inst_SignBtn"), bind(&AboutModule::openBox));
}

void AboutModule::cleanup() {
  // The copy outlasts forgetBox(), which empties _box during the close.
  if (const auto box = _box) box->close();
  UIModuleBase::cleanup();
}

void AboutModule::openBox() {
  if (!_box) _box = AboutDialog::showDialog(bind(&AboutModule::forgetBox));
}
