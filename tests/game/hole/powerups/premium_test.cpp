// The store's power-ups, opened in the store and used by taps on the screen.

#include "game/core/player/PlayerState.h"

#include "game/core/player/PremiumItems.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/HazardKind.h"
#include "game/hole/board/BoardTest.h"
#include "game/hole/hud/TimerDisplay.h"
#include "game/hole/powerups/CardsGoneWild.h"
#include "game/hole/powerups/MegaPowerup.h"
#include "game/hole/powerups/premium/PremiumPowerupBase.h"
#include "game/hole/powerups/premium/makePremiumPowerup.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/store/StoreInHoleItemDialogBase.h"
#include "game/kit/assets/Music.h"
#include "game/kit/assets/SoundEffects.h"
#include "platform/sound/SilentSound.h"

namespace {

using enum PremiumItems::ItemId;
using testing::UnorderedElementsAreArray;

// start() deals a hole and waits until it can be played, open() gives the player one unit and
// opens the item through the store, and use() then taps the screen and expects that unit to be
// spent. expectHandedBack() is the end check for power-ups that worked and for cancelled ones.
class PremiumPowerups : public BoardTest {
 protected:
  PremiumPowerups() { PlayerState::the().currentHoleId = 200; }  // all are unlocked

  void start(const std::vector<std::string>& tableaus) {
    startHole(tableaus, R"("draw_pile_count":10,"star_criteria":[700000,800000,900000])");
    waitForPlay();
    seconds(1);
  }
  // Of all kinds: plain, rough, water with a card that it locks, and a bomb far from the others.
  void startMixed() {
    // The tests aim by these x values at y 200: 300 is rough, 400 water, 500 the card it locks and
    // 900 the bomb. A tap at 700, 400 meets no card.
    start({placed({{"9C", 100, 200},
                   {"5D", 200, 200},
                   {"11S", 300, 200, "R"},
                   {"12H", 400, 200, "W"},
                   {"2S", 500, 200, "N", "", "waterLocked"},
                   {"", 900, 200, "P03"}})});
  }
  // Adds its own unit, so the count afterwards is one higher than before. A failed assertion
  // leaves just this helper, and the calling test goes on.
  void open(int item) {
    PlayerItems::addItemToInventory(item);
    board->Store->showStoreItemDialog(item);
    for (int i = 0; i < 200 && !board->Store->isPowerupActive(); ++i) frames(1);
    ASSERT_TRUE(board->Store->isPowerupActive());
  }
  // Expects a count of 0, not merely one less, so the player may own none of the item before the
  // call.
  void use(int item, double x, double y = 200) {
    open(item);
    seconds(0.5);
    tap(x, y);
    EXPECT_EQ(PlayerItems::getInventoryItemCount(item), 0);
  }
  // A finished power-up must leave nothing in the way: no click mask, a free store, an open draw
  // pile and cards that take taps.
  void expectHandedBack() {
    EXPECT_FALSE(board->Store->isPowerupActive());
    EXPECT_TRUE(board->Store->available());
    EXPECT_TRUE(board->drawing.isOpen());
    EXPECT_FALSE(board->CardStage->getChildByName("clickMask"));
    for (const auto& card : board->ClickableCards) EXPECT_TRUE(card->interactive);
  }

