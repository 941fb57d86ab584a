/*
 * Shows what lies beneath the discards that a mulligan would take back, and on a tap lets the
 * board undo the last card. setUp collects the tops of the piles that would change, makePreview
 * lays a shaded copy under each, and cleanup removes the copies.
 */
#include "game/hole/powerups/premium/Mulligan.h"

#include <utility>

#include "game/core/player/PremiumItems.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/powerups/previews/MulliganFlipAnimation.h"
#include "renderer/VortUtils.h"

Mulligan::Mulligan(GameBoard& board) : BoardWidePowerup(board, PremiumItems::ITEMID_MULLIGAN), _game(board) {}

void Mulligan::setUp() {
  BoardWidePowerup::setUp();
  if (!available()) return;
  addPile(true);
  addPile(false);
}

// A card that is still in the air has no preview.
void Mulligan::addPile(bool leftDiscard) {
  const Card& top = leftDiscard ? _game.VisibleDiscard2 : _game.VisibleDiscard;
  const Card& newest = leftDiscard ? _game.CurrentDiscard2 : _game.CurrentDiscard;
  // After a draw either pile may change; after a play, only the one with the last card on top.
  const bool changes = _game.LastCard == _game.DrawButton || _game.LastCard == top;
  // These tests also keep showBeneath from a top without a parent and from a pile with no card
  // beneath.
  if (top && top == newest && top->parent() && changes && _game.discards.getNextPlayedCard(leftDiscard)) {
    Cards->targets.push_back(top);
  }
}

bool Mulligan::available() const {
  return _game.canMulliganLastCard();
}

bool Mulligan::canPlayCard(const Card& /*card*/) const {
  return available();
}

std::shared_ptr<PrevisAnimationBase> Mulligan::makePreview() {
  for (const Card& top : Cards->targets)
    showBeneath(top, _game.discards.getNextPlayedCard(top->IsLeftDiscard));
  return make<MulliganFlipAnimation>(Cards);
}

// A copy lies there: the board shows the card itself in its own way.
void Mulligan::showBeneath(const Card& top, const Card& previous) {
  constexpr double Shade = 0.9;
  VortElementContainer& layer = *top->parent();
  // Inserted at the index of the top card, the copy lies directly behind it.
  const Card copy =
      layer.addChildAt(make<GameCard>(previous->Value, previous->Suit), layer.getChildIndex(top.get()));
  copy->interactive = false;
  copy->setX(top->x());
  copy->setY(GameBoard::DECK_Y);
  copy->setScaleX(GameBoard::DECK_SCALE);
  copy->setScaleY(GameBoard::DECK_SCALE);
  VortUtils::setObjectColor(copy.get(), Shade, Shade, Shade);
  _shownBeneath.push_back(copy);
}

void Mulligan::onItemArrived() {
  if (_game.LastCard) showDropdownDialog();
}

void Mulligan::work() {
  stop(_game.bind(&GameBoard::mulliganLastCard));
}

void Mulligan::cleanup() {
  // The list is emptied as it is read, so a second cleanup finds no copies.
  for (const Card& copy : std::exchange(_shownBeneath, {})) copy->removeFromParent();
  BoardWidePowerup::cleanup();
}
