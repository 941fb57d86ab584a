/*
 * Runs the store at the foot of the hole: its drum of slots, the counts on them, the free slot for
 * drawn power-up cards and the dialogs that they open. enter() deals a hole, waits for play and
 * keeps the board's store in `store`, which most helpers read, so it has to come before them.
 * receive() and drawPowerup() are the two ways in which units reach the player. Many tests end
 * with takesTaps() and expectAtRest(), since a finished animation must reopen the screen and leave
 * the slots in line.
 */
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItemsEvent.h"
#include "game/core/player/PlayerState.h"
#include "game/core/settings/Settings.h"
#include "game/hole/board/BoardTest.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/store/FreePowerupContainer.h"
#include "game/hole/store/PowerupCard.h"
#include "game/hole/store/StoreInHoleBottomDialogTutorial.h"
#include "game/hole/store/StoreInHoleBottomItem_v2.h"
#include "game/hole/store/StoreInHoleBottom_v2.h"
#include "game/hole/store/StoreInHoleItemDialogBase.h"
#include "game/kit/ui/Button.h"
#include "game/services/marketing/EventUtils.h"

namespace {

using testing::ElementsAre;

constexpr int MulliganItem = 1002, ShuffleItem = 1005, JokerItem = 1009, BullseyeItem = 1010,
              GreatShotItem = 1011, BundleItem = 1013;

class StoreTest : public BoardTest {
 protected:
  // The player has come as far as `reached` and plays `hole`.
  void enter(int hole = 30, int reached = 70) {
    PlayerState::the().currentHoleId = reached;
    // The drop is set to 0 so that the power-ups in the pile are those that drawPowerup() puts
    // there.
    startHole({row({"5C", "6S", "9D"}, "04")}, R"("draw_pile_count":20,"powerup_drop":0)", hole);
    waitForPlay();
    store = std::static_pointer_cast<StoreInHoleBottom_v2>(board->Store);
    seconds(0.6);
  }

  std::vector<int> order() const {
    std::vector<int> ids;
    for (const auto& slot : store->slots()) ids.push_back(slot->itemID());
    return ids;
  }
  // A cast to a reference throws for a slot of another kind, so a wrong item stops the test here.
  StoreInHoleBottomItem_v2& stack(int itemId) const {
    return dynamic_cast<StoreInHoleBottomItem_v2&>(*store->getStoreItem(itemId));
  }
  void press(int itemId) {
    const Point place = store->getStoreItem(itemId)->localToGlobal({-46, -50});
    tap(place.x, place.y);
  }
  // Marks the pile's top card and corrects the pile's number of power-ups before the draw, which
  // would otherwise not match its cards.
  void drawPowerup(int itemId) {
    board->Draw->getTopCard()->InsertedPowerup = itemId;
    board->Draw->setNumPowerups(1);
    draw();
  }
  // Changing the inventory is not enough once the store is up: the event is what tells it to
  // update the count.
  static void receive(int itemId, int quantity) {
    PlayerItems::addItemToInventory(itemId, quantity);
    ValueMap data;
    data["ID"] = itemId;
    PlayerItemsEvent event(PlayerItemsEvent::ItemUpdateEvent, data);
    KestrinTarvo::Singleton->dispatchEvent(event);
  }
  bool takesTaps() const { return store->taps.isOpen() && board->drawing.isOpen(); }
  // The first slot stands one icon width from the left, each further one an icon and its padding
  // later. Comparing stage and local places also shows a scroll that did not return to 0.
  void expectAtRest() const {
    double x = store->iconWidth();
    for (const auto& slot : store->slots()) {
      EXPECT_DOUBLE_EQ(store->globalToLocal(slot->localToGlobal({})).x, x) << slot->itemID();
      EXPECT_DOUBLE_EQ(slot->x(), x);
      EXPECT_TRUE(slot->visible && slot->scaleX() == 1 && slot->y() == 0) << slot->itemID();
      x += store->iconWidth() + StoreDrum::ITEM_PADDING;
    }
  }

