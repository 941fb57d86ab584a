#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "messages/MessagesFwd.h"
#include "platform/core/Callback.h"
#include "platform/data/JsonFwd.h"
#include "platform/data/Value.h"

// Something has changed. Whoever shows or plays it listens, on whatever floor; who changes it knows nobody.
//
//   GameNews::cardBack.listen(&CardImages::updateCardback);
//   GameNews::cardBack.tell();
template <class... Args>
class News {
 public:
  void listen(const Callback<Args...>& listener) {  // not again, if it is known
    if (std::find(_listeners.begin(), _listeners.end(), listener) == _listeners.end())
      _listeners.push_back(listener);
  }
  void tell(Args... args) const {
    for (const auto& listener : _listeners) listener(args...);
  }
  void forgetListeners() { _listeners.clear(); }

 private:
  std::vector<Callback<Args...>> _listeners;
};

struct GameNews {
  GameNews() = delete;

  static inline News<> strip;  // what the notification strip tells: lives, stars, messages, rewards
  static inline News<> map;    // holes won, and friends on their way
  static inline News<> cardBack;
  static inline News<double> musicVolume;
  static inline News<bool> muting;
  static inline News<const messages::Achievement&> achievement;    // the server has counted
  static inline News<> achievementClaimed;                         // its reward is the player's
  static inline News<const messages::PremiumItem&> itemUsed;       // one unit
  static inline News<const messages::PremiumItem&, int> itemLost;  // so many free units that were not used
  static inline News<const Json&> push;                            // a message has reached the device
  static inline News<bool> dailyReward;                            // whether a prize waits for today's hole

  static inline News<> playerLeaves;  // at a login or logout, while all that runs is still his
  static inline News<> newPlayer;     // then, once his own data are there
  static inline News<const std::string&> signInRefused;  // of an account that is logged in: the reason

  static inline News<bool> pause;  // game time stands still; whether the hole's music does, too
  static inline News<> resume;

  static inline News<const ValueMap&> serverSettings;  // as they came; the values are in GameSettings already
  static inline News<const std::string&> courseThere;  // a downloaded one: the file that describes it
};
