#include "game/screens/menus/OptionsLoginModule.h"

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/screens/menus/MenuArt.h"
#include "game/screens/menus/PauseMenu.h"

void OptionsLoginModule::setUp() {
  addArt("PauseOptionsOptionsLoginModule");
  Util::setMaskText(_art->findAs<DisplayContainer>("TitleClip"), L["OPTIONS"]);
  MenuArt::makeButton(_art->find("CloseButton"), &PauseMenu::close);
}
