#pragma once

#include <memory>

#include "game/hole/HoleTime.h"
#include "game/hole/prompts/GiveUp.h"
#include "renderer/elements/VortElementContainer.h"

class PlayBoard;

// The out-of-cards bar. While the draw pile is empty, a plank at the top offers to give the hole up or to
// start it again, and Bramwick at the bottom sells more cards. It is no dialog: the board stays in play, and
// shows the same bar whenever the pile runs dry.
class HoleFailScreen2 : public VortElementContainer {
 public:
  explicit HoleFailScreen2(std::weak_ptr<PlayBoard> board) : _board(std::move(board)) {}
  void setUp() override;

  void show();
  void close(bool shouldCleanup = true);  // without clean-up it can be shown again
  bool isOpen() const { return _isOpen; }

  // The plank takes its turn among the messages of the top bar. Once displaced, it stays away until asked
  // for.
  void showQuitButton();
  void hideQuitButton();

 private:
  void buildPlank();
  void fitPlank();
  void lowerPlank();
  void raisePlank();
  void onAbandon() { GiveUp::begin(_board.lock(), GiveUp::Way::Abandon, _abandonButton); }
  void onRestart() { GiveUp::begin(_board.lock(), GiveUp::Way::Restart, _restartButton); }

  void buildOffer();
  void showOffer();
  void hideOffer(const Callback<>& onHidden = nullptr);
  void onOfferTapped();
  void buyCards();
  void onBought(bool isUsed);

  void cleanup();

  std::weak_ptr<PlayBoard> _board;
  bool _isOpen = false;

  std::shared_ptr<VortElementContainer> _quitButton;  // the plank
  std::shared_ptr<VortElement> _abandonButton, _restartButton;
  bool _isPlankQueued = false;
  int _quitQueueID = 0;
  HoleMotion _quitInOutAnim;

  std::shared_ptr<VortElementContainer> _buyButton;  // the offer; none while the cards are not for sale
  std::shared_ptr<VortImage> _bramwick;
  bool _isOfferUp = false;
  HoleMotion _buyButtonAnim, _bramwickAnim;
};
