#pragma once

#include <string>

#include "game/screens/menus/UIModuleBase.h"

// The lower sign of the pause menu: back to the map, the hole anew, or on with it. It takes one tap.
class PauseFooterNavModule : public UIModuleBase {
 public:
  void setUp() override;

 private:
  void addWay(const std::string& button, std::string_view label, const Callback<>& onPressed);
  void takeNoMoreTaps() { mouseChildren = false; }

  void onBackToMap();
  void onRestart();
  void onResume();
};
