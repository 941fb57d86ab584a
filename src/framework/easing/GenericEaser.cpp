/*
 * Drives tweens from the frame clock. The static entries make a tween, which registers for frames
 * in setUp, and then add the properties to move. Each frame update() advances the time, passes the
 * fraction through the easer and writes the properties, until stop() writes the final values and
 * reports completion. The registration depends on the pause flag and the lifetime, so a change of
 * either has to register anew.
 */
#include "framework/easing/GenericEaser.h"

#include <cmath>
#include <stdexcept>

#include "framework/Util.h"
#include "framework/easing/GenericEaserStepProp.h"

// Made during static initialisation: a tween created by a static initialiser in another file may
// find LINEAR still null.
const Easer GenericEaser::LINEAR = std::make_shared<Linear>();
const Easer GenericEaser::ELASTIC = std::make_shared<Elastic>();
const Easer GenericEaser::BOUNCE = std::make_shared<Bounce>();
const Easer GenericEaser::ACCELDEACCEL = std::make_shared<Linear>(0.5, 0.5);
const Easer GenericEaser::ACCEL = std::make_shared<Linear>(0.5, 0);
const Easer GenericEaser::DEACCEL = std::make_shared<Linear>(0, 0.5);
const Easer GenericEaser::POWERINOUT = std::make_shared<Power>(EasingFraction::IN_OUT);
const Easer GenericEaser::POWEROUT = std::make_shared<Power>(EasingFraction::OUT);
const Easer GenericEaser::POWERIN = std::make_shared<Power>(EasingFraction::IN);
const Easer GenericEaser::WAVE = std::make_shared<Wave>();
const Easer GenericEaser::SINE = std::make_shared<Sine>();
const Easer GenericEaser::BACK = std::make_shared<Back>(EasingFraction::OUT);
const Easer GenericEaser::BACKIN = std::make_shared<Back>(EasingFraction::IN);
const Easer GenericEaser::BACKOUT = std::make_shared<Back>(EasingFraction::OUT);

GenericEaser::GenericEaser(Target target, double time, Easer easer, Callback<> onDone, bool remove,
                           bool runsInPause)
    : Time(time),
      Remove(remove),
      _onDone(std::move(onDone)),
      _target(std::move(target)),
      _easer(easer ? easer : LINEAR),
      _runsInPause(runsInPause) {
  // A missing target is refused here, so the other methods use it unchecked; a missing easer
  // merely becomes LINEAR.
  if (!_target) throw std::invalid_argument("Passed null object into easer");
}

void GenericEaser::setUp() {
  listen();
}

namespace {

// A property that the target lacks reads as 0, but the addProp that follows throws for it, so this
// 0 never moves anything.
double valueOf(const GenericEaser::Target& target, std::string_view property) {
  return target->property(property).value_or(0);
}

// The tween is already listening as a Program one when it arrives here, so that lifetime needs no
// second registration.
template <TimeMan::Lifetime lifetime, class Tween>
std::shared_ptr<Tween> started(std::shared_ptr<Tween> tween) {
  if constexpr (lifetime != TimeMan::Lifetime::Program) tween->setLifetime(lifetime);
  return tween;
}

}  // namespace

template <TimeMan::Lifetime lifetime>
GenericEaser::Ptr EaserStarts<lifetime>::ease(const Target& target, double time, Easer easer,
                                              Callback<> onDone, bool remove) {
  return started<lifetime>(make<GenericEaser>(target, time, std::move(easer), std::move(onDone), remove));
}

template <TimeMan::Lifetime lifetime>
GenericEaser::Ptr EaserStarts<lifetime>::translateTo(const Target& target, double toX, double toY,
                                                     double time, Easer easer, Callback<> onDone,
                                                     bool remove) {
  return ease(target, time, std::move(easer), std::move(onDone), remove)
      ->addProp("x", valueOf(target, "x"), toX)
      ->addProp("y", valueOf(target, "y"), toY);
}

// The target jumps to the from position during this call, before the first frame.
template <TimeMan::Lifetime lifetime>
GenericEaser::Ptr EaserStarts<lifetime>::translate(const Target& target, double fromX, double fromY,
                                                   double toX, double toY, double time, Easer easer,
                                                   Callback<> onDone, bool remove) {
  return ease(target, time, std::move(easer), std::move(onDone), remove)
      ->addProp("x", fromX, toX)
      ->addProp("y", fromY, toY);
}

