/*
 * Sends pointer and key input into a small display tree and checks which node takes it and which
 * listeners hear of it, in what order. The fixture builds the tree once per test, and its
 * recorders append one entry per event to a shared log, which the tests compare and clear between
 * steps. Double clicks depend on time, so the display runs on a clock that moves only when a test
 * advances it.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/display/Display.h"
#include "platform/display/Shape.h"

using testing::ElementsAre;

namespace {

// A panel (0, 0, 200, 100) with a button in it (20, 20, 60, 40) made of two shapes.
class PointerTest : public testing::Test {
 protected:
  // The resulting tree is root, panel, then a background box and the button on top of it. The
  // right shape starts at x 30 inside the button, so on the display the two halves meet at x 50.
  PointerTest() {
    panel->name = "panel";
    button->name = "button";
    panel->addChild(box(200, 100));
    panel->addChild(button);
    button->addChild(left);
    button->addChild(right);
    button->setX(20);
    button->setY(20);
    right->setX(30);
    display.root()->name = "root";
    display.root()->addChild(panel);
  }

  // A fill with alpha 0 draws nothing but still takes the pointer, which lets the tests aim at
  // plain areas.
  static std::shared_ptr<Shape> box(double width, double height) {
    auto shape = make<Shape>();
    Shape::Fill unseen;
    unseen.alpha = 0;
    shape->rectangle({0, 0, width, height}, unseen);
    return shape;
  }

  void record(const std::shared_ptr<DisplayContainer>& node, std::string_view type, bool capture = false,
              int priority = 0) {
    // The listener holds a bare pointer, because a shared one would let the node own itself
    // through its own listener. In the log "<" marks the way down and ">" the node itself or the
    // way up.
    node->addEventListener(type, Listener([this, node = node.get(), capture](Event& event) {
                             log.push_back(node->name + (capture ? "<" : ">") + event.type);
                           }),
                           {priority, capture, false});
  }

  // Declared before display, whose initializer uses it: members are built in the order of
  // declaration.
  std::shared_ptr<SteppedClock> clock = std::make_shared<SteppedClock>();
  Display display{400, 300, clock};
  std::shared_ptr<DisplayContainer> panel = make<DisplayContainer>(), button = make<DisplayContainer>();
  std::shared_ptr<Shape> left = box(30, 40), right = box(30, 40);
  std::vector<std::string> log;
};

TEST_F(PointerTest, GoesDownAndUpUntilStopped) {
  for (const auto& node : {display.root(), panel, button}) {
    record(node, "mouseDown");
    record(node, "mouseDown", true);
  }
  EXPECT_EQ(display.pointerDown(25, 25), left.get());
  EXPECT_THAT(log, ElementsAre("root<mouseDown", "panel<mouseDown", "button<mouseDown", "button>mouseDown",
                               "panel>mouseDown", "root>mouseDown"));

  log.clear();
  // Priority 10 runs before the recorder's 0, so the recorder on the button shows that
  // stopPropagation spares the same node.
  button->addEventListener("mouseDown", Listener([](Event& event) { event.stopPropagation(); }),
                           {10, false, false});
  display.pointerDown(25, 25);
  EXPECT_EQ(log.back(), "button>mouseDown");  // others on the same node still hear it

  log.clear();
  display.root()->addEventListener(
      "mouseDown", Listener([](Event& event) { event.stopImmediatePropagation(); }), {10000, true, false});
  display.pointerDown(25, 25);
  // This point lies outside the panel, so the root is itself the target. The log stays empty here
  // too, which means a capturing listener also hears events aimed at its own node.
  display.pointerDown(300, 200);
  EXPECT_TRUE(log.empty());
}

TEST_F(PointerTest, TellsPositionsInEachNodesCoordinates) {
  std::vector<double> positions;
  for (const auto& node : {button, panel}) {
    node->addEventListener("mouseDown", Listener([&](Event& event) {
                             positions.push_back(dynamic_cast<PointerEvent&>(event).localX);
                           }));
  }
  button->setScaleX(2);
  // The button starts at x 20 and is scaled by 2, so 50 becomes (50 - 20) / 2 = 15 there and stays
  // 50 in the panel.
  display.pointerDown(50, 30);
  EXPECT_THAT(positions, ElementsAre(15, 50));
}

TEST_F(PointerTest, FindsWhoTakesThePointer) {
  const auto taker = [&] { return display.pointerDown(25, 25); };
  const auto* const background = panel->childAt(0).get();
  EXPECT_EQ(taker(), left.get());
  EXPECT_EQ(display.pointerDown(10, 150), display.root().get());

  left->mouseEnabled = false;
  EXPECT_EQ(taker(), background);
  left->mouseEnabled = true;
  button->mouseEnabled = false;  // its shapes are parts of it
  EXPECT_EQ(taker(), background);
  button->mouseEnabled = true;
  button->mouseChildren = false;
  EXPECT_EQ(taker(), button.get());
  panel->mouseChildren = panel->mouseEnabled = false;
  EXPECT_EQ(taker(), display.root().get());
  panel->mouseChildren = panel->mouseEnabled = true;

  // Scaled to no height, the button covers no point, so the press falls through to the background.
  button->setScaleY(0);
  EXPECT_EQ(taker(), background);
  button->setScaleY(1);
  button->visible = false;
  EXPECT_EQ(taker(), background);
  button->visible = true;

  const auto mask = box(10, 100);
  panel->addChild(mask);
  button->setMask(mask);
  EXPECT_EQ(taker(), background);
  mask->setX(20);
  // The mask now covers x 20 to 30 and is the topmost child, yet it does not take the pointer
  // itself. The button answers instead of its shape because mouseChildren is still false.
  EXPECT_EQ(taker(), button.get());
}

TEST_F(PointerTest, ClicksNeedPressAndReleaseOnOneThing) {
  record(panel, "click");
  record(panel, "doubleClick");
  record(panel, "mouseUp");
  display.pointerDown(25, 25);
  display.pointerUp(55, 25);  // the other half of the button
  EXPECT_THAT(log, ElementsAre("panel>mouseUp", "panel>click"));
  log.clear();
  clock->advance(200);
  display.pointerDown(25, 25);
  display.pointerUp(25, 25);
  EXPECT_THAT(log, ElementsAre("panel>mouseUp", "panel>click", "panel>doubleClick"));
  log.clear();
  display.pointerDown(25, 25);
  // A release over the panel's background gives no click, although the panel contains both places.
  // releaseAll below likewise sends mouseUp without a click.
  display.pointerUp(150, 25);
  display.pointerDown(25, 25);
  display.releaseAll();
  EXPECT_THAT(log, ElementsAre("panel>mouseUp", "panel>mouseUp"));
  EXPECT_FALSE(display.pointerIsDown());

  // Two fingers between two frames: two presses, two clicks.
  log.clear();
  display.pointerDown(25, 25);
  display.pointerDown(150, 25);
  display.pointerUp(25, 25);
  EXPECT_TRUE(display.pointerIsDown());
  display.pointerUp(150, 25);
  EXPECT_THAT(log, ElementsAre("panel>mouseUp", "panel>click", "panel>mouseUp", "panel>click"));
}

TEST_F(PointerTest, RollsOverAContainerOnce) {
  for (const auto& node : {panel, button}) {
    record(node, "rollOver");
    record(node, "rollOut");
  }
  // The points hit the background, the left half, the right half, the background and the root.
  // Passing between the halves tells nobody, and the panel doesn't hear the button's events, so
  // these don't bubble.
  for (const double x : {10, 25, 55, 150, 300}) display.pointerMove(x, 30);
  EXPECT_THAT(log, ElementsAre("panel>rollOver", "button>rollOver", "button>rollOut", "panel>rollOut"));
}

TEST_F(PointerTest, SurvivesAPressThatClosesItsDialog) {
  // Takes the tree apart in the middle of the dispatch and drops the fixture's own references to
  // all but the button. The root must still hear mouseDown, so the path has to be fixed and kept
  // alive by the display. The release then finds nothing left to click.
  button->addEventListener("mouseDown", Listener([&] {
                             panel->removeFromParent();
                             panel->removeChildren();
                             button->removeChildren();
                             left.reset();
                             right.reset();
                             panel.reset();
                           }));
  record(display.root(), "mouseDown");
  record(display.root(), "click");
  display.pointerDown(25, 25);
  display.pointerUp(25, 25);
  EXPECT_THAT(log, ElementsAre("root>mouseDown"));
}

TEST_F(PointerTest, KeysGoToTheFocusedNodeAndUp) {
  record(display.root(), "keyDown");
  record(button, "keyDown");
  record(button, "focusOut");
  EXPECT_TRUE(display.keyDown(key::Enter));
  display.setFocus(button.get());
  EXPECT_TRUE(display.keyDown(key::Enter));
  EXPECT_THAT(log, ElementsAre("root>keyDown", "button>keyDown", "root>keyDown"));

  panel->removeFromParent();
  EXPECT_EQ(display.focus(), nullptr);
  display.root()->addEventListener("keyDown", Listener([](Event& event) { event.preventDefault(); }));
  // The return value tells whether the default action may go on, so preventDefault turns it to
  // false. The key still counts as held, hence a keyUp for Back beside the one for Enter.
  EXPECT_FALSE(display.keyDown(key::Back));

  log.clear();
  record(display.root(), "keyUp");
  display.releaseAll();
  EXPECT_THAT(log, ElementsAre("root>keyUp", "root>keyUp"));  // Enter is held once, however often it repeats
}

}  // namespace
