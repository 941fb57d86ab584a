#include "autoplay/HoleByTaps.h"

#include "autoplay/Gifts.h"
#include "autoplay/Taps.h"
#include "drive/Session.h"
#include "drive/Sight.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/store/StoreInHoleItemDialogBase.h"
#include "game/hole/tutorial/TutorialDialog.h"
#include "layouts/AutoPlayer.h"
#include "renderer/elements/VortTarget.h"

namespace {
constexpr double GlanceSeconds = 0.2;
}

double HoleByTaps::playToWin(GameBoard& board) {
  if (attend(board)) return GlanceSeconds;
  const auto card = _player.chooseMove(board);
  if (card && card != board.DrawButton) {
    tapIfReached(_session, Sight(), {card});
  } else if (!takeGift(board)) {
    draw(board);
  }
  return _player.thinkSeconds();
}

double HoleByTaps::playToLose(GameBoard& board) {
  if (!attend(board)) draw(board);
  return GlanceSeconds;
}

// Sees to whatever comes before a move. False: there is nothing.
bool HoleByTaps::attend(GameBoard& board) {
  if (TutorialDialog::current()) {
    followLesson();
  } else if (StoreInHoleItemDialogBase::isShowing()) {
    aimPowerup(board);
  } else {
    return !board.Running || AutoPlayer(board).isWatching() || gifts::areBusy(board);
  }
  return true;
}

void HoleByTaps::followLesson() {
  const TutorialDialog::Message message = TutorialDialog::current()->message();
  const Sight sight;
  tapIfReached(_session, sight,
               message.buttonKey.empty()
                   ? Sight::Nodes(message.closingThings.begin(), message.closingThings.end())
                   : sight.withText(L[message.buttonKey]));
}

// Some power-ups take a tap anywhere on the tableau, and cover it for that. With nothing to aim at, a tap
// beside the cards puts the power-up back.
void HoleByTaps::aimPowerup(GameBoard& board) {
  const auto target = gifts::findTarget(board);
  const auto place = target ? findOpenPlace(board, *target) : std::nullopt;
  if (place) return _session.tap(*place);
  const Sight sight;
  tapIfReached(_session, sight, sight.named("itemDialogMask"));
}

bool HoleByTaps::takeGift(GameBoard& board) {
  if (_hasTakenGift || !gifts::isInPocket(board)) return false;
  const Sight sight;
  _hasTakenGift = tapIfReached(_session, sight, sight.named("freeSlot"));
  return _hasTakenGift;
}

// A tap on the empty pile brings the question how to go on; after that the out-of-cards bar has the answer.
void HoleByTaps::draw(GameBoard& board) {
  const Sight sight;
  _hasTakenGift = false;
  if (board.Draw->length() == 0 && tapIfReached(_session, sight, sight.named("inst_abandonBtn"))) return;
  tapIfReached(_session, sight, {board.DrawHitArea, board.DrawButton});
}
