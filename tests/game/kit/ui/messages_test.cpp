/*
 * Checks the message boxes and the dimmer that lies beneath them. The tests count the children of
 * `ModalOverlay`, measure the boxes and tap at places turned from a button's own coordinates into
 * those of the screen. One `GenericDialog` is open at a time, so showing the next closes the one
 * before and runs its callback, which may itself show another. The fixture closes what is left
 * open and ends the capture of debug output.
 */
#include "UiTest.h"
#include "framework/res/ResLoader.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/kit/ui/Dimmer.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/kit/ui/GenericDialog2.h"
#include "game/kit/ui/GenericDialogStage3D.h"
#include "platform/core/DebugOutput.h"
#include "platform/display/Input.h"
#include "platform/display/Shape.h"

namespace {

class Messages : public UiTest {
 protected:
  ~Messages() override {
    GenericDialog::closeOpenDialog();
    // `GrowWithTheirContent` installs a listener that refers to a local variable, so it must not
    // outlast the test.
    captureDebugOutput({});
  }
  static int boxesShown() {
    int boxes = 0;
    // Looks at direct children and their class, so dimmers do not count.
    for (const auto& node : KestrinTarvo::ModalOverlay->children())
      boxes += dynamic_cast<GenericDialog*>(node.get()) != nullptr;
    return boxes;
  }
  static double heightOf(const std::shared_ptr<DisplayObject>& box) { return box->localBounds().height; }
};

TEST_F(Messages, StandOneAtATime) {
  std::string order;
  // The callback runs when "B" is shown. It finds 0 boxes and no open dialog, hence "a0": the old
  // box is gone before its callback, and the new one is not there yet.
  const auto first = GenericDialog::showDialog("A", "first", {.onClose = [&] {
                                                 order += "a" + std::to_string(boxesShown());
                                                 EXPECT_EQ(GenericDialog::openDialog(), nullptr);
                                               }});
  EXPECT_EQ(GenericDialog::openDialog(), first);
  GenericDialog::showDialog("B", "second", {.onClose = [&] {
                              order += "b";
                              // Opens a box from within the closing of another; "C" must survive
                              // the call that closed "B".
                              GenericDialog::showDialog("C", "third");
                            }});
  EXPECT_EQ(order, "a0");
  // The box is closed already, and its callback must not add a second "a0".
  first->close();
  GenericDialog::closeOpenDialog();
  EXPECT_EQ(order, "a0b");
  EXPECT_EQ(boxesShown(), 1);

  // Off the stack, the box no longer counts as the open one, so "D" does not close it and two
  // stand together.
  OpenStack::remove(*GenericDialog::openDialog());  // this one may stay
  GenericDialog::showDialog("D", "fourth");
  EXPECT_EQ(boxesShown(), 2);
}

TEST_F(Messages, CloseByTheirButtonAlsoInAPause) {
  int closed = 0;
  const auto box = GenericDialog::showDialog("Title", "text", {.onClose = [&] { ++closed; }});
  // The box has to answer taps and run its closing delay although game time stands still.
  TimeMan::pause();
  const Point button = box->localToGlobal(box->buttonPlace());
  // Same column as the button but far above it: this tap neither closes the box nor makes a sound,
  // as the count of one below shows.
  tap(button.x, 20);
  seconds(0.3);
  EXPECT_EQ(closed, 0);
  tap(button.x, button.y);
  EXPECT_EQ(sound->plays.size(), 1u);
  EXPECT_EQ(closed, 0);
  seconds(0.3);
  EXPECT_EQ(closed, 1);
  // The dimmer has to go together with the box.
  EXPECT_EQ(KestrinTarvo::ModalOverlay->numChildren(), 0);
}

TEST_F(Messages, TellNobodyWhoHasGone) {
  struct Screen : Object {
    void comeBack() { ADD_FAILURE() << "a screen that has gone comes back"; }
  };
  auto screen = make<Screen>();
  const auto box = GenericDialog::showDialog("Title", "text", {.onClose = screen->bind(&Screen::comeBack)});
  // Drops the reference to the bound object before the box closes; the callback must then do
  // nothing instead of reaching into a destroyed screen.
  screen.reset();
  box->close();
}

TEST_F(Messages, OfAnUnknownStyleGetAButton) {
  // Without a button to fall back on, a box of such a style could not be closed by the player. The
  // tap at `buttonPlace` proves that one is there and works.
  for (const int style : {-1, 999, GenericDialog::BUTTON_STYLE_ROOM}) {
    const auto box = GenericDialog::showDialog("Title", "text", {.buttonStyle = style});
    const Point button = box->localToGlobal(box->buttonPlace());
    tap(button.x, button.y);
    seconds(0.3);
    EXPECT_EQ(boxesShown(), 0) << style;
  }
}

TEST_F(Messages, CloseByATapAnywhereOrNotAtAll) {
  // One tap near the upper edge of the screen and one in its middle: both close the box at once,
  // without the delay a button has, and each makes a sound.
  for (const double y : {5.0, 384.0}) {
    GenericDialog::showDialog("Title", "text", {.buttonStyle = GenericDialog::BUTTON_STYLE_BG});
    tap(512, y);
    EXPECT_EQ(boxesShown(), 0);
  }
  EXPECT_EQ(sound->plays.size(), 2u);
  GenericDialog::showDialog("Title", "text", {.buttonStyle = GenericDialog::BUTTON_STYLE_NONE});
  tap(512, 384);
  seconds(0.3);
  EXPECT_EQ(boxesShown(), 1);
  EXPECT_EQ(KestrinTarvo::ModalOverlay->numChildren(), 2);  // with what darkens the scene
  // Closes the box before it together with its dimmer and brings none of its own, so one child is
  // left.
  GenericDialog::showDialog("Title", "text", {.useDimmer = false});
  EXPECT_EQ(KestrinTarvo::ModalOverlay->numChildren(), 1);
}

TEST_F(Messages, GrowWithTheirContent) {
  std::vector<std::string> log;
  captureDebugOutput([&](std::string_view line) { log.emplace_back(line); });
  // Shows a box and measures it straight away, so the height must not depend on anything that
  // arrives later. Showing it also closes the box measured before.
  const auto height = [](std::string_view title, const DialogImage& image = {}, int wanted = 0) {
    return heightOf(GenericDialog::showDialog(
        title, "text", {.buttonStyle = GenericDialog::BUTTON_STYLE_NONE, .image = image, .height = wanted}));
  };
  const auto picture = make<Shape>();
  picture->rectangle({0, 0, 50, 300}, {});
  const double plain = height("Title");
  // An empty title takes no room: the box is 40 lower.
  EXPECT_NEAR(height(""), plain - 40, 1);
  EXPECT_GT(height("Title", picture), plain + 100);
  EXPECT_NEAR(height("Title", nullptr, 500), 500, 1);

  // Puts the picture in the cache under its address, so that the box can grow in the same call.
  ResLoader::cacheResource("https://news.test/tall.png", std::make_shared<Bitmap>(50, 300));
  EXPECT_GT(height("Title", "https://news.test/tall.png"), plain + 100);  // fetched before: there at once

  // Servers may name pictures, but not any symbol.
  EXPECT_GT(height("Title", "link_bramwick_happy"), plain);
  log.clear();
  for (const char* const name : {"link_ButtonArray", "Textures.GameStage.x", "Textures"}) {
    // A refused name leaves the box exactly as high as without a picture and writes a line that
    // names it.
    EXPECT_EQ(height("Title", name), plain);
    ASSERT_FALSE(log.empty());
    EXPECT_TRUE(log.back().starts_with("error getting image " + std::string(name)));
  }
}

TEST_F(Messages, OfTheSceneComeInAndFlyOut) {
  int pressed = 0;
  const auto box = GenericDialog::showDialogStage3D(
      "Lesson", "text", [&] { ++pressed; }, "Got it");
  EXPECT_FALSE(box->visible);
  // The box comes in by stages: hidden at first, visible but deaf to input after 0.25 s, and ready
  // at full scale by 0.65 s.
  seconds(0.25);
  EXPECT_TRUE(box->visible);
  EXPECT_FALSE(box->interactive);
  seconds(0.4);
  EXPECT_TRUE(box->interactive);
  EXPECT_EQ(box->scaleX(), 1);
  const Point button = box->getChildAt(1)->localToGlobal({90, 30});
  tap(button.x, button.y);
  seconds(0.3);
  EXPECT_EQ(pressed, 1);

  box->close();
  // The end of the hole must not stop the box on its way out.
  endHole();
  seconds(0.4);
  EXPECT_EQ(box->parent(), nullptr);
  // A repeated cleanup has to be harmless and must not press the button again.
  box->cleanup();
  EXPECT_EQ(pressed, 1);

  const auto early = GenericDialog::showDialogStage3D("Lesson", "text");
  // Taken away before its entry begins, the box must not turn visible later.
  early->removeFromParent();
  seconds(0.3);
  EXPECT_FALSE(early->visible);
}

TEST_F(Messages, WithSeveralButtonsTellWhichOne) {
  std::vector<EventDispatcher*> tapped;
  const auto note = [&](Event& event) { tapped.push_back(event.currentTarget); };
  const auto yes = GenericDialog2::buildButton("Yes", note), no = GenericDialog2::buildButton("No", note);
  const auto box = make<GenericDialog2>("Question", "text", GenericDialog2::Buttons{yes, no});
  EXPECT_NEAR(no->x() - yes->x(), yes->width() + 10, 0.01);
  // The row of buttons with its gap of 10 is centred on x = 20. With two buttons 160 wide, "Yes"
  // would start at 20 - 165 = -145 and "No" at 25, ending at 185.
  EXPECT_NEAR(yes->x(), 20 - (yes->width() + no->width() + 10) / 2, 0.01);
  box->show();
  // Tapped against the order of the row, so that the log can match only if the buttons are told
  // apart. The first tap must leave the box open for the second.
  for (const auto& button : {no, yes}) {
    const Point middle = button->localToGlobal({80, 30});
    tap(middle.x, middle.y);
  }
  EXPECT_THAT(tapped, testing::ElementsAre(no.get(), yes.get()));
  box->close();
  EXPECT_EQ(KestrinTarvo::ModalOverlay->numChildren(), 0);
}

TEST_F(Messages, KeepInputFromWhatTheyDim) {
  std::vector<std::string> heard;
  for (const char* const type : {"mouseDown", "mouseMove", "mouseWheel", "mouseUp"}) {
    // The listeners sit on the parent of the dimmer, so they hear what the dimmer lets through.
    KestrinTarvo::ModalOverlay->addEventListener(
        type, Listener([&](Event& event) { heard.push_back(event.type); }));
  }
  const auto wave = [&] {
    heard.clear();
    tap(5, 5);
    display->pointerMove(8, 8);
    display->pointerWheel(8, 8, 1);
    return heard;
  };
  int taps = 0;
  const auto plain = Dimmer::addDimmer();
  EXPECT_THAT(wave(), testing::ElementsAre());
  plain->clear();
  const auto tappable = Dimmer::addDimmer([&] { ++taps; });
  // A dimmer with a callback lets the press through and still holds back the other three kinds.
  EXPECT_THAT(wave(), testing::ElementsAre("mouseDown"));
  EXPECT_EQ(taps, 1);
  tappable->removeFromParent();
  KestrinTarvo::ModalOverlay->addChild(tappable);  // it has given up its listeners
  wave();
  EXPECT_EQ(taps, 1);
}

}  // namespace
