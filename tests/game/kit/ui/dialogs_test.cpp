#include "UiTest.h"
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
  void setUp() override {
    DialogBase::setUp();
    heard.push_back(name + " built");
  }
  void close(const Callback<>& onClose = nullptr) override {
    heard.push_back(name + " closes");
    DialogBase::close();
    riseUp(bind(&Sign::cleanup));
    onClose();
  }
  using DialogBase::_closeButton;
  using DialogBase::_darken;

 protected:
  void initDialog() override {
    heard.push_back(name + " inits");
    DialogBase::initDialog();
  }
  void onGotFocus() override { heard.push_back(name + " got focus"); }
  void onLostFocus() override { heard.push_back(name + " lost focus"); }
};
class SmallSign : public Sign {
  using Sign::Sign;
};
class Board : public Sign {
  using Sign::Sign;
};

class Dialogs : public UiTest {
 protected:
  ~Dialogs() override { DialogBase::closeAll(); }
  static std::vector<std::string> told() { return std::exchange(heard, {}); }
};

TEST_F(Dialogs, FormAStack) {
  told();
  const auto board = make<Board>("board");
  const auto small = make<SmallSign>("small");
  const auto first = make<Sign>("first");
  EXPECT_TRUE(DialogBase::isActive<Sign>());
  told();
  // Of the same class only; derived ones stay.
  const auto second = make<Sign>("second");
  EXPECT_THAT(told(), ElementsAre("first closes", "small got focus", "second inits", "second built"));
  EXPECT_EQ(DialogBase::currentDialog(), second);

  board->show();
  EXPECT_THAT(told(), ElementsAre());  // not on top
  second->show();
  second->show();
  EXPECT_THAT(told(), ElementsAre("small lost focus"));
  small->close();
  EXPECT_THAT(told(), ElementsAre("small closes"));

  int closed = 0;
  DialogBase::closeCurrent([&] { ++closed; });
  EXPECT_THAT(told(), ElementsAre("second closes", "board got focus"));
  const auto last = make<Sign>("last", false, true);
  EXPECT_THAT(told(), ElementsAre("board closes", "last inits", "last built"));
  last->removeFromOpenDialogList();
  EXPECT_FALSE(DialogBase::isActive());
  DialogBase::closeCurrent([&] { ++closed; });
  EXPECT_EQ(closed, 1);
}

TEST_F(Dialogs, DarkenWhatIsBeneath) {
  const auto sign = make<Sign>("sign", true);
  const auto darkness = sign->_darken;
  sign->show();
  EXPECT_LT(layer()->getChildIndex(darkness.get()), layer()->getChildIndex(sign.get()));
  seconds(0.15);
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

TEST_F(Dialogs, DropInOnce) {
  int landed = 0;
  const auto sign = make<Sign>("sign");
  sign->setY(30);
  sign->show();
  sign->dropIn(nullptr, 0.5, [&] { landed += 1; });
  EXPECT_EQ(sign->y(), -768);
  frames(5);
  sign->dropIn(nullptr, 0.5, [&] { landed += 10; });
  seconds(0.6);
  EXPECT_EQ(sign->y(), 30);
  EXPECT_EQ(landed, 1);

  sign->dropIn(nullptr, 0.5, [&] { landed += 100; });
  frames(10);
  const double reached = sign->y();
  sign->DialogBase::close();
  frames(40);
  EXPECT_EQ(sign->y(), reached);
  EXPECT_EQ(landed, 1);
}

TEST_F(Dialogs, CloseByHand) {
  const auto sign = make<Sign>("sign");
  sign->show();
  sign->showCloseButton();
  tap(512, 5);
  EXPECT_FALSE(sign->isClosing());
  seconds(0.25);
  EXPECT_TRUE(sign->isClosing());

  const auto ground = layer()->addChild(make<VortRect>(1024, 768, 0));
  const auto other = make<Sign>("other");
  other->show();
  other->setClickToDismiss();
  other->setClickToDismiss();
  told();
  tap(100, 700);
  tap(100, 700);
  EXPECT_THAT(told(), ElementsAre("other closes"));
}

TEST_F(Dialogs, LeaveTheStackWithTheirOwners) {
  make<Sign>("nobody's");
  EXPECT_FALSE(DialogBase::isActive());
}

}  // namespace
