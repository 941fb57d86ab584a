#pragma once

#include <memory>

#include "renderer/elements/VortElementContainer.h"

class Event;

// Where the game returns to between holes. There is no map yet: the way on is a button into the player's
// current hole.
class TitleScreen : public VortElementContainer {
 public:
  static inline bool OnTitleScreen = false;

  static void showTitleScreen();
  static void close();

  void setUp() override;

 private:
  void onPlay(Event& event);
};
