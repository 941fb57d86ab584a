/*
 * Turns a finished board into a result and shows it as a sign in the slot of the open dialog. The
 * board's state picks one of two ways: a cleared hole is praised and may get a next hole, any
 * other gets comforting words. The helpers fill one shared result, and praise has to run before
 * chooseNext, whose remark about missing stars replaces the one about the record.
 */
#include "game/screens/panels/HoleScorePanel.h"

#include <algorithm>

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/screens/panels/ScoreSign.h"
#include "game/screens/title/TitleScreen.h"

namespace {

using Result = ScoreSign::Result;

// The best result counts this one already.
void praise(Result& result, int score) {
  const int best = PlayerItems::getHoleScore(result.hole->id);
  result.headline = Util::numberFormat(score);
  result.remark = L["NEW_RECORD"];
  // A tie with the stored best reads as a record too: with 900 stored, a score of 900 keeps the
  // record remark, while 850 gets the personal best line with 900 in it.
  if (score >= best) return;
  result.remark = L["PERSONAL_BEST"] + " " + Util::numberFormat(best);
  std::replace(result.remark.begin(), result.remark.end(), '\n', ' ');
}

// Stars may bar the next hole: then the way leads to one that has some left.
void chooseNext(Result& result) {
  result.next = MapCourses::getHoleByID(result.hole->id + 1);
  if (!result.next || !PlayerItems::isHoleLocked(result.next->id)) return;
  const std::string stars = std::to_string(result.next->unlockStars());
  result.remark = LocalizedStrings::fill(L["YOU_NEED_STARS"], {{"%num%", stars}});
  result.next = TitleScreen::holeToPlay();
  // The substitute can be the very hole just played, and then no next hole is offered.
  if (result.next == result.hole) result.next = nullptr;
}

void comfort(Result& result, const GameBoard& board) {
  constexpr int Few = 5;
  const int cards = board.CardsOnBoard;
  // With a par of 5, this needs CurrentRound to be 4 or more and at most five cards left.
  const bool isClose = board.CurrentRound + 1 >= result.hole->par() && cards <= Few;
  result.headline = L[isClose || result.hasClearedAll ? "SO_CLOSE" : "OH_NO"];
  if (result.hasClearedAll) {
    result.remark = L["STARS0"];
  } else if (isClose && cards > 0) {
    result.remark =
        LocalizedStrings::fill(L[cards == 1 ? "SINGLE_CARD_LEFT_TO_CLEAR" : "CARDS_LEFT_TO_CLEAR"],
                               {{"%x%", std::to_string(cards)}});
  }
}

}  // namespace

void HoleScorePanel::show(const GameBoard& board) {
  Result result;
  result.hole = board.Hole;
  result.hasClearedAll = board.CurrentRound >= board.Hole->par();
  result.isCleared = result.hasClearedAll && board.MetChallenge() && board.NumStarsEarned() > 0;
  if (result.isCleared) {
    if (board.Hole->hasStars()) result.stars = board.NumStarsEarned();
    praise(result, board.TotalScore());
    chooseNext(result);
  } else {
    comfort(result, board);
  }
  GenericDialog::closeOpenDialog();
  const auto sign = make<ScoreSign>(result);
  GenericDialog::OpenDialog = sign;
  sign->show();
}

bool HoleScorePanel::isOpen() {
  return std::dynamic_pointer_cast<ScoreSign>(GenericDialog::OpenDialog) != nullptr;
}
