// The course of a hole, from the deal to its result.

#include "BoardTest.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/HazardKind.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/hud/PauseButton.h"
#include "game/hole/powerups/Powerups.h"
#include "game/hole/prompts/HoleFailScreen2.h"
#include "game/kit/assets/Music.h"
#include "platform/data/Json.h"
#include "platform/sound/SilentSound.h"
#include "renderer/elements/VortTextRendered.h"

namespace {

using testing::ElementsAre;

// A message that was not sent gives a null Json, so the tests can ask with is_null() whether
// something stayed unsent.
Json lastSent(const std::string& name) {
  const auto found = Gateway::lastSent().find(name);
  return found == Gateway::lastSent().end() ? Json() : Json::parse(found->second);
}

TEST_F(BoardTest, CardsPlayOnTheirNeighbours) {
  constexpr int Joker = valueOf(CritterKind::BONUS_DAREZOSWILD), Bonus = GameCard::SUIT_BONUS;
  // Values are neighbours in a ring, so 1 and 13 play on each other, but 1 doesn't play on 12, nor
  // a 7 on a 7. Cards of the special suits play on a plain 9, yet plain cards don't play on them
  // even when the values fit, as with 2 on 1. Only the joker takes any card.
  const struct {
    int value, suit, onValue, onSuit;
    bool plays;
  } cases[] = {
      {5, 1, 4, 1, true},     {5, 1, 6, 3, true},    {7, 1, 7, 2, false},        {1, 1, 13, 2, true},
      {13, 1, 1, 2, true},    {1, 1, 12, 2, false},  {9, 1, Joker, Bonus, true}, {2, 1, 1, Bonus, false},
      {1, Bonus, 9, 4, true}, {1002, 6, 9, 4, true}, {3, 1, 2, 6, false},
  };
  for (const auto& c : cases) {
    const auto card = make<GameCard>(c.value, c.suit), discard = make<GameCard>(c.onValue, c.onSuit);
    EXPECT_EQ(card->isPlayableOn(discard), c.plays) << card->toString() << " on " << discard->toString();
    // A lock outweighs everything else, so even the pairs that fit are refused now.
    card->LockedByHazards = {{discard}};
    EXPECT_FALSE(card->isPlayableOn(discard));
    // An empty list of locks counts as none. It has to be emptied first, or the lock would hold
    // back the wedge, too.
    card->LockedByHazards->clear();
    card->HazardType = HazardKind::SANDWEDGE;
    EXPECT_TRUE(card->isPlayableOn(nullptr)) << "the wedge plays on anything";
  }
}

TEST_F(BoardTest, ScoresAWholeHoleAndReportsItOnce) {
  startHole({row({"5C", "6S", "7D", "8H"}, "04")}, R"("star_criteria":[1700,3400,8500])");
  waitForPlay();
  EXPECT_EQ(board->CurrentDiscard->Value, 4);

  std::vector<int> scores;
  for (const char* card : {"5C", "6S", "7D", "8H"}) {
    EXPECT_TRUE(play(card)) << card;
    scores.push_back(score());
  }
  // The plays bring 300, 325, 350 and 875. Each is worth 25 more than the one before, so the last
  // would be 375; the other 500 come with clearing the tableau.
  EXPECT_THAT(scores, ElementsAre(300, 625, 975, 1850));
  // The result isn't sent with the last card but a little later, when the cards left in the pile
  // have been counted.
  EXPECT_TRUE(lastSent("GameEnd").is_null());

  seconds(2);
  const Json result = lastSent("GameEnd");
  // The 29 cards left add 1000 each: 1850 + 29000 = 30850.
  EXPECT_EQ(result["score"], 30850);
  EXPECT_EQ(result["drive"], 4);
  EXPECT_EQ(result["stars"], 3);
  const Json stats = result["stats"];
  for (const char* suit : {"clubs_cleared", "spades_cleared", "diamonds_cleared", "hearts_cleared"}) {
    EXPECT_EQ(stats[suit], 1) << suit;
  }
  EXPECT_EQ(stats["highest_streak"], 4);
  EXPECT_EQ(stats["draw_cards_left"], 29);

  // What was sent is forgotten, so a second report in the next 20 seconds would show.
  Gateway::forgetSent();
  seconds(20);
  EXPECT_TRUE(lastSent("GameEnd").is_null());
  EXPECT_EQ(score(), 30850) << "every card left is counted into the score";
}

// One field at a time, as a server may change them, or the whole entry.
TEST_F(BoardTest, SettingsThatArriveChangeTheNextHoleNotTheOneInPlay) {
  startHole({row({"5C"}, "04"), row({"6C"}), row({"7C"})}, R"("draw_pile_count":20)");
  waitForPlay();
  ValueMap fields;
  // The running hole has three tableaus and the new entry only one, so par tells which of the two
  // a descriptor uses.
  fields["Holes.30.layouts"] = ValueList{999};
  fields["Holes.30.challenge"] = "drawLimit";
  GameSettings::applyVars(fields);
  EXPECT_EQ(board->Hole->par(), 3);
  for (const char* card : {"5C", "6C", "7C"}) {
    EXPECT_TRUE(play(card));
    seconds(1);
    // After the last tableau no further one is dealt, so there would be nothing to wait for.
    if (!board->InLeewayPeriod) waitForPlay();
  }
  seconds(3);
  EXPECT_TRUE(lastSent("GameEnd")["met_objective"]);

  // A descriptor made now reads the changed entry, while the one of the board keeps what it
  // started with.
  const auto onMap = make<HoleDescriptor>(1, 30, 30, 0, 0, std::vector<double>());
  EXPECT_EQ(onMap->par(), 1);
  EXPECT_EQ(onMap->getChallengeType(), "drawLimit");
  EXPECT_EQ(board->Hole->getChallengeType(), "clearTab") << "the panel after the hole tells what was played";
  // Even with the whole entry gone, the played hole still knows its pile of 20.
  GameSettings::Holes.erase(30);
  EXPECT_EQ(board->Hole->drawPileCount(), 20);
}

// A later tableau comes from a deck of its own; what it leaves renews the draw pile from the top.
TEST_F(BoardTest, TheSecondTableauRenewsTheTopOfTheDrawPile) {
  std::string cards;
  for (int i = 0; i < 40; ++i) {
    // Three of the 40 cards are critters and take nothing from the deck. The other 37 leave 52 -
    // 37 = 15 cards, which is how many get renewed below.
    cards += (i ? "," : "") + std::string(R"({"id":")") + std::to_string(i) +
             R"(","x":"500","y":"300","faceUp":"1","type":")" + (i < 3 ? "P01" : "N") + R"(","covers":[]})";
  }
  startHole({row({"5C"}, "04"), document(cards)});
  waitForPlay();
  DrawDeck& pile = *board->Draw;
  ASSERT_EQ(pile.length(), 29);
  // No deck has a 20, so this value marks the old cards. The top one, index 28, also carries a
  // power-up, to see whether that outlasts the renewal.
  for (int i = 0; i < pile.length(); ++i) *pile.getCardAt(i) = DeckCard(20, 1, false, i == 28 ? 1002 : -1);
  EXPECT_TRUE(play("5C"));
  seconds(1);
  waitForPlay();

  EXPECT_EQ(board->CardsOnBoard, 40);
  EXPECT_EQ(pile.length(), 29);
  int renewed = 0;
  for (int i = 0; i < pile.length(); ++i) {
    const bool isNew = pile.getCardAt(i)->Value != 20;
    // The pile keeps its length of 29, so 15 new cards on top begin at index 29 - 15 = 14.
    EXPECT_EQ(isNew, i >= 14) << i;
    renewed += isNew;
  }
  EXPECT_EQ(renewed, 15);
  // The card under it is new, but the power-up has kept its place.
  EXPECT_EQ(pile.getTopCard()->InsertedPowerup, 1002);
  EXPECT_EQ(board->CurrentDiscard->Value, 5) << "the last discard stays";
}

