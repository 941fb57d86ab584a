#pragma once

#include <cstddef>
#include <memory>
#include <vector>

#include "platform/core/Callback.h"

class DisplayContainer;
class GenericEaser;
class IntroTextField;

// The film before a player's first game, with captions in his language along its lower edge. A tap anywhere
// skips it.
class Intro : public Object {
 public:
  // onDone runs some frames after the film has ended, was skipped or could not be played.
  static void start(const Callback<>& onDone = nullptr);

  explicit Intro(Callback<> onDone) : _onDone(std::move(onDone)) {}
  void setUp() override;

 private:
  struct Step;

  void buildBand();
  void onVideoFrameUpdate(double seconds);
  void showCaption(const Step& step);
  void addPiece(const Step& step);
  void hideCaption();
  void onIntroSkip();
  void onIntroComplete();

  Callback<> _onDone;
  std::shared_ptr<DisplayContainer> _textContainer;
  std::vector<std::shared_ptr<IntroTextField>> _captions;  // the main one, and pieces that continue it
  std::weak_ptr<GenericEaser> _hideAnim;
  std::size_t _stepsPassed = 0;
};
