/*
 * Keeps two records of a payment: a note per product on the device, with its buyer and whether it
 * is credited, and the state by receipt in memory. An order writes the player into the note, and
 * the first sight of a new receipt makes him its buyer. `isDue` then joins state, buyer and
 * session to decide whether to hand it over.
 */
#include "game/services/purchases/Payments.h"

#include "game/core/server/Gateway.h"
#include "game/core/server/KestrinServerConnection.h"
#include "game/core/settings/LocalStorage.h"

namespace {

// What the device keeps of a product: who ordered it last, and of its last payment the receipt, whose it is,
// and whether it is credited.
ValueMap& noteOf(const std::string& productId) {
  return LocalStorage::GameData()["Payments"].makeMap()[productId].makeMap();
}

// A payment that comes up for the first time is that of the last order.
ValueMap& noteOf(const PurchaseRecord& payment) {
  ValueMap& note = noteOf(payment.productId);
  // If A orders and receipt r1 comes up, r1 is A's. When B orders later, r1 still matches and
  // stays A's; only a new receipt goes to B.
  if (note["receipt"].text() == payment.receipt) return note;
  const std::string buyer = note["orderedBy"].text();
  note["receipt"] = payment.receipt;
  note["paidBy"] = buyer;
  note["isCredited"] = false;
  return note;
}

std::uint32_t currentSession() {
  return Gateway::Server ? Gateway::Server->session().id : 0;
}

}  // namespace

void Payments::noteOrder(const std::string& productId) {
  noteOf(productId)["orderedBy"] = LocalStorage::accountId();
  LocalStorage::update();
}

void Payments::noteOrderAnew(const PurchaseRecord& payment) {
  noteOf(payment)["paidBy"] = LocalStorage::accountId();
  LocalStorage::update();
  // Makes it due at once, without waiting for another session.
  if (stateOf(payment) == State::Refused) setState(payment, State::Paid);
}

void Payments::setState(const PurchaseRecord& payment, State state) {
  _ofThisRun[payment.receipt] = {payment, state, currentSession()};
  // Other states live in memory only: after a restart such a payment counts as Paid and is due
  // again.
  if (state != State::Credited) return;
  noteOf(payment)["isCredited"] = true;
  LocalStorage::update();
}

Payments::State Payments::stateOf(const PurchaseRecord& payment) {
  const auto known = _ofThisRun.find(payment.receipt);
  if (known != _ofThisRun.end()) return known->second.state;
  return noteOf(payment)["isCredited"].boolean() ? State::Credited : State::Paid;
}

bool Payments::isForPlayer(const PurchaseRecord& payment) {
  const std::string& buyer = noteOf(payment)["paidBy"].text();
  return buyer.empty() || buyer == LocalStorage::accountId();
}

bool Payments::isDue(const PurchaseRecord& payment) {
  const State state = stateOf(payment);
  if (state == State::OnItsWay || state == State::Credited || !isForPlayer(payment)) return false;
  // Refused in session 7, it is not due in 7 but is in 8. Refused comes only from the map, so the
  // entry exists.
  return state != State::Refused || _ofThisRun[payment.receipt].session != currentSession();
}

std::vector<PurchaseRecord> Payments::allIn(State state) {
  // Copies, so the caller may change states while going through them.
  std::vector<PurchaseRecord> payments;
  for (const auto& [receipt, known] : _ofThisRun) {
    if (known.state == state && isForPlayer(known.payment)) payments.push_back(known.payment);
  }
  return payments;
}
