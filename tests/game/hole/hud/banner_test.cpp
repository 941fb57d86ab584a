// The banner between strokes, placards, and the pause button.

#include "HudTest.h"
#include "game/hole/hud/HoleProgress_v2.h"
#include "game/hole/hud/PauseButton.h"
#include "game/screens/menus/PauseMenu.h"
#include "renderer/elements/VortTarget.h"
#include "renderer/elements/VortTextRendered.h"

namespace {

class BannerTest : public HudTest {
 protected:
  // Thresholds of a million keep the hole without stars. The target covers the whole 1024 by 768
  // stage and counts the taps that get through to the board.
  BannerTest() {
    prepareHole(R"({"layouts":[0,0,0],"star_criteria":[1000000,2000000,3000000]})");
    const auto target = board->CardStage->addChild(make<VortTarget>(1024, 768));
    target->addEventListener("mouseDown", Listener([this] { ++taps; }));
  }
  void tap() {
    display->pointerDown(300, 300);
    display->pointerUp(300, 300);
  }
  // Returns the first rendered text among the direct children, or an empty string if the banner
  // has none.
  static std::string cheer(const HoleProgress_v2& banner) {
    for (int i = 0; i < banner.numChildren(); ++i) {
      if (const auto text = std::dynamic_pointer_cast<VortTextRendered>(banner.getChildAt(i)))
        return text->text();
    }
    return "";
  }
  int taps = 0;
};

TEST_F(BannerTest, HoldsTapsBackUntilItHasLeft) {
  int done = 0;
  HoleProgress_v2::show([&] {
    ++done;
    // The banner is already deregistered when its callback runs, so the callback could show the
    // next one.
    EXPECT_EQ(HoleProgress_v2::CurrentProgress, nullptr);
  });
  seconds(2.4);
  tap();
  EXPECT_EQ(taps, 0);
  EXPECT_EQ(done, 0);
  seconds(0.4);
  EXPECT_EQ(done, 1);
  tap();
  EXPECT_EQ(taps, 1);
  seconds(3);
  EXPECT_EQ(done, 1);
}

TEST_F(BannerTest, GivesWayToTheNextOne) {
  std::string left;
  HoleProgress_v2::show([&] { left += "1"; });
  seconds(1);
  // The second banner sends the first away early: its callback comes within half a second instead
  // of at its usual end. The second then runs its full time, about 2.8 seconds.
  const auto second = HoleProgress_v2::show([&] { left += "2"; });
  EXPECT_EQ(HoleProgress_v2::CurrentProgress, second);
  seconds(0.5);
  EXPECT_EQ(left, "1");
  seconds(2.3);
  EXPECT_EQ(left, "12");
}

TEST_F(BannerTest, GoesWithItsHole) {
  int done = 0;
  const int children = KestrinTarvo::GameStage->getLayerBase()->numChildren();
  HoleProgress_v2::show([&] { ++done; });
  seconds(1);
  // Clearing the calls and listeners ends the banner without its callback. Its shield has to go
  // too, or it would hold back taps for good.
  TimeMan::clearAllCalls();
  TimeMan::clearAllListeners();
  EXPECT_EQ(KestrinTarvo::GameStage->getLayerBase()->numChildren(), children) << "or the shield would stay";
  seconds(3);
  EXPECT_EQ(done, 0);
}

TEST_F(BannerTest, CheersByTheStroke) {
  const auto cheerAt = [&](int round) {
    BoardAccess::setRound(*board, round);
    const auto banner = HoleProgress_v2::show(Callback<>());
    return cheer(*banner);
  };
  EXPECT_EQ(cheerAt(0), "GOOD_LUCK");
  EXPECT_EQ(cheerAt(1), "HOLE_PROGRESS_TEXT_0");
  // The hole has three tableaus, so round 3 comes after the last one, and the score of 0 has
  // earned no star.
  EXPECT_EQ(cheerAt(3), "") << "without a star the hole is lost";
}

TEST_F(BannerTest, OneFreeTextAtATime) {
  const int children = board->StageEffects->numChildren();
  const auto text = PlacardImages::buildDynamicPlacard("PLAY!");
  PlacardImages::showTimePlacard("10", 200, 300);
  // The new text takes the old one off the stage, so the count rises by one and not by two.
  EXPECT_EQ(text->parent(), nullptr);
  EXPECT_EQ(board->StageEffects->numChildren(), children + 1);
  seconds(0.2);
  EXPECT_NEAR(board->StageEffects->getChildAt(children)->x(), 812, 1);
  seconds(0.6);
  EXPECT_EQ(board->StageEffects->numChildren(), children);
}

TEST_F(BannerTest, PausesOnce) {
  const auto& button = PauseButton::instance();
  button->show();
  seconds(0.5);
  display->pointerDown(50, 700);
  display->pointerUp(50, 700);
  frames(2);
  // The second tap comes two frames after the first, before the menu is up. A single close() then
  // has to be enough, which shows that the menu was opened once.
  display->pointerDown(50, 700);
  display->pointerUp(50, 700);
  seconds(0.3);
  EXPECT_TRUE(PauseMenu::isVisible());
  PauseMenu::close();
  EXPECT_FALSE(PauseMenu::isVisible());
  seconds(1.2);
  EXPECT_TRUE(button->interactive);

  // show() comes while the button is still leaving. The end of that exit must not remove it or
  // leave it at the wrong place.
  button->hide();
  frames(3);
  button->show();  // the next hole
  seconds(0.5);
  EXPECT_EQ(button->y(), 768 - 80);
  EXPECT_TRUE(button->visible);
  button->hide();
  seconds(0.5);
  EXPECT_EQ(button->parent(), nullptr);
}

}  // namespace
