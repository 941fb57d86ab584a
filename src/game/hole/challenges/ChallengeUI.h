#pragma once

#include <string>

#include "renderer/elements/VortElementContainer.h"

// The challenge's panel at the top left of a hole, with a shade that tells what to do. No challenge builds
// one yet.
class ChallengeUI : public VortElementContainer {
 public:
  virtual void setProgress(double fraction, const std::string& text) = 0;
  virtual void challengeFailed() = 0;
  virtual void resetChallenge() = 0;
  virtual void showShade() = 0;
  virtual void hideShade() = 0;
  virtual void showChallengeMet() = 0;
};
