/*
 * Drives dialogs through the stack of open dialogs and through time, and compares what they report
 * with the expected order. `Sign` overrides hooks of its base and writes lines to the shared
 * `heard`; `told()` hands that log over and empties it, so an expectation covers what has happened
 * since the call before. The log is a global that outlives a fixture, so a test has to drop old
 * lines before its first comparison. `seconds` and `frames` let time pass, so a test can look at a
 * dialog halfway in or out.
 */
#include "UiTest.h"
#include "game/core/shell/OpenStack.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/DialogBase.h"
#include "renderer/elements/VortRect.h"

namespace {

using testing::ElementsAre;

std::vector<std::string> heard;

class Sign : public DialogBase {
 public:
  explicit Sign(std::string name, bool darken = false, bool closeOpenDialogs = false)
      : DialogBase(darken, closeOpenDialogs) {
    this->name = std::move(name);
  }
  using DialogBase::_closeButton;
  using DialogBase::_darken;
  bool agrees = true;
  bool waits = false;  // before it leaves, until `goOn`
  Callback<> goOn;

 protected:
  void initDialog() override {
    heard.push_back(name + " inits");
    DialogBase::initDialog();
  }
  void onVisible() override { heard.push_back(name + " is visible"); }
  // With `waits` set, closing stops here until the test calls `goOn`; otherwise it goes on at
  // once. The cast to void gives both branches of the conditional the same type.
  void beforeClose(const Callback<>& onReady) override { waits ? void(goOn = onReady.weak()) : onReady(); }
  bool agreesToClose() override { return agrees; }
  void onLeaving() override { heard.push_back(name + " leaves"); }
  void cleanup() override {
    heard.push_back(name + " cleans up");
    DialogBase::cleanup();
  }
  void onGotFocus() override { heard.push_back(name + " got focus"); }
  void onLostFocus() override { heard.push_back(name + " lost focus"); }
};
// Adds nothing but a type of its own, as `Board` does, so that it can stay open while one plain
// `Sign` replaces another.
class SmallSign : public Sign {
  using Sign::Sign;
};
class Board : public Sign {
  using Sign::Sign;
};

class Dialogs : public UiTest {
 protected:
  // Runs before the base fixture is destroyed, so that dialogs a test left open close while it
  // still stands.
  ~Dialogs() override { DialogBase::closeAll(); }
  static std::vector<std::string> told() { return std::exchange(heard, {}); }
};

TEST_F(Dialogs, FormAStack) {
  const auto board = make<Board>("board");
  const auto small = make<SmallSign>("small");
  const auto first = make<Sign>("first");
  EXPECT_TRUE(DialogBase::isActive<Sign>());
  told();
  // Of the same class only; derived ones stay.
  const auto second = make<Sign>("second");
  // `first` goes to make room for `second`, which bares `small` for a moment and gives it the
  // focus. `small` loses it again when `second` is shown, not when it is made.
  EXPECT_THAT(told(), ElementsAre("small got focus", "first leaves", "second inits"));
  EXPECT_EQ(DialogBase::currentDialog(), second);

  board->show();
  EXPECT_THAT(told(), ElementsAre());  // not on top
  second->show();
  second->show();
  EXPECT_THAT(told(), ElementsAre("small lost focus"));
  // Closing from the middle of the stack moves no focus, since `second` stays on top.
  small->close();
  EXPECT_THAT(told(), ElementsAre("small leaves"));

  DialogBase::closeCurrent();
  EXPECT_THAT(told(), ElementsAre("board got focus", "second leaves"));
  // The last argument makes it close dialogs of other classes too, so `board` leaves.
  const auto last = make<Sign>("last", false, true);
  EXPECT_THAT(told(), ElementsAre("board leaves", "last inits"));
  last->discard();
  EXPECT_FALSE(DialogBase::isActive());
  int closed = 0;
  // With nothing open there is nothing to close, and the callback is not called.
  DialogBase::closeCurrent([&] { ++closed; });
  EXPECT_EQ(closed, 0);
}

TEST_F(Dialogs, StayOpenWhenTheyDeclineUntilTheyAreDiscarded) {
  const auto sign = make<Sign>("sign");
  sign->agrees = false;
  // The result is true although the sign declines and stays; it is false at the end, when the
  // stack is empty.
  EXPECT_TRUE(OpenStack::closeAll());
  DialogBase::closeAll();
  EXPECT_TRUE(OpenStack::isOpen(*sign));
  OpenStack::discardAll();
  EXPECT_FALSE(OpenStack::closeAll());
}

struct Painting : VortElementContainer {
  bool isDrawn = false;
  // True until the test sets `isDrawn`, which holds back the entry of the dialog that contains it.
  bool isBeingDrawn(int) const override { return !isDrawn; }
};

TEST_F(Dialogs, SetOutWhenTheirArtIsDrawn) {
  const auto sign = make<Sign>("sign");
  const auto neverSeen = make<Board>("board");
  const auto painting = sign->addChild(make<Painting>());
  neverSeen->addChild(make<Painting>());
  told();
  sign->show();
  neverSeen->show();
  // Long enough for a dialog without unfinished art to arrive, so it is the painting that keeps
  // `sign` hidden.
  seconds(0.6);
  EXPECT_FALSE(sign->visible);
  // It closes while still waiting for its art, and has to go without having appeared.
  neverSeen->close();
  painting->isDrawn = true;
  seconds(0.1);
  EXPECT_TRUE(sign->visible);
  EXPECT_LT(sign->y(), 0) << "it has only just set out";
  seconds(0.5);
  EXPECT_THAT(told(), testing::Contains("sign is visible"));
  EXPECT_FALSE(neverSeen->visible);
  EXPECT_EQ(neverSeen->parent(), nullptr);
}

TEST_F(Dialogs, LiveOnceAndTellEachCallerOnce) {
  const auto hear = [](const char* what) { return [what] { heard.push_back(what); }; };
  const auto sign = make<Sign>("sign");
  told();
  sign->callOnClose(hear("maker told"));
  sign->show(hear("shown"));
  // Joins the entry under way instead of starting another: both callbacks are kept and run in the
  // order of the calls, after `onVisible`.
  sign->show(hear("shown too"));
  seconds(0.6);
  EXPECT_THAT(told(), ElementsAre("sign is visible", "shown", "shown too"));
  sign->show(hear("there already"));
  EXPECT_THAT(told(), ElementsAre("there already"));

  sign->agrees = false;
  // A declined close drops its callback; "declined" turns up in none of the later logs.
  sign->close(hear("declined"));
  EXPECT_FALSE(sign->isClosing());
  sign->agrees = sign->waits = true;
  sign->close(hear("closed"));
  // A dialog that is closing already answers at once, while the callback of the close under way
  // waits for the end.
  sign->close(hear("closing already"));
  EXPECT_FALSE(sign->interactive);
  seconds(0.6);
  EXPECT_THAT(told(), ElementsAre("closing already"));
  // Until `goOn` is called the sign keeps its place on the stack, though it takes no input any
  // more.
  EXPECT_EQ(DialogBase::currentDialog(), sign);
  sign->goOn();
  // Showing does not call back a dialog that is leaving, and this callback is dropped.
  sign->show(hear("never"));
  seconds(0.6);
  EXPECT_THAT(told(), ElementsAre("sign leaves", "sign cleans up", "closed", "maker told"));
  EXPECT_EQ(sign->parent(), nullptr);
  EXPECT_EQ(sign->numChildren(), 0);
}

TEST_F(Dialogs, GoAtOnceWhenDiscarded) {
  // Hides the fixture's `told`. It returns a copy and leaves `heard` filled, so the last
  // expectation finds the one line again and would also show a late addition.
  const auto told = [](bool isClosing) {
    int callbacks = 0;
    const auto sign = make<Sign>("sign", true);
    sign->callOnClose([&] { ++callbacks; });
    sign->show([&] { ++callbacks; });
    if (isClosing) sign->close([&] { ++callbacks; });
    // For a closing sign this drops "sign leaves", which `close` has already written.
    heard.clear();
    OpenStack::discardAll();
    if (isClosing) sign->discard();  // it is off the stack
    EXPECT_EQ(sign->parent(), nullptr);
    EXPECT_EQ(callbacks, 0);
    return heard;
  };
  EXPECT_THAT(told(false), ElementsAre("sign leaves", "sign cleans up"));
  EXPECT_THAT(told(true), ElementsAre("sign cleans up"));
  seconds(1);
  EXPECT_THAT(heard, ElementsAre("sign cleans up"));
}

TEST_F(Dialogs, DarkenWhatIsBeneath) {
  const auto sign = make<Sign>("sign", true);
  const auto darkness = sign->_darken;
  sign->show();
  EXPECT_LT(layer()->getChildIndex(darkness.get()), layer()->getChildIndex(sign.get()));
  seconds(0.15);
  // The fade to 0.4 is half done after 0.15 s and complete by 0.35 s.
  EXPECT_NEAR(darkness->alpha(), 0.2, 0.01);
  seconds(0.2);
  EXPECT_EQ(darkness->alpha(), 0.4);
  const Rect screen = AppBase::fullScreen();
  EXPECT_TRUE(darkness->hitTest(0, 0) && darkness->x() <= screen.x &&
              darkness->Width >= AppBase::VisibleWidth);

  // The hole ends while the dialog leaves.
  sign->close();
  frames(5);
  endHole();
  seconds(0.25);
  EXPECT_EQ(darkness->parent(), nullptr);
  seconds(0.2);
  EXPECT_EQ(sign->parent(), nullptr);
  EXPECT_EQ(sign->numChildren(), 0);
}

TEST_F(Dialogs, DropInAndRiseFromWhereTheyAre) {
  const auto sign = make<Sign>("sign");
  sign->setY(30);
  sign->show();
  // The place set before `show` is the goal; the dialog itself is put above the screen at once.
  EXPECT_EQ(sign->y(), -768);
  seconds(0.6);
  EXPECT_EQ(sign->y(), 30);

  const auto hasty = make<Board>("hasty");
  hasty->setY(30);
  hasty->show();
  frames(10);
  const double reached = hasty->y();
  hasty->close();
  frames(3);
  // Leaving starts from the place reached, not from the goal of 30, and first dips some 15 further
  // down.
  EXPECT_NEAR(hasty->y(), reached + 15, 5);
}

TEST_F(Dialogs, CloseByHand) {
  const auto sign = make<Sign>("sign");
  sign->show();
  sign->showCloseButton();
  seconds(0.6);
  tap(512, 5);
  EXPECT_FALSE(sign->isClosing());
  // The button acts a moment after the tap, so the dialog is not yet closing right after it.
  seconds(0.25);
  EXPECT_TRUE(sign->isClosing());

  const auto ground = layer()->addChild(make<VortRect>(1024, 768, 0));
  const auto other = make<Sign>("other");
  other->show();
  other->setClickToDismiss();
  // Asking twice must not make it leave twice, nor may the second tap, which meets a dialog
  // already on its way out.
  other->setClickToDismiss();
  told();
  tap(100, 700);
  tap(100, 700);
  EXPECT_THAT(told(), ElementsAre("other leaves"));
}

TEST_F(Dialogs, LeaveTheStackWithTheirOwners) {
  // The result is not kept, so the dialog dies at the end of this statement; the stack does not
  // keep it alive.
  make<Sign>("nobody's");
  EXPECT_FALSE(DialogBase::isActive());
}

}  // namespace
