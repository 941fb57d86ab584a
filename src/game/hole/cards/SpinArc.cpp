/*
 * Flies a card along a ThrowCurve on the hole's clock. The entries make a throw with a Target;
 * setUp lists it and subscribes onFrameUpdate, which moves the card until ARC_TIME and then calls
 * land. A throw without a pile number drops its card there, while one for a pile goes on through
 * settleOrFall. Ending takes two steps: stopFlying ends the frames and the trail, and cleanUp
 * takes the throw off the shared list in which stopSpinArc looks cards up. The swing to the
 * multiplier uses easers instead and is not listed.
 */
#include "game/hole/cards/SpinArc.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/settings/HazardKind.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/Landing.h"
#include "game/kit/effects/BezierTranslate.h"
#include "renderer/elements/VortEmitter.h"

namespace {

// Throws under way, oldest first. The clock keeps them alive.
std::vector<std::weak_ptr<SpinArc>>& spinArcs() {
  static std::vector<std::weak_ptr<SpinArc>> arcs;
  return arcs;
}

}  // namespace

void SpinArc::spinArcToDiscard(const Card& card, const Board& board, int indexPos, double discardX,
                               double discardY, bool leftDiscard, const Trail& particleTrail) {
  make<SpinArc>(card, board, Target{{discardX, discardY}, indexPos, leftDiscard, true}, particleTrail);
}

void SpinArc::spinArcToTimer(const Card& card, const Board& board, const Trail& particleTrail) {
  arcTo(card, board, TIMER.x, TIMER.y, particleTrail);
}

void SpinArc::spinArcRandom(const Card& card, const Board& board, const Trail& particleTrail) {
  arcTo(card, board, Util::randUint(AppBase::ScreenWidth), AppBase::ScreenHeight, particleTrail);
}

void SpinArc::arcTo(const Card& card, const Board& board, double destX, double destY,
                    const Trail& particleTrail) {
  make<SpinArc>(card, board, Target{{destX, destY}}, particleTrail);
}

void SpinArc::spinArcToMultiplier(const Card& card, const Board& board) {
  // Both inner points of the curve are the same, halfway across and 200 below the start. From
  // (369, 300) the card swings by way of (669, 500) to (969, 50), with three full turns in the
  // same half second.
  constexpr double FlightTime = 0.5, Dip = 200, TurnDegrees = 1080;
  board->CardEffects->addChild(card);
  const Point start{card->x(), card->y()};
  const Point middle{(start.x + MULTIPLIER.x) / 2, start.y + Dip};
  HoleTime::own(make<BezierTranslate>(card, start, middle, middle, MULTIPLIER, FlightTime,
                                      GenericEaser::POWERINOUT, [card] {
                                        card->setRotation(0);
                                        card->removeFromParent();
                                      }));
  HoleEaser::rotateTo(card, TurnDegrees, FlightTime);
}

bool SpinArc::stopSpinArc(const CardElement& card) {
  // The loop runs over a copy, since cleanUp erases from the list itself. A throw stays listed
  // while it lands, so a landing still under way is stopped here too.
  for (const auto& entry : std::vector(spinArcs())) {
    const auto arc = entry.lock();
    if (!arc || arc->_card.get() != &card) continue;
    arc->stopFlying();
    if (const auto landing = arc->_landing.lock()) landing->stop();
    arc->cleanUp();
    return true;
  }
  return false;
}

// The parameter card is moved from first, so the later initialisers read _card. This relies on
// _card being declared before _curve and _startRotation.
SpinArc::SpinArc(Card card, Board board, const Target& target, Trail particleTrail)
    : _card(std::move(card)),
      _board(std::move(board)),
      _target(target),
      _curve{{_card->x(), _card->y()}, target.place},
      _startRotation(_card->rotation()),
      _trail(std::move(particleTrail)) {}

