#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/easing/GenericEaser.h"
#include "game/kit/ui/ButtonStyle.h"
#include "renderer/elements/VortElementContainer.h"

class Button;
class VortRect;

// Base of the dialogs in the GPU scene. All open dialogs form one stack: a dialog is on it from `make` to
// `close`. The base frames a dialog; what it shows and how it comes and goes is the derived class's:
//
//   void initDialog()        builds the content. The base's makes the red X.
//   void show(onShow)        the base's, then a motion (mostly dropIn); at its end onVisible and onShow.
//   void close(onClose)      the base's, then a motion (mostly riseUp); at its end cleanup and onClose.
//   void cleanup()           frees what the class built, then the base's.
//
// The base calls neither onShow nor onClose. A class that builds more after the base has been set up
// overrides `setUp` and calls the base's first.
class DialogBase : public VortElementContainer {
 public:
  // darken: dims everything beneath while the dialog is shown. closeOpenDialogs: closes all dialogs that are
  // open; otherwise only those of the very same class.
  explicit DialogBase(bool darken = false, bool closeOpenDialogs = true);
  void setUp() override;

  using DialogList = std::vector<std::shared_ptr<DialogBase>>;
  static DialogList openDialogs();  // the oldest first
  // The top of the stack, or none.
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

  virtual void showCloseButton();
  virtual void setWidth(int /*width*/) {}
  virtual void setHeight(int /*height*/) {}
  virtual void show(const Callback<>& onShow = nullptr);
  virtual void close(const Callback<>& onClose = nullptr);
  virtual bool isClosing() const { return _closing; }

  // The next tap anywhere in the scene closes the dialog.
  void setClickToDismiss();
  // Falls in from above the screen to where the dialog stands.
  void dropIn(const Easer& easer = nullptr, double timeSeconds = 0.5, const Callback<>& onDone = nullptr);
  void riseUp(const Callback<>& onDone = nullptr);
  // Leaves the stack without closing.
  void removeFromOpenDialogList();

 protected:
  virtual void initDialog();
  // Replaces the close button. It is placed, and added by `showCloseButton`.
  void initCloseButton(const ButtonStyle& style = ButtonStyle::RedX, const std::string& label = "",
                       double x = 0, double y = 0);
  void cleanupCloseButton();

  virtual void onVisible() {}
  virtual void onClickClose(Event& tap);
  virtual void cleanup();
  virtual void onGotFocus() {}   // the dialog above has gone
  virtual void onLostFocus() {}  // a dialog was shown above

  double _dialogY = 0;  // where a derived class's entry motion ends
  std::shared_ptr<VortRect> _darken;
  std::shared_ptr<Button> _closeButton;
  bool _closing = false;
  bool _showing = false;
  std::weak_ptr<GenericEaser> _showEaser;  // while dropping in

 private:
  void closeOthers();
  void stopFadingDarkness();

  bool _wantsDarkness;
  bool _closesOpenDialogs;
  std::weak_ptr<GenericEaser> _darkenAnim;
};
