#pragma once

#include <functional>
#include <string>
#include <vector>

#include "renderer/elements/VortElementContainer.h"

// One page of the gallery, built on the logical screen.
class Page : public VortElementContainer {
 public:
  // What happens on the page when it is put into pictures, in order of time.
  struct Moment {
    double atSeconds;
    std::function<void()> act;  // or
    std::string picture;        // the name of one taken then
  };
  virtual std::vector<Moment> moments() = 0;

 protected:
  // The finger, on the logical screen.
  static void press(double x, double y);
  static void move(double x, double y);
  static void release(double x, double y);
  static void tap(double x, double y) {
    press(x, y);
    release(x, y);
  }
};