// Starts from 0 whatever the present alpha is, so a target that is already visible vanishes first.
template <TimeMan::Lifetime lifetime>
GenericEaser::Ptr EaserStarts<lifetime>::fadeIn(const Target& target, double time, double alpha,
                                                Callback<> onDone) {
  return ease(target, time, nullptr, std::move(onDone))->addProp("alpha", 0, alpha);
}

template <TimeMan::Lifetime lifetime>
GenericEaser::Ptr EaserStarts<lifetime>::fadeOut(const Target& target, double time, Callback<> onDone,
                                                 bool remove) {
  return ease(target, time, nullptr, std::move(onDone), remove)
      ->addProp("alpha", valueOf(target, "alpha"), 0);
}

template <TimeMan::Lifetime lifetime>
GenericEaser::Ptr EaserStarts<lifetime>::scaleTo(const Target& target, double toScaleX, double toScaleY,
                                                 double time, Easer easer, Callback<> onDone, bool remove) {
  return ease(target, time, std::move(easer), std::move(onDone), remove)
      ->addProp("scaleX", valueOf(target, "scaleX"), toScaleX)
      ->addProp("scaleY", valueOf(target, "scaleY"), toScaleY);
}

template <TimeMan::Lifetime lifetime>
GenericEaser::Ptr EaserStarts<lifetime>::rotateTo(const Target& target, double toRotation, double time,
                                                  Easer easer, Callback<> onDone, bool remove) {
  return ease(target, time, std::move(easer), std::move(onDone), remove)
      ->addProp("rotation", valueOf(target, "rotation"), toRotation);
}

template <TimeMan::Lifetime lifetime>
GenericEaser::StepPtr EaserStarts<lifetime>::stepProp(const Target& target, std::string_view prop,
                                                      std::vector<double> stepVals,
                                                      std::vector<double> stepTimes, Easer easer,
                                                      Callback<> onDone) {
  return started<lifetime>(make<GenericEaserStepProp>(target, prop, std::move(stepVals), std::move(stepTimes),
                                                      std::move(easer), std::move(onDone)));
}

template <TimeMan::Lifetime lifetime>
GenericEaser::StepPtr EaserStarts<lifetime>::scaleBounce(const Target& target, double toScale, double time,
                                                         Callback<> onDone) {
  const auto values = [&](std::string_view name) {
    // For scale 1 and toScale 1.1, `beyond` is 0.1 and the steps are 1.1, 1.025, 1.05 and 1: a
    // swell, a dip, a smaller swell and rest.
    const double scale = target->property(name).value_or(1), beyond = toScale * scale - scale;
    return std::vector{scale * toScale, scale + beyond / 4, scale + beyond / 2, scale};
  };
  const std::vector<double> valuesX = values("scaleX"), valuesY = values("scaleY");
  const auto tween = stepProp(target, "scaleY", valuesY, std::vector<double>(4, time / 4), nullptr, onDone);
  // Adding the second axis resets the sequence to step 0, so both axes run in step.
  tween->addStepProp("scaleX", valuesX);
  return tween;
}

template <TimeMan::Lifetime lifetime>
GenericEaser::StepPtr EaserStarts<lifetime>::wiggle(const Target& target, double angle, double time,
                                                    Callback<> onDone) {
  // The angle at the time of the call is where the motion settles. From 0 with angle 12 the steps
  // are 12, -6, 3 and 0.
  const double rest = target->property("rotation").value_or(0);
  return stepProp(target, "rotation", {rest + angle, rest - angle / 2, rest + angle / 4, rest},
                  std::vector<double>(4, time / 4), GenericEaser::ACCELDEACCEL, std::move(onDone));
}

// The template bodies are in this file alone, so the entries for a further lifetime need their own
// instantiation here to link.
template class EaserStarts<TimeMan::Lifetime::Program>;
template class EaserStarts<TimeMan::Lifetime::Hole>;

GenericEaser::Ptr GenericEaser::addProp(std::string_view name, double start, double end) {
  // Comes before the write because it throws for an unknown property, and then nothing has
  // changed.
  setProp(name, start, end);
  _target->setProperty(name, start);
  return self(this);
}

