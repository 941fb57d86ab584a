#pragma once

#include <memory>

#include "platform/core/Callback.h"

class DisplayContainer;
class DisplayObject;
class PointerEvent;

// Works an authored slider: a track ("Background"), a thumb ("DragThumb") and the bar up to it ("FillBar").
// Levels run from 0 to 1. A drag ends when the finger lifts or leaves the area around the slider.
class VolumeSlider : public Object {
 public:
  VolumeSlider(std::shared_ptr<DisplayContainer> art, const std::shared_ptr<DisplayObject>& area,
               double level, Callback<double> onDrag, Callback<double> onSet);
  void setUp() override;

  void endDrag();  // sets the level reached; nothing without a drag

 private:
  void show(double level);
  void onPress(PointerEvent& press);
  void onMove(PointerEvent& move);

  std::shared_ptr<DisplayContainer> _art;
  std::weak_ptr<DisplayObject> _area;
  double _level;
  Callback<double> _onDrag, _onSet;
  bool _isDragged = false;
};
