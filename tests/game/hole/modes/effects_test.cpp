/*
 * Checks that the lights on the HUD and the placards in the top bar keep step with fire and
 * flawless mode. Starting a mode queues a placard, and its light comes on after the flight from
 * there; ending the mode puts the light out. The top bar queue is shared with hints, so the tests
 * also cover placards that are refused or dropped.
 */
#include "LongHoleTest.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/hole/hud/MultiplierLight.h"
#include "game/hole/modes/GameBoardEffectPlacard.h"
#include "game/hole/modes/GameBoardEffects.h"

namespace {

class ModeEffects : public LongHoleTest {
 protected:
  ModeEffects() {
    // Both modes are open from hole 0, set before the hole starts.
    GameSettings::UnlockFireAtHole = GameSettings::UnlockFlawlessAtHole = 0;
    startLongHole();
  }

  // Joins the names of the lit lights in a fixed order; an empty string means that none is on.
  std::string lights() const {
    std::string lit;
    for (const char* name : {"fire", "flawless", "tarvo"}) {
      if (board->NewHUD->lights()->getChildByName<MultiplierLight>(std::string("light_") + name)->isOn())
        lit += name;
    }
    return lit;
  }
  int placards() const {
    int count = 0;
    for (int i = 0; i < board->StageEffects->numChildren(); ++i) {
      count +=
          std::dynamic_pointer_cast<GameBoardEffectPlacard>(board->StageEffects->getChildAt(i)) != nullptr;
    }
    return count;
  }
  int showHint() {
    return board->GameEffects->addToQueue(nullptr, nullptr, TopBarMessageQueue::HIGH_PRIORITY);
  }
};

TEST_F(ModeEffects, ALightComesOnWhenItHasFlownFromItsPlacard) {
  board->Longdrive->startFireMode();
  seconds(1.9);
  EXPECT_EQ(lights(), "");
  seconds(0.2);
  EXPECT_EQ(lights(), "fire");

  FlawlessMode::setFlawlessMode(true);
  seconds(4.9);
  // With fire and flawless on together the third light stands for both, and the other two are out.
  EXPECT_EQ(lights(), "tarvo");
  EXPECT_EQ(placards(), 1);
  FlawlessMode::reset(true);
  EXPECT_EQ(lights(), "fire");

  board->Longdrive->endFireMode();
  // The light and the flames do not end together: the flames burn on for a moment after the mode
  // is over.
  EXPECT_TRUE(board->GameEffects->areFlamesBurning());
  seconds(1);
  EXPECT_FALSE(board->GameEffects->areFlamesBurning());
  EXPECT_EQ(lights(), "");
  EXPECT_EQ(placards(), 0);
}

TEST_F(ModeEffects, TheLightGoesOutWithSuperFlawless) {
  // The second card in a row starts flawless mode and the third super flawless; a draw ends both
  // at once.
  FlawlessMode::setFlawlessThresholds(2, 3);
  playCards(3, 5);
  EXPECT_EQ(lights(), "flawless");
  draw();
  EXPECT_EQ(lights(), "");
}

TEST_F(ModeEffects, ARefusedPlacardStillSendsItsLight) {
  const int hint = showHint();
  board->Longdrive->startFireMode();
  // A hint of high priority holds the bar, so no placard appears. Its light must not wait for one
  // and is on within 0.6 seconds instead of about two.
  seconds(0.6);
  EXPECT_EQ(lights(), "fire");
  EXPECT_EQ(placards(), 0);
  EXPECT_TRUE(board->GameEffects->isQueueObjectShowing(hint));
}

TEST_F(ModeEffects, APlacardDroppedFromTheQueueLeavesLaterMessagesAlone) {
  board->GameEffects->removeFromQueue(showHint());  // a gap, in which the placard waits
  board->Longdrive->startFireMode();
  // Clearing starts the numbering again, so the number of the dropped placard may now belong to
  // the new hint. Ending the mode must not remove the hint by that old number.
  board->GameEffects->clearQueue();
  const int hint = showHint();
  seconds(1);
  board->Longdrive->endFireMode();
  EXPECT_TRUE(board->GameEffects->isQueueObjectShowing(hint));
}

TEST_F(ModeEffects, StreakPlacardsLeaveByThemselves) {
  for (const bool isFill : {true, false}) {
    board->GameEffects->startSuperStreak(14, isFill);
    seconds(1.9);
    EXPECT_EQ(placards(), 1);
    seconds(2);
    EXPECT_EQ(placards(), 0);
  }
}

}  // namespace
