#pragma once

#include <memory>

#include "game/screens/map/PostCard.h"

class MapStrip;

// The camera on the map. It waits at the next hole that has a postcard to give, and takes the picture when
// the player has earned it.
class PostcardCamera : public Object {
 public:
  explicit PostcardCamera(std::shared_ptr<MapStrip> strip);

  // Where it was put last, also when no postcard is left and it is off the map.
  int holeId() const { return _holeId; }
  void addToHole(int holeId, bool onTop);  // onTop: of the cart
  void moveToNextPostcard();

  // Flashes and shows the hole's postcard, if the camera is at that hole. In any case it moves on to the next
  // postcard, and onDone is called.
  void takePicture(int holeId, const Callback<>& onDone);

 private:
  void aim(int holeId, const PostCard::Picture& picture, const Callback<>& onDone);
  void flash(int holeId, const PostCard::Picture& picture, const Callback<>& onDone);

  std::shared_ptr<MapStrip> _strip;
  std::shared_ptr<VortImage> _camera;
  int _holeId = 0;
};
