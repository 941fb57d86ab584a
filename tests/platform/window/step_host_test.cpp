/*
 * Steps a host by hand and compares the picture it leaves with expected pixels, or with the
 * display tree drawn directly. A test makes its StepHost first, because display and GPU are then
 * taken from Platform::the(). It changes the tree, calls step() and reads picture(). Hosts made
 * with Picture::Recorded serve the tests about the order of events and the count of GPU calls.
 */
#include <gmock/gmock.h>

#include "platform/core/Timer.h"
#include "platform/data/ScriptedHttpClient.h"
#include "platform/display/Display.h"
#include "platform/display/Picture.h"
#include "platform/display/Shape.h"
#include "platform/gpu/GlWindow.h"
#include "platform/services/Application.h"
#include "platform/window/StepHost.h"

namespace {

constexpr std::uint32_t Black = 0xFF000000, Red = 0xFFFF0000, Blue = 0xFF0000FF, White = 0xFFFFFFFF;

HostOptions smallScreen() {
  HostOptions options;
  options.width = 80;
  options.height = 60;
  options.userFolder = testing::TempDir() + "step_host";
  options.packageFolder = BUILD_DIR "/package";
  return options;
}

std::shared_ptr<Shape> box(const Rect& area, std::uint32_t color, double alpha = 1) {
  auto shape = make<Shape>();
  shape->rectangle(area, {.color = color, .alpha = alpha});
  return shape;
}

// A program that fills the GPU picture with red in every frame.
struct RedPicture {
  // The context arrives within the first step, ahead of enterFrame, so the first frame is already
  // red. The listener holds a bare this: no step may follow the end of this object.
  RedPicture() {
    gpu->requestContext(false);
    display->root()->addEventListener("enterFrame", Listener([this] { draw(); }));
  }
  void draw() {
    if (!drawing || !gpu->context()) return;
    gpu->context()->clear(1, 0, 0, 1);
    gpu->context()->present();
  }
  bool drawing = true;
  std::shared_ptr<Gpu> gpu = Platform::the().gpu;
  std::shared_ptr<Display> display = Platform::the().display;
};

// A menu in small: a dimmer, a row behind a window, a glowing button.
struct SmallMenu {
  // The row has a gap at x 30 to 35, and the mask lets x 10 to 60 of it through. The button's box
  // lies around its own origin, so scaling and rotation leave its centre at 40, 45.
  SmallMenu() {
    const auto root = Platform::the().display->root();
    const auto window = make<DisplayContainer>();
    row->addChild(box({0, 10, 30, 10}, 0x00FF00));
    row->addChild(box({35, 10, 30, 10}, 0x0000FF));
    window->addChild(row);
    window->setMask(box({10, 5, 50, 20}, 0));
    button->addChild(box({-10, -5, 20, 10}, 0xFFFFFF));
    button->setFilters({GlowFilter{.color = 0xFF0000}});
    button->setX(40);
    button->setY(45);
    root->addChild(box({-1, -1, 82, 62}, 0x808080, 0.5));
    root->addChild(window);
    root->addChild(button);
  }
  std::shared_ptr<DisplayContainer> row = make<DisplayContainer>(), button = make<DisplayContainer>();
};

// Draws the tree straight onto opaque black of the same size and returns the greatest gap in a
// single channel. i counts bytes: 6 is pixel 1 with a shift of 16, its red.
int largestDifferenceFromPlainDrawing(const Bitmap& composed) {
  Bitmap plain(composed.width(), composed.height(), false, Black);
  Platform::the().display->drawOver(plain);
  int largest = 0;
  for (int i = 0; i < plain.width() * plain.height() * 4; ++i) {
    const auto channel = [i](const Bitmap& bitmap) {
      return static_cast<int>(bitmap.data()[i / 4] >> i % 4 * 8 & 0xFF);
    };
    largest = std::max(largest, std::abs(channel(plain) - channel(composed)));
  }
  return largest;
}

TEST(StepHost, KeptPiecesLookLikeThePlainDrawingOnceTheyRest) {
  StepHost host(smallScreen());
  const SmallMenu menu;
  host.step();
  EXPECT_LE(largestDifferenceFromPlainDrawing(*host.picture()), 2);

  menu.row->setX(7.5);
  menu.button->setScaleX(1.2);
  menu.button->setRotation(20);
  menu.button->setAlpha(0.5);
  host.step();
  // The gap has moved to 37.5..42.5, so x 40, under the second box before, shows the dimmer alone,
  // as 2, 2 does. That box now reaches 72.5, but the mask ends at 60.
  EXPECT_EQ(host.picture()->pixel(40, 15), host.picture()->pixel(2, 2))
      << "the gap of the row has moved at once";
  EXPECT_EQ(host.picture()->pixel(62, 15), host.picture()->pixel(2, 2)) << "behind the window";
  for (int frame = 0; frame < 10; ++frame) host.step();
  EXPECT_LE(largestDifferenceFromPlainDrawing(*host.picture()), 2);

  menu.button->addChild(box({0, 0, 5, 5}, 0x0000FF));
  menu.row->setColorTransform({.redOffset = 200});
  host.step();
  EXPECT_LE(largestDifferenceFromPlainDrawing(*host.picture()), 2);
}

// What is large is drawn between two frames.
TEST(StepHost, WhatComesToTheTreeShowsAsOneAndLeavesNoGap) {
  HostOptions options = smallScreen();
  options.width = options.height = 200;
  StepHost host(options);
  const auto root = Platform::the().display->root();
  // Leaves the corner free: 5, 5 lies about 134 from the centre, beyond the radius of 100, so that
  // pixel belongs to the small box alone.
  const auto disc = [](std::uint32_t color) {
    auto shape = make<Shape>();
    shape->ellipse({0, 0, 200, 200}, {.color = color});
    return shape;
  };
  const auto menu = make<DisplayContainer>();
  const auto page = disc(0x0000FF);
  menu->addChild(page);
  menu->addChild(box({0, 0, 10, 10}, 0xFF0000));
  root->addChild(menu);
  host.step();
  // The small box is held back with the large disc: both are missing after the first step and
  // there after the second.
  EXPECT_EQ(host.picture()->pixel(100, 100), Black);
  EXPECT_EQ(host.picture()->pixel(5, 5), Black);
  host.step();
  EXPECT_EQ(host.picture()->pixel(100, 100), Blue);
  EXPECT_EQ(host.picture()->pixel(5, 5), Red);

  menu->replaceChild(page.get(), disc(0xFFFFFF));
  host.step();
  EXPECT_EQ(host.picture()->pixel(100, 100), White);

  root->removeChild(menu.get());
  host.step();
  const auto film = disc(0x0000FF);
  root->addChild(film);
  // The second step meets a shape that has changed since the first, and must show the white of
  // that change.
  for (int frame = 0; frame < 2; ++frame) {
    host.step();
    film->ellipse({0, 0, 200, 200}, {.color = 0xFFFFFF});
  }
  EXPECT_EQ(host.picture()->pixel(100, 100), White) << "what changes in every frame shows all the same";
}

TEST(StepHost, APictureAtRestIsDrawnOnlyForWhatMovesAboveIt) {
  StepHost host(smallScreen());
  RedPicture red;
  const auto sign = box({0, 0, 10, 10}, 0x0000FF);
  red.display->root()->addChild(sign);
  host.step();
  red.drawing = false;
  int draws = 0;
  // With drawing off the red comes from this listener alone, so draws counts how often the host
  // asks for the picture.
  red.gpu->addEventListener("pictureWanted", Listener([&] {
                              ++draws;
                              red.gpu->context()->clear(1, 0, 0, 1);
                              red.gpu->context()->present();
                            }));
  for (int frame = 0; frame < 65; ++frame) host.step();
  EXPECT_EQ(draws, 5);
  EXPECT_EQ(host.picture()->pixel(25, 5), Red) << "a frame that was left out is made up for";
  draws = 0;
  // Goes from 0..10 to 20..30, so x 25 turns from red to blue, and the GPU picture under it is
  // needed once more.
  sign->setX(20);
  host.step();
  EXPECT_EQ(draws, 1);
  EXPECT_EQ(host.picture()->pixel(25, 5), Blue);
}

TEST(StepHost, ComposesBlackThenGpuPictureThenDisplayTree) {
  StepHost host(smallScreen());
  RedPicture red;
  const auto root = red.display->root();
  host.step();
  EXPECT_EQ(host.picture()->pixel(40, 30), Red);

  // Covers 10 to 29 both ways, which puts 9 and 30 just outside. Half of 255 is 127.5, so 7F and
  // 80 are both accepted.
  const auto veil = box({10, 10, 20, 20}, 0x0000FF, 0.5);
  root->addChild(veil);
  host.step();
  auto picture = host.picture();
  EXPECT_EQ(picture->pixel(9, 10), Red);
  EXPECT_THAT(picture->pixel(10, 10), testing::AnyOf(0xFF7F0080, 0xFF800080, 0xFF7F007F));
  EXPECT_EQ(picture->pixel(30, 29), Red);

  red.gpu->visible = false;
  host.step();
  EXPECT_EQ(host.picture()->pixel(40, 30), Black);
  EXPECT_THAT(host.picture()->pixel(10, 10), testing::AnyOf(0xFF000080, 0xFF00007F));
  red.gpu->visible = true;
  red.drawing = false;  // a frame without a picture
  host.step();
  // The red of an earlier frame doesn't stay when nothing is presented and no pictureWanted
  // listener steps in.
  EXPECT_EQ(host.picture()->pixel(40, 30), Black);

  red.drawing = true;
  veil->removeFromParent();
  host.step();
  EXPECT_EQ(host.picture()->pixel(10, 10), Red);
}

// The tree is drawn anew only when its look has changed: every way of changing it must be noticed.
TEST(StepHost, ShowsEveryChangeOfTheDisplayTree) {
  StepHost host(smallScreen());
  const auto root = Platform::the().display->root();
  const auto group = make<DisplayContainer>();
  root->addChild(group);
  const auto shape = box({0, 0, 10, 10}, 0x0000FF);
  group->addChild(shape);
  const auto bitmap = std::make_shared<Bitmap>(10, 10, false, Red);
  const auto picture = make<Picture>(bitmap);
  picture->setX(40);
  group->addChild(picture);

  const auto shown = [&](int x, int y) {
    host.step();
    return host.picture()->pixel(x, y);
  };
  EXPECT_EQ(shown(5, 5), Blue);
  group->setY(20);
  EXPECT_EQ(shown(5, 5), Black);
  EXPECT_EQ(shown(5, 25), Blue);
  shape->clear();
  shape->rectangle({0, 0, 10, 10}, {.color = 0xFFFFFF});
  EXPECT_EQ(shown(5, 25), White);
  shape->setColorTransform({.greenMultiplier = 0, .blueMultiplier = 0});
  EXPECT_EQ(shown(5, 25), Red);
  EXPECT_EQ(shown(45, 25), Red);
  bitmap->fill({0, 0, 10, 10}, Blue);
  EXPECT_EQ(shown(45, 25), Blue);
  // Lets x 40 to 43 through, which cuts off x 45.
  const auto mask = box({0, 0, 3, 10}, 0);
  mask->setX(40);
  group->addChild(mask);
  picture->setMask(mask);
  EXPECT_EQ(shown(45, 25), Black);
  picture->setMask(nullptr);
  mask->removeFromParent();
  EXPECT_EQ(shown(45, 25), Blue);
  group->visible = false;
  EXPECT_EQ(shown(45, 25), Black);
}

TEST(StepHost, ARecordedPictureIsBlackUnderTheTree) {
  StepHost host(smallScreen(), StepHost::Picture::Recorded);
  RedPicture red;
  red.display->root()->addChild(box({0, 0, 10, 10}, 0x0000FF));
  host.step();
  // The recorded context counts calls but gives no pixels: the tree's box is there, the red beside
  // it isn't.
  EXPECT_EQ(host.picture()->pixel(5, 5), Blue);
  EXPECT_EQ(host.picture()->pixel(15, 5), Black);
  EXPECT_EQ(red.gpu->context()->counts.presents, 1);
}

TEST(StepHost, DeliversWhatIsDueBeforeTheFrame) {
  StepHost host(smallScreen(), StepHost::Picture::Recorded);
  const Platform& services = Platform::the();
  std::vector<std::string> heard;
  const auto hear = [&](Event& event) { heard.push_back(event.type); };
  // These are added after the host was made and still hear the start events, because the host
  // sends them within the first step.
  for (const char* type : {"loaded", "activate", "displayActivate", "invoke"}) {
    services.application->addEventListener(type, Listener(hear));
  }
  services.gpu->addEventListener("contextCreated", Listener(hear));
  services.display->root()->addEventListener("enterFrame", Listener(hear));
  // Due at 20 ms, so not in the first step of 10 but in the second, ahead of that frame's
  // enterFrame.
  Timer::once(20, [&] { heard.push_back("timer"); });
  services.gpu->requestContext(false);

  host.step(10);
  EXPECT_THAT(heard, testing::ElementsAre("loaded", "activate", "displayActivate", "invoke", "contextCreated",
                                          "enterFrame"));
  heard.clear();
  host.step(10);
  EXPECT_THAT(heard, testing::ElementsAre("timer", "enterFrame"));
}

// A window that isn't of the display's size shows it whole, in the middle.
TEST(GlState, ScalesTheDisplayIntoItsWindow) {
  GlWindow window({.title = "", .width = 80, .height = 60, .headless = true});
  // The display of 80 x 60 fits twice into 200 x 120, bounded by the height, which leaves (200 -
  // 160) / 2 = 20 at each side.
  window.gl().setSizes(80, 60, 200, 120);
  EXPECT_EQ(window.gl().displayFromWindow({20, 0}), (Point{0, 0}));
  EXPECT_EQ(window.gl().displayFromWindow({180, 120}), (Point{80, 60}));
  // Areas count from the bottom of the window: x is 20 + 10 * 2 = 40 and y is 120 - (10 + 5) * 2 =
  // 90.
  EXPECT_EQ(window.gl().windowArea({10, 10, 20, 5}), (GlState::Area{40, 90, 40, 10}));
}

TEST(StepHost, WhatArrivedWhileTheProgramStoodStillComesBeforeATimeOut) {
  HostOptions options = smallScreen();
  // Must come first, because the scripted client is built from the files and work that this puts
  // into options.
  StepHost::provideFiles(options);
  const auto http = std::make_shared<ScriptedHttpClient>(options.services.files, options.services.work,
                                                         std::make_shared<SteppedClock>());
  http->answer("https://", {.body = "here"});
  options.services.http = http;
  StepHost host(options, StepHost::Picture::Recorded);

  std::vector<std::string> order;
  const auto loader = http->createLoader();
  loader->addEventListener("complete", Listener([&] { order.push_back("answer"); }));
  loader->load({.url = "https://game.test/"});
  const auto limit = Timer::once(30000, [&] { order.push_back("time-out"); });
  // One step of a minute jumps past the limit of 30 s, and the answer must still be delivered
  // before the timer runs.
  host.step(60000);
  EXPECT_THAT(order, testing::ElementsAre("answer", "time-out"));
}

}  // namespace
