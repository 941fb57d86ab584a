// Holes of all kinds, played by somebody who taps, draws, pauses, takes back, uses and cancels power-ups, and
// leaves at random. Build it with the address and undefined-behaviour checkers for a long run.

#include "RandomHoleTest.h"
#include "game/core/player/PlayerState.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/powerups/CardsGoneWild.h"
#include "game/hole/powerups/MegaPowerup.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/store/StoreInHoleItemDialogBase.h"
#include "game/kit/assets/Background.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/ui/GenericDialog.h"
#include "renderer/elements/VortImage.h"

namespace {

// Each hole is built from random choices, played with random actions and then left, and the test
// checks that nothing of it remains. The helpers share the board and the count of power-ups used,
// which grows over all the holes.
class Endurance : public RandomHoleTest {
 protected:
  Endurance() : RandomHoleTest(30) {
    Textures::init();
    // The scenery stays on the base layer through the whole run, which is why one child is
    // expected there after each hole, not none.
    _scenery = KestrinTarvo::GameStage->getLayerBase()->addChild(make<Background>());
    Background::init();
    Background::goTo(Background::GAME);
  }

  // Later cards lie on earlier ones.
  std::string randomTableau() {
    static constexpr const char* Types[] = {"S",   "D",   "W",   "R",   "GG",  "P01",
                                            "P02", "P03", "P05", "P09", "P15", "P_RANDOM"};
    std::string cards;
    // upTo(n) stays below n, so there are 1 to 30 cards.
    const int count = 1 + upTo(30);
    bool hasKey = false;
    for (int id = 0; id < count; ++id) {
      std::string covers;
      // A card is covered only by some of the next five, and never by an id past the end. As
      // covers always have a higher id, no two cards can wait for each other.
      for (int above = id + 1; above < std::min(count, id + 6); ++above) {
        if (chance(25)) covers += (covers.empty() ? "\"" : ",\"") + std::to_string(above) + "\"";
      }
      const char* type = chance(25) ? Types[upTo(std::size(Types))] : "N";
      // Locks lie under their keys, or they might wait for each other.
      const bool mayLock = !hasKey && type == std::string("N");
      // A tenth of the cards that may be locked get a water lock, and a tenth of the rest a sand
      // lock, which is 9 in 100.
      const char* lock = !mayLock     ? ""
                         : chance(10) ? R"("waterLocked":"1",)"
                         : chance(10) ? R"("sandLocked":"1",)"
                                      : "";
      // This is set after the lock of the same card was chosen, and it stays set. With a key at id
      // 5, only ids 0 to 4 can carry locks, so every key lies above the cards it opens.
      hasKey |= type == std::string(HoleLayout::TYPE_SAND_WEDGE) ||
                type == std::string(HoleLayout::TYPE_WATER_HAZARD);
      cards += (id ? "," : "") + std::string(R"({"id":")") + std::to_string(id) + R"(","x":")" +
               std::to_string(100 + upTo(800)) + R"(","y":")" + std::to_string(160 + upTo(400)) +
               R"(","faceUp":")" + std::to_string(upTo(2)) + R"(","type":")" + type + R"(",)" + lock +
               R"("covers":[)" + covers + "]}";
    }
    return document(cards);
  }

