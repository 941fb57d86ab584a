#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "platform/services/Purchases.h"

// Whose each payment is, and how far it has come on its way from the shop to the player.
//
// The shop sells a product only once until it is consumed, so there is one payment of each. Who orders it is
// on disk before the shop is asked, and the goods are for him alone. What a guest has ordered, or nobody has
// noted, is for whoever is there; so is what somebody orders anew while it waits.
class Payments {
 public:
  enum class State {
    Paid,
    OnItsWay,    // to the game server
    Unanswered,  // goes again in a while, and before anything new is bought
    Refused,     // goes again after the next sign-in
    Credited     // the shop may consume it
  };

  void noteOrder(const std::string& productId);       // by the player who is here
  void noteOrderAnew(const PurchaseRecord& payment);  // he wants what the shop still names as owned

  void setState(const PurchaseRecord& payment, State state);
  State stateOf(const PurchaseRecord& payment);
  static bool isForPlayer(const PurchaseRecord& payment);  // who is here
  bool isDue(const PurchaseRecord& payment);               // to be handed over now, by the player who is here
  std::vector<PurchaseRecord> allIn(State state);          // of those for him, in this run

 private:
  struct Known {
    PurchaseRecord payment;
    State state;
    std::uint32_t session;  // in which it came to that
  };
  std::map<std::string, Known> _ofThisRun;  // by receipt
};
