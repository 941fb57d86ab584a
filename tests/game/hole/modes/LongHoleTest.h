#pragma once

#include "game/core/player/PlayerState.h"
#include "game/hole/board/BoardTest.h"

// A hole of fives and sixes, which play on each other for ever. The first discard is a four, the next cards
// of the pile are kings.
class LongHoleTest : public BoardTest {
 protected:
  LongHoleTest() { PlayerState::the().currentHoleId = 60; }  // the meter is unlocked

  void startLongHole(int cardCount = 60) {
    std::vector<std::string> cards;
    for (int i = 0; i < cardCount; ++i) cards.push_back(i % 2 ? "6C" : "5C");
    startHole({row(cards, "04 13 13")}, R"("draw_pile_count":10,"star_criteria":[700000,800000,900000])");
    waitForPlay();
  }
  // secondsEach: after each play.
  void playCards(int count, double secondsEach = 0) {
    for (; count > 0; --count) {
      ASSERT_TRUE(play(board->CurrentDiscard->Value == 5 ? "6C" : "5C"));
      seconds(secondsEach);
    }
  }
};
