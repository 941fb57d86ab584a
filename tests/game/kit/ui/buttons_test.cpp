/*
 * Taps buttons on a real stage and steps through the frames that follow, watching scale, sound and
 * callbacks. A press plays its sound and starts a bounce at once, but the action comes some frames
 * later, so many cases change something in that gap: a pause, the end of the hole, a closing
 * dialog or another press. The rest cover labels, conversion from other elements and the check
 * mark.
 */
#include "UiTest.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/ButtonUtils.h"
#include "platform/display/Input.h"
#include "platform/display/Shape.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortTextRendered.h"

namespace {

using testing::DoubleNear;
using testing::ElementsAre;

class Buttons : public UiTest {
 protected:
  // The action runs later, yet must still receive the event of the press, with its place on the
  // stage.
  Listener count() {
    return [this](Event& event) {
      ++calls;
      EXPECT_EQ(event.type, "mouseDown");
      EXPECT_EQ(dynamic_cast<PointerEvent&>(event).stageX, 250);
    };
  }
  std::shared_ptr<Button> addButton(bool disableOnClick = false) {
    const auto button =
        layer()->addChild(make<Button>(ButtonStyle::GreenMed, "Go", count(), 18, -1, disableOnClick));
    button->setX(250);
    button->setY(200);
    return button;
  }
  // Hits the button that addButton places at 250, 200.
  void press() { tap(250, 210); }
  int soundCount() const { return static_cast<int>(sound->plays.size()); }

