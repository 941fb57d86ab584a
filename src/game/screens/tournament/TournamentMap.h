#pragma once

#include <memory>

#include "game/screens/map/Map.h"

class VortTextRendered;

// The map of a tournament course: the event's name, three pins that open in order, a prompt that stands for
// the next of them, and a countdown. Between two tournaments nothing on it takes taps.
class TournamentMap : public Map {
 public:
  using Map::Map;
  void setUp() override;
  void cleanup() override;

  void setVisible(bool isInView) override;
  void update() override;
  void updateFriends() override {}

 protected:
  void addBanner() override;
  void buildHighResMap() override;

 private:
  void countDown();
  void setEnabled(bool isEnabled);
  void passToCurrentPin(PointerEvent& event);

  std::shared_ptr<VortTextRendered> _countdown, _prompt;
  std::shared_ptr<VortElement> _promptArea;
  bool _isEnabled = true;
};
