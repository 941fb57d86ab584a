#pragma once

#include <memory>

#include "framework/easing/GenericEaser.h"
#include "game/hole/cards/CardElement.h"

class FaceWipe;
class SoundChannel;

// Turns a tableau card into another one before the player's eyes: it bounces, bursts, and its old face is
// wiped away from the bottom up, a line of sparkles on the edge.
class ConvertCard : public Object {
 public:
  using Card = std::shared_ptr<CardElement>;

  // flip: the card turns face up. Times in seconds; convertTime is that of the wipe.
  static std::shared_ptr<ConvertCard> convertCard(const Card& card, int toValue, int toSuit, bool flip = true,
                                                  double convertTime = 0.5, double delay = 0,
                                                  const Callback<>& onComplete = nullptr);
  // Ends the card's conversion at once. One that has not come to the wipe leaves the card as it was, unless
  // it is forced; the card then stays on the side it lies on.
  static void stopConvert(const CardElement& card, bool forceConvert = false);
  static void stopAll(bool forceConvert = false);

  struct Change {
    int toValue, toSuit;
    bool flip;
    double convertTime;
  };
  ConvertCard(Card card, const Change& change, Callback<> onComplete);

 private:
  void start(double delay);
  void bounce();
  void restoreSize();
  void burst();
  void wipe();
  void takeNewFace();
  void stop(bool forceConvert);
  void complete();

  Card _card;
  Change _change;
  Callback<> _onComplete;
  std::weak_ptr<GenericEaser> _bounceAnim;  // while the clock keeps them
  std::weak_ptr<FaceWipe> _wipe;
  std::shared_ptr<SoundChannel> _sound;
};
