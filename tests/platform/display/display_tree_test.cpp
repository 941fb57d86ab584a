/*
 * Checks the tree of display nodes: the order and ownership of children, the events sent when
 * subtrees join or leave a display, and the frame beat. It also checks the geometry, meaning how
 * bounds pass through nested transforms and how sizes and matrices turn into scale and rotation
 * and back. Expected rectangles are worked out by hand and compared with a tiny tolerance, because
 * rotation leaves rounding noise.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/display/Display.h"
#include "platform/display/Shape.h"
#include "platform/display/TreeText.h"

using testing::ElementsAre;

namespace {

using Log = std::vector<std::string>;

std::shared_ptr<Shape> box(double width, double height) {
  auto shape = make<Shape>();
  shape->rectangle({0, 0, width, height}, {});
  return shape;
}

std::shared_ptr<DisplayContainer> named(std::string name) {
  auto container = make<DisplayContainer>();
  container->name = std::move(name);
  return container;
}

Log order(const DisplayContainer& container) {
  Log names;
  for (const auto& child : container.children()) names.push_back(child->name);
  return names;
}

TEST(DisplayTree, KeepsTheOrderOfChildren) {
  const auto top = named("top"), other = named("other");
  const auto a = named("a"), b = named("b"), c = named("c"), d = named("d");
  for (const auto& child : {a, b, c}) top->addChild(child);
  // Adding a child that is already there moves it to the end instead of listing it twice.
  top->addChild(a);
  EXPECT_THAT(order(*top), ElementsAre("b", "c", "a"));
  top->setChildIndex(a.get(), 0);
  top->replaceChild(b.get(), d);
  EXPECT_THAT(order(*top), ElementsAre("a", "d", "c"));
  // A node has one parent at a time, so joining other takes d out of top without a separate
  // removal.
  other->addChildAt(d, 0);
  EXPECT_THAT(order(*top), ElementsAre("a", "c"));
  EXPECT_EQ(d->parent(), other.get());
  EXPECT_EQ(b->parent(), nullptr);
  a->addChild(other);
  EXPECT_EQ(top->find("d"), d);
  // By now top holds a, a holds other and other holds d. Putting top under d would close a ring,
  // so it is refused.
  EXPECT_THROW(d->addChild(top), std::invalid_argument);
}

TEST(DisplayTree, TellsSubtreesThatTheyComeAndGo) {
  Display display(100, 100);
  const auto outer = named("outer"), inner = named("inner"), sibling = named("sibling");
  outer->addChild(inner);
  outer->addChild(sibling);
  Log log;
  for (const auto& node : {outer, inner, sibling}) {
    for (const char* type : {"addedToStage", "removedFromStage"}) {
      // The name is copied into the listener, so it holds no reference to the node.
      node->addEventListener(type, Listener([&log, name = node->name](Event& event) {
                               log.push_back(name + (event.type == "addedToStage" ? "+" : "-"));
                             }));
    }
  }
  display.root()->addChild(outer);
  EXPECT_THAT(log, ElementsAre("outer+", "inner+", "sibling+"));
  EXPECT_EQ(inner->root(), display.root().get());

  // A listener removes a sibling: it is told once, and nobody is forgotten.
  log.clear();
  // Empties outer while the removal is still being announced. Both children have left its list
  // before the sibling's turn may come, yet each must be told exactly once; the order is left
  // open.
  inner->addEventListener("removedFromStage", Listener([&] { outer->removeChildren(); }));
  outer->removeFromParent();
  EXPECT_THAT(log, testing::UnorderedElementsAre("outer-", "inner-", "sibling-"));
  EXPECT_FALSE(inner->onStage());
}

TEST(DisplayTree, BeatReachesNodesAnywhere) {
  Display display(100, 100);
  auto shown = named("shown"), loose = named("loose");
  display.root()->addChild(shown);
  Log log;
  const auto listen = [&](const std::shared_ptr<DisplayContainer>& node, const char* type) {
    node->addEventListener(
        type, Listener([&log, name = node->name](Event& event) { log.push_back(name + ":" + event.type); }));
  };
  // exitFrame is registered first to show that the beat's order does not follow registration:
  // enterFrame reaches all listeners before exitFrame starts.
  listen(shown, "exitFrame");
  listen(shown, "enterFrame");
  listen(loose, "enterFrame");
  display.frame();
  EXPECT_THAT(log, ElementsAre("shown:enterFrame", "loose:enterFrame", "shown:exitFrame"));
  log.clear();
  // loose has no parent, yet it heard the beat. Dropping the last reference must be enough to end
  // that, so the display may not own the nodes it beats for.
  loose.reset();
  display.frame();
  EXPECT_THAT(log, ElementsAre("shown:enterFrame", "shown:exitFrame"));
}

TEST(DisplayGeometry, BoundsFollowTheTransforms) {
  const auto outer = make<DisplayContainer>(), inner = make<DisplayContainer>();
  const auto shape = box(40, 20);
  outer->addChild(inner);
  inner->addChild(shape);
  shape->setX(10);
  inner->setRotation(90);
  inner->setX(100);
  inner->setScaleX(2);
  const auto near = [](const Rect& actual, const Rect& expected) {
    EXPECT_NEAR(actual.x, expected.x, 1e-9);
    EXPECT_NEAR(actual.y, expected.y, 1e-9);
    EXPECT_NEAR(actual.width, expected.width, 1e-9);
    EXPECT_NEAR(actual.height, expected.height, 1e-9);
  };
  near(inner->localBounds(), {10, 0, 40, 20});
  // Scaling by 2 takes the shape's x 10 to 50 to 20 to 100. The quarter turn makes that the y
  // range and puts x at -20 to 0, and the shift by 100 gives 80 to 100.
  near(outer->localBounds(), {80, 20, 20, 80});
  near(shape->boundsIn(outer.get()), {80, 20, 20, 80});
  // Going the other way uses the inverse transforms, so the same area comes back as the shape's
  // own rectangle.
  near(outer->boundsIn(shape.get()), {0, 0, 40, 20});

  // Two boxes far apart in a turned container: no room is counted in its corners.
  const auto far = box(10, 10);
  far->setX(90);
  inner->setScaleX(1);
  inner->addChild(far);
  inner->setRotation(45);
  // After the 45 degree turn the far box's corner (100, 0) reaches 100 * sqrt(1/2) to the right,
  // and the first box's corner (10, 20) reaches 10 * sqrt(1/2) to the left. Together that is 110 *
  // sqrt(1/2), about 77.8.
  EXPECT_NEAR(inner->width(), 100 * M_SQRT1_2 + 20 * M_SQRT1_2 - 10 * M_SQRT1_2, 1e-9);
}

TEST(DisplayTree, IsReadableAsText) {
  const auto top = named("top"), inner = named("inner");
  top->addChild(inner);
  inner->addChild(box(40, 20));
  inner->setX(5);
  inner->setScaleX(2);
  inner->visible = false;
  // The rectangle in each line is given in the parent's coordinates: 40 wide, scaled by 2 and
  // moved by 5. Hidden nodes are listed and still count towards the bounds of the parent.
  EXPECT_EQ(treeText(*top),
            "Container \"top\" (5, 0, 80, 20)\n"
            "  Container \"inner\" (5, 0, 80, 20) hidden\n"
            "    Shape \"\" (0, 0, 40, 20)\n");
}

TEST(DisplayGeometry, SizesBecomeScales) {
  const auto shape = box(40, 20);
  for (const double rotation : {0, 90, 180, 30, 240}) {
    shape->setRotation(rotation);
    // Scales are reset so that one rotation's result does not feed the next. Unrotated, width 100
    // needs a scale of 100 / 40 = 2.5, while at 90 degrees the width comes from the height and
    // needs 100 / 20 = 5.
    shape->setScaleX(1);
    shape->setScaleY(1);
    EXPECT_TRUE(shape->setProperty("width", 100)) << rotation;
    EXPECT_NEAR(*shape->property("width"), 100, 1e-9) << rotation;
  }
  shape->setRotation(0);
  shape->setScaleX(-1);
  // Setting a size keeps the mirroring: 80 / 40 gives 2, and the sign of the old scale makes it
  // -2.
  shape->setWidth(80);
  shape->setHeight(10);
  EXPECT_DOUBLE_EQ(shape->scaleX(), -2);
  EXPECT_DOUBLE_EQ(shape->scaleY(), 0.5);
  EXPECT_FALSE(shape->setProperty("colour", 1));
}

TEST(DisplayGeometry, KeepsEveryTransform) {
  const auto shape = box(1, 1);
  const Matrix skewed = Matrix{1, 0, 0.7, 1, 0, 0}.then(Matrix::rotation(30));
  // Covers a skew, mirroring on either axis, swapped axes and an x axis squashed to nothing. The
  // last has no direction to read a rotation from, yet must come back unchanged.
  for (const Matrix& matrix : {skewed, Matrix{-2, 0, 0, 1, 5, 6}, Matrix{1, 0, 0, -3, 0, 0},
                               Matrix{0, 2, 2, 0, 0, 0}, Matrix{0, 0, 0, 1, 3, 4}}) {
    shape->setTransform(matrix);
    const Matrix back = shape->transform();
    const double differences[] = {back.a - matrix.a, back.b - matrix.b,   back.c - matrix.c,
                                  back.d - matrix.d, back.tx - matrix.tx, back.ty - matrix.ty};
    for (const double difference : differences) EXPECT_NEAR(difference, 0, 1e-9);
  }
  // A flip of x could also be read as a half turn with y flipped. The form expected here is a
  // negative scaleX with rotation 0.
  shape->setTransform({-2, 0, 0, 1, 0, 0});
  EXPECT_DOUBLE_EQ(shape->scaleX(), -2);
  EXPECT_NEAR(shape->rotation(), 0, 1e-9);
}

}  // namespace
