/*
 * Opens message boxes of several kinds from one table of names and functions. setUp() makes a
 * button for each entry and moments() calls the same functions in turn, so a new entry appears
 * both on the page and in the pictures. The GenericDialog boxes are closed through their class,
 * while the GenericDialog2 box is reached through a pointer shared by the functions here.
 */
#include "MessagesPage.h"

#include "game/core/locale/LocalizedStrings.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/kit/ui/GenericDialog2.h"
#include "game/kit/ui/GenericDialogStage3D.h"

namespace {

// Holds a coloured word and a paragraph break, to show markup as well as length.
constexpr const char* LongText =
    "The greenkeeper has found <font color='#B01010'>fourteen</font> balls in the pond, two in the clubhouse "
    "soup and "
    "one in his hat.<br><br>Tomorrow's round starts an hour later, so that the frogs can move out in peace.";

void showPlain() {
  // These texts come from the table of the locale, which Gallery::onReady() loads before it asks
  // for the textures and so before the first page.
  GenericDialog::showDialog(L["CONNECTION_DISRUPTED_TITLE"], L["NO_INTERNET"]);
}
void showShort() {
  GenericDialog::showDialog("Hole in one", "Well hit!");
}
void showLong() {
  GenericDialog::showDialog("News from the course", LongText);
}
void showUntitled() {
  GenericDialog::showDialog("", "No title, no button: tap anywhere.",
                            {.buttonStyle = GenericDialog::BUTTON_STYLE_BG});
}
void showPicture() {
  GenericDialog::showDialog("A visitor", "He has come for the trophy.",
                            {.buttonText = "Hello!", .image = "link_bramwick_happy", .imageY = 80});
}
void showSized() {
  GenericDialog::showDialog("Wide", "As wide and as high as somebody asked for.",
                            {.width = 800, .height = 420});
}
// Weak, so that this pointer doesn't keep a closed box alive. Once the box is gone, lock() gives
// null and closeQuestion() does nothing.
std::weak_ptr<GenericDialog2> question;
void closeQuestion() {
  if (const auto box = question.lock()) box->close();
}
void showQuestion() {
  // Clears away an earlier question and an open GenericDialog, which are closed by separate calls.
  closeQuestion();
  GenericDialog::closeOpenDialog();
  const auto box =
      make<GenericDialog2>("Download", "A new course is on its way. Wait for it?",
                           GenericDialog2::Buttons{GenericDialog2::buildButton("Yes", &closeQuestion),
                                                   GenericDialog2::buildButton("No", &closeQuestion)});
  box->show();
  // Both buttons call closeQuestion(), which finds the box through this pointer; without the line
  // they would do nothing to it.
  question = box;
}
void showInScene() {
  closeQuestion();
  // The listener closes the box when it is called, and the last argument labels the button.
  GenericDialog::showDialogStage3D("Lesson one",
                                   "Tap a card that is one higher or one lower than the one on the pile.",
                                   Listener([] { GenericDialog::closeOpenDialog(); }), "Got it");
}

// The name is the label of the button and also ends the name of the picture, as in
// "message-plain".
struct Message {
  const char* name;
  void (*show)();
};
constexpr Message Messages[] = {{"plain", &showPlain},       {"short", &showShort},     {"long", &showLong},
                                {"untitled", &showUntitled}, {"picture", &showPicture}, {"sized", &showSized},
                                {"question", &showQuestion}, {"scene", &showInScene}};

}  // namespace

void MessagesPage::setUp() {
  double y = 60;
  for (const Message& message : Messages) {
    const auto button = addChild(make<Button>(ButtonStyle::WhiteMed, message.name, Listener(message.show)));
    button->setX(80 + button->offsetX());
    button->setY(y);
    // The eighth button stands at 60 + 7 * 88 = 676, so there is little room below for more.
    y += 88;
  }
}

std::vector<Page::Moment> MessagesPage::moments() {
  std::vector<Moment> all;
  double seconds = 0.2;
  for (const Message& message : Messages) {
    // A message has one second: "plain" opens at 0.2 s and is pictured at 1.0 s, then "short"
    // opens at 1.2 s.
    all.push_back({seconds, message.show, {}});
    all.push_back({seconds + 0.8, {}, std::string("message-") + message.name});
    seconds += 1;
  }
  all.push_back({seconds, &closeQuestion, {}});
  return all;
}