  static std::string face(const GameCard& card) { return card.toString(); }
  static std::string place(const GameCard& card) {
    return testing::PrintToString(
        std::tuple(card.x(), card.y(), card.rotation(), card.scaleX(), card.offsetX()));
  }
  std::vector<std::string> all(std::string (*describe)(const GameCard&)) const {
    std::vector<std::string> texts;
    for (const auto& card : board->tableauCards()) texts.push_back(describe(*card));
    return texts;
  }
};

TEST_F(PremiumPowerups, ACancelledOneLeavesAllAsItWas) {
  startMixed();
  draw();
  seconds(1);
  const auto faces = all(&face), places = all(&place);
  const auto discard = board->CurrentDiscard;
  const std::string discardPlace = place(*discard);
  for (const int item : {ITEMID_MULLIGAN, ITEMID_DEFUSER, ITEMID_SHUFFLE, ITEMID_ANTIHAZARD, ITEMID_FLIPSIDE,
                         ITEMID_MEGA, ITEMID_JOKER, ITEMID_BULLSEYE}) {
    for (const int wait : {1, 12, 25, 45}) {  // frames: in every phase of the previews
      SCOPED_TRACE(std::to_string(item) + " after " + std::to_string(wait));
      // Read before open() adds its unit. A cancel spends nothing, so units pile up: a player who
      // began with none owns 4 in the fourth round of an item.
      const int owned = PlayerItems::getInventoryItemCount(item) + 1;
      open(item);
      frames(wait);
      StoreInHoleItemDialogBase::closeOpenDialog();
      seconds(1.2);
      expectHandedBack();
      EXPECT_EQ(PlayerItems::getInventoryItemCount(item), owned);
      EXPECT_EQ(all(&face), faces);
      EXPECT_EQ(all(&place), places);
      EXPECT_EQ(board->VisibleDiscard, discard);
      EXPECT_EQ(board->CurrentDiscard, discard);
      EXPECT_EQ(place(*discard), discardPlace);
      EXPECT_FALSE(MegaPowerup::isCurrentlyActive());
    }
  }
}

TEST_F(PremiumPowerups, ATapWhileACancelledPreviewLeavesSpendsNothing) {
  startMixed();
  open(ITEMID_BULLSEYE);
  seconds(0.5);
  StoreInHoleItemDialogBase::closeOpenDialog();
  // The dialog is closed but the power-up has not left yet; without this moment the tap below
  // would prove nothing.
  ASSERT_TRUE(board->Store->isPowerupActive());
  tap(100, 200);
  seconds(1);
  EXPECT_EQ(PlayerItems::getInventoryItemCount(ITEMID_BULLSEYE), 1);
  expectHandedBack();
}

TEST_F(PremiumPowerups, ATableauClearedMeanwhileTakesTheDialogWithIt) {
  start({row({"9C"}), row({"5D"})});
  open(ITEMID_BULLSEYE);
  // Played by a direct call, since a tap on the card would be a Bullseye. It is the first
  // tableau's sole card, so the hole moves on to the 5D with the dialog still open.
  board->helperPlayCard(find("9C"));
  seconds(1);
  expectHandedBack();
  waitForPlay();
  EXPECT_EQ(PlayerItems::getInventoryItemCount(ITEMID_BULLSEYE), 1);
  EXPECT_FALSE(StoreInHoleItemDialogBase::isShowing());
}

TEST_F(PremiumPowerups, DeFuserMakesACritterPlain) {
  startMixed();
  use(ITEMID_DEFUSER, 900);
  tap(900, 200);  // a second tap sets nothing off
  seconds(2.3);
  // The bomb was placed last, so back() is that card. It turns plain but stays, which keeps the
  // count at 6.
  EXPECT_TRUE(board->tableauCards().back()->isPlain());
  EXPECT_EQ(board->CardsOnBoard, 6);
  expectHandedBack();
}

TEST_F(PremiumPowerups, BullseyeClearsItsCardAndScoresItOnce) {
  startMixed();
  // Aims at the water card. Clearing it must also unlock the 2S, and its 300 points may be counted
  // once.
  use(ITEMID_BULLSEYE, 400);
  seconds(3);
  EXPECT_FALSE(find("12H"));
  EXPECT_FALSE(find("2S")->isLocked());
  EXPECT_EQ(score(), 300);
  expectHandedBack();
}

TEST_F(PremiumPowerups, BullseyeOnRoughShowsTheDiscardThatItCosts) {
  startMixed();
  const auto discard = board->CurrentDiscard;
  use(ITEMID_BULLSEYE, 300);
  // The discard changes at some point of the animation, so the loop watches for it, for at most
  // 300 frames.
  for (int i = 0; i < 300 && board->CurrentDiscard == discard; ++i) frames(1);
  seconds(0.45);  // the new discard has landed
  EXPECT_EQ(board->CardEffects->numChildren(), 1);
  seconds(2);
  EXPECT_FALSE(find("11S"));
  EXPECT_TRUE(board->VisibleDiscard && board->VisibleDiscard != discard);
  expectHandedBack();
}

TEST_F(PremiumPowerups, GreatShotPutsACritterInPlaceOfAHazard) {
  startMixed();
  // Holds the card object itself, because find() goes by the face, which may differ once the card
  // is a critter.
  const auto rough = find("11S");
  PlayerItems::addItemToInventory(ITEMID_GREATSHOT);
  const auto powerup = makePremiumPowerup(ITEMID_GREATSHOT, *board);  // the store has no slot for it
  powerup->start();
  powerup->onCardHit(rough);
  seconds(1.3);
  EXPECT_TRUE(rough->isCritter(CritterKind::BONUS_EXPLOSIVE));
  EXPECT_EQ(rough->HazardType, HazardKind::NONE);
  expectHandedBack();
}

TEST_F(PremiumPowerups, AnyCardPlaysOnTheJokerEvenBeforeItHasLanded) {
  startMixed();
  open(ITEMID_JOKER);
  // There is no wait after open(), so the joker is still on its way when the 9C at x 100 is
  // tapped.
  tap(100, 200);
  seconds(1);
  EXPECT_EQ(board->VisibleDiscard->Value, 9);
  expectHandedBack();
}

TEST_F(PremiumPowerups, ACancelledJokerInDoubleDealReturnsTheFirstPile) {
  startMixed();
  board->enableDoubleDeal();
  seconds(4);
  // Notes both piles: the cancel has to bring back the first and leave the second as it was. The
  // 5D then goes onto the first, whose value becomes 5.
  const auto first = board->CurrentDiscard, second = board->CurrentDiscard2;
  open(ITEMID_JOKER);
  seconds(0.5);
  StoreInHoleItemDialogBase::closeOpenDialog();
  seconds(1);
  EXPECT_EQ(board->CurrentDiscard, first);
  EXPECT_EQ(board->VisibleDiscard2, second);
  EXPECT_TRUE(play("5D"));
  seconds(1);
  EXPECT_EQ(board->VisibleDiscard->Value, 5);
}

TEST_F(PremiumPowerups, MulliganIsOnlySpentOnAMove) {
  startMixed();
  open(ITEMID_MULLIGAN);
  seconds(0.5);
  tap(700, 400);
  seconds(1);
  EXPECT_EQ(PlayerItems::getInventoryItemCount(ITEMID_MULLIGAN), 1);

  // Takes away the unit that the first half left unspent, because use() adds one and expects none
  // afterwards.
  PlayerItems::removeItemFromInventory(ITEMID_MULLIGAN);
  play("5D");
  seconds(1);
  use(ITEMID_MULLIGAN, 700, 400);
  seconds(1.5);
  EXPECT_TRUE(find("5D"));
  EXPECT_EQ(board->VisibleDiscard->Value, 4);
  expectHandedBack();
}

TEST_F(PremiumPowerups, AMulliganCancelledInItsFoldSnapsOpen) {
  startMixed();
  play("5D");
  seconds(1);
  const std::string atRest = place(*board->VisibleDiscard);
  open(ITEMID_MULLIGAN);
  // Waits for the first frame in which the discard has left its resting place, so the cancel falls
  // into the fold. The card is still away 0.15 s later and exactly at rest after 0.35 s.
  for (int i = 0; i < 200 && place(*board->VisibleDiscard) == atRest; ++i) frames(1);
  StoreInHoleItemDialogBase::closeOpenDialog();
  seconds(0.15);
  EXPECT_NE(place(*board->VisibleDiscard), atRest);
  seconds(0.2);
  EXPECT_EQ(place(*board->VisibleDiscard), atRest);
}

TEST_F(PremiumPowerups, ShuffleMovesFacesAndKeepsCrittersOffHazards) {
  startMixed();
  const auto faces = all(&face), places = all(&place);
  for (int round = 0; round < 8; ++round) {
    // A round must differ from the one before it, while the set of faces is compared with the
    // test's start, so a face lost or doubled in some round is noticed.
    const auto before = all(&face);
    use(ITEMID_SHUFFLE, 700, 400);
    seconds(2.5);
    EXPECT_NE(all(&face), before);
    EXPECT_THAT(all(&face), UnorderedElementsAreArray(faces));
    EXPECT_EQ(all(&place), places);
    for (const auto& card : board->tableauCards()) EXPECT_TRUE(card->isPlain() || !card->hasHazard());
    expectHandedBack();
  }
}

TEST_F(PremiumPowerups, AntiHazardAndFlipsideChangeTheirCardsOnly) {
  startMixed();
  use(ITEMID_FLIPSIDE, 700, 400);
  seconds(1.5);
  // The flips are 9C to 9D, 5D to 5S, 11S to 11H and 12H to 12C. The 2S, which the water locks,
  // keeps its face.
  for (const char* card : {"9D", "5S", "11H", "12C", "2S"}) EXPECT_TRUE(find(card)) << card;
  expectHandedBack();

  use(ITEMID_ANTIHAZARD, 700, 400);
  seconds(2);
  for (const char* card : {"11H", "12C", "2S"}) EXPECT_TRUE(find(card)->isNormalCard()) << card;
  expectHandedBack();
}

TEST_F(PremiumPowerups, ARampageGoesOnInTheNextTableau) {
  // The rampage takes twelve cards: three here and nine of the next tableau's twelve, which leaves
  // 3 in round 1, counted from 0.
  start({row({"9C", "9D", "9H"}), row(std::vector<std::string>(12, "9S"))});
  use(ITEMID_MEGA, 700, 450);
  seconds(2);
  EXPECT_FALSE(board->Store->available());
  seconds(16);
  EXPECT_EQ(board->CurrentRound, 1);
  EXPECT_EQ(board->CardsOnBoard, 3);
  EXPECT_FALSE(MegaPowerup::getPowerUp());
  expectHandedBack();
}

TEST_F(PremiumPowerups, TheMusicWaitsUntilTheChasesTuneHasEnded) {
  const auto sound = std::make_shared<SilentSound>(Platform::the().clock);
  Platform::the().sound = sound;
  sound->lengthsMs = {{"course", 200000}, {"Kestrin_HotLineSpecial", 50000}};
  SoundEffects::init();
  Music::init();
  Music::setGameMusic(sound->packaged("course"));
  start({row(std::vector<std::string>(20, "9S"))});
  std::vector<std::string> tunes;
  const auto hear = [&](double time) {
    sound->plays.clear();
    seconds(time);
    for (const auto& play : sound->plays) {
      if (sound->lengthsMs.contains(play.sound)) tunes.push_back(play.sound);
    }
  };
  use(ITEMID_MEGA, 700, 450);
  // The chase's tune lasts 50 s. After 45 s the rampage is over but its tune is not, so no music
  // starts; the next 10 s pass the tune's end, and the course music resumes once.
  hear(45);
  EXPECT_FALSE(MegaPowerup::getPowerUp());
  EXPECT_EQ(tunes, std::vector<std::string>());
  hear(10);
  ASSERT_EQ(tunes, std::vector<std::string>{"course"});
  EXPECT_GT(sound->plays.back().startMs, 1000);
}

TEST_F(PremiumPowerups, ALeavingDarezoLeavesTheNextItemAlone) {
  startMixed();
  for (const int next : {ITEMID_SHUFFLE, ITEMID_MEGA}) {
    board->Store->startPowerup(ITEMID_MEGA);
    seconds(1);
    board->Store->hidePowerup();
    // Follows hidePowerup() without a frame between them, so the old darezo is still leaving while
    // the next item opens. It must neither close a Shuffle nor switch off a new Mega.
    board->Store->startPowerup(next);
    seconds(1);
    EXPECT_TRUE(board->Store->isPowerupActive());
    EXPECT_EQ(MegaPowerup::isCurrentlyActive(), next == ITEMID_MEGA);
    board->Store->hidePowerup();
    seconds(1);
    expectHandedBack();
  }
}

TEST_F(PremiumPowerups, TimeThatRunsOutInARampageEndsTheHoleAfterIt) {
  start({row(std::vector<std::string>(20, "9S"))});
  seconds(3);  // the clock runs
  use(ITEMID_MEGA, 700, 450);
  board->TimeKeeper->Untimed = false;
  // One second remains, yet after three neither leeway nor game over has begun, because the
  // rampage holds them back. It takes its full twelve of the 20 cards, leaving 8, before the hole
  // ends.
  board->TimeKeeper->setSecondRemaining(1);
  seconds(3);
  EXPECT_FALSE(board->InLeewayPeriod || board->GameOver);
  seconds(5);
  EXPECT_TRUE(board->GameOver);
  EXPECT_EQ(board->CardsOnBoard, 8);
}

TEST_F(PremiumPowerups, TimeThatRunsOutInAPreviewEndsTheHoleAndSpendsNothing) {
  for (const int item : {ITEMID_JOKER, ITEMID_SHUFFLE, ITEMID_MEGA}) {
    SCOPED_TRACE(item);
    startMixed();
    seconds(3);
    open(item);
    board->TimeKeeper->Untimed = false;
    board->TimeKeeper->setSecondRemaining(1);
    seconds(2);
    if (item == ITEMID_MEGA) StoreInHoleItemDialogBase::closeOpenDialog();  // the clock waits for the darezo
    seconds(3);
    EXPECT_TRUE(board->GameOver);
    EXPECT_FALSE(StoreInHoleItemDialogBase::isShowing());
    tap(100, 200);
    EXPECT_EQ(PlayerItems::getInventoryItemCount(item), 1);
  }
}

TEST_F(PremiumPowerups, XRayIsNoPowerupAndHandsTheStoreBackWhenItsVisionBegins) {
  startMixed();
  board->Store->disableStore();
  board->Store->startPowerup(ITEMID_XRAY);
  seconds(0.3);
  EXPECT_FALSE(board->Store->available());
  seconds(5);
  expectHandedBack();
}

TEST_F(PremiumPowerups, CardsGoneWildPlaysTenCardsOfAnyValue) {
  // Twelve cards for ten plays, so the eleventh is refused while cards are still there. By then
  // the 4 from the start is the discard again, and a 9 does not fit it.
  start({row(std::vector<std::string>(12, "9S"), "04")});
  int completions = 0;
  MegaPowerup::setType(MegaPowerup::Type::CardsGoneWild);
  MegaPowerup::start(1, [&] { ++completions; });
  for (int i = 0; i < 10; ++i) EXPECT_TRUE(play("9S"));
  EXPECT_FALSE(play("9S"));
  EXPECT_EQ(completions, 1);
  EXPECT_EQ(board->CurrentDiscard->Value, 4);
  EXPECT_FALSE(CardsGoneWild::isActive());
}

}  // namespace
