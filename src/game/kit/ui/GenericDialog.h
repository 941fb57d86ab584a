#pragma once

#include <limits>
#include <memory>
#include <string>
#include <string_view>

#include "game/core/shell/OpenStack.h"
#include "platform/core/Event.h"
#include "platform/display/DisplayContainer.h"

class Clip;
class Dimmer;
class GenericDialogStage3D;
class TextField;

// A message box, of whatever make.
class MessageBox : public OpenStack::Item {
 public:
  virtual void close() = 0;

  OpenStack::Kind kind() const override { return OpenStack::Kind::MessageBox; }
  void putAway() override { close(); }
};

// The picture of a message box: a node, or a text that names one. "http..." is the address of a picture file,
// "Textures.MiscGame.pail" a picture of a sheet, any other text one of the symbols allowed there.
struct DialogImage {
  DialogImage(std::nullptr_t = nullptr) {}
  template <class Node>
  DialogImage(std::shared_ptr<Node> node) : node(std::move(node)) {}
  DialogImage(std::string source) : source(std::move(source)) {}
  DialogImage(const char* source) : source(source) {}

  std::shared_ptr<DisplayObject> node;
  std::string source;
};

// What a message box may have beside its texts.
struct DialogOptions {
  Callback<> onClose;  // runs once, when the box closes for whatever reason; its object is held weakly
  int buttonStyle = 0;
  std::string buttonText;  // empty: "OK"
  DialogImage image;
  int imageX = 0, imageY = 0;  // in the box, x from its middle
  int width = 0, height = 0;   // 0: as needed
  bool useDimmer = true;       // for `showDialog`: what lies behind is darkened and takes no taps
};

// The game's message box, above everything else:
//
//   GenericDialog::showDialog("", L["COURSE_LOAD_ERROR"], {.onClose = &loadAgain});
//
// One is open at a time: the next closes it. The text may hold line breaks and font colours.
class GenericDialog : public DisplayContainer, public MessageBox {
 public:
  static constexpr double BUTTON_TURN = -3;  // degrees

  // In place of the OK button (0, and any other number): a tap anywhere closes the box, or nothing does.
  static constexpr int BUTTON_STYLE_BG = 1048574;
  static constexpr int BUTTON_STYLE_NONE = 65535;
  // Leaves room for a button that somebody else adds.
  static constexpr int BUTTON_STYLE_ROOM = std::numeric_limits<int>::min();

  static std::shared_ptr<GenericDialog> showDialog(std::string_view title, std::string_view text,
                                                   DialogOptions options = {});
  // The same box in the GPU scene, with a button if it has a text; the closure is what the button does. It
  // takes taps once it has come in. y 0: centred.
  static std::shared_ptr<GenericDialogStage3D> showDialogStage3D(std::string_view title,
                                                                 std::string_view text,
                                                                 const Listener& closure = {},
                                                                 std::string_view buttonText = {}, int y = 0);
  static std::shared_ptr<MessageBox> openDialog();  // the one that the next one closes, or none
  static void closeOpenDialog();

  // A box that is not shown yet, for classes with a show of their own.
  GenericDialog(std::string_view title, std::string_view text, DialogOptions options = {});
  void setUp() override;

  void close() override;

  // A tap anywhere on the screen closes the box.
  void addClickToDismiss();
  // Puts the middle of a box of the overlay in the middle of the screen.
  static void center(DisplayObject& box);
  // Where the middle of a box's button lies, in its coordinates.
  Point buttonPlace() const;

 protected:
  std::shared_ptr<Dimmer> _myDimmer;
  Callback<> _onClose;
  std::shared_ptr<DisplayObject> _background;
  std::shared_ptr<DisplayContainer> _closeButton;
  std::shared_ptr<DisplayObject> _clickToDismiss;

 private:
  struct Contents {
    std::string title, text;
    DialogOptions options;
  };
  void build(const Contents& contents);
  double addImage(const DialogOptions& options);  // answers the height it needs
  void addCloseButton(std::string_view text);
  void onTapOutside();
  void onTapButton();

  std::unique_ptr<Contents> _contents;  // until set up
  std::shared_ptr<Clip> _art;
  std::shared_ptr<TextField> _text;
};