  void startRandomHole(int number) {
    // This must come before the first random choice, since everything about the hole follows from
    // its number.
    startChance(number);
    GameSettings::UnlockFireAtHole = GameSettings::UnlockFlawlessAtHole = 0;
    GameSettings::FlawlessTrigger = 4 + upTo(20);
    // In half of the holes the trigger is the largest int, which no streak reaches. In the others
    // it is at most 3 above the plain one and may equal it.
    GameSettings::SuperFlawlessTrigger = chance(50) ? GameSettings::FlawlessTrigger + upTo(4) : 2147483647;
    GameSettings::Setting52Card_Force52CardDeck = chance(20);
    GameSettings::Setting52Card_ClearAllCardsNotRequired = chance(50);
    GameSettings::Setting52Card_CarryOverDrawPile = chance(50);
    GameBoard::SweeperMode = chance(10);
    std::vector<std::string> tableaus;
    for (int i = 1 + upTo(3); i > 0; --i) tableaus.push_back(randomTableau());
    static constexpr const char* Challenges[] = {
        "streak",     "onlyHearts",    "noFaceCard", "alternateRedBlack", "ascending",
        "descending", "enterFlawless", "enterFire",  "enterTarvo",        "getScore",
        "drawLimit",  "noMistakes",    "clearTab"};
    // The challenge goes by the hole's number and not by chance, so any thirteen holes in a row
    // try each of them once.
    const std::string rules =
        R"("challenge":")" + std::string(Challenges[number % std::size(Challenges)]) +
        R"(","challenge_param":)" + std::to_string(upTo(6)) + R"(,"draw_pile_count":)" +
        std::to_string(1 + upTo(40)) +
        R"(,"powerup_drop":90,"powerup_probs":[1,1,1,1,1,1,1,1],"star_criteria":[500,2000,5000])";
    // Mistakes cost lives, and the lives last from hole to hole, so they are filled up each time.
    PlayerItems::setLives(5);
    PlayerState::the().currentHoleId = chance(80) ? 200 : 1;  // with store and streak meter, or without
    GameSettings::GreatShotCount = {Value(5 + upTo(10))};
    startHole(tableaus, rules, chance(20) ? 1 : 30);
    board->AllPlayable = chance(30);
  }

  void act() {
    // At most one thing is done in a call, and each chance counts only when those above it failed.
    // An open dialog comes before the moves, because while it shows the taps belong to its
    // power-up.
    if (chance(3)) return pauseForAWhile();
    if (StoreInHoleItemDialogBase::isShowing()) return useOrCancelPowerup();
    if (chance(6)) return openPowerup();
    if (chance(3) && !board->Store->isPowerupActive()) return board->mulliganLastCard();
    if (chance(1)) return board->convertRandomCardsToHelper(2, chance(50), 0.1);
    // The number runs from -2 to 5, so cards are also taken out of the pile.
    if (chance(1)) return board->addCardsToDrawPile(upTo(8) - 2, {}, chance(50));
    // One time in ten a random card is tapped whether it fits or not, which brings in mistakes.
    // The check for an empty list comes first, as there would be no card to pick.
    const auto move =
        chance(90) || board->ClickableCards.empty()
            ? board->findSuggestedMove()
            : board->ClickableCards[static_cast<std::size_t>(upTo(board->ClickableCards.size()))];
    board->cardClicked(move);
  }

  void openPowerup() {
    if (!board->Store->showing() || !board->Store->available() || !board->Store->taps.isOpen()) return;
    const int item = PremiumItems::ITEMID_MULLIGAN + upTo(9);
    if (item == PremiumItems::ITEMID_XRAY) {  // it has no slot
      if (MegaPowerup::getPowerUp() || board->Store->isPowerupActive()) return;
      MegaPowerup::setType(MegaPowerup::Type::CardsGoneWild);
      return MegaPowerup::start(1);
    }
    // The item goes into the inventory before its dialog opens, so the player owns what is about
    // to be used.
    PlayerItems::addItemToInventory(item);
    board->Store->showStoreItemDialog(item);
  }

  void useOrCancelPowerup() {
    // Of a hundred calls about 40 leave the dialog open, 18 close it and 42 tap a card.
    if (chance(40)) return;
    if (chance(30) || board->ClickableCards.empty()) return StoreInHoleItemDialogBase::closeOpenDialog();
    const auto& card = *board->ClickableCards[static_cast<std::size_t>(upTo(board->ClickableCards.size()))];
    StageTest::tap(card.x(), card.y());
    // The store closes to other items when the tap has set a power-up going, so this adds one only
    // for taps that worked.
    powerupsUsed += !board->Store->available();
  }

  // Left alone, every power-up ends and the board takes taps again.
  void expectBoardComesToRest() {
    seconds(1);  // a dialog may be about to open
    StoreInHoleItemDialogBase::closeOpenDialog();
    if (CardsGoneWild::isActive()) MegaPowerup::stop();
    // The wait ends as soon as the power-up does, and after 30 seconds at the latest.
    for (int i = 0; i < 30 && MegaPowerup::isCurrentlyActive(); ++i) seconds(1);
    if (GameBoard::SweeperMode && MegaPowerup::isCurrentlyActive()) return;  // tableau after tableau
    seconds(5);
    // A hole that is over, or about to be, has no resting state to compare with.
    if (!board->Running || board->InLeewayPeriod || StoreInHoleItemDialogBase::isShowing()) return;
    EXPECT_FALSE(board->Store->isPowerupActive());
    EXPECT_TRUE(board->Store->available());
    EXPECT_TRUE(board->drawing.isOpen());
    EXPECT_FALSE(board->CardStage->getChildByName("clickMask"));
    // The board keeps its own count of cards, which must agree with what really lies there.
    EXPECT_EQ(std::ssize(board->tableauCards()), board->CardsOnBoard);
    expectCardsAtRest();
    for (const auto& card : board->ClickableCards)
      EXPECT_TRUE(card->interactive && !card->Facedown && card->y() > 0) << card->toString();
  }

  void pauseForAWhile() {
    std::vector<Gate::Hold> pauses;
    // One to four holds overlap. They live in the vector, so all of them let go together when the
    // function returns, after the frames have passed.
    for (int i = upTo(3); i >= 0; --i) pauses.push_back(KestrinTarvo::Singleton->pause("test", chance(50)));
    frames(upTo(40));
  }

  // Plays on until the hole is over or the player has had enough.
  void playHole() {
    // At 60 frames a second, half of the holes are given up within 30 seconds and the others get
    // two minutes.
    const int patience = chance(50) ? upTo(60 * 30) : 60 * 120;
    int framesWithoutTaps = 0;
    for (int frame = 0; frame < patience && !board->GameOver; ++frame) {
      framesWithoutTaps = board->Running ? 0 : framesWithoutTaps + 1;
      // The count starts again whenever the board runs, so only 30 seconds at a stretch fail. The
      // assertion leaves just this function; the test itself goes on to clear up and then stops at
      // HasFailure.
      ASSERT_LT(framesWithoutTaps, 60 * 30) << "the hole hangs";
      // This makes about seven actions a second, with frames between them for cards to fly.
      if (frame % 8 == 0) act();
      frames(1);
      if (board->HoleFailUpsellShown && chance(2)) board->abandonGame();
    }
  }

  void leave() {
    frames(upTo(60 * 12));  // in the middle of the ending, or after it
    // About 30 holes in 100 are left, 21 are started again, and the rest stay as they are until
    // the board is cleared.
    if (chance(30)) return board->exitGame(false);
    if (chance(30)) return board->restartGame();
  }

  int powerupsUsed = 0;

 private:
  std::shared_ptr<Background> _scenery;
};

