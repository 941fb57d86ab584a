#pragma once

#include <memory>

#include "renderer/elements/VortElementContainer.h"

class HoleDescriptor;

// Where the game returns to between holes: its name, and a sign with the way on. There is no map yet, so the
// game chooses the hole.
class TitleScreen : public VortElementContainer {
 public:
  using Hole = std::shared_ptr<HoleDescriptor>;

  static inline bool OnTitleScreen = false;

  static void showTitleScreen();
  static void close();

  // The player's furthest hole. While it asks for more stars than the player has, the first hole that has
  // some left to win.
  static Hole holeToPlay();
  // Starts a hole. Without a life: says when the next one comes, then tries again or shows the title.
  static void play(const Hole& hole);

  void setUp() override;

 private:
  void onPlay();
};
