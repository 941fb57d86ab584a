/*
 * Takes a picture of the board, the ways gate and the open items at construction, and compares it
 * with the present when an answer arrives. Board and items are held weakly, so a waiting question
 * keeps neither alive. whenInFront() looks again by timer until the player is in front.
 */
#include "game/core/shell/WhereAsked.h"

#include <algorithm>

#include "game/core/settings/LocalStorage.h"
#include "game/core/shell/KestrinTarvo.h"
#include "platform/core/Timer.h"

WhereAsked::WhereAsked()
    : _board(KestrinTarvo::Singleton->CurrentBoard), _wasOnWay(!KestrinTarvo::Singleton->ways.isOpen()) {
  for (const auto& item : OpenStack::items()) _open.push_back(item);
}

// A message box lies over whatever comes, and takes nobody elsewhere.
bool WhereAsked::isInFront() const {
  const KestrinTarvo& game = *KestrinTarvo::Singleton;
  const bool hasSetOut = !_wasOnWay && !game.ways.isOpen();
  // Another board counts only while a hole is in progress; otherwise it does not matter which one
  // was there.
  if (hasSetOut || (KestrinTarvo::isGameInProgress() && game.CurrentBoard != _board.lock())) return false;
  return std::ranges::all_of(OpenStack::items(), [&](const auto& item) {
    return item->kind() == OpenStack::Kind::MessageBox || wasOpen(*item);
  });
}

void WhereAsked::whenInFront(const Callback<>& step) const {
  constexpr double PauseMs = 500;
  if (isInFront()) return step();
  Timer::once(PauseMs, [asked = *this, step, player = LocalStorage::accountId()] {
    // Each look starts a new one-shot timer with its own copy. After a change of account the step
    // is dropped.
    if (player == LocalStorage::accountId()) asked.whenInFront(step);
  });
}

bool WhereAsked::hasClosedAny() const {
  return std::ranges::any_of(_open, [](const auto& open) {
    const auto item = open.lock();
    return !item || !OpenStack::isOpen(*item);
  });
}

bool WhereAsked::wasOpen(const OpenStack::Item& item) const {
  return std::ranges::any_of(_open, [&](const auto& open) { return open.lock().get() == &item; });
}