  int calls = 0;
};

TEST_F(Buttons, GiveUnderTheFingerAndCallAfterwards) {
  const auto button = addButton();
  press();
  EXPECT_EQ(soundCount(), 1);
  EXPECT_EQ(sound->plays.front().sound, "button");
  std::vector<double> scales;
  for (int frame = 1; frame <= 35; ++frame) {
    frames(1);
    // Falls before the action, so it must bring neither a second sound nor a second call.
    if (frame == 6) press();  // too early
    // The action belongs to frame 12, with one frame of leeway on either side.
    if (frame == 11 || frame == 13) {
      EXPECT_EQ(calls, frame == 13);
    }
    scales.push_back(button->scaleX());
    EXPECT_EQ(button->scaleY(), button->scaleX());
  }
  EXPECT_EQ(soundCount(), 1);
  EXPECT_EQ(calls, 1);

  // The turning points, a frame late at most.
  std::vector<double> turns;
  for (std::size_t i = 1; i + 1 < scales.size(); ++i) {
    // Steps of opposite sign give a negative product: 1.05, 1.1, 1.08 makes 0.05 * -0.02, so 1.1
    // is a turning point.
    if ((scales[i] - scales[i - 1]) * (scales[i + 1] - scales[i]) < 0) turns.push_back(scales[i]);
  }
  const auto near = [](double scale) { return DoubleNear(scale, 1e-9); };
  EXPECT_THAT(turns, ElementsAre(near(1.1), near(0.95), near(1.025), near(0.975)));
  EXPECT_EQ(scales.back(), 1);
}

TEST_F(Buttons, KeepTheirSizeThroughQuickPresses) {
  const auto button = addButton();
  for (int i = 0; i < 5; ++i) {
    press();
    // Enough for the action but not for the whole bounce, so each press starts from a scale other
    // than 1. Taking that as the button's size would let it drift.
    frames(16);
  }
  seconds(0.6);
  EXPECT_EQ(calls, 5);
  EXPECT_EQ(button->scaleX(), 1);
}

TEST_F(Buttons, WaitForThePauseUnlessTheyRunInRealTime) {
  addButton();
  press();
  TimeMan::pause();
  int realCalls = 0;
  const auto shape = make<Shape>();
  shape->rectangle({0, 0, 10, 10}, {});
  KestrinTarvo::ModalOverlay->addChild(shape);
  // The last argument makes this one run in real time, so it finishes during the pause while the
  // button waits.
  ButtonUtils::pulseButton(
      shape, [&] { ++realCalls; }, false);
  EXPECT_FALSE(shape->mouseEnabled);
  seconds(0.6);
  EXPECT_EQ(calls, 0);
  EXPECT_EQ(realCalls, 1);
  EXPECT_TRUE(shape->mouseEnabled);
  TimeMan::unpause();
  seconds(0.3);
  EXPECT_EQ(calls, 1);

  // Nothing to animate, so the action comes at once.
  ButtonUtils::pulseButton(nullptr, [&] { ++realCalls; });
  EXPECT_EQ(realCalls, 2);
}

TEST_F(Buttons, PressedAsTheHoleEndsStillAct) {
  const auto button = addButton();
  press();
  frames(3);
  // Clears calls and listeners in the middle of the bounce; action, size and interactivity must
  // survive it.
  endHole();
  seconds(0.6);
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(button->scaleX(), 1);
  EXPECT_TRUE(button->interactive);
}

TEST_F(Buttons, PressedTooLateCountForNothing) {
  const auto dialog = layer()->addChild(make<VortElementContainer>());
  // Moves the button from the layer into the dialog, which lies at the origin, so press still hits
  // it.
  const auto button = dialog->addChild(addButton(true));
  const auto picture = dialog->addChild(make<VortElementContainer>());
  int pictureCalls = 0;
  const auto pressPicture = [&] { ButtonUtils::pressPicture(picture, [&] { ++pictureCalls; }); };
  press();
  pressPicture();
  frames(3);
  // The press was accepted, but the action checks again when it is due and is dropped.
  dialog->interactive = false;  // it closes, say
  seconds(0.3);
  EXPECT_EQ(calls + pictureCalls, 0);
  dialog->interactive = true;
  // The button allows one click only, and the dropped press must not have used it up.
  press();
  pressPicture();
  seconds(0.3);
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(pictureCalls, 1);
}

TEST_F(Buttons, MayBePressedOnlyOnce) {
  const auto button = addButton(true);
  press();
  const auto isGrey = [&] {
    // 0x99 of 255 is a multiplier of 0.6.
    return std::lround(button->background()->colorTransform().redMultiplier * 255) == 0x99;
  };
  EXPECT_TRUE(isGrey());
  seconds(0.6);
  press();
  seconds(0.6);
  EXPECT_EQ(calls, 1);
  button->enable();
  EXPECT_FALSE(isGrey());
  press();
  seconds(0.3);
  EXPECT_EQ(calls, 2);
}

TEST_F(Buttons, ListenToAnotherElement) {
  const auto button = addButton();
  const auto area = layer()->addChild(make<VortTarget>(100, 100));
  // From now on the button's own picture no longer reacts, only the area from 0, 0 to 100, 100.
  button->setHit(area);
  press();
  seconds(0.3);
  EXPECT_EQ(calls, 0);
  // Replaces the counting listener, which expects a press at x 250.
  button->setOnClick([this] { ++calls; });
  tap(50, 50);
  seconds(0.3);
  EXPECT_EQ(calls, 1);
  button->cleanup();
  tap(50, 50);
  seconds(0.3);
  EXPECT_EQ(calls, 1);
}

TEST_F(Buttons, DoNotKeepTheirOwnersAlive) {
  struct Owner : VortElementContainer {
    void setUp() override { addChild(make<Button>(ButtonStyle::RedX, std::nullopt, bind(&Owner::onTap))); }
    void onTap() {}
  };
  // The owner holds the button and the button holds the listener, so a listener with a strong
  // pointer back would close a circle and the owner would never be freed.
  std::weak_ptr<Owner> owner = make<Owner>();
  EXPECT_TRUE(owner.expired());
}

TEST_F(Buttons, ShowTheirLabelsInTheMiddleAndInside) {
  // Brings the visible pixels of the label and the picture into the button's coordinates, then
  // compares them. The middle may be off by a twelfth of the width and a sixth of the height.
  const auto expectInside = [&](Button& button) {
    const Rect seen = button.label()->getPixelBounds();
    const Matrix toButton = button.label()->localTransform();
    const Rect text = toButton.bounds(seen), picture = button.background()->area();
    const Rect face = button.background()->localTransform().bounds(picture);
    EXPECT_TRUE(face.contains(text.x, text.y) && face.contains(text.right(), text.bottom()))
        << button.label()->text() << " sticks out";
    EXPECT_NEAR(text.x + text.width / 2, face.x + face.width / 2, face.width / 12) << button.label()->text();
    EXPECT_NEAR(text.y + text.height / 2, face.y + face.height / 2, face.height / 6)
        << button.label()->text();
  };
  // The long label has to be fitted into the picture, also after the button changes its
  // proportions.
  for (const char* label : {"Next", "Please try it again some other time"}) {
    const auto button = layer()->addChild(make<Button>(ButtonStyle::OrangeLarge, label));
    expectInside(*button);
    button->setWidth(400);
    button->setHeight(90);
    expectInside(*button);
  }
  const auto circle = layer()->addChild(make<Button>(ButtonStyle::GreenCircle, ""));
  circle->setLabel("7");
  expectInside(*circle);
  EXPECT_EQ(make<Button>(ButtonStyle::Replay)->label(), nullptr);
}

TEST_F(Buttons, AreMadeOfWhatIsThere) {
  const auto model = make<Button>(ButtonStyle::GreenX);
  const auto image = layer()->addImage(model->background()->texture(), 10.7, 20.2);
  const auto fromImage = ButtonUtils::vortImageToButton(image, count());
  EXPECT_EQ(fromImage->parent(), layer().get());
  EXPECT_EQ(image->parent(), fromImage.get());
  // The place is cut to whole pixels first: 10.7 becomes 10 and 20.2 becomes 20.
  EXPECT_EQ(fromImage->x(), 10 + image->texture()->Width() / 2);
  EXPECT_EQ(fromImage->y(), 20 + image->texture()->Height() / 4);

  const auto placeholder = make<Shape>();
  placeholder->setX(100);
  placeholder->setRotation(5);
  placeholder->setScaleX(0.5);
  KestrinTarvo::ModalOverlay->addChild(placeholder);
  const auto swapped = ButtonUtils::swapMCForButton(placeholder, ButtonStyle::RedX);
  // The button takes over place, rotation and scale, shifted by its own offset, and the
  // placeholder leaves the stage.
  EXPECT_EQ(swapped->x(), 100 + swapped->offsetX());
  EXPECT_EQ(swapped->rotation(), 5);
  EXPECT_EQ(swapped->scaleX(), 0.5);
  EXPECT_EQ(placeholder->parent(), nullptr);
  EXPECT_EQ(ButtonUtils::swapMCForButton(nullptr, ButtonStyle::RedX), nullptr);
}

TEST_F(Buttons, ShowTheirCheckMark) {
  const auto box = layer()->addChild(make<Button>(ButtonStyle::CheckBox));
  const auto mark = box->getChildAt(1);
  EXPECT_FALSE(mark->visible);
  box->setChecked(true);
  frames(6);
  const double growing = mark->scaleX();
  // Setting the same state again must not start the growth anew.
  box->setChecked(true);
  EXPECT_EQ(mark->scaleX(), growing);
  seconds(0.3);
  EXPECT_EQ(mark->scaleX(), 1);
  // Changed again while the mark still fades.
  box->setChecked(false);
  frames(6);
  // The fade still running must not hide the mark after it has been set again.
  box->setChecked(true);
  seconds(0.3);
  EXPECT_TRUE(box->isChecked());
  EXPECT_EQ(mark->alpha(), 1);
  EXPECT_EQ(mark->scaleX(), 1);
}

}  // namespace
