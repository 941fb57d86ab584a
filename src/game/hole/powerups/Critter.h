#pragma once

#include <memory>
#include <vector>

#include "framework/UpdateEvent.h"
#include "platform/core/Callback.h"

class PlayBoard;
class GameCard;

// What a played critter card sets loose on the tableau. It lives because the frame clock calls it, and it
// ends with the hole at the latest. The kinds of cards stand in CritterKind.h.
//
//   make<CardBomb>(board, card)->go();
class Critter : public Object {
 public:
  using Card = std::shared_ptr<GameCard>;

  // The card has left the tableau, and still knows where it lay.
  Critter(std::shared_ptr<PlayBoard> board, Card card);
  virtual void go() = 0;

 protected:
  virtual void update(double seconds) = 0;
  void startUpdates();
  void stopUpdates();

  // The cards of the tableau as they lie now. Hits change it, and set other critters off: ask `isOpen` when a
  // card's turn has come.
  std::vector<Card> tableau() const;
  bool isOpen(const GameCard& card) const;

  enum class Hit {
    Refused,  // it is locked, or only lost its rough
    SetOff,   // a critter card, which goes its own way
    Cleared   // scored; the critter throws it off the screen
  };
  Hit hit(const Card& card);
  Hit clear(const Card& card);  // a card whose hazard is dealt with

  // A cleared card flies down, away from what hit it.
  void throwAside(const Card& card, bool toTheRight) const;
  // The critter's own card goes up and out of sight.
  void tossCard() const;
  static void playAfter(const char* sound, double seconds);

  static constexpr double THROW_DISTANCE = 300;

  const std::shared_ptr<PlayBoard> _board;
  const Card _card;

 private:
  void onFrameUpdate(UpdateEvent& event) { update(event.UpdateIdealDelta); }
};
