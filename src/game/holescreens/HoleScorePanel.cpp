/*
 * Sums up a finished hole in a message box whose one button starts the next hole or the same one
 * again. show() works out the result from the board and picks title, label and target from it;
 * play() runs on the button and checks for a life before it starts anything.
 */
#include "game/holescreens/HoleScorePanel.h"

#include "framework/Util.h"
#include "game/assets/Textures.h"
#include "game/board/GameBoard.h"
#include "game/holescreens/GetMoreLivesDialog.h"
#include "game/loading/TitleScreen.h"
#include "game/locale/LocalizedStrings.h"
#include "game/map/HoleDescriptor.h"
#include "game/map/HoleSummaryScreen.h"
#include "game/map/MapCourses.h"
#include "game/player/PlayerItems.h"
#include "game/ui/GenericDialog.h"
#include "game/ui/GenericDialogStage3D.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

using Hole = std::shared_ptr<HoleDescriptor>;

void play(const Hole& hole) {
  GenericDialog::closeOpenDialog();
  // Without a life the player gets a box instead, and closing that leads to the title screen.
  if (PlayerItems::getLives() > 0) {
    HoleSummaryScreen::startGame(hole);
  } else {
    GetMoreLivesDialog::show([] { TitleScreen::showTitleScreen(); });
  }
}

// On the upper edge of the box, the middle one a little higher.
void addStars(GenericDialogStage3D& box, int earned) {
  constexpr int Stars = 3;
  constexpr double Distance = 96, Y = -172, Rise = 18, Size = 2;
  constexpr std::uint32_t Missing = 0x4A3A2A;
  const auto texture = Textures::MiscGame->getTexture("star_full");
  if (!texture) return;
  // The stars stand at x -96, 0 and 96, the middle one at y -190. With two earned, the third is
  // tinted dark.
  for (int i = 0; i < Stars; ++i) {
    const bool isMiddle = i == Stars / 2;
    const auto star = box.addImage(texture, (i - Stars / 2) * Distance, isMiddle ? Y - Rise : Y, Size, Size,
                                   0, true, false, true);
    if (i >= earned) star->setTintMult(Missing);
  }
}

}  // namespace

void HoleScorePanel::show(const GameBoard& board) {
  const Hole hole = board.Hole;
  // Reaching par is not enough: the challenge must be met and at least one star earned.
  const bool isCleared =
      board.CurrentRound >= hole->par() && board.MetChallenge() && board.NumStarsEarned() > 0;
  const Hole next = isCleared ? MapCourses::getHoleByID(hole->id + 1) : nullptr;
  // After the last hole, or before a locked one, a cleared hole is offered again.
  const bool goesOn = next && !PlayerItems::isHoleLocked(next->id);
  const auto box = GenericDialog::showDialogStage3D(
      L[isCleared ? "HOLE_COMPLETE" : "HOLE_FAILED"], L["YOURSCORE"] + Util::numberFormat(board.TotalScore()),
      [to = goesOn ? next : hole] { play(to); },
      L[goesOn      ? "NEXT"
        : isCleared ? "PLAY_AGAIN"
                    : "TRY_AGAIN"]);
  // A failed hole shows no star as earned, whatever the board has counted.
  if (board.Hole->hasStars()) addStars(*box, isCleared ? board.NumStarsEarned() : 0);
}
