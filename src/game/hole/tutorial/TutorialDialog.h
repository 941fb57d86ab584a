#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/Gate.h"
#include "platform/core/Callback.h"

class GenericDialogStage3D;
class VortElement;
class VortElementContainer;

// The message of a lesson. It darkens the board of the hole in play, lifts what it talks about above the
// darkening and shows a box that keeps clear of it. The hole goes on meanwhile, but only what is lifted can
// be tapped. One is open at a time: the next closes it.
//
//   TutorialDialog::show({.text = L["STORE_TUTORIAL"], .highlightThings = {board.Store}, .y = 450});
class TutorialDialog : public Object {
 public:
  using Elements = std::vector<std::shared_ptr<VortElement>>;
  struct Message {
    std::string title, text;
    Elements highlightThings;
    Elements closingThings;  // those of them on which a tap closes the message
    Elements keptInSight;    // cards that stay dark, and that the box shall not hide either
    // Empty: no button. A message that nothing else could close gets one all the same.
    std::string buttonKey = "OK";
    int y = 0;          // of the box, unless it would hide one of those cards there; 0: centred
    Callback<> onDone;  // some frames after the message has closed, unless the hole has ended
  };

  static void show(Message message);
  static const std::shared_ptr<TutorialDialog>& current();  // none while no message is open
  static bool tutorialDialogShowing() { return current() != nullptr; }
  static void closeCurrent();

  explicit TutorialDialog(Message message) : _message(std::move(message)) {}
  void setUp() override;
  void close();

  const Message& message() const { return _message; }

 private:
  void darkenAndLift();
  void openBox();
  void done();

  Message _message;
  std::shared_ptr<VortElement> _darken;
  std::shared_ptr<VortElementContainer> _highlightedThings;
  std::shared_ptr<GenericDialogStage3D> _dialogGpu;
  Gate::Hold _noToasts;  // they would hide what is lifted
};
