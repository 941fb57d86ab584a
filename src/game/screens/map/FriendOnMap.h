#pragma once

#include <memory>

#include "renderer/elements/VortElementContainer.h"

class DisplayObject;
class FriendData;

// A friend's framed picture in the scene. It is empty until the picture has come.
class FriendOnMap : public VortElementContainer {
 public:
  static constexpr double PinSize = 40;  // beside a pin

  explicit FriendOnMap(std::shared_ptr<FriendData> friendData, double size = PinSize);
  void setUp() override;

  const std::shared_ptr<FriendData>& friendData() const { return _friend; }

 private:
  void onPicture(const std::shared_ptr<DisplayObject>& picture);

  std::shared_ptr<FriendData> _friend;
  double _size;
};