  std::shared_ptr<StoreInHoleBottom_v2> store;
};

TEST_F(StoreTest, SlotsStandInTheOrderInWhichTheyUnlock) {
  enter();
  EXPECT_THAT(order(), ElementsAre(1005, 1002, 1010, 1009, 1008, 1007, 1006, 1004));
  expectAtRest();
  EXPECT_TRUE(takesTaps());
}

TEST_F(StoreTest, StaysAwayUntilThePlayerHasComeFarEnough) {
  enter(5, 7);
  EXPECT_FALSE(store->showing());
  EXPECT_TRUE(takesTaps());
  enter(7, 7);
  EXPECT_TRUE(store->showing());
  EXPECT_EQ(StoreInHoleBase::getStoreItemLockedText(MulliganItem), L["ITEM_POWERUP_LOCKED_UNTIL"]);
  EXPECT_EQ(StoreInHoleBase::getStoreItemLockedText(JokerItem), L["ITEM_POWERUP_LOCKED_DEFAULT"]);
}

TEST_F(StoreTest, TheDrumWrapsSqueezesAndSettles) {
  struct Case {
    double step, moved;
    int front;  // index of the slot that leads then
    double position, width;
  };
  // Slot 0 rests at the step less 10, so at 90 for 100. Moved by 250 it stands at 340 and three
  // slots come in before it: slot 5 leads at 40, and its width is (40 + 10) / 100. A slot comes in
  // when the leader reaches a full step, as 9 and 10 show, and leaves at -5, as -94 and -95 show.
  // A move of -1725 is two whole turns and 125 more.
  for (const Case& c : {Case{100, 250, 5, 40, 0.5}, Case{100, -94, 0, -4, 0.06}, Case{100, -95, 1, 95, 1},
                        Case{100, 9, 0, 99, 1}, Case{100, 10, 7, 0, 0.1}, Case{100, -1725, 1, 65, 0.75},
                        Case{200, 10, 7, 0, 0.05}}) {
    SCOPED_TRACE(c.moved);
    const auto scroll = make<VortElementContainer>(), slots = make<VortElementContainer>();
    for (int i = 0; i < 8; ++i) {
      PremiumItems::Item item;
      item.set_item_id(i);
      slots->addChild(make<StoreInHoleItemBase>(item, nullptr));
    }
    StoreDrum drum(scroll, slots, c.step, 400);
    drum.layOut();
    scroll->setX(c.moved);
    drum.update(false);
    drum.settle();
    for (int i = 0; i < 8; ++i) {
      const auto& slot = static_cast<StoreInHoleItemBase&>(*slots->getChildAt(i));
      EXPECT_EQ(slot.itemID(), (c.front + i) % 8);
      EXPECT_DOUBLE_EQ(slot.x(), c.position + i * c.step);
      EXPECT_DOUBLE_EQ(slot.scaleX(), i == 0 ? c.width : 1);
    }
    // Settling hands the distance over to the slots, so the next drag starts from 0.
    EXPECT_EQ(scroll->x(), 0);
  }
}

TEST_F(StoreTest, ADragTurnsTheDrumAndPressesNothing) {
  receive(BullseyeItem, 1);
  enter();
  display->pointerDown(900, 720);
  for (int x = 880; x >= 760; x -= 20) {
    display->pointerMove(x, 720);
    frames(1);
  }
  display->pointerUp(760, 720);
  seconds(2);
  EXPECT_NE(order().front(), ShuffleItem);
  EXPECT_FALSE(StoreInHoleItemDialogBase::isShowing());
  expectAtRest();
}

TEST_F(StoreTest, AFlingThatAPressStopsStillComesToRestOnASlot) {
  enter();
  display->pointerDown(900, 720);
  for (int x = 870; x >= 780; x -= 30) {
    display->pointerMove(x, 720);
    frames(1);
  }
  display->pointerUp(780, 720);
  // Two frames let the drum run on after the release, so the next press catches it between slots.
  frames(2);
  display->pointerDown(800, 720);
  display->pointerUp(800, 400);  // off the slot, which opens nothing
  seconds(2);
  EXPECT_FALSE(DialogBase::isActive());
  expectAtRest();
}

TEST_F(StoreTest, AnItemsDialogHoldsTheDrawPileUntilATapBesideItCloses) {
  receive(BullseyeItem, 2);
  receive(JokerItem, 1);
  enter();
  press(BullseyeItem);
  press(JokerItem);  // loses to the first
  seconds(1.2);
  ASSERT_TRUE(StoreInHoleItemDialogBase::isShowing());
  // Weak, so that the check below sees the dialog destroyed. It stops showing with the tap, but
  // needs time to leave.
  const std::weak_ptr dialog = StoreInHoleItemDialogBase::dialog();
  EXPECT_FALSE(draw());

  tap(512, 100);
  EXPECT_FALSE(StoreInHoleItemDialogBase::isShowing());
  seconds(3);
  EXPECT_TRUE(dialog.expired());
  EXPECT_FALSE(store->isPowerupActive());
  EXPECT_EQ(PlayerItems::getInventoryItemCount(BullseyeItem), 2);
  EXPECT_TRUE(takesTaps());
  expectAtRest();
}

TEST_F(StoreTest, CountsStepOneByOneUnlessTheyArePaused) {
  enter();
  store->showAttention();
  EXPECT_FALSE(stack(JokerItem).hasAttention());
  receive(JokerItem, 3);
  // The first step shows at once and the others follow; units that arrive meanwhile join the same
  // climb, 3 + 2 = 5.
  EXPECT_EQ(stack(JokerItem).shownCount(), 1);
  seconds(0.3);
  EXPECT_EQ(stack(JokerItem).shownCount(), 2);
  receive(JokerItem, 2);
  seconds(1);
  EXPECT_EQ(stack(JokerItem).shownCount(), 5);
  EXPECT_TRUE(stack(JokerItem).hasAttention());

  // While the count is paused neither the event nor an arrival changes it, and ending the pause
  // with false does not catch up. The next arrival shows the true total, 6.
  store->pauseStoreItemDisplayUpdate(JokerItem);
  receive(JokerItem, 1);
  store->itemArrived(JokerItem);
  store->unpauseStoreItemDisplayUpdate(JokerItem, false);
  seconds(1);
  EXPECT_EQ(stack(JokerItem).shownCount(), 5);
  store->itemArrived(JokerItem);
  EXPECT_EQ(stack(JokerItem).shownCount(), 6);
}

TEST_F(StoreTest, ADrawnCardCountsWhenItLandsAndASecondBouncesOff) {
  enter();
  drawPowerup(JokerItem);
  seconds(0.8);
  // The card is still flying, so the screen is closed and the unit not yet owned. After landing it
  // counts as free, but the stack shows 0, because the card lies in the free slot.
  EXPECT_FALSE(store->taps.isOpen() || board->drawing.isOpen());
  EXPECT_EQ(PlayerItems::getInventoryItemCount(JokerItem), 0);
  seconds(0.5);
  EXPECT_EQ(PlayerItems::getInventoryItemFreeCount(JokerItem), 1);
  EXPECT_EQ(stack(JokerItem).shownCount(), 0);
  ASSERT_TRUE(takesTaps());

  drawPowerup(BullseyeItem);
  seconds(2);
  EXPECT_EQ(store->freeSlot()->card()->itemID(), JokerItem);
  EXPECT_EQ(PlayerItems::getInventoryItemCount(BullseyeItem), 0);
  EXPECT_THAT(EventUtils::log().back(), testing::HasSubstr("bullseye_lost"));
  EXPECT_TRUE(takesTaps());
  EXPECT_FALSE(store->movePowerupCardToFreeSlot(MulliganItem, 0, 0));  // never free
}

TEST_F(StoreTest, AFirstDrawThatGivesAPowerupIsFollowedByACard) {
  PlayerState::the().currentHoleId = 70;
  startHole({row({"5C", "6S", "9D"})}, R"("draw_pile_count":20,"powerup_drop":0)");
  while (!board->isDealing()) frames(1);
  // The card has to be marked while the deal runs, before the first draw. That draw yields a
  // power-up and no discard, so another card must follow for play to begin.
  drawPowerup(JokerItem);
  ASSERT_EQ(board->Draw->numPowerups(), 1) << "no tap counts yet";
  waitForPlay();
  seconds(3);
  EXPECT_EQ(PlayerItems::getInventoryItemCount(JokerItem), 1);
  EXPECT_TRUE(board->VisibleDiscard);
}

TEST_F(StoreTest, DrumAndFreeSlotStepAsideForADoubleDeal) {
  enter();
  const auto places = [&] { return std::pair(store->localToGlobal({}).x, store->freeSlot()->x()); };
  const auto usual = places();
  board->enableDoubleDeal();
  seconds(4);
  EXPECT_EQ(places(), std::pair(usual.first + 24, usual.second + 24));
  board->endDoubleDeal();
  // There is no wait here: the end of a double deal must put both back at once.
  EXPECT_EQ(places(), usual);
}

TEST_F(StoreTest, AFreeCardIsSpentBeforeABoughtOneAndLeavesItsSlot) {
  Settings::setSeen(Settings::TUTORIAL_FREE_POWERUP);
  receive(BullseyeItem, 1);
  enter();
  drawPowerup(BullseyeItem);
  seconds(2);
  store->showStoreItemDialog(BullseyeItem);
  seconds(1.2);
  // One unit is free and one bought. After the Bullseye hits this card, the free slot is empty and
  // the bought unit remains, in count and on the stack.
  const Point card = board->ClickableCards.front()->localToGlobal({});
  tap(card.x, card.y);
  seconds(4);
  EXPECT_FALSE(store->freeSlot()->occupied());
  EXPECT_EQ(PlayerItems::getInventoryItemCount(BullseyeItem), 1);
  EXPECT_EQ(stack(BullseyeItem).shownCount(), 1);
  EXPECT_TRUE(takesTaps());
}

TEST_F(StoreTest, AFreeCardIsGoodEvenWhenItsUnitWasSpentElsewhere) {
  Settings::setSeen(Settings::TUTORIAL_FREE_POWERUP);
  receive(BullseyeItem, 1);
  enter();
  drawPowerup(BullseyeItem);
  seconds(2);
  PlayerItems::useItem(BullseyeItem);
  // The unit behind the card is already gone, yet the card still works, and the bought unit is not
  // taken in its stead.
  EXPECT_TRUE(store->freeSlot()->consumePowerup());
  EXPECT_EQ(PlayerItems::getInventoryItemPurchasedCount(BullseyeItem), 1);
}

TEST_F(StoreTest, CardsForAnItemWithoutASlotMakeOneAndAllLand) {
  enter();
  StoreInHoleBase::Icons icons;
  for (int i = 0; i < 3; ++i) icons.push_back(board->CardEffects->addChild(make<VortElementContainer>()));
  EXPECT_TRUE(store->movePowerupArrayToStore(GreatShotItem, icons, 0, 0.2));
  // Time for the three icons to land. The item had no slot, so a new one leads the drum, and the
  // icons must be off the stage.
  seconds(3);
  EXPECT_THAT(order(), ElementsAre(1011, 1005, 1002, 1010, 1009, 1008, 1007, 1006, 1004));
  EXPECT_EQ(stack(GreatShotItem).shownCount(), 3);
  for (const auto& icon : icons) EXPECT_FALSE(icon->parent());
  EXPECT_TRUE(takesTaps());
  expectAtRest();

  EXPECT_TRUE(store->movePowerupCardToStore(JokerItem, 100, 100));
  seconds(2);
  EXPECT_EQ(PlayerItems::getInventoryItemFreeCount(JokerItem), 1);
  EXPECT_TRUE(takesTaps());
}

TEST_F(StoreTest, TheBundleLeavesWithItsOfferAndAScrollWaitsForIt) {
  PlayerItems::setBundleOffers(0);
  enter();
  ASSERT_EQ(order().front(), BundleItem);
  PlayerItems::setBundleOffers(-1);
  receive(BundleItem, 1);
  int completions = 0;
  store->removeItemFromStore(BundleItem, [&completions] { ++completions; });
  // Asked for while the bundle is still leaving. Both callbacks must run, and the drum then starts
  // at the joker, with the others in their old order around the ring.
  store->showPowerup(JokerItem, [&completions] { ++completions; });
  seconds(2);
  EXPECT_EQ(completions, 2);
  EXPECT_THAT(order(), ElementsAre(1009, 1008, 1007, 1006, 1004, 1005, 1002, 1010));
  EXPECT_TRUE(takesTaps());
  expectAtRest();
}

TEST_F(StoreTest, TheHoleOfANewPowerupGivesOneAwayAndOpensItsDialog) {
  enter(14, 14);
  EXPECT_EQ(order().front(), JokerItem);
  ASSERT_TRUE(StoreInHoleBottomDialogTutorial::isShowing());
  const std::weak_ptr gift = StoreInHoleBottomDialogTutorial::dialog();
  // The locked pointer lives for this one statement, so the test does not keep the dialog from
  // expiring.
  const Point okay = gift.lock()->findChildByName<Button>("inst_advanceBtn")->localToGlobal({60, 25});
  tap(okay.x, okay.y);
  seconds(2.5);
  EXPECT_TRUE(gift.expired());
  ASSERT_TRUE(StoreInHoleItemDialogBase::isShowing());
  EXPECT_EQ(StoreInHoleItemDialogBase::dialog()->free(), 1);
}

// Each of these is cut short at every moment of its course.
TEST_F(StoreTest, NothingOfItOutlivesTheHole) {
  receive(ShuffleItem, 1);
  // The actions read `store` when they run, so they work on the store of the latest enter().
  const std::function<void()> actions[] = {[] { StoreInHoleBottomDialogTutorial::closeOpenDialog(); },
                                           [this] { drawPowerup(BullseyeItem); },
                                           [this] { store->showStoreItemDialog(ShuffleItem); }};
  for (const auto& action : actions) {
    for (double delay = 0; delay < 1.5; delay += 0.35) {
      enter(&action == actions ? 14 : 13, 14);
      action();
      seconds(delay);
      // Empties the fixture's own pointer, which would otherwise keep the store alive. The board
      // goes next, and what remains after 1.5 s would be a leak.
      const std::weak_ptr gone = std::exchange(store, nullptr);
      board->exitGame(false);
      GameBoard::clearBoard();
      seconds(1.5);
      EXPECT_TRUE(gone.expired()) << delay;
      EXPECT_FALSE(DialogBase::isActive() || StoreInHoleItemDialogBase::isShowing()) << delay;
      EXPECT_EQ(KestrinTarvo::GameStage->getLayerBase()->numChildren(), 0) << delay;
    }
  }
}

}  // namespace
