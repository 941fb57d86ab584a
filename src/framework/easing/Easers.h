#pragma once

#include "framework/easing/IEaser.h"

// Values for the ease-in fraction: how much of the time the ease-in phase takes.
struct EasingFraction {
  static constexpr double IN = 1;
  static constexpr double OUT = 0;
  static constexpr double IN_OUT = 0.5;
};

// An ease-in phase followed by an ease-out phase.
class EaseInOutBase : public IEaser {
 public:
  explicit EaseInOutBase(double easeInFraction = EasingFraction::IN) : easeInFraction(easeInFraction) {}
  double easeInFraction;
  double ease(double fraction) const override;

 protected:
  virtual double easeIn(double fraction) const { return fraction; }
  virtual double easeOut(double fraction) const { return fraction; }
};

class Power : public EaseInOutBase {
 public:
  explicit Power(double easeInFraction = EasingFraction::IN_OUT, double exponent = 2)
      : EaseInOutBase(easeInFraction), exponent(exponent) {}
  double exponent;

 protected:
  double easeIn(double fraction) const override;
  double easeOut(double fraction) const override;
};

class Sine : public EaseInOutBase {
 public:
  explicit Sine(double easeInFraction = EasingFraction::IN_OUT) : EaseInOutBase(easeInFraction) {}

 protected:
  double easeIn(double fraction) const override;
  double easeOut(double fraction) const override;
};

// Draws back before it starts, or shoots past the end and returns.
class Back : public EaseInOutBase {
 public:
  static constexpr double DefaultOvershoot = 1.70158;  // about 10 %
  explicit Back(double easeInFraction = EasingFraction::OUT, double overshoot = DefaultOvershoot)
      : EaseInOutBase(easeInFraction), _overshoot(overshoot) {}

 protected:
  double easeIn(double fraction) const override;
  double easeOut(double fraction) const override;

 private:
  double _overshoot;
};

// Speeds up over the first part of the time, slows down over the last, and keeps its speed between.
class Linear : public IEaser {
 public:
  explicit Linear(double easeInFraction = 0, double easeOutFraction = 0)
      : easeInFraction(easeInFraction), easeOutFraction(easeOutFraction) {}
  double easeInFraction;
  double easeOutFraction;
  double ease(double fraction) const override;
};

class Bounce : public IEaser {
 public:
  double ease(double fraction) const override { return easeOut(fraction, 0, 1, 1); }
  static double easeOut(double time, double begin, double change, double duration);
};

class Elastic : public IEaser {
 public:
  double ease(double fraction) const override { return easeOut(fraction, 0, 1, 1); }
  static double easeOut(double time, double begin, double change, double duration, double amplitude = 0,
                        double period = 0);
};

// There and back within the time.
class Wave : public IEaser {
 public:
  double ease(double fraction) const override;
};
