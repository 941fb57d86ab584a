#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/easing/GenericEaser.h"
#include "game/core/shell/OpenStack.h"
#include "game/kit/ui/ButtonStyle.h"
#include "renderer/elements/VortElementContainer.h"

class Button;
class VortRect;

// Base of the dialogs in the GPU scene. HoleDialogBase hangs one on a wooden panel, and PopUpDialog lets it
// pop up in its place. A message with a button, or a question with two, needs no class of its own:
// GenericDialog and Question. DialogBase runs a dialog's life, once:
//
//   show(onShow)     the dialog appears, is visible, and onShow is told;
//   close(onClose)   it leaves, is cleaned up, and onClose is told.
//
// A class supplies what the dialog shows. By itself it drops in from above and rises out again:
//
//   class Greeting : public DialogBase {
//     void initDialog() override {
//       setX(AppBase::ScreenWidth / 2.0);
//       setY(AppBase::ScreenHeight / 2.0);
//       addImage(Textures::Map->getTexture("panel_left"))->center();
//       initCloseButton(ButtonStyle::WhiteMed, L["CLOSE"], 0, 150);
//       showCloseButton();
//     }
//   };
//
//   make<Greeting>()->show();
//
// A dialog is on the stack of all that is open (OpenStack) from `make` until it begins to leave.
class DialogBase : public VortElementContainer, public OpenStack::Item {
 public:
  // darken: dims everything beneath while the dialog is shown. closeOpenDialogs: closes all dialogs that are
  // open; otherwise only those of the very same class.
  explicit DialogBase(bool darken = false, bool closeOpenDialogs = true);
  // Calls `initDialog`. A class that builds more afterwards overrides this and calls the base's first.
  void setUp() override;

  using DialogList = std::vector<std::shared_ptr<DialogBase>>;
  static DialogList openDialogs();  // the oldest first; without the panels before a hole
  // The latest of them, or none.
  static std::shared_ptr<DialogBase> currentDialog();
  static bool isActive();
  // The oldest open dialog of this class, or of one derived from it; or none.
  template <class Dialog>
  static std::shared_ptr<Dialog> findOpen() {
    for (const auto& dialog : openDialogs()) {
      if (auto found = std::dynamic_pointer_cast<Dialog>(dialog)) return found;
    }
    return nullptr;
  }
  template <class Dialog>
  static bool isActive() {
    return findOpen<Dialog>() != nullptr;
  }
  // Closes the current dialog. Without one nothing happens, and onClose is not called.
  static void closeCurrent(const Callback<>& onClose = nullptr);
  static void closeAll();

  void show(const Callback<>& onShow = nullptr);
  // A dialog may decline (`agreesToClose`): then nothing happens, and onClose is not told.
  void close(const Callback<>& onClose = nullptr);
  // Away at once, whatever the dialog is doing, and nobody is told: what it was for is over.
  void discard() override;
  // Told after the onClose of `close`, whoever closes the dialog.
  void callOnClose(const Callback<>& onClose);
  bool isClosing() const { return _closing; }

  OpenStack::Kind kind() const override { return OpenStack::Kind::Dialog; }
  void putAway() override { close(); }

  virtual void showCloseButton();
  virtual void setWidth(int /*width*/) {}
  virtual void setHeight(int /*height*/) {}

  // The next tap anywhere in the scene closes the dialog.
  void setClickToDismiss();

 protected:
  // What a class supplies.
  virtual void initDialog();  // the content; the base's makes the red X
  virtual void onVisible() {}
  virtual void onLeaving() {}    // ends what goes on in the dialog
  virtual void cleanup();        // frees what the class built or registered, then calls the base's
  virtual void onGotFocus() {}   // the dialog above has gone
  virtual void onLostFocus() {}  // a dialog was shown above
  virtual void onClickClose(Event& tap);

  virtual void addToScene();  // with the darkness beneath

  // The two motions. Each calls its callback at its end.
  virtual void moveIn(const Callback<>& onArrived);
  virtual void moveOut(const Callback<>& onGone);

  // To put off the way in or out until `goOn` is called. Meanwhile a closing dialog takes no taps.
  virtual void beforeShow(const Callback<>& goOn) { goOn(); }
  virtual void beforeClose(const Callback<>& goOn) { goOn(); }
  virtual bool agreesToClose() { return true; }

  // For `moveIn`: along y, until the dialog arrives or closes.
  void slideIn(double fromY, double toY, double seconds, const Callback<>& onArrived,
               const Easer& easer = GenericEaser::BOUNCE);
  void dropIn(const Callback<>& onArrived, double seconds = 0.5);  // from above the screen
  // For `moveOut`.
  void slideOut(double toY, double seconds, const Callback<>& onGone);
  void riseUp(const Callback<>& onGone);

  // Tells the callers of `close` before their time.
  void tellClosed();

  // Replaces the close button. It is placed, and added by `showCloseButton`.
  void initCloseButton(const ButtonStyle& style = ButtonStyle::RedX, const std::string& label = "",
                       double x = 0, double y = 0);

  std::shared_ptr<VortRect> _darken;
  std::shared_ptr<Button> _closeButton;
  bool _showing = false;  // from `show` until it begins to leave
  bool _closing = false;  // from `close`

 private:
  using Callbacks = std::vector<Callback<>>;

  void closeOthers();
  void leaveStack();
  void appear();
  void startMoving();
  void arrive();
  void startLeaving();
  void end();
  void takeFocus();
  void stopFadingDarkness();

  bool _wantsDarkness;
  bool _closesOpenDialogs;
  bool _isVisible = false, _isLeaving = false, _hasEnded = false;
  Callbacks _onShow, _onClose;
  std::weak_ptr<GenericEaser> _wayIn, _darkenAnim;
};
