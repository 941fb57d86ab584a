/*
 * Plays holes on a test board and checks which tutorial lesson opens, which cards it lifts, how it
 * is closed and whether it comes back. A test usually sets the player's progress with reach, deals
 * with start and then reads the open dialog through shown and lifted. Progress, the lessons
 * already seen and the open dialog are static state shared with the game, so the order of these
 * calls matters. The last tests follow the panel of the third hole and leave holes half-way to see
 * that no lesson, timer or board outlives them.
 */
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerState.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/Settings.h"
#include "game/hole/board/BoardTest.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/hud/CardFrame.h"
#include "game/hole/modes/GreatShotMeter.h"
#include "game/hole/tutorial/Tutorial.h"
#include "game/hole/tutorial/TutorialCardPointer.h"
#include "game/hole/tutorial/TutorialDialog.h"
#include "game/hole/tutorial/TutorialIntro.h"
#include "game/kit/ui/GenericDialogStage3D.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortText.h"

namespace {

class LessonTest : public BoardTest {
 protected:
  LessonTest() {
    Settings::TutorialBits = 0;  // whatever an earlier test of this run has seen
    // The two names are registered as 10 by 10 areas of the map's atlas, so that looking them up
    // finds a texture without the real art.
    for (const char* piece : {"panel_left", "chainHole_mc"}) Textures::Map->addTexture(piece, 0, 0, 10, 10);
  }

  // Holes above 2 get a pile of 30 and no power-up drops; holes 1 and 2 are started with no extra
  // rules. The 60 frames after waitForPlay give a lesson time to open before a test looks for it.
  void start(int hole, const std::vector<std::string>& tableaus = {row({"5C", "6S", "9D"}, "04")}) {
    startHole(tableaus, hole > 2 ? R"("draw_pile_count":30,"powerup_drop":0)" : "", hole);
    waitForPlay();
    frames(60);
  }
  static void reach(int hole) { PlayerState::the().currentHoleId = hole; }
  // An empty string stands for "no dialog is open", so tests can compare without a null check.
  static std::string shown() {
    return TutorialDialog::current() ? TutorialDialog::current()->message().text : "";
  }
  // Needs an open dialog, as current() is dereferenced here without the check that shown makes.
  static TutorialDialog::Elements lifted() { return TutorialDialog::current()->message().highlightThings; }
  void tapCard(const GameCard::Ptr& card) { tap(card->x(), card->y()); }

