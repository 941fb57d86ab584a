#pragma once

#include <memory>
#include <optional>

#include "renderer/elements/VortElementContainer.h"

class GenericEaser;
class HoleDescriptor;
class VortText;

// The pin of a hole on its course's map. It tells how far the player has come there, and a tap on it leads to
// the hole.
class MapHole : public VortElementContainer {
 public:
  // In the order of the pictures pin0001 to pin0006. Gold: all stars are won. Current: the cart stands here.
  enum Look { NORMAL_SILVER, CURRENT_SILVER, NORMAL_GOLD, LOCKED_PRESENT, LOCKED, CURRENT_GOLD };

  explicit MapHole(std::shared_ptr<HoleDescriptor> holeData);
  void setUp() override;

  const std::shared_ptr<HoleDescriptor>& holeData() const { return _holeData; }
  int id() const;
  Look look() const { return _look; }

  bool shouldEnable() const;  // the player has come as far
  void setEnabled(bool enabled);
  void setPlayerAtHole(bool isHere);
  void updateFriends();
  void animate();  // greets the cart

  // A release near the press opens the hole.
  void onPress(PointerEvent& event);
  void onRelease(PointerEvent& event);

 protected:
  void attach() override;

 private:
  void buildPin();
  void setLook(Look look);
  void showFriends();
  void onTapFriends();

  void startGlow();
  void stopGlow();
  void glow(double toAlpha, double seconds);
  void onGlowTurn();

  void openHole();

  std::shared_ptr<HoleDescriptor> _holeData;
  std::shared_ptr<VortElementContainer> _pinContainer;  // all that stands on the pin's foot
  std::shared_ptr<VortElement> _target;
  std::shared_ptr<VortText> _pinNumber;
  std::shared_ptr<VortImage> _pin, _stars, _firstPlace, _glow;
  std::shared_ptr<VortElementContainer> _friends;
  std::weak_ptr<GenericEaser> _glowEaser;
  Look _look = NORMAL_SILVER;
  std::optional<double> _pressYPx;
};
