#pragma once

#include <memory>
#include <optional>

#include "messages/Messages.h"
#include "renderer/elements/VortElementContainer.h"

class Clip;
class VortTextRendered;

// One day of the daily calendar: its number, its prize, and a tick once it is won. Today's tile shines, and
// shows how long the daily hole is still open.
class DailyRewardTile : public VortElementContainer {
 public:
  static constexpr int Width = 146;  // from one tile to the next

  // The day counts from 0. No reward: one that is not known yet.
  DailyRewardTile(int day, const messages::Prize* reward);
  void setUp() override;
  void cleanup();

  int day() const { return _day; }
  bool isToday() const { return _isToday; }
  bool isTicked() const { return _isTicked; }

  void animate();  // it pulses, and bounces now and then
  void scaleBounce(const Callback<>& onComplete = nullptr);
  void setTimeRemaining(double millis);

  // Besides the element's own: "tint", 0 to 255, added to each colour.
  std::optional<double> property(std::string_view name) const override;
  bool setProperty(std::string_view name, double value) override;

 private:
  void showPrize(const Clip& art) const;
  void addClock(const Clip& art);
  void bounce() { scaleBounce(); }

  int _day;
  std::optional<messages::Prize> _reward;
  bool _isToday = false, _isTicked = false;
  std::shared_ptr<VortImage> _image;
  std::shared_ptr<VortTextRendered> _time;
};