  // Searches depth first: a child is tested before its own children, and a whole branch before the
  // next sibling. Null means that no element of the type was found.
  template <class T>
  static std::shared_ptr<T> firstIn(const VortElementContainer& container) {
    for (int i = 0; i < container.numChildren(); ++i) {
      const auto child = container.getChildAt(i);
      if (const auto found = std::dynamic_pointer_cast<T>(child)) return found;
      const auto inner = std::dynamic_pointer_cast<VortElementContainer>(child);
      if (const auto found = inner ? firstIn<T>(*inner) : nullptr) return found;
    }
    return nullptr;
  }
  static std::shared_ptr<GenericDialogStage3D> box() {
    return firstIn<GenericDialogStage3D>(*KestrinTarvo::GameStage);
  }
};

TEST_F(LessonTest, EachComesAtItsHoleAndAsOftenAsItShould) {
  // Each lesson is started three times: fresh, again at once, and again after the hole has a
  // result. Never shows in the first round, UntilStarred in the first two, Always in all three.
  enum Again { Never, UntilStarred, Always };
  const struct {
    int hole;
    const char* key;
    Again again;
  } lessons[] = {{1, "TUTORIAL_HILO", Always},          {2, "TUTORIAL_WORM", Always},
                 {4, "SUPER_STREAK_TUTORIAL", Never},   {7, "STORE_TUTORIAL", Never},
                 {8, "MULLIGAN_STORE_TUTORIAL", Never}, {9, "TUTORIAL_FLAWLESS", UntilStarred},
                 {55, "TUTORIAL_LUCKY", UntilStarred}};
  // The lesson of hole 8 needs a mulligan in the inventory; without one it stays away, as a later
  // test shows.
  PlayerItems::addItemToInventory(PremiumItems::ITEMID_MULLIGAN, 1);
  for (const auto& [hole, key, again] : lessons) {
    SCOPED_TRACE(key);
    reach(hole);
    start(hole);
    // Five characters are enough to tell that the right text is up, and leave the rest of the
    // wording out of the comparison.
    EXPECT_EQ(shown().substr(0, 5), std::string(L[key]).substr(0, 5));
    start(hole);
    EXPECT_EQ(shown().empty(), again == Never);
    PlayerItems::updateHole(hole, 1, 1);
    // Progress is set again so that the third start has the same current hole as the first two,
    // whatever updateHole has done to it.
    reach(hole);
    start(hole);
    EXPECT_EQ(shown().empty(), again != Always);
  }
}

TEST_F(LessonTest, TheSecondHoleShowsOneCritterInEachOfThreeTableaus) {
  const std::string critters =
      placed({{"", 200, 450, "P02"}, {"", 500, 450, "P01"}, {"", 800, 450, "P03"}, {"5C", 350, 100}});
  // The same layout comes four times. The first three tableaus each explain one critter, in the
  // order P02, P01, P03 of the list, and the fourth has nothing left to explain.
  start(2, {critters, critters, critters, critters});
  // The first pair is spelt out because it gives the list its type; the braces after it are
  // converted to that type.
  for (const auto& [place, key] :
       {std::pair(0u, "TUTORIAL_WORM"), {1u, "TUTORIAL_SKYBALL"}, {2u, "TUTORIAL_BOMB"}}) {
    ASSERT_EQ(shown(), L[key]);
    EXPECT_EQ(lifted(), TutorialDialog::Elements{board->tableauCards()[place]});
    // No button is offered while the critter is there to be tapped, so the test closes the dialog
    // itself. Removing all cards then brings on the next tableau.
    EXPECT_EQ(TutorialDialog::current()->message().buttonKey, "");
    TutorialDialog::closeCurrent();
    for (const auto& card : board->tableauCards()) board->removeCard(card);
    frames(10);
    waitForPlay();
  }
  EXPECT_EQ(shown(), "");
}

// A layout may fix the cards of a power-up's lesson and those on top of the pile. Later the hole is played as
// any other.
TEST_F(LessonTest, ALessonsScriptedCardsGoOnceItIsLearnt) {
  constexpr int ShuffleLesson = 6;
  const std::string fixed = row({"5C", "5C", "5C", "5C", "5C", "5C"}, "04 04 04 04");
  for (const bool isLearnt : {false, true}) {
    // Being one hole further, at 7, is what makes the lesson of hole 6 count as learnt.
    reach(isLearnt ? ShuffleLesson + 1 : ShuffleLesson);
    start(ShuffleLesson, {fixed});
    const auto cards = board->tableauCards();
    const auto isFixed = [](const auto& card) {
      return card->Value == 5 && card->Suit == GameCard::SUIT_CLUBS;
    };
    // Before that, all six cards are the fixed 5C and the top of the pile is scripted. Afterwards
    // both have to be false for the same layout.
    EXPECT_EQ(std::ranges::all_of(cards, isFixed), !isLearnt);
    EXPECT_EQ(board->Draw->getTopCard()->Scripted, !isLearnt);
  }
}

TEST_F(LessonTest, TheMulliganLessonWaitsUntilThePlayerHasOne) {
  reach(8);
  start(8);
  EXPECT_EQ(shown(), "");
  // The lesson must not be marked as seen when it was skipped, or it could not come once the
  // player owns a mulligan.
  EXPECT_FALSE(Settings::hasSeen(Settings::TUTORIAL_MULLIGAN_STORE));
}

TEST_F(LessonTest, TheFirstFreePowerupWaitsForAnOpenLessonButItsLossDoesNot) {
  reach(7);
  start(7);
  // The store lesson of hole 7 is still open. The call has to leave it alone and leave its own bit
  // unset, so that the lesson can come at another time. The overflow message below replaces the
  // open one and is marked at once.
  Tutorial::showFreePowerupTutorial({});
  EXPECT_EQ(shown(), std::string(L["STORE_TUTORIAL"]));
  EXPECT_FALSE(Settings::hasSeen(Settings::TUTORIAL_FREE_POWERUP));
  Tutorial::showFreePowerupOverflowTutorial({});
  EXPECT_EQ(shown(), std::string(L["FREE_POWERUP_LOSS"]));
  EXPECT_TRUE(Settings::hasSeen(Settings::TUTORIAL_FREE_POWERUP_OVERFLOW));
}

TEST_F(LessonTest, LessonsWhoseCardsAreMissingHaveAWayOut) {
  // The default row has no critter that could be lifted and tapped, so the dialog must offer a
  // button.
  start(2);
  EXPECT_EQ(TutorialDialog::current()->message().buttonKey, "OK");

  start(1, {row({"9D", "5C"}, "04")});  // the lifted card doesn't play
  tapCard(find("9D"));
  EXPECT_EQ(shown(), "");
  tapCard(find("5C"));
  // One of two cards is left: the tap on the 9D closed the lesson without removing the card, and
  // the 5C was then played as usual.
  EXPECT_EQ(board->CardsOnBoard, 1);
}

TEST_F(LessonTest, PointersLeadLessInTheThirdTableauAndNotBeyondTheHole) {
  const auto pointersAfterAWait = [this] {
    // Six seconds at 60 frames each, long enough for a pointer to appear for a player who does
    // nothing.
    frames(60 * 6);
    return TutorialCardPointer::count();
  };
  start(1, {row({"5C", "6S"}, "04"), row({"5C"}, "04"), row({"5C", "9D"}, "04")});
  tapCard(find("5C"));
  EXPECT_EQ(pointersAfterAWait(), 1);
  EXPECT_TRUE(board->CardEffects->findChildByName("arrow"));
  // These two plays finish the first and the second tableau, so the next wait happens in the
  // third.
  for (const char* last : {"6S", "5C"}) {
    ASSERT_TRUE(play(last));
    frames(10);
    waitForPlay();
  }
  // The 5C could be played here, but in the third tableau no pointer says so. Once it is gone the
  // 9D doesn't play, and the draw pile is pointed at.
  EXPECT_EQ(pointersAfterAWait(), 0);
  play("5C");
  EXPECT_EQ(pointersAfterAWait(), 1);  // at the draw pile
  EXPECT_FALSE(board->CardEffects->findChildByName("arrow"));

  start(30);
  EXPECT_EQ(pointersAfterAWait(), 0);
}

TEST_F(LessonTest, TheFirstKindOfHazardIsLiftedOnceAndTheBoxKeepsClearOfIt) {
  const std::string hazards =
      placed({{"9D", 200, 500}, {"5C", 500, 200, "R"}, {"5H", 800, 500, "W"}, {"7C", 600, 200, "R"}});
  // The first tableau has no hazards, so the lesson has to wait for the second. There the R cards
  // are lifted and the W card isn't, as R comes first in the layout.
  start(42, {row({"5C"}, "04"), hazards, hazards});
  EXPECT_EQ(shown(), "");
  play("5C");
  frames(10);
  waitForPlay();
  frames(60);
  EXPECT_EQ(shown(), L["INTRO_HAZARD_1"]);
  EXPECT_EQ(lifted(), (TutorialDialog::Elements{find("5C"), find("7C")}));
  // The lifted cards lie at a height of 200, and the top of the box must be below 264.
  EXPECT_GT(box()->localTransform().bounds(box()->area()).y, 200 + 64);
  EXPECT_EQ(board->tableauCards().size(), 4u);

  tapCard(find("9D"));
  EXPECT_NE(shown(), "");
  tapCard(find("7C"));
  EXPECT_EQ(shown(), "");
  // The third tableau has the same hazards, but the lesson has been given.
  board->cleared();
  frames(10);
  waitForPlay();
  EXPECT_EQ(shown(), "");
}

TEST_F(LessonTest, ALuckyBounceIsMadeOfTheFirstOpenCardThatLiesLowEnough) {
  // The 2C lies too high at 349 and the 3C isn't open, so the 4C at index 2 is taken. The 5C would
  // do as well but comes later.
  start(55, {placed({{"2C", 200, 349}, {"3C", 400, 400, "N", "2"}, {"4C", 400, 440}, {"5C", 600, 400}})});
  ASSERT_EQ(lifted().size(), 1u);
  EXPECT_EQ(lifted().front(), board->tableauCards()[2]);
  EXPECT_TRUE(board->tableauCards()[2]->isCritter(CritterKind::BONUS_LUCKYBOUNCE));
}

TEST_F(LessonTest, ALessonEndsWithItsHole) {
  reach(4);
  start(4);
  // Held weakly, so that the test itself doesn't keep the meter alive. After clearBoard it must be
  // gone, which fails if a leftover callback still owns it.
  const std::weak_ptr<GreatShotMeter> meter = board->GreatShot;
  ASSERT_NE(shown(), "");
  board->exitGame();
  frames(60);
  EXPECT_EQ(shown(), "");
  EXPECT_FALSE(box());
  EXPECT_FALSE(board->GreatShot->isRunning());
  GameBoard::clearBoard();
  EXPECT_TRUE(meter.expired());
}

TEST_F(LessonTest, TheThirdHoleCountsItsPileUpAndDealsAfterTheLastCard) {
  // Calls startHole directly, because start would wait until play begins and the panel would be
  // over by then.
  startHole({row({"5C", "6S"})}, R"("draw_pile_count":30)", 3);
  EXPECT_FALSE(board->DrawButton->visible);
  frames(45);
  tap(512, 300);  // while the panel drops
  EXPECT_TRUE(DialogBase::isActive<TutorialIntro>());
  frames(30);
  tap(512, 300);
  EXPECT_FALSE(DialogBase::isActive<TutorialIntro>());

  const auto counter =
      firstIn<VortText>(*board->_cardFrame->front()->getChildByName<VortElementContainer>("counter"));
  std::vector<std::string> counts;
  int frame = 1;
  // Notes each new text of the counter once, until cards are ready to be dealt. The limit of 600
  // frames ends the loop if that never happens.
  for (; board->CardsToDeal.empty() && frame < 600; ++frame) {
    if (counts.empty() || counts.back() != counter->getText()) counts.push_back(counter->getText());
    frames(1);
  }
  EXPECT_EQ(counts, (std::vector<std::string>{"0", "5", "10", "15", "20", "25", "30"}));
  // Seven values from 0 to 30 in steps of 5 have been shown, and dealing begins after 51 to 57
  // frames.
  EXPECT_NEAR(frame, 54, 3);
}

TEST_F(LessonTest, TheThirdHoleCanBeLeftAtEveryMomentOfItsPanel) {
  for (const int frame : {45, 100, 225, 255}) {  // dropping, at rest, rising, gone with cards in flight
    startHole({row({"5C", "6S"})}, R"("draw_pile_count":30)", 3);
    const std::weak_ptr<GameBoard> left = KestrinTarvo::Singleton->CurrentBoard;
    frames(frame);
    board->exitGame();
    // Long enough for anything still scheduled to run. If it dealt cards or held on to the board,
    // the two checks below would fail.
    frames(300);
    EXPECT_EQ(board->CardsOnBoard, 0) << frame;
    GameBoard::clearBoard();
    EXPECT_TRUE(left.expired()) << frame;
  }
}

}  // namespace
