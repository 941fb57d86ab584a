#pragma once

#include <memory>

class Clip;

// The hanging board that says that a hole is being lost. Each reason has a frame of its art.
struct FailureBoard {
  enum Frame { OutOfCards = 1, Offer, ChallengeFailed };

  static std::shared_ptr<Clip> art(Frame frame, const char* titleKey);
};
