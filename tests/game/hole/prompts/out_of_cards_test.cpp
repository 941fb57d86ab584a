/*
 * Checks what the player meets once the draw pile has run out: which item is suggested, how bought
 * cards arrive, where the plank stands and what giving up leaves behind. The tests go through
 * runDry(), which deals a pile of one card and draws it. Progress, failures, settings and
 * inventory are set before that call, since the prompt is built from them as the pile empties.
 * Prompts are then found by name on the stage and pressed with real taps.
 */
#include "game/core/player/PlayerState.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/StoreSettings.h"
#include "game/hole/board/BoardTest.h"
#include "game/hole/prompts/HoleFailUpsell.h"
#include "platform/gpu/Gpu.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTexture.h"

namespace {

constexpr int Nothing = HoleFailUpsell::NoSuggestion;

class OutOfCardsTest : public BoardTest {
 protected:
  static void reachHole(int hole) { PlayerState::the().currentHoleId = hole; }
  // Nines, on a four.
  static std::string nines(int count) {
    // The list has four suits, so count may be at most 4.
    const std::vector<std::string> all = {"9C", "9S", "9D", "9H"};
    return row({all.begin(), all.begin() + count}, "04");
  }
  // Closes dialogs first, because tests call this repeatedly and the prompt of the last round may
  // still be open. The rules are pasted behind the pile count, so they must begin with a comma.
  void runDry(const std::vector<std::string>& tableaus, const std::string& rules = "") {
    DialogBase::closeAll();
    startHole(tableaus, R"("draw_pile_count":1)" + rules, 19);
    waitForPlay();
    draw();
    seconds(1);
  }
  template <class T = VortElement>
  static std::shared_ptr<T> piece(const std::string& name) {
    return KestrinTarvo::GameStage->findChildByName<T>(name);
  }
  void press(const std::string& name, Point within = {}) {
    const Point place = piece(name)->localToGlobal(within);
    tap(place.x, place.y);
  }
};

TEST_F(OutOfCardsTest, WhatIsSuggested) {
  const struct {
    int currentHole, cards, failures;
    std::string rules;
    int tableaus, item;
  } cases[] = {
      {19, 1, 0, "", 1, 1009},    {19, 2, 0, "", 1, 1001},
      {19, 3, 6, "", 1, 1001},    {19, 4, 5, "", 1, Nothing},
      {19, 4, 6, "", 1, 1008},    {18, 1, 0, "", 1, Nothing},
      {19, 1, 0, "", 2, Nothing}, {19, 1, 0, R"(,"challenge":"getScore","challenge_param":9000)", 1, Nothing},
  };
  for (const auto& [currentHole, cards, failures, rules, tableaus, item] : cases) {
    SCOPED_TRACE(testing::Message() << "hole " << currentHole << ", " << cards << " cards " << rules);
    reachHole(currentHole);
    // Failures are stored beyond a hole, so each case starts its count anew. They decide the two
    // rows with four cards: five failures suggest nothing, six suggest 1008.
    LocalStorage::resetHoleFailure();
    for (int i = 0; i < failures; ++i) LocalStorage::addHoleFailure();
    runDry(std::vector<std::string>(tableaus, nines(cards)), rules);
    const auto upsell = DialogBase::findOpen<HoleFailUpsell>();
    ASSERT_TRUE(upsell);
    EXPECT_EQ(upsell->suggestedItem(), item);
  }
}

TEST_F(OutOfCardsTest, BoughtCardsLandOneByOneAndTheFirstIsDrawn) {
  const std::pair<int, std::vector<int>> cases[] = {{5, {1, 2, 3, 4, 5, 4}}, {8, {8, 7}}, {0, {1, 0}}};
  for (const auto& [perUse, expected] : cases) {
    SCOPED_TRACE(perUse);
    reachHole(19);
    GameSettings::NumPlusCardsPerUse = perUse;
    PlayerItems::addItemToInventory(PremiumItems::ITEMID_PLUS5);
    runDry({nines(2)});
    press("keepGoing", {100, 30});

    std::vector<int> piles, gaps;  // after each change; frames since the one before
    // Watches the pile frame by frame, starting from the 0 that runDry() left. With five cards per
    // use it reads 1, 2, 3, 4, 5 and then 4, as the first is drawn; eight arrive in one step.
    for (int frame = 0, last = 0, pile = 0; frame < 120; ++frame) {
      frames(1);
      if (std::exchange(pile, board->Draw->length()) == board->Draw->length()) continue;
      piles.push_back(pile);
      gaps.push_back(frame - std::exchange(last, frame));
    }
    ASSERT_EQ(piles, expected);
    for (std::size_t i = 1; i + 1 < gaps.size(); ++i) EXPECT_NEAR(gaps[i], 6, 1);
    EXPECT_NEAR(gaps.back(), 12, 1);
    EXPECT_TRUE(board->taps.isOpen());
    EXPECT_FALSE(HoleFailUpsell::showing());
    EXPECT_EQ(PlayerItems::getInventoryItemCount(PremiumItems::ITEMID_PLUS5), 0);
  }
}

TEST_F(OutOfCardsTest, ThePlankMakesWayForRanks) {
  GameSettings::UseHoleFailUpsell = false;
  const auto plankBottomOver = [this](int cardX, int cardY) {
    runDry({placed({{"9C", cardX, cardY}})});
    const auto plank = piece<VortImage>("inst_plank");
    constexpr double Shadow = 8;
    return plank->localToGlobal({0, plank->texture()->OffsetY + plank->texture()->Height() - Shadow}).y;
  };
  const double usual = plankBottomOver(512, 300);
  // A rank reaches 58 above its card's position, so the plank must end at 62 or higher up. A card
  // at x 100 does not push it away.
  constexpr int Highest = 120, RankTop = Highest - 58;  // as on a wide display
  EXPECT_GT(usual, RankTop);
  EXPECT_LE(plankBottomOver(512, Highest), RankTop);
  EXPECT_EQ(plankBottomOver(100, Highest), usual);
}

TEST_F(OutOfCardsTest, AttemptsLeaveNoTexturesBehind) {
  reachHole(19);
  const auto texturesAfterAnAttempt = [this] {
    runDry({nines(1)});
    press("close", {20, 20});
    seconds(1);
    press("inst_abandonBtn");
    EXPECT_FALSE(KestrinTarvo::GameStage->taps.isOpen());
    seconds(8);
    EXPECT_TRUE(board->GameOver);
    EXPECT_TRUE(KestrinTarvo::GameStage->taps.isOpen());
    return KestrinTarvo::GameStage->context()->counts.textures;
  };
  // The first attempt may load textures that stay for good, so its count is ignored; the second
  // sets the number that the third must repeat.
  texturesAfterAnAttempt();
  const int textures = texturesAfterAnAttempt();
  EXPECT_EQ(texturesAfterAnAttempt(), textures);
}

TEST_F(OutOfCardsTest, AfterTheBackKeyTheBarComes) {
  runDry({nines(1)});
  DialogBase::closeAll();
  seconds(3.6);
  EXPECT_EQ(piece("quitPlank")->y(), 0);
  EXPECT_FALSE(piece("buyCards"));  // not yet unlocked
}

}  // namespace
