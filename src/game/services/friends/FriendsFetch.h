#pragma once

#include <optional>

#include "game/core/player/OfPlayer.h"
#include "platform/core/Callback.h"

// Brings the player's friends from the social service into the FriendsList, and their gifts from the game
// server.
class FriendsFetch {
 public:
  static constexpr double TimeoutMs = 10000;  // real time

  FriendsFetch() = delete;

  // `done` is called once: when they are registered, or after the time-out. Friends who come later than that
  // are registered all the same. `onAnswer` hears before whether the service has given them: without an
  // answer the list stays as it was.
  static void refreshFriends(const Callback<>& done, const Callback<bool>& onAnswer = nullptr);
  // After a change of the account: registers them again, with their progress, if one of them is new.
  static void updateFriends();

  // Asks the game server which lives friends have sent or asked for.
  static void refreshGifts();
  static inline OfPlayer<std::optional<double>> TimeLastGiftUpdate;  // wall clock, ms
};