TEST_F(Endurance, HolesEndCleanlyHoweverTheyArePlayed) {
  int cleared = 0;
  for (int hole = firstHole; hole < firstHole + holes; ++hole) {
    startRandomHole(hole);
    // A weak pointer doesn't keep the board alive, so it can tell later whether anything else
    // still does.
    const std::weak_ptr<GameBoard> watched = KestrinTarvo::Singleton->CurrentBoard;
    SCOPED_TRACE(hole);
    playHole();
    // Every other hole is left without coming to rest first, so leaving is also tried in the
    // middle of things.
    if (hole % 2 == 0) expectBoardComesToRest();
    cleared += board->CurrentRound >= board->Hole->par();
    leave();
    GenericDialog::closeOpenDialog();
    GameBoard::clearBoard();
    // The fixture's pointer has to go before the check that the board is gone.
    board = nullptr;
    seconds(3);
    EXPECT_TRUE(watched.expired()) << hole;
    EXPECT_EQ(Background::BackgroundImg->colorTransform(), ColorTransform()) << "the light of a mode stays";
    EXPECT_EQ(TimeMan::pendingCallCount(), 0) << hole;
    EXPECT_EQ(TimeMan::frameListenerCount(), 0) << hole;
    EXPECT_EQ(KestrinTarvo::GameStage->getLayerBase()->numChildren(), 1) << hole;
    // Leaving out the first letter finds the word with a capital and without.
    EXPECT_THAT(log, testing::Not(testing::Contains(testing::HasSubstr("xception")))) << hole;
    log.clear();
    if (HasFailure()) break;
  }
  // These two guard the test itself: if hardly a hole were cleared or a power-up used, the checks
  // above would prove little. With 30 holes, more than 3 and more than 10 are needed.
  EXPECT_GT(cleared, holes / 10);
  EXPECT_GT(powerupsUsed, holes / 3);
  // The switch is static and would otherwise reach into the tests that run next.
  GameBoard::SweeperMode = false;
}

}  // namespace
