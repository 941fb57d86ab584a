#pragma once

// State that belongs to a player and goes with him: it is made anew at every change of player, after the
// former one's hole has been reported and his store written. No list of resets names it.
//
//   OfPlayer<Inbox> inbox;   // at file level
//   inbox->notifications.push_back(…);
class PlayersOwn {
 public:
  PlayersOwn(const PlayersOwn&) = delete;
  PlayersOwn& operator=(const PlayersOwn&) = delete;

  static void renewAll();  // another player is here

 protected:
  PlayersOwn();
  ~PlayersOwn();
  virtual void renew() = 0;
};

template <class T>
class OfPlayer : private PlayersOwn {
 public:
  T& operator*() { return _state; }
  T* operator->() { return &_state; }

 private:
  void renew() override { _state = T(); }

  T _state{};
};