TEST_F(BoardTest, ThePauseButtonCountsTheTableaus) {
  LocalizedStrings::addString("en", "STROKE", "%x%/%y%");
  // The text is taken to be the last child of the button. It is looked up at every call, so a
  // button that was made anew is no problem.
  const auto shown = [] {
    const PauseButton& button = *PauseButton::instance();
    return std::dynamic_pointer_cast<VortTextRendered>(button.getChildAt(button.numChildren() - 1))->text();
  };
  startHole({row({"5C"}, "04"), row({"6C"}), row({"7C"})});
  for (const auto& [stroke, card] : {std::pair("1/3", "5C"), {"2/3", "6C"}, {"3/3", "7C"}}) {
    waitForPlay();
    EXPECT_EQ(shown(), stroke);
    EXPECT_TRUE(play(card));
    seconds(1);
  }
}

// Two water cards lock the fourth card, and the third lies on it.
TEST_F(BoardTest, ALockedCardWaitsForItsLocksAndItsCovers) {
  const auto card = [](int id, const char* type, const char* value, const char* more) {
    return R"({"id":")" + std::to_string(id) + R"(","x":")" + std::to_string(100 + 150 * id) +
           R"(","y":"300","faceUp":"1","suit":"C","type":")" + type + R"(","value":")" + value + R"(",)" +
           more + "}";
  };
  // The fourth card names all three others in its covers, and its water lock makes the two water
  // cards count as locks instead.
  const std::string tableau =
      document(card(0, "W", "5", R"("covers":[])") + "," + card(1, "W", "6", R"("covers":[])") + "," +
                   card(2, "N", "7", R"("covers":[])") + "," +
                   card(3, "N", "8", R"("waterLocked":"1","covers":["0","1","2"])"),
               "04");
  EXPECT_EQ(HoleLayout(tableau).getBaseScore(), 1500);
  startHole({tableau});
  waitForPlay();
  const auto locked = find("8C");
  // Of the three cards named, only the 7 counts as a cover.
  EXPECT_EQ(locked->CoverCount, 1);
  // The check stands before each play, so two opened locks are shown not to be enough while the 7
  // still lies there.
  for (const char* name : {"5C", "6C", "7C"}) {
    EXPECT_FALSE(locked->Clickable) << name;
    EXPECT_TRUE(play(name)) << name;
  }
  // It can be tapped as soon as the third card is played, before any time has passed.
  EXPECT_TRUE(locked->Clickable);
  seconds(1);
  EXPECT_TRUE(play("8C"));
}

