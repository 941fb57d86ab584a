#pragma once

#include <memory>
#include <string>

#include "renderer/elements/VortElementContainer.h"

class PlayBoard;
class VortTextRendered;

// The plate that drops over the challenge's panel when it is met: "COMPLETE!" with sparks and a check, later
// the reminder to clear all cards.
class ChallengeSuccess : public VortElementContainer {
 public:
  explicit ChallengeSuccess(PlayBoard& board) : _board(board) {}  // owns this
  void setUp() override;

  void drop();  // when it has landed, the board gives the reward
  void showReminder();

  // A check comes down on its place from above the screen.
  static void stamp(const std::shared_ptr<VortImage>& check, double alpha);

 private:
  void write(const std::string& text, int width, double middleX);
  void fanfare();
  void sparkle(double x);

  PlayBoard& _board;
  std::shared_ptr<VortImage> _ribbon, _check;
  std::shared_ptr<VortTextRendered> _text;
};
