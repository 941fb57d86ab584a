/*
 * Creates a module's art at the wanted frame, keeps it in _art and adds it as a child.
 */
#include "game/screens/menus/UIModuleBase.h"

#include "game/screens/menus/MenuArt.h"

void UIModuleBase::addArt(std::string_view symbol, int frame) {
  _art = MenuArt::create(symbol, frame);
  addChild(_art);
}
