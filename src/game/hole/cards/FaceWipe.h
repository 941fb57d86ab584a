#pragma once

#include <memory>

#include "game/hole/cards/CardElement.h"

class GenericEaser;
class VortEmitter;
class VortImage;
class VortTexture;

// Uncovers the new face of a card: the old one lies over it and is wiped away from the bottom up, a line of
// sparkles on the edge. Drawing the card anew ends the wipe.
//
//   const auto oldFace = FaceWipe::faceOf(*card);
//   card->setValue(...);
//   make<FaceWipe>(card, oldFace, 0.5, bind(&Spell::done));
class FaceWipe : public Object {
 public:
  using Texture = std::shared_ptr<VortTexture>;

  static Texture faceOf(const CardElement& card);  // what it shows, face or back

  // Without an old face it is done at once.
  FaceWipe(std::shared_ptr<CardElement> card, Texture oldFace, double seconds, Callback<> onDone);
  void setUp() override;

  void finish();  // now

 private:
  void startSparkles();
  void wiped();

  std::shared_ptr<CardElement> _card;
  Texture _oldTexture;
  double _seconds;
  Callback<> _onDone;
  std::shared_ptr<VortImage> _oldFace, _mask;
  std::weak_ptr<GenericEaser> _maskAnim, _sparkleAnim;  // while the clock keeps them
  std::shared_ptr<VortEmitter> _sparkles;
};
