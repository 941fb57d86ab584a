#pragma once

#include <memory>

#include "platform/web/FormPanel.h"

// A screen of an outside service, played by a stand-in, which it says. It lies above everything and takes all
// input, and the game's display is deactivated for as long. The back key presses the button "cancel".
//
//   _scene = ServiceScene::open({.title = "Shop", .buttons = {{"buy", "Buy"}, {"cancel", "Cancel"}}},
//   onButton);
//   ...
//   _scene->close([] { /* tell the game */ });
class ServiceScene : public DisplayContainer {
 public:
  static constexpr const char* Cancel = "cancel";

  // The display keeps the scene, and the scene its handler, until it closes.
  static std::shared_ptr<ServiceScene> open(Form form, const FormPanel::Handler& onButton);
  void show(Form form);  // in place of the last one
  // The closing report reaches the game before its display is activated again.
  void close(const Callback<>& report);

 private:
  void onKey(KeyEvent& event);

  FormPanel::Handler _onButton;
  std::shared_ptr<FormPanel> _panel;
};
