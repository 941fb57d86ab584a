/*
 * Draws small trees of shapes, pictures and texts into bitmaps and checks the pixels. The cases
 * follow what a node passes on to its content: alpha, colour transforms, masks and filters, then
 * frozen copies and drawings made through background work. Drawing leaves out the drawn node's own
 * transform and alpha, so a node whose own settings matter is first wrapped in a group. Colours
 * are written as alpha, red, green and blue, and are mostly compared with a small tolerance for
 * rounding.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "platform/core/BackgroundWork.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/EventDispatcher.h"
#include "platform/core/Platform.h"
#include "platform/display/AsideDrawing.h"
#include "platform/display/Bitmap.h"
#include "platform/display/DisplayContainer.h"
#include "platform/display/Picture.h"
#include "platform/display/Shape.h"
#include "platform/display/TextField.h"

namespace {

constexpr std::uint32_t Blue = 0xFF4080C0;

std::shared_ptr<Shape> box(const Rect& area, std::uint32_t color, double alpha = 1) {
  auto shape = make<Shape>();
  Shape::Fill fill;
  fill.color = color;
  fill.alpha = alpha;
  shape->rectangle(area, fill);
  return shape;
}

// Adds the nodes in the order given, so later arguments are drawn over earlier ones.
template <class... Nodes>
std::shared_ptr<DisplayContainer> group(const Nodes&... nodes) {
  auto container = make<DisplayContainer>();
  (container->addChild(nodes), ...);
  return container;
}

void expectColor(std::uint32_t actual, std::uint32_t expected, const char* what = "") {
  for (const int shift : {24, 16, 8, 0}) {
    // The channels are cast to int before subtracting, because an unsigned difference below zero
    // would wrap to a huge number.
    const int difference =
        static_cast<int>(actual >> shift & 0xFF) - static_cast<int>(expected >> shift & 0xFF);
    EXPECT_LE(std::abs(difference), 2) << what << std::hex << " is " << actual << ", not " << expected;
  }
}

TEST(Drawing, AlphaMultipliesDownTheTree) {
  Bitmap picture(20, 20, false, Blue);
  const auto black = box({0, 0, 10, 10}, 0);
  black->setAlpha(0.6);
  const auto holder = group(black);
  holder->setAlpha(0.5);
  picture.draw(*group(holder));
  // The alphas multiply to 0.6 * 0.5 = 0.3, so 0.7 of the blue stays: 64, 128 and 192 become about
  // 45, 90 and 134.
  expectColor(picture.pixel(5, 5), 0xFF2D5A86);
  expectColor(picture.pixel(15, 5), Blue);
}

TEST(Drawing, ColoursAreMultipliedAndShifted) {
  const auto art = std::make_shared<Bitmap>(2, 1);
  art->fill({0, 0, 1, 1}, 0xFFFF8000);
  art->fill({1, 0, 1, 1}, 0x80FF0000);
  // The same two pixels come once from a bitmap and once from shapes, so both ways of drawing must
  // agree.
  for (const auto& node :
       {group(make<Picture>(art)), group(box({0, 0, 1, 1}, 0xFF8000), box({1, 0, 1, 1}, 0xFF0000, 0.5))}) {
    ColorTransform tint;
    tint.redMultiplier = 0.5;
    tint.blueOffset = 64;
    tint.greenOffset = 16;
    node->setColorTransform(tint);
    node->setAlpha(0.5);
    Bitmap picture(2, 1, false, Blue);
    picture.draw(*group(node));
    // Orange (255, 128, 0) turns into (128, 144, 64), and half of it over the blue gives (96, 136,
    // 128). The second pixel is half clear already, so only a quarter of its (128, 16, 64) is
    // mixed in; the offsets therefore act on the colour before alpha is multiplied in.
    expectColor(picture.pixel(0, 0), 0xFF608880);
    expectColor(picture.pixel(1, 0), 0xFF5064A0);
  }
  // Brighter than the art, at most white; the parent's transform comes after the child's.
  const auto child = box({0, 0, 1, 1}, 0x202020);
  child->setColorTransform({4, 1, 1, 1, 0, 0, 0, 0});
  const auto parent = group(child);
  parent->setColorTransform({1, 20, 1, 1, -64, 0, 0, 0});
  Bitmap picture(1, 1);
  picture.draw(*group(parent));
  // Red goes 32 * 4 = 128 in the child, then 128 - 64 = 64 in the parent. Green would reach 32 *
  // 20 = 640 and stops at 255.
  expectColor(picture.pixel(0, 0), 0xFF40FF20);
}

TEST(Drawing, ABitmapLeavesOutTheNodesOwnPlace) {
  const auto inner = box({0, 0, 4, 4}, 0xFF0000);
  inner->setX(4);
  const auto node = group(inner);
  node->setX(100);
  node->setScaleX(7);
  node->setRotation(33);
  node->setAlpha(0.1);
  Bitmap picture(20, 10);
  picture.draw(*node, Matrix{2, 0, 0, 1, 1, 0});
  // Only the inner box's x 4 to 8 and the given matrix count: 4 * 2 + 1 = 9, and the width doubles
  // to 8.
  EXPECT_EQ(picture.visibleBounds(), (Rect{9, 0, 8, 4}));
  EXPECT_EQ(picture.pixel(10, 1), 0xFFFF0000);

  Bitmap empty(20, 10);
  // A scale of zero or not-a-number has to draw nothing, without failing.
  for (const double scale : {0.0, std::nan("")}) empty.draw(*node, Matrix::scaling(scale, 1));
  EXPECT_TRUE(empty.visibleBounds().empty());
}

TEST(Drawing, MasksShowWhatTheyCover) {
  const auto red = box({0, 0, 20, 20}, 0xFF0000);
  const auto mask = box({0, 0, 5, 5}, 0);
  mask->setX(10);
  const auto holder = group(red, mask);
  holder->setScaleX(2);
  red->setMask(mask);
  Bitmap picture(60, 30);
  picture.draw(*group(holder));
  // The mask covers x 10 to 15, which the holder's scale turns into 20 to 30. Its own black is
  // never painted.
  EXPECT_EQ(picture.visibleBounds(), (Rect{20, 0, 10, 5}));
  EXPECT_EQ(picture.pixel(25, 2), 0xFFFF0000);

  red->setMask(nullptr);
  // Now no node names the mask; the mask itself cuts what shares its container. x 35 lies within
  // the red's 0 to 40 but outside the mask, so the background shows.
  mask->masksContainer = true;
  Bitmap grouped(60, 30, false, Blue);
  grouped.draw(*group(holder));
  EXPECT_EQ(grouped.pixel(25, 2), 0xFFFF0000);
  EXPECT_EQ(grouped.pixel(35, 2), Blue);
}

TEST(Drawing, AStillCopyIsDrawnAsItsNodeWas) {
  const auto masked = box({0, 0, 40, 20}, 0xFF0000);
  const auto window = box({0, 0, 10, 20}, 0);
  const auto glowing = group(box({0, 0, 12, 12}, 0x00FF00, 0.5));
  const auto text = make<TextField>();
  const auto all = group(masked, window, glowing, text);
  masked->setMask(window);
  masked->setRotation(10);
  window->setX(15);
  glowing->setX(20);
  glowing->setY(30);
  glowing->setFilters({GlowFilter{.color = 0x0000FF}});
  text->setY(40);
  text->setText("Hole");
  const auto picture = [](DisplayObject& node) {
    Bitmap drawn(60, 60);
    drawn.draw(node);
    return std::vector(drawn.data(), drawn.data() + 60 * 60);
  };
  const auto before = picture(*all);
  const auto still = all->still();
  // Changes every part after the copy was taken. The copy of masked has to use a copied window, or
  // moving this one would shift its cut. The last check proves that the changes do show in the
  // original.
  masked->clear();
  window->setX(0);
  glowing->visible = false;
  text->setText("7");
  EXPECT_EQ(picture(*still), before);
  EXPECT_NE(picture(*all), before);
}

TEST(Drawing, AsideIsToldOnlyToThoseWhoStillWait) {
  const auto work = Platform::the().work = std::make_shared<BackgroundWork>();
  int told = 0, drawn = 0;
  const auto start = [&] {
    const auto draw = [&] { return ++drawn, std::make_shared<Bitmap>(1, 1); };
    return AsideDrawing::start(draw, [&] { ++told; });
  };
  const auto awaited = start();
  // The returned handle is dropped at once, and that cancels the work: the drawing function isn't
  // even called for it.
  start();  // and given up
  work->run();
  EXPECT_EQ(told, 1);
  EXPECT_EQ(drawn, 1);
  // The platform object is shared by the whole program, so the work is taken out again for
  // whatever runs next.
  Platform::the().work.reset();
}

// What is missing in the art has no size. It must not use up the one crash report of a run.
TEST(Drawing, AsideGivesNoPictureOfNothing) {
  // Static, because the handler stays installed after this test ends and must not point at a dead
  // local variable.
  static int errors = 0;
  setUncaughtErrorHandler([](std::exception_ptr) { ++errors; });
  captureDebugOutput([](std::string_view) {});
  const auto work = Platform::the().work = std::make_shared<BackgroundWork>();
  bool isTold = false;
  const auto drawing =
      AsideDrawing::start([] { return std::make_shared<Bitmap>(0, 0); }, [&] { isTold = true; });
  work->run();
  // The one who waits is told even though there is no picture, so a waiter can't hang on an empty
  // drawing.
  EXPECT_TRUE(isTold);
  EXPECT_FALSE(drawing->picture());
  EXPECT_EQ(errors, 0);
}

TEST(Drawing, FiltersKeepTheirPixelSize) {
  const auto square = box({0, 0, 10, 10}, 0xFF0000);
  square->setX(10);
  square->setY(10);
  const auto draw = [&](const Filters& filters, double scale) {
    square->setFilters(filters);
    Bitmap picture(80, 80);
    picture.draw(*group(square), Matrix::scaling(scale, scale));
    return picture;
  };

  // An outline as wide as half its blur, whatever the scale.
  for (const double scale : {1.0, 2.0}) {
    GlowFilter outline;
    outline.color = 0x00FF00;
    outline.blurX = outline.blurY = 6;
    outline.strength = 10;
    const Bitmap picture = draw({outline}, scale);
    // The square's left edge is at 10 times the scale. With blur 6 the outline is 3 pixels wide at
    // both scales, so 1 and 2 pixels out are green and 5 pixels out is clear.
    const int edge = static_cast<int>(10 * scale), middle = static_cast<int>(15 * scale);
    expectColor(picture.pixel(edge, middle), 0xFFFF0000);
    expectColor(picture.pixel(edge - 1, middle), 0xFF00FF00, "outline");
    expectColor(picture.pixel(edge - 2, middle), 0xFF00FF00, "outline");
    expectColor(picture.pixel(edge - 5, middle), 0, "beyond");
  }

  DropShadowFilter shadow;
  shadow.angle = 0;
  shadow.distance = 5;
  shadow.blurX = shadow.blurY = 0;
  shadow.alpha = 0.5;
  const Bitmap shaded = draw({shadow}, 1);
  // At angle 0 the shadow lies 5 to the right, at x 15 to 25, so object and shadow together span
  // 10 to 25. Without blur it adds nothing else.
  EXPECT_EQ(shaded.visibleBounds(), (Rect{10, 10, 15, 10}));
  expectColor(shaded.pixel(22, 15), 0x80000000);
  shadow.hideObject = true;
  // x 17 is covered by both object and shadow; with the object hidden, only the half-clear black
  // is left.
  expectColor(draw({shadow}, 1).pixel(17, 15), 0x80000000, "under the object");

  GlowFilter inner;
  inner.color = 0x0000FF;
  inner.inner = true;
  inner.blurX = inner.blurY = 4;
  const Bitmap lined = draw({inner}, 1);
  // An inner glow colours the square from its edges inwards and must not enlarge it.
  EXPECT_EQ(lined.visibleBounds(), (Rect{10, 10, 10, 10}));
  expectColor(lined.pixel(10, 15), 0xFF4000BF, "edge");
  expectColor(lined.pixel(15, 15), 0xFFFF0000, "middle");

  BevelFilter bevel;
  const Bitmap raised = draw({bevel}, 2);
  // The square itself has no blue, so a high blue value can only come from the light edge.
  EXPECT_GT(raised.pixel(21, 30) & 0xFF, 200u) << "lit from the left";
  EXPECT_LT(raised.pixel(38, 30) >> 16 & 0xFF, 60u) << "dark at the right";
}

// A node that reaches out of the surface looks as it does on a large one.
TEST(Drawing, FiltersSeeWhatLiesOutside) {
  const auto square = box({-20, -20, 30, 30}, 0xFF0000);
  DropShadowFilter shadow;
  shadow.blurX = shadow.blurY = 8;
  shadow.quality = 3;
  square->setFilters({shadow, GlowFilter()});
  Bitmap small(30, 30), large(100, 100);
  small.draw(*group(square));
  large.draw(*group(square), Matrix::translation(50, 50));
  for (int y = 0; y < 30; ++y) {
    // On the small surface the square is cut off at 0, while the large one shows it whole, moved
    // by 50. Filtering only the visible part would make a false edge at the border, and the pixels
    // there would differ.
    for (int x = 0; x < 30; ++x) expectColor(small.pixel(x, y), large.pixel(x + 50, y + 50));
  }
}

}  // namespace
