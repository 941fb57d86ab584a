#pragma once

#include <memory>

#include "framework/easing/Motion.h"
#include "renderer/elements/VortElementContainer.h"

class Bitmap;
class DisplayObject;

// Comes up beside GetMoreLivesDialog to tell a player without lives what else he could play: the daily hole,
// or else the maker's other game. It stays away without a network, and when that game's picture doesn't come.
class LivesSign : public VortElementContainer {
 public:
  void announce();  // once it is in the scene; it rises after a second at the earliest
  void leave();
  void follow();  // to what it advertises

 private:
  void onNetChecked(bool isOnline);
  void onPictureLoaded(std::shared_ptr<Bitmap> bitmap);
  void put(const std::shared_ptr<DisplayObject>& poster);
  void rise();

  bool _promotesDaily = false;
  bool _hasLeft = false;
  double _dueAtSeconds = 0;  // game time
  Motion _slide;
};
