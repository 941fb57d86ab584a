/*
 * Moves the player's cart over the strip of course maps: place sets it down at once, port scrolls
 * there first, and driveTo lets it travel. On one map it follows the road hole by hole through
 * driveOn; to another map it glides straight across. Arrivals go through putAt, which keeps
 * _holeId, the pins' flags and the cart's position in step. _targetId and _nextCurve describe the
 * journey under way, and stop clears them.
 */
#include "game/screens/map/CartDriver.h"

#include <cmath>
#include <string>
#include <utility>

#include "framework/Console.h"
#include "framework/easing/GenericEaser.h"
#include "game/core/player/PlayerItems.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/kit/effects/BezierTranslate.h"
#include "game/screens/map/Map.h"
#include "game/screens/map/MapHole.h"
#include "game/screens/map/MapStrip.h"
#include "game/screens/map/PlayerCart.h"

namespace {

constexpr double LeastScroll = 100;  // a hole that is nearer to the middle leaves the map where it is
constexpr double SecondsPerHole = 1;

}  // namespace

CartDriver::CartDriver(std::shared_ptr<MapStrip> strip, const Callback<>& onPlaced)
    : _strip(std::move(strip)), _cart(make<PlayerCart>()), _onPlaced(onPlaced.weak()) {}

// Standing.

void CartDriver::place(int holeId, bool scrolls) {
  // A motion still running would carry the cart away again and call back later.
  stop();
  putAt(MapCourses::getHoleByID(holeId) ? holeId : 1, scrolls);
}

void CartDriver::putAt(int holeId, bool scrolls) {
  constexpr double BesidePin = -30;
  // Without a pin the cart and _holeId stay as they are, but the move still ends and _onPlaced
  // still runs.
  if (const auto pin = _strip->pinOf(holeId)) {
    const HoleDescriptor& hole = *pin->holeData();
    const auto& road = hole.pathBezier;
    _strip->mapOf(holeId)->addPlayerToMap(_cart);
    // A road begins with the point where the cart stands; without one it stands 30 to the left of
    // the pin.
    _cart->setX(road.empty() ? hole.x + BesidePin : road[0]);
    _cart->setY(road.empty() ? hole.y : road[1]);
    if (!road.empty()) _cart->setScaleX(hole.cartFacesLeft() ? 1 : -1);

    // The former pin is looked up before _holeId is overwritten.
    if (const auto former = _strip->pinOf(_holeId); former && former != pin) former->setPlayerAtHole(false);
    _holeId = holeId;
    pin->setPlayerAtHole(true);
    const double distance = distanceTo(holeId);
    if (scrolls && std::abs(distance) > LeastScroll) _strip->setScrollY(_strip->scrollY() + distance);
  }
  _cart->endMove();
  _onPlaced();
}

void CartDriver::port(int holeId) {
  // An unknown hole becomes the last one, whereas place falls back to hole 1.
  if (!MapCourses::getHoleByID(holeId)) holeId = MapCourses::MaxHoleID;
  if (PlayerItems::isHoleLocked(holeId) || !_strip->pinOf(holeId)) return;
  if (std::abs(distanceTo(holeId)) <= LeastScroll) return place(holeId, false);
  stop();
  scrollToHole(holeId, [driver = self(this), holeId] { driver->place(holeId, false); });
}

// Driving.

void CartDriver::driveTo(int holeId) {
  if (holeId == _holeId) return place(holeId, true);
  while (holeId <= MapCourses::MaxHoleID && !MapCourses::getHoleByID(holeId)) ++holeId;
  const auto target = _strip->mapOf(holeId);
  if (!target || !PlayerItems::isHoleUnlockedByProgress(holeId)) return;
  // Progress has reached the hole but it is still locked: the view goes there to show the lock,
  // and the cart stays.
  if (PlayerItems::isHoleLocked(holeId)) return scrollToHole(holeId, target->bind(&Map::animateLock));
  const auto start = _strip->mapOf(_holeId);
  if (!start) return Console::error("map not found for hole " + std::to_string(_holeId));

  stop();
  start->addPlayerToMap(_cart);
  start->getMapHole(_holeId)->setPlayerAtHole(false);
  // Set after stop, which would clear it.
  _targetId = holeId;
  if (target != start) return scrollToHole(holeId, bind(&CartDriver::crossOver));
  if (std::abs(distanceTo(holeId)) > LeastScroll) scrollToHole(holeId);
  driveOn();
}

