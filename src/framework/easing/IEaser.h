#pragma once

#include <memory>

// Maps the elapsed fraction of a motion's time to the fraction of the change. Easers hold only parameters, so
// one serves any number of motions.
class IEaser {
 public:
  virtual ~IEaser() = default;
  virtual double ease(double fraction) const = 0;
};

using Easer = std::shared_ptr<const IEaser>;