void SpinArc::setUp() {
  _card->IsDiscard = true;
  _card->IsLeftDiscard = _target.leftDiscard;
  if (_trail) {
    _trail->setX(_card->x());
    _trail->setY(_card->y());
    if (!_trail->parent()) _board->CardEffects->addChild(_trail);  // else its maker has chosen a layer
    _trail->start();
  }
  _board->CardEffects->addChild(_card);

  auto& arcs = spinArcs();
  // Throws that ended without cleanUp leave empty entries, which are dropped here.
  std::erase_if(arcs, [](const auto& arc) { return arc.expired(); });
  arcs.push_back(self(this));
  HoleTime::addEventListener(UpdateEvent::UPDATE, bind(&SpinArc::onFrameUpdate));
}

void SpinArc::onFrameUpdate(UpdateEvent& event) {
  // Whoever takes the card off the pile clears this flag; the throw must then leave its position
  // alone.
  if (!_card->IsDiscard) {
    stopFlying();
    return cleanUp();
  }
  const Point before{_card->x(), _card->y()};
  _currTime = std::min(_currTime + event.UpdateIdealDelta, ThrowCurve::ARC_TIME);
  const Point now = _curve.at(_currTime);
  _card->setRotation(rotation());
  _card->setX(now.x);
  _card->setY(now.y);
  if (_target.isPile) {
    // Goes evenly with the curve's fraction from 1 at the start to DECK_SCALE at its end.
    const double scale = 1 + (CardBoard::DECK_SCALE - 1) * ThrowCurve::fraction(_currTime);
    _card->setScaleX(scale);
    _card->setScaleY(scale);
  }
  if (_trail) placeTrail(before, now);
  if (_currTime >= ThrowCurve::ARC_TIME) land();
}

// Head and foot of a card differ: it stands upright before it reaches its pile.
double SpinArc::rotation() const {
  constexpr double ThreeTurns = 3 * 360;
  const double turned = _startRotation + _currTime * ThrowCurve::SPIN_RATE;
  return _target.isPile ? std::min(turned, ThreeTurns) : turned;
}

// The emitter blows upwards: it is turned so that its flames point back along the way.
void SpinArc::placeTrail(Point before, Point now) {
  const double distance = Util::getDistance(before, now);
  // A card that has not moved has no direction, and the division below would be by zero.
  if (distance == 0) return;
  const Point way{(now.x - before.x) / distance, (now.y - before.y) / distance};
  // The angle is measured from straight down, where it is 0. Flying right, way is (1, 0), so acos
  // gives 90 and the trail turns by -90, 65 units left of the card. Rounding could push way.y past
  // 1, for which acos has no value, hence the clamp.
  const double angle = std::acos(std::clamp(way.y, -1.0, 1.0)) * Util::RadianToDegree;
  _trail->setRotation(way.x > 0 ? -angle : angle);
  _trail->setX(now.x - way.x * PARTICLE_TRAIL_OFFSET);
  _trail->setY(now.y - way.y * PARTICLE_TRAIL_OFFSET);
}

void SpinArc::land() {
  _card->setRotation(0);
  stopFlying();
  if (_target.indexPos < 0) {
    _card->removeFromParent();
    return cleanUp();
  }
  if (_card->HazardType == HazardKind::WATER) _board->startWaterAnimation(*_card);
  const bool isShown = _board->setVisibleDiscard(_card, _target.indexPos, _target.leftDiscard);
  // cleanUp waits for the landing to finish, so that stopSpinArc can find the throw until then.
  _landing = settleOrFall(_card, *_board, isShown, bind(&SpinArc::cleanUp));
}

void SpinArc::stopFlying() {
  HoleTime::removeEventListener(UpdateEvent::UPDATE, bind(&SpinArc::onFrameUpdate));
  if (const auto trail = std::exchange(_trail, nullptr)) trail->stop();  // its flames die out
}

void SpinArc::cleanUp() {
  std::erase_if(spinArcs(), [&](const auto& arc) { return arc.lock().get() == this; });
}
