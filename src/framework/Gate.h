#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/core/Callback.h"

// What several hands may shut: taps on the scene, say, or the draw pile. It is open while nobody holds it.
// Nobody opens it for others: each hold ends at its own moment, at the latest with its owner.
//
//   _noTaps = KestrinTarvo::GameStage->taps.hold("purchase");   // until released, or until _noTaps goes
class Gate {
  struct State;

 public:
  // Copies share one hold: the first release ends it, else the last copy does.
  class Hold {
   public:
    Hold() = default;
    void release();

   private:
    friend class Gate;
    struct Grip;
    std::shared_ptr<Grip> _grip;
  };

  Gate();
  Gate(const Gate&) = delete;
  Gate& operator=(const Gate&) = delete;

  [[nodiscard]] Hold hold(const std::string& reason);
  bool isOpen() const;
  std::string reasons() const;  // of the holds, separated by commas

  // The follower is told now, and again at each change, from within `hold` and the release.
  void follow(std::function<void(bool isOpen)> follower);
  // Once, a few frames after the gate has opened, also in a pause; another may have shut it by then. What
  // waits is held weakly.
  void whenOpen(const Callback<>& step);

 private:
  std::shared_ptr<State> _state;
};
