#pragma once

#include "game/screens/menus/UIModuleBase.h"

// The upper sign of the options menu: its title and the button that closes it. The player's account is still
// to come.
class OptionsLoginModule : public UIModuleBase {
 public:
  void setUp() override;
};
