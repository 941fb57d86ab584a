#pragma once

#include <memory>

class PlayBoard;
class VortElement;

// The player gives up a hole: a sting, Bramwick's comment, and about a second later the board acts. Nothing
// in the scene takes input meanwhile.
struct GiveUp {
  enum class Way { Abandon, Restart };

  // button: the picture that was tapped, which gives under the finger first; none for one that has done so.
  static void begin(const std::shared_ptr<PlayBoard>& board, Way way,
                    const std::shared_ptr<VortElement>& button = nullptr);
};
