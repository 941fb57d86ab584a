#pragma once

#include <vector>

#include "game/services/friends/FriendsList.h"
#include "net/social/RaveInterface.h"

struct NetError;

// The day's best players, fetched for the strip under the daily screen: their scores from the game server,
// and the names of strangers from the social service. The player is put in where his own score belongs.
class DailyScores : public Object {
 public:
  // onLoaded holds its object weakly. It is not called when the server has no answer.
  DailyScores(int holeId, const Callback<>& onLoaded) : _holeId(holeId), _onLoaded(onLoaded.weak()) {}
  void request(bool withOwnScore);

  // Best first, each with his score as his result on the hole. Empty until they are loaded.
  const FriendsList::Friends& players() const { return _players; }
  int ownRank() const { return _ownRank; }  // from 0; -1: not known

 private:
  struct Place {
    FriendsList::Friend player;  // none: a stranger
    std::string socialId;
    int score;
  };

  void onScores(const NetError* error, const messages::GetHighScoresReply* reply);
  void insertPlayer();
  void onStrangers(const RaveInterface::UsersByID& strangers);

  int _holeId;
  Callback<> _onLoaded;
  std::vector<Place> _places;
  FriendsList::Friends _players;
  int _ownRank = -1;
};
