#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "framework/TimeMan.h"
#include "framework/easing/Easers.h"
#include "platform/core/SceneNode.h"

class GenericEaser;
class GenericEaserStepProp;

// The usual motions: GenericEaser's own, and those of the hole in play (HoleTime.h), which end with it.
template <TimeMan::Lifetime lifetime>
class EaserStarts {
 public:
  using Target = std::shared_ptr<SceneNode>;
  using Ptr = std::shared_ptr<GenericEaser>;
  using StepPtr = std::shared_ptr<GenericEaserStepProp>;

  static Ptr ease(const Target& target, double time, Easer easer = nullptr, Callback<> onDone = nullptr,
                  bool remove = false);
  static Ptr translateTo(const Target& target, double toX, double toY, double time, Easer easer = nullptr,
                         Callback<> onDone = nullptr, bool remove = false);
  static Ptr translate(const Target& target, double fromX, double fromY, double toX, double toY, double time,
                       Easer easer = nullptr, Callback<> onDone = nullptr, bool remove = false);
  static Ptr fadeIn(const Target& target, double time, double alpha = 1, Callback<> onDone = nullptr);
  static Ptr fadeOut(const Target& target, double time, Callback<> onDone = nullptr, bool remove = false);
  static Ptr scaleTo(const Target& target, double toScaleX, double toScaleY, double time,
                     Easer easer = nullptr, Callback<> onDone = nullptr, bool remove = false);
  static Ptr rotateTo(const Target& target, double toRotation, double time, Easer easer = nullptr,
                      Callback<> onDone = nullptr, bool remove = false);
  static StepPtr stepProp(const Target& target, std::string_view prop, std::vector<double> stepVals,
                          std::vector<double> stepTimes, Easer easer = nullptr, Callback<> onDone = nullptr);
  static StepPtr scaleBounce(const Target& target, double toScale = 1.1, double time = 0.4,
                             Callback<> onDone = nullptr);
  static StepPtr wiggle(const Target& target, double angle = 12, double time = 0.3,
                        Callback<> onDone = nullptr);
};

// Moves named numeric properties of one node from start to end values over a time. A running tween keeps
// itself alive; it ends at once when its target is on no stage. Tweens know nothing of each other.
//
//   GenericEaser::fadeOut(card, 0.3, bind(&Card::gone));
//   GenericEaser::ease(sign, 0.5, GenericEaser::BACK)->addProp("y", -200, 100);
class GenericEaser : public Object, public EaserStarts<TimeMan::Lifetime::Program> {
 public:
  static const Easer LINEAR, ELASTIC, BOUNCE, ACCELDEACCEL, ACCEL, DEACCEL, POWERINOUT, POWEROUT, POWERIN,
      WAVE, SINE, BACK, BACKIN, BACKOUT;

  // Use the static entries, or make<GenericEaser>(...). `runsInPause`: goes on while the clock is paused.
  GenericEaser(Target target, double time, Easer easer, Callback<> onDone = nullptr, bool remove = false,
               bool runsInPause = false);
  void setUp() override;

  double Time;          // seconds of a run
  bool Remove = false;  // at the finish: take the target from its parent
  bool Reset = false;   // at the finish: put the start values back
  bool Repeat = false;  // for ever
  // Advance by the measured frame time instead of the ideal one.
  bool MeasuredTime = false;

  // Writes the start value at once. Adding a name again replaces its pair.
  virtual Ptr addProp(std::string_view name, double start, double end);
  // Turns the shorter way.
  Ptr addRotation(double start, double end);

  void stop();                                  // finishes now
  void terminate(bool callOnComplete = false);  // leaves everything where it is
  void pause();
  void resume();
  void restart();
  void reverse();

  // Of the program at first. One of a hole ends with it, where it is and untold.
  void setLifetime(TimeMan::Lifetime lifetime);

  bool runsInPause() const { return _runsInPause; }
  void setRunsInPause(bool runsInPause);
  const Target& object() const { return _target; }

 protected:
  struct Prop {
    std::string name;
    double start;
    double end;
  };
  void setProp(std::string_view name, double start, double end);
  double current(std::string_view name) const { return _target->property(name).value_or(0); }

  Callback<> _onDone;

 private:
  void update(UpdateEvent& event);
  void listen();
  void stopListening();
  bool mayGoOn() const { return _currTime < Time || Repeat; }

  Target _target;
  Easer _easer;
  bool _runsInPause;
  TimeMan::Lifetime _lifetime = TimeMan::Lifetime::Program;
  double _currTime = 0;
  std::vector<Prop> _props;
};