// One curve of the road; at the road's end the cart is at the next hole.
void CartDriver::driveOn() {
  const auto pin = _strip->pinOf(_holeId);
  // Off the stage the journey is cut short, and the cart stands at the last hole it reached.
  if (!_strip->onStage() || !pin) return place(_holeId, false);
  const auto& road = pin->holeData()->pathBezier;
  const std::size_t curves = road.size() / HoleDescriptor::NumbersPerCurve;
  if (_nextCurve < curves) {
    // The index moves on before the curve starts, so the callback takes the next one. A hole's
    // second is shared out: with 4 curves each lasts 0.25 seconds.
    const double* const at = &road[_nextCurve++ * HoleDescriptor::NumbersPerCurve];
    _cart->startMove();
    _curve = make<BezierTranslate>(_cart, Point{at[0], at[1]}, Point{at[2], at[3]}, Point{at[4], at[5]},
                                   SecondsPerHole / static_cast<double>(curves), nullptr,
                                   bind(&CartDriver::driveOn));
    return;
  }
  const int step = _targetId > _holeId ? 1 : -1;
  // Holes without a pin are passed over: from 5 to 8 with no pin at 6, next becomes 7. The target
  // itself ends the search, pin or not.
  int next = _holeId + step;
  while (next != _targetId && !_strip->pinOf(next)) next += step;
  _nextCurve = 0;
  // Not place, whose stop would clear _targetId in the middle of the journey.
  putAt(next, false);
  if (next != _targetId) return driveOn();
  stop();
  if (const auto reached = _strip->pinOf(next)) reached->animate();
}

// No road leads from one course's map to the next.
void CartDriver::crossOver() {
  const auto from = _strip->mapOf(_holeId), to = _strip->mapOf(_targetId);
  if (!from || !to) return;
  const auto pin = to->getMapHole(_targetId);
  _cart->startMove();
  // The cart still belongs to the old map, so the pin's height is converted: a pin at 200 on a map
  // at 500, seen from a map at 1500, lies at -800.
  _crossing = GenericEaser::translateTo(_cart, pin->x(), pin->y() + to->y() - from->y(), SecondsPerHole,
                                        GenericEaser::ACCELDEACCEL, bind(&CartDriver::arriveAtCourse));
}

void CartDriver::arriveAtCourse() {
  // place moves the cart over to the new map. It gets the target by value, before stop clears the
  // member.
  place(_targetId, _strip->onStage());
}

void CartDriver::stop() {
  // The handles are weak: a motion that has ended may be gone already.
  if (const auto curve = _curve.lock()) curve->stop();
  if (const auto crossing = _crossing.lock()) crossing->terminate();
  _targetId = 0;
  _nextCurve = 0;
}

// The view.

double CartDriver::distanceTo(int holeId) const {
  // Signed, as the amount to add to the strip's scroll. The hole's map must exist, so callers
  // check for it or for the pin first.
  const auto map = _strip->mapOf(holeId);
  return MapStrip::centreOn(*map, map->getMapHole(holeId)->y()) - _strip->scrollY();
}

// A second for the height of the hole's map.
void CartDriver::scrollToHole(int holeId, const Callback<>& onDone) {
  // A distance of 300 on a map 600 high takes half a second.
  const double distance = distanceTo(holeId);
  _strip->scrollTo(_strip->scrollY() + distance, std::abs(distance) / _strip->mapOf(holeId)->getHeight(),
                   onDone);
}

bool CartDriver::isInView() const {
  constexpr double CartHeight = 60;
  const auto map = _strip->mapOf(_holeId);
  if (!map) return false;
  // The cart's place in its map becomes a place in the window; less than 60 below the top edge
  // counts as out of view.
  const double belowTop = std::trunc(map->y() + _cart->y()) - _strip->top();
  return belowTop > CartHeight && belowTop < MapStrip::WindowHeight;
}

void CartDriver::scrollToCart(bool animate) {
  constexpr double WholeStripSeconds = 2;
  const auto map = _strip->mapOf(_holeId);
  if (!map) return;
  // Follows the cart itself rather than its hole's pin, so it also holds in the middle of a drive.
  const double y = MapStrip::centreOn(*map, _cart->y());
  if (!animate) return _strip->setScrollY(y);
  _strip->scrollTo(y, std::abs(y - _strip->scrollY()) / _strip->height() * WholeStripSeconds);
}