GenericEaser::Ptr GenericEaser::addRotation(double start, double end) {
  const double from = Util::normalizeAngle(start);
  // Stores the end relative to the normalised start, so the rotation finally written can differ
  // from `end` by whole turns.
  return addProp("rotation", from, from + Util::angleBetween(end, start));
}

void GenericEaser::setProp(std::string_view name, double start, double end) {
  if (!_target->property(name)) throw std::invalid_argument("no property to move: " + std::string(name));
  // Replaces an existing pair in place, so a name occurs once and no two pairs compete for the
  // same property.
  for (Prop& prop : _props) {
    if (prop.name != name) continue;
    prop.start = start;
    prop.end = end;
    return;
  }
  _props.push_back({std::string(name), start, end});
}

void GenericEaser::update(UpdateEvent& event) {
  // Leaving the stage counts as a finish, even for a repeating tween: final values are written and
  // the completion runs.
  if (!_target->onStage()) return stop();
  _currTime += MeasuredTime ? event.UpdateActualDelta : event.UpdateIdealDelta;
  if (_currTime >= Time) {
    if (!Repeat) return stop();
    // Carries the surplus into the next round: with Time 0.5, a clock at 0.52 goes on at 0.02. A
    // zero Time is kept away from fmod, which would give NaN.
    _currTime = Time > 0 ? std::fmod(_currTime, Time) : 0;
  }
  // The easer is not asked for the last moment, since stop() writes the end itself. A WAVE, whose
  // curve returns to the start, therefore still lands on the end value unless Reset is set.
  const double eased = _easer->ease(Time > 0 ? _currTime / Time : 0);
  for (const Prop& prop : _props) {
    _target->setProperty(prop.name, prop.start + (prop.end - prop.start) * eased);
  }
}

void GenericEaser::stop() {
  // Dropping the frame listener may release the last reference to this tween, and the lines below
  // still use its members.
  const auto keepAlive = shared_from_this();
  // Must come before the completion, which may restart this tween; done afterwards it would cancel
  // the new run.
  stopListening();
  // Walks a copy, so the loop stays valid if setting a property leads to code that changes the
  // list.
  for (const Prop& prop : std::vector(_props)) _target->setProperty(prop.name, Reset ? prop.start : prop.end);
  if (Remove) _target->removeFromParent();
  const Callback<> done = _onDone;  // may set another
  done();
}

// Keeps the elapsed time, so resume() can still go on from here if the run was not over. Neither
// Reset nor Remove is applied.
void GenericEaser::terminate(bool callOnComplete) {
  const auto keepAlive = shared_from_this();
  stopListening();
  const Callback<> done = _onDone;
  if (callOnComplete) done();
}

// Does nothing once the time has run out; such a tween needs restart() or reverse() to move again.
void GenericEaser::pause() {
  if (mayGoOn()) stopListening();
}

void GenericEaser::resume() {
  if (mayGoOn()) listen();
}

// Writes no property itself: the start values show up with the next frame.
void GenericEaser::restart() {
  _currTime = 0;
  listen();
}

// Runs the swapped pairs from time 0, so a tween that is reversed half way first jumps to its old
// end.
void GenericEaser::reverse() {
  for (Prop& prop : _props) std::swap(prop.start, prop.end);
  restart();
}

void GenericEaser::setRunsInPause(bool runsInPause) {
  const bool listens = _currTime <= Time || Repeat;
  // Has to happen before the flag changes, because the listener is removed with the same flag that
  // it was registered with.
  if (listens) stopListening();
  _runsInPause = runsInPause;
  if (listens) listen();
}

// The lifetime is handed over on registration, so a new one means listening again. The tween runs
// afterwards, even if it was paused before.
void GenericEaser::setLifetime(TimeMan::Lifetime lifetime) {
  stopListening();
  _lifetime = lifetime;
  listen();
}

void GenericEaser::listen() {
  TimeMan::frameListen(bind(&GenericEaser::update), _runsInPause, _lifetime);
}
void GenericEaser::stopListening() {
  TimeMan::stopFrameListen(bind(&GenericEaser::update), _runsInPause);
}
