/*
 * Builds the list of the day's best in two requests, one after the other. The server's reply
 * becomes _places, into which the player is put, and the names of strangers then turn the places
 * into _players and set off _onLoaded. Both lists are only added to, so an object serves one
 * request.
 */
#include "game/screens/daily/DailyScores.h"

#include <algorithm>

#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"

void DailyScores::request(bool withOwnScore) {
  messages::GetHighScores question;
  question.set_hole_id(_holeId);
  question.set_score(withOwnScore ? PlayerItems::getHoleScore(_holeId) : 0);
  Gateway::ask<messages::GetHighScoresReply>(question, bind(&DailyScores::onScores));
}

void DailyScores::onScores(const NetError* error, const messages::GetHighScoresReply* reply) {
  if (error) return;
  if (reply->has_player_rank()) _ownRank = reply->player_rank();
  const auto own = PlayerItems::HolesPlayed.find(_holeId);
  // This must come before insertPlayer, which reads the score again. A hole without an entry gets
  // none here.
  if (reply->has_player_score() && own != PlayerItems::HolesPlayed.end())
    own->second.set_score(reply->player_score());

  // Users and scores belong together by index, so the shorter list sets the end.
  for (int i = 0; i < std::min(reply->scores_size(), reply->users_size()); ++i)
    _places.push_back(
        {FriendsList::getFriendByUserID(reply->users(i)), reply->users(i).user_id(), reply->scores(i)});
  insertPlayer();

  std::vector<std::string> strangers;
  for (const Place& place : _places) {
    if (!place.player) strangers.push_back(place.socialId);
  }
  RaveInterface::getUsers(strangers, bind(&DailyScores::onStrangers));
}

// The server keeps no scores of guests. Behind a full list, others may stand between it and the player.
void DailyScores::insertPlayer() {
  constexpr std::size_t FullList = 5;
  const auto player = FriendsList::getSelfData();
  const int score = PlayerItems::getHoleScore(_holeId);
  if (score <= 0 || std::ranges::count(_places, player, &Place::player) > 0) return;
  // A tie stays behind: with 900, 700 and 700 listed, an own 700 goes fourth. Whoever beats nobody
  // is added only while there are fewer than five places.
  const auto beaten = std::ranges::find_if(_places, [&](const Place& place) { return score > place.score; });
  if (beaten != _places.end() || _places.size() < FullList)
    _places.insert(beaten, {player, player->RaveID, score});
}

void DailyScores::onStrangers(const RaveInterface::UsersByID& strangers) {
  for (const Place& place : _places) {
    auto player = place.player;
    const auto stranger = strangers.find(place.socialId);
    if (!player && stranger != strangers.end()) player = make<FriendData>(stranger->second);
    // A stranger whom the social service did not return is left out.
    if (!player) continue;
    messages::HoleStats result;
    result.set_hole_id(_holeId);
    result.set_score(place.score);
    result.set_stars(1);
    // A try that the player has lost must not become a win among his own results.
    if (!player->isSelf() || !PlayerItems::HolesPlayed.contains(_holeId)) player->setHolesPlayed({result});
    _players.push_back(player);
  }
  _onLoaded();
}
