#pragma once

#include <memory>

#include "renderer/elements/VortElementContainer.h"

class ButtonBase;
class GameBoard;

// What the player can do once the draw pile is empty and no card plays: give the hole up or start it again,
// on a plank over the board, which stays in play. More cards are not for sale yet.
class HoleFailScreen2 : public VortElementContainer {
 public:
  explicit HoleFailScreen2(std::weak_ptr<GameBoard> board) : _board(std::move(board)) {}
  void setUp() override;

  void show();
  void showQuitButton() {}  // the plank does not take turns with other messages yet
  void close(bool shouldCleanup = true);
  bool isOpen() const { return _isOpen; }

 private:
  void onAbandon();
  void onRestart();
  void cleanup();

  std::weak_ptr<GameBoard> _board;
  std::shared_ptr<ButtonBase> _abandonButton, _restartButton;
  bool _isOpen = false;
};
