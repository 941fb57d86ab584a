#pragma once

#include "game/screens/menus/UIModuleBase.h"

class AboutDialog;

// The little sign in the corner of the options menu that opens the about box.
class AboutModule : public UIModuleBase {
 public:
  void setUp() override;
  void cleanup() override;

 private:
  void openBox();
  void forgetBox() { _box.reset(); }

  std::shared_ptr<AboutDialog> _box;
};