TEST_F(BoardTest, APauseHoldsEverythingUntilTheLastLetsGo) {
  startHole({row({"5C", "6S"}, "04")});
  waitForPlay();
  EXPECT_TRUE(play("5C"));
  const auto flying = board->CurrentDiscard;
  Gate::Hold message = KestrinTarvo::Singleton->pause("message"),
             menu = KestrinTarvo::Singleton->pause("menu");
  // One of two holds is gone, and the other must still stop the taps and the card in flight.
  message.release();
  const double x = flying->x();
  EXPECT_FALSE(play("6S"));
  seconds(5);
  EXPECT_EQ(flying->x(), x);
  menu.release();
  // Two frames are enough to see the card fly on.
  frames(2);
  EXPECT_NE(flying->x(), x);
  EXPECT_TRUE(play("6S"));
}

TEST_F(BoardTest, AnEmptyPileWithoutAMoveAsksWhatToDo) {
  // One of the two cards becomes the first discard, so a single draw empties the pile. Both are
  // fours, on which no nine plays.
  startHole({row({"9C", "9S"}, "04 04")}, R"("draw_pile_count":2)");
  waitForPlay();
  EXPECT_TRUE(draw());
  EXPECT_EQ(board->Draw->length(), 0);
  const auto isAsked = [this] { return board->HoleFailUpsellShown; };

  // While this count is above zero the question is held back, even after more than the usual wait.
  board->PowerupPauser->increment();  // a critter may still clear the tableau
  seconds(3.2);
  EXPECT_FALSE(isAsked());
  board->PowerupPauser->decrement();
  // The wait starts again from here. It is not over after 2.8 seconds but is after 3.2, so it
  // lasts about three.
  board->resetIdleness();
  seconds(2.8);
  EXPECT_FALSE(isAsked());
  seconds(0.4);
  EXPECT_TRUE(isAsked());

  board->abandonGame();
  seconds(5);
  EXPECT_EQ(lastSent("GameEnd")["stars"], 0);
  EXPECT_EQ(LocalStorage::ConsecutiveFails(), 1);
}

// A critter may still sweep the board when the hole is over.
TEST_F(BoardTest, CardsClearedAfterTheEndChangeNothing) {
  startHole({row({"5C", "9S"}, "04")});
  waitForPlay();
  EXPECT_TRUE(play("5C"));
  board->abandonGame();
  seconds(1.5);
  EXPECT_EQ(lastSent("GameEnd")["score"], 300);
  // The first report is forgotten here, so that a second one could be seen at the end.
  Gateway::forgetSent();
  // The card is played by the helper and not by a tap, which the ended hole would refuse. It
  // leaves the board, but neither score nor round may move.
  board->helperPlayCard(find("9S"));
  seconds(0.5);
  EXPECT_EQ(board->CardsOnBoard, 0);
  EXPECT_EQ(score(), 300);
  EXPECT_EQ(board->CurrentRound, 0);
  seconds(10);
  EXPECT_TRUE(lastSent("GameEnd").is_null());
}

