/*
 * Turns presses and pointer moves into a level and places the thumb and the bar to match. A press
 * starts the drag, moves report through _onDrag, and the end of the drag reports once through
 * _onSet. The move and release listeners sit on the display root, so _isDragged decides whether
 * they concern this slider.
 */
#include "game/screens/menus/VolumeSlider.h"

#include <algorithm>
#include <utility>

#include "framework/Util.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"

namespace {
constexpr double TrackStartX = 75, TrackLength = 305;
}

VolumeSlider::VolumeSlider(std::shared_ptr<DisplayContainer> art, const std::shared_ptr<DisplayObject>& area,
                           double level, Callback<double> onDrag, Callback<double> onSet)
    : _art(std::move(art)),
      _area(area),
      _level(level),
      _onDrag(std::move(onDrag)),
      _onSet(std::move(onSet)) {}

void VolumeSlider::setUp() {
  for (const char* const ornament : {"FillBar", "Shadow"}) Util::disableMouseAll(*_art->find(ornament));
  for (const char* const grip : {"Background", "DragThumb"}) {
    _art->find(grip)->handCursor = true;
    _art->find(grip)->addEventListener("mouseDown", bind(&VolumeSlider::onPress));
  }
  // Heard on their way down the tree: the dimmer around the menu lets none come up again.
  DisplayContainer& root = *Platform::the().display->root();
  root.addEventListener("mouseMove", bind(&VolumeSlider::onMove), {.capture = true});
  root.addEventListener("mouseUp", bind(&VolumeSlider::endDrag), {.capture = true});
  _area.lock()->addEventListener("rollOut", bind(&VolumeSlider::endDrag));
  show(_level);
}

// Level 0.5 puts the thumb at 75 + 305 * 0.5 = 227.5; onMove does the reverse sum. Clamping here
// lets the pointer run past either end of the track.
void VolumeSlider::show(double level) {
  _level = std::clamp(level, 0.0, 1.0);
  const double thumbX = TrackStartX + TrackLength * _level;
  _art->find("DragThumb")->setX(thumbX);
  const auto bar = _art->find("FillBar");
  bar->setWidth(thumbX - bar->x());
}

void VolumeSlider::onPress(PointerEvent& press) {
  _isDragged = true;
  onMove(press);
}

void VolumeSlider::onMove(PointerEvent& move) {
  if (!_isDragged) return;
  // The release went unheard, so the drag ends at the last level shown.
  if (!move.buttonDown) return endDrag();
  show((_art->globalToLocal({move.stageX, move.stageY}).x - TrackStartX) / TrackLength);
  _onDrag(_level);
}

void VolumeSlider::endDrag() {
  // Release and roll-out can both come for one drag; clearing the flag first lets just one of them
  // report.
  if (std::exchange(_isDragged, false)) _onSet(_level);
}
