#pragma once

#include <map>
#include <memory>

#include "renderer/elements/VortElementContainer.h"

class VortMovie;

// Zephrine beside the prize wheel. The wheel's wind rises from a breeze, in which she poses, to a gale that
// lasts until `startIdle`. Her frames are drawn for a mirrored container.
class Zephrine : public VortElementContainer {
 public:
  static constexpr std::string_view STATE_STOP = "STATE_STOP", STATE_IDLE = "STATE_IDLE",
                                    STATE_BREEZY = "STATE_BREEZY", STATE_TRANSITION = "STATE_TRANSITION",
                                    STATE_POSE = "STATE_POSE", STATE_TRANSITION2 = "STATE_TRANSITION2",
                                    STATE_WINDY = "STATE_WINDY";

  void setUp() override;

  void startIdle() { setState(STATE_IDLE); }
  void startBreezy();
  void startTransition();
  void startTransition2();
  std::string_view getState() const { return _state; }

 private:
  // Plays the state's movie from where it last stopped. What the former state had planned is called off.
  void setState(std::string_view state, const Callback<>& onPlayed = nullptr);
  void startPose();
  void startWindy() { setState(STATE_WINDY); }

  std::string_view _state;
  std::map<std::string_view, std::shared_ptr<VortMovie>> _movies;  // by state
};
