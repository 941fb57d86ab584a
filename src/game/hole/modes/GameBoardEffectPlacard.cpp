/*
 * Takes a placard through the board's message queue: queue() asks for a turn, takeTurn() shows the
 * placard or hands the turn back, and hide() leaves the queue and starts the flight out. _queueId
 * stands for its place in the queue and _isShowing for its being on view. Overrides of show() and
 * hide() must call these versions, or the two fall out of step.
 */
#include "game/hole/modes/GameBoardEffectPlacard.h"

#include <algorithm>
#include <utility>

#include "framework/AppBase.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/modes/GameBoardEffects.h"
#include "game/hole/modes/TopBarRoom.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTexture.h"

namespace {

constexpr double PlacardHiddenY = -200, PlacardShownY = 28;

}  // namespace

GameBoardEffectPlacard::GameBoardEffectPlacard(PlayBoard& board, std::shared_ptr<VortTexture> texture)
    : Board(board), _texture(std::move(texture)) {}

void GameBoardEffectPlacard::setUp() {
  interactive = false;
  PlacardImage = addCentred(_texture, 0, 0);
}

GameBoardEffectPlacard::Arrangement GameBoardEffectPlacard::arrange(double widthBefore, double lineWidth) {
  constexpr double LettersScale = 0.47, LineBelow = 42, TwoLines = 90, Gap = 14;
  const TopBarRoom room = topBarRoom();
  const double letters = _texture->Width() * LettersScale;
  // Only a line that stands behind the letters adds to the width; one that stands below them is
  // not counted.
  const bool isOneLine = room.height < TwoLines;
  const double width = widthBefore + letters + (isOneLine && lineWidth > 0 ? Gap + lineWidth : 0);
  // Shrinks but never enlarges: a width of 500 in a room of 400 gives 0.8, and all parts and gaps
  // shrink alike.
  const double scale = std::min(1.0, room.width / width);
  const double left = (AppBase::ScreenWidth - width * scale) / 2;

  PlacardImage->setX(left + (widthBefore + letters / 2) * scale);
  PlacardImage->setScaleX(LettersScale * scale);
  PlacardImage->setScaleY(LettersScale * scale);
  const Point behind{left + (width - lineWidth / 2) * scale, 0};
  return {scale, left, isOneLine ? behind : Point{AppBase::ScreenWidth / 2.0, LineBelow}};
}

std::shared_ptr<VortImage> GameBoardEffectPlacard::addCentred(const std::shared_ptr<VortTexture>& texture,
                                                              double x, double y) {
  return addImage(texture, x, y, 1, 1, 0, true, false, true);
}

void GameBoardEffectPlacard::queue() {
  if (_isShowing || _queueId != TopBarMessageQueue::NoMessage) return;
  _queueId = Board.GameEffects->addToQueue(bind(&GameBoardEffectPlacard::takeTurn),
                                           bind(&GameBoardEffectPlacard::giveWay));
  if (_queueId == TopBarMessageQueue::NoMessage) {
    bypassDisplay();
  } else if (!_isShowing && Board.GameEffects->isQueueObjectShowing(_queueId)) {
    deQueue();  // its turn came before it knew its id, and it was not wanted
  }
}

void GameBoardEffectPlacard::takeTurn() {
  isWanted() ? show() : deQueue();
}

void GameBoardEffectPlacard::bypassDisplay() {
  if (!isWanted()) return;
  show();
  // Directly after show() the placard counts as showing, which an override of hide() may need in
  // order to send what is due.
  hide();
}

void GameBoardEffectPlacard::deQueue() {
  // The id is cleared before the queue is told, so a call coming back from there finds the placard
  // already out.
  Board.GameEffects->removeFromQueue(std::exchange(_queueId, TopBarMessageQueue::NoMessage));
}

void GameBoardEffectPlacard::endMotion() {
  if (const auto motion = _motion.lock()) motion->terminate();
}

void GameBoardEffectPlacard::show() {
  endMotion();
  _isShowing = true;
  Board.StageEffects->addChild(self(this));
  _motion = HoleEaser::ease(self(this), SHOW_TIME, GenericEaser::BOUNCE)
                ->addProp("y", PlacardHiddenY, PlacardShownY);
}

void GameBoardEffectPlacard::hide(bool /*forceHide*/) {
  deQueue();
  // A placard that was only waiting leaves the queue, and nothing has to move.
  if (!std::exchange(_isShowing, false)) return;
  endMotion();
  // Starts from the y reached so far, so hiding during the drop causes no jump.
  _motion = HoleEaser::ease(self(this), HIDE_TIME, GenericEaser::ACCEL, nullptr, true)
                ->addProp("y", y(), PlacardHiddenY);
}