TEST_F(BoardTest, RefusesTapsThatDoNotCount) {
  startHole({row({"5C", "6S", "9H"}, "04")});
  // This comes before the wait on purpose, while the deal is still running.
  EXPECT_FALSE(board->cardClicked(board->DrawButton)) << "while the cards are dealt";
  waitForPlay();
  const int lives = PlayerItems::getLives();
  EXPECT_FALSE(play("9H"));
  // A 9 doesn't fit on a 4. The tap is refused and still has two effects: it is counted as a
  // mistake and it takes the life for this hole.
  EXPECT_EQ(board->Minilog.NumMistakes, 1);
  EXPECT_EQ(PlayerItems::getLives(), lives - 1) << "a mistake starts the hole, too";

  // Both taps go straight to the board with no frame between them, so the second is refused
  // although a 6 fits on a 5.
  EXPECT_TRUE(board->cardClicked(find("5C")));
  EXPECT_FALSE(board->cardClicked(find("6S"))) << "two fingers in one frame";
  EXPECT_THAT(log, testing::Contains("Multimove!"));
  // A new frame lifts that ban, so the refusal that follows can only come from the end of the
  // hole.
  frames(1);
  board->gameOver();
  EXPECT_FALSE(play("6S"));
  // The good play after the mistake has not taken a second life.
  EXPECT_EQ(PlayerItems::getLives(), lives - 1);
}

TEST_F(BoardTest, CrittersThatAreLeftAloneGoWithoutTheirEffects) {
  // Each percent sign becomes the digit, so digit 2 gives id 2 at x 200.
  const std::string critter = R"({"id":"%","x":"%00","y":"300","faceUp":"1","type":"P01","covers":[]})";
  std::string cards =
      R"({"id":"0","x":"100","y":"300","faceUp":"1","type":"N","value":"5","suit":"C","covers":[]})";
  for (const char digit : {'2', '3'}) {
    std::string text = critter;
    std::replace(text.begin(), text.end(), '%', digit);
    cards += "," + text;
  }
  startHole({document(cards, "04")});
  waitForPlay();
  EXPECT_TRUE(play("5C"));
  // The first critter goes at once with the last plain card and scores as the next play of the
  // streak. The second follows within 0.2 seconds for 350.
  EXPECT_EQ(score(), 300 + 325);
  seconds(0.2);
  EXPECT_EQ(board->CardsOnBoard, 0);
  EXPECT_EQ(score(), 300 + 325 + 350) << "each is scored once";
  EXPECT_EQ(board->CurrentRound, 1);
}

// Whatever is going on: nothing listens, waits or holds the board afterwards.
TEST_F(BoardTest, LeavesNothingBehindWhereverItEnds) {
  const std::vector<std::string> tableaus = {row({"5C", "6S"}, "04"), row({"5C"}, "04")};
  // The moments reach from the deal through play and the second tableau to well after the result,
  // closest together around five seconds.
  const double moments[] = {0.01, 0.7, 1.2, 2, 5, 5.2, 5.4, 6.1, 7.5, 9, 12, 14, 18, 25};
  for (const double moment : moments) {
    startHole(tableaus);
    const std::weak_ptr<GameBoard> watched = KestrinTarvo::Singleton->CurrentBoard;
    for (int frame = 0; frame < moment * 60; ++frame) {
      // Both cards are tried in every frame, so each is played as soon as it can be.
      for (const char* name : {"5C", "6S"}) {
        if (board->Running) play(name);
      }
      frames(1);
    }
    // Some of the later moments come after the hole has ended by itself, and then there is nothing
    // to exit.
    if (!board->GameOver) board->exitGame(false);
    GameBoard::clearBoard();
    board = nullptr;
    seconds(2);
    EXPECT_TRUE(watched.expired()) << "after " << moment << " s";
    EXPECT_EQ(TimeMan::pendingCallCount(), 0) << moment;
    EXPECT_EQ(TimeMan::frameListenerCount(), 0) << moment;
    EXPECT_EQ(KestrinTarvo::GameStage->getLayerBase()->numChildren(), 0) << moment;
  }
}

TEST_F(BoardTest, AHoleThatIsLeftInAPauseGivesTheMusicBack) {
  const auto sound = std::make_shared<SilentSound>(Platform::the().clock);
  // The silent sound has to be in place before the music starts, because its count of playing
  // sounds is what is checked at the end.
  Platform::the().sound = sound;
  Music::init();
  startHole({row({"5C"}, "04")});
  waitForPlay();
  board->onPause(true);
  // The board leaves while paused and gets no call to resume, so leaving must itself give back the
  // music.
  board->exitGame(true);

  Music::play(Music::Title);
  frames(1);
  const int playing = sound->playingCount();
  Music::pause();
  frames(1);
  // Pausing lowers the count by one only if the title music was really playing.
  EXPECT_EQ(sound->playingCount(), playing - 1);
}

}  // namespace
