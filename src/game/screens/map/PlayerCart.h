#pragma once

#include <memory>
#include <string>

#include "renderer/elements/VortElementContainer.h"

class DisplayObject;

// The player on the map: a framed picture, which rides in a golf cart from hole to hole. Until the picture
// has come the cart stands for it.
class PlayerCart : public VortElementContainer {
 public:
  static constexpr const char* Name = "player";

  void setUp() override;

  // Turns the cart alone, never the picture. It faces left at 1.
  void setScaleX(double scale) override;

  void updatePic();  // asks for the player's picture, if it has changed
  void startMove();
  void endMove();
  bool isMoving() const { return _isMoving; }

 private:
  void setPic(const std::shared_ptr<DisplayObject>& picture);
  void showMotion(bool isMoving);

  std::shared_ptr<VortElementContainer> _cart;
  std::shared_ptr<VortImage> _pic;
  std::string _picURL;
  bool _isMoving = false;
};
