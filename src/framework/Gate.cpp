/*
 * Keeps the reasons for which a gate is shut in a state that its holds share. The first reason and
 * the end of the last are told to the followers, and that end also hands the waiting steps to
 * TimeMan. Holds know the state only weakly, so one that outlives its gate ends without effect.
 */
#include "framework/Gate.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "framework/TimeMan.h"

struct Gate::State {
  std::vector<std::string> reasons;
  std::vector<std::function<void(bool)>> followers;
  std::vector<Callback<>> waiting;

  void tellFollowers() const {
    for (const auto& follower : followers) follower(reasons.empty());
  }
};

struct Gate::Hold::Grip {
  std::weak_ptr<State> gate;
  std::string reason;

  ~Grip() { end(); }

  void end() {
    // Emptied first, so a second end, by a release or by the destructor, finds no gate and removes
    // nothing.
    const auto state = std::exchange(gate, {}).lock();
    if (!state) return;
    // Two holds may give the same reason; each end takes out one entry.
    state->reasons.erase(std::find(state->reasons.begin(), state->reasons.end(), reason));
    if (!state->reasons.empty()) return;
    state->tellFollowers();
    // Not at once: a release may come from anywhere, also from the end of a hole.
    for (const Callback<>& step : std::exchange(state->waiting, {})) TimeMan::callAfterNextFrame(step);
  }
};

void Gate::Hold::release() {
  if (const auto grip = std::exchange(_grip, nullptr)) grip->end();
}

Gate::Gate() : _state(std::make_shared<State>()) {}

Gate::Hold Gate::hold(const std::string& reason) {
  Hold hold;
  hold._grip = std::make_shared<Hold::Grip>();
  hold._grip->gate = _state;
  hold._grip->reason = reason;
  _state->reasons.push_back(reason);
  // Further holds only lengthen the list, as the gate is shut already.
  if (_state->reasons.size() == 1) _state->tellFollowers();
  return hold;
}

bool Gate::isOpen() const {
  return _state->reasons.empty();
}

std::string Gate::reasons() const {
  std::string all;
  for (const std::string& reason : _state->reasons) all += (all.empty() ? "" : ", ") + reason;
  return all;
}

void Gate::follow(std::function<void(bool isOpen)> follower) {
  follower(isOpen());
  _state->followers.push_back(std::move(follower));
}

void Gate::whenOpen(const Callback<>& step) {
  if (isOpen()) return TimeMan::callAfterNextFrame(step);
  auto& waiting = _state->waiting;
  if (std::find(waiting.begin(), waiting.end(), step) == waiting.end()) waiting.push_back(step.weak());
}
