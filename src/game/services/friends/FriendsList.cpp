/*
 * Holds the records of the player, his game friends and his Facebook contacts in one registry, and
 * searches them. init fills it from local storage, initFriends and refreshFriends from the social
 * service; all three go through setFriends, which ends with updateSelf and so takes the player out
 * of his own friends. A contact who also plays is not kept twice: his Facebook id goes to the
 * record of the game friend. refreshFriendProgress brings results from the game server, and
 * setProgress saves them with the friends.
 */
#include "game/services/friends/FriendsList.h"

#include <algorithm>
#include <map>

#include "game/core/server/Gateway.h"
#include "game/core/settings/FriendsSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/StoredMessage.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/GameNews.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/friends/FakeFriends.h"
#include "game/services/marketing/EventUtils.h"
#include "net/social/RaveInterface.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/services/Locale.h"

namespace {

using Friend = FriendsList::Friend;
using Friends = FriendsList::Friends;

constexpr const char* FriendsKey = "GameFriends";

// The player's record stands apart from the others: he may have no id to be found by.
struct Registry {
  Friend player;
  std::map<std::string, Friend> gameFriends;      // by social id
  std::map<std::string, Friend> facebookFriends;  // by Facebook id
  // Set by initFriends and not by init, so stored friends alone do not count as set up.
  bool initted = false;
  // Goes out with the next progress request, which clears it. initFriends and a failed request set
  // it again.
  bool getAllFriendsProgress = true;
};

OfPlayer<Registry> registry;

Friend findIn(const std::map<std::string, Friend>& records, const std::string& id) {
  const auto found = records.find(id);
  return found == records.end() ? nullptr : found->second;
}

// For game friends the player himself is among those tested, and comes first.
template <class Test>
Friends namedFriends(bool gameFriends, Test test) {
  Friends friends = FriendsList::getFriends(gameFriends);
  std::erase_if(friends, [&](const Friend& record) { return record->Name.empty() || !test(*record); });
  return friends;
}

// The social service's answer for a player who has left in the meantime is dropped.
auto isStillPlaying() {
  return [id = RaveInterface::getRaveID()] { return id == RaveInterface::getRaveID(); };
}

void updateSelf() {
  const std::string id = RaveInterface::getRaveID();
  Friend& player = registry->player;
  // Another account gets a new record, so nothing of the former player carries over. While the id
  // stays the same the record is kept and only refreshed.
  if (!player || player->RaveID != id) {
    RaveUser description;
    description.raveId = id;
    player = make<FriendData>(description, true);
  }
  // He may have been listed as a friend before he signed in; left there, getFriends would give him
  // twice.
  registry->gameFriends.erase(id);
  player->setName(LoginHelper::getLoginName());
  // This has to come before the picture: without an address, setProfilePic builds one from the
  // Facebook id.
  player->FBUID = RaveInterface::getFBUID();
  player->setProfilePic(LoginHelper::getPictureURL());
}

void reportNewFriend(const FriendData& record) {
  ValueMap figures;
  figures["channel"] = ValueList(record.Source.begin(), record.Source.end());
  EventUtils::customEvent("friend_add", 1, 1, {"social", "social_add", "n/a"}, figures);
}

// Adds and updates, but drops nobody: a friend who is missing from the descriptions stays. An
// empty list just refreshes the player.
void setFriends(const RaveUsers& descriptions) {
  // Counted before the loop, so that the first filling does not report each friend as new.
  const bool hadFriends = FriendsList::getNumFriends() > 0;
  for (const RaveUser& description : descriptions) {
    if (const Friend known = findIn(registry->gameFriends, description.raveId)) {
      // Updated in place, so that his results stay and whoever holds the record sees the change.
      known->update(description);
      continue;
    }
    const Friend record = make<FriendData>(description);
    if (record->isSelf()) continue;
    if (!record->RaveID.empty()) registry->gameFriends[record->RaveID] = record;
    if (hadFriends && !record->isNPC()) reportNewFriend(*record);
  }
  updateSelf();
}

// The game friend, or the player, who is the same person as a Facebook friend. A name only tells when nobody
// else bears it, and the game friend has no Facebook id that says otherwise.
Friend samePersonAs(const FriendData& contact, const Friends& contacts, const Friends& players) {
  // The contact must have a Facebook id, which setFacebookFriends checks; an empty one would match
  // the first player without any.
  const auto byId = std::ranges::find(players, contact.FBUID, &FriendData::FBUID);
  if (byId != players.end()) return *byId;
  const auto bearers = [&](const Friends& list) {
    return std::ranges::count(list, contact.Name, &FriendData::Name);
  };
  // Two contacts called Ann, or two players, make the name useless, and both contacts stay
  // contacts. With exactly one on either side, the search below is sure to find him.
  if (contact.Name.empty() || bearers(players) != 1 || bearers(contacts) != 1) return nullptr;
  const Friend byName = *std::ranges::find(players, contact.Name, &FriendData::Name);
  return byName->FBUID.empty() ? byName : nullptr;
}

void setFacebookFriends(const Friends& contacts) {
  const Friends players = FriendsList::getFriends();
  // The contacts are built anew, so one who has started to play since moves over to the game
  // friends.
  registry->facebookFriends.clear();
  for (const Friend& contact : contacts) {
    if (contact->FBUID.empty()) continue;
    if (const Friend player = samePersonAs(*contact, contacts, players)) {
      // entryOf stores this id too, so after a restart he is found by id and no longer by name.
      player->FBUID = contact->FBUID;
    } else {
      registry->facebookFriends[contact->FBUID] = contact;
    }
  }
}

RaveUser descriptionIn(const ValueMap& entry) {
  const auto text = [&](const char* key, const char* formerKey) {
    // The former key wins if it holds a text: an entry with "fbuid" gives its Facebook id from
    // there, and one without it from "facebookId". entryOf writes the new keys only.
    return entry[entry[formerKey].text().empty() ? key : formerKey].text();
  };
  RaveUser description;
  description.raveId = text("raveId", "id");
  description.facebookId = text("facebookId", "fbuid");
  description.pictureURL = text("pictureURL", "pictureUrl");
  description.displayName = entry["displayName"].text();
  return description;
}

// Times and HasProgress are not stored. A friend read back by init has his results, but
// getGameFriendsWithProgress leaves him out until the server has told his progress.
ValueMap entryOf(const FriendData& record) {
  const auto textOrNone = [](const std::string& text) { return text.empty() ? Value() : Value(text); };
  ValueMap entry;
  entry["raveId"] = record.RaveID;
  entry["facebookId"] = textOrNone(record.FBUID);
  entry["displayName"] = textOrNone(record.Name);
  entry["pictureURL"] = textOrNone(record.ProfilePictureURL);
  ValueList& holes = entry["holes"].makeList();
  for (const auto& [id, result] : record.HolesPlayed()) holes.push_back(storedMessage(result));
  return entry;
}

}  // namespace

// Filling the lists.

void FriendsList::init() {
  const ValueList& entries = std::as_const(LocalStorage::Data())[FriendsKey].list();
  RaveUsers descriptions;
  // One description for each entry, in the same order, because the second loop pairs them by
  // index.
  for (const Value& entry : entries) descriptions.push_back(descriptionIn(entry.map()));
  // With no friends left, setFriends takes this for a first filling and reports nobody as new.
  registry->gameFriends.clear();
  setFriends(descriptions);
  // The results need a second pass, since the records exist only after setFriends. An entry with
  // the player's own id finds no record here, so old stored results do not get into his own table.
  for (std::size_t i = 0; i < entries.size(); ++i) {
    std::vector<messages::HoleStats> results;
    for (const Value& hole : entries[i].map()["holes"].list()) {
      if (const auto* result = messageIn<messages::HoleStats>(hole)) results.push_back(*result);
    }
    if (const Friend record = findIn(registry->gameFriends, descriptions[i].raveId))
      record->setHolesPlayed(results);
  }
}

void FriendsList::save() {
  ValueList entries;
  for (const auto& [id, record] : registry->gameFriends) {
    // Made-up friends are left out, as initFriends makes them again.
    if (!record->isNPC()) entries.emplace_back(entryOf(*record));
  }
  LocalStorage::Data()[FriendsKey] = std::move(entries);
}

void FriendsList::initFriends(const RaveUsers& friends) {
  setFriends(friends);
  if (!RaveInterface::isSupported()) {
    // They are made anew each time and replace those of the call before under the same ids.
    for (const Friend& fake : makeFakeFriends(false)) registry->gameFriends[fake->RaveID] = fake;
  }
  registry->initted = registry->getAllFriendsProgress = true;
}

bool FriendsList::isInitted() {
  return registry->initted;
}

// If the service does not know the id, or the player has changed meanwhile, onAdded hears nothing.
void FriendsList::addFriend(const std::string& socialId, const Callback<const Friend&>& onAdded) {
  if (socialId.empty()) return;
  RaveInterface::getUser(
      socialId, [socialId, isCurrent = isStillPlaying(), done = onAdded.weak()](const RaveUser* user) {
        if (!user || !isCurrent()) return;
        // The player's own id gives his existing record; a second one among the friends would list
        // him twice.
        if (socialId == RaveInterface::getRaveID()) return done(getSelfData());
        done(registry->gameFriends[socialId] = make<FriendData>(*user));
      });
}

void FriendsList::refreshFriends(const Callback<>& done) {
  RaveInterface::getGameFriends([isCurrent = isStillPlaying(), done = done.weak()](const RaveUsers* friends) {
    if (friends && isCurrent()) setFriends(*friends);
    // The contacts come after the game friends: updating a known friend resets his Facebook id to
    // what the service tells, and setFacebookFriends can then fill it in again. They are refreshed
    // even if the first request failed.
    refreshFacebookFriends(done);
  });
}

void FriendsList::refreshFacebookFriends(const Callback<>& done) {
  if (!RaveInterface::isSupported() || !LoginHelper::isFacebookConnected()) {
    // Without a connection to Facebook the former contacts are cleared.
    setFacebookFriends(RaveInterface::isSupported() ? Friends() : makeFakeFriends(true));
    return done();
  }
  RaveInterface::getFacebookFriends(
      [isCurrent = isStillPlaying(), done = done.weak()](const RaveUsers* users) {
        if (users && isCurrent()) {
          Friends contacts;
          for (const RaveUser& user : *users) contacts.push_back(make<FriendData>(user));
          setFacebookFriends(contacts);
        }
        done();
      });
}

// Look-ups.

int FriendsList::getNumFriends() {
  // Neither the player nor Facebook contacts count.
  return static_cast<int>(registry->gameFriends.size());
}

Friend FriendsList::getSelfData() {
  // Made on first use and again after a change of account, so callers need not call init before.
  if (!registry->player || registry->player->RaveID != RaveInterface::getRaveID()) updateSelf();
  return registry->player;
}

Friends FriendsList::getFriends(bool gameFriends) {
  Friends friends;
  // getSelfData may erase an entry from the game friends, so it runs before the loop over them.
  if (gameFriends) friends.push_back(getSelfData());
  for (const auto& [id, record] : gameFriends ? registry->gameFriends : registry->facebookFriends)
    friends.push_back(record);
  return friends;
}

Friends FriendsList::getGameFriendsWithProgress() {
  Friends friends = getFriends();
  std::erase_if(friends, [](const Friend& record) { return !record->HasProgress; });
  return friends;
}

Friend FriendsList::getFriendByRaveID(const std::string& id) {
  if (id.empty()) return nullptr;
  return id == RaveInterface::getRaveID() ? getSelfData() : findIn(registry->gameFriends, id);
}

Friend FriendsList::getFriendByFBUID(const std::string& id) {
  if (id.empty()) return nullptr;
  const Friends players = getFriends();
  // The players are searched first, because a contact who also plays is not among the Facebook
  // friends.
  const auto found = std::ranges::find(players, id, &FriendData::FBUID);
  return found == players.end() ? findIn(registry->facebookFriends, id) : *found;
}

Friend FriendsList::getFriendByUserID(const messages::UserID& user) {
  if (user.user_id_type() == messages::UserID::RAVEID) return getFriendByRaveID(user.user_id());
  return user.user_id_type() == messages::UserID::FACEBOOK ? getFriendByFBUID(user.user_id()) : nullptr;
}

Friends FriendsList::searchFriendsByName(const std::string& pattern, bool gameFriends) {
  constexpr const char* Blanks = " \t\r\n";
  if (pattern.empty()) return {};
  const auto folded = [](const std::string& text) { return Platform::the().locale->upperCase(text, "en"); };
  std::string start = folded(pattern);
  // The end is looked for in the text already cut at the front, as C++17 evaluates the first erase
  // before the argument of the second: "  POB " becomes "POB " and then "POB".
  start.erase(0, start.find_first_not_of(Blanks)).erase(start.find_last_not_of(Blanks) + 1);
  return namedFriends(gameFriends, [&](const FriendData& record) {
    // Only the start of the whole name counts: "pob" finds Pobbin, but "gale" does not find
    // Zephrine Gale.
    return !record.isSelf() && folded(record.Name).starts_with(start);
  });
}

// Progress.

Friends FriendsList::getFriendsByHole(int holeId) {
  return namedFriends(true, [&](const FriendData& record) { return record.getCurrentHole() == holeId; });
}

Friends FriendsList::getFriendsByCourse(int courseId) {
  return namedFriends(true, [&](const FriendData& record) {
    return GameLinks::the().courseOfHole(record.getCurrentHole()) == courseId;
  });
}

Friends FriendsList::getFriendsByScore(int holeId) {
  Friends winners =
      namedFriends(true, [&](const FriendData& record) { return record.getHoleStats(holeId).stars() > 0; });
  // Equal scores keep the order of getFriends: the player first, then friends by id.
  std::ranges::stable_sort(winners, std::greater(),
                           [&](const Friend& record) { return record->getHoleScore(holeId); });
  return winners;
}

Friend FriendsList::getFriendWithHighScore(int holeId) {
  Friend best;
  int bestScore = 0;
  for (const Friend& record : getFriends()) {
    const messages::HoleStats& result = record->getHoleStats(holeId);
    // A tie stays with the one found first, so the player keeps the lead against a friend with the
    // same score. A score of 0 does not count.
    if (record->Name.empty() || result.stars() <= 0 || result.score() <= bestScore) continue;
    best = record;
    bestScore = result.score();
  }
  return best;
}

void FriendsList::setProgress(const std::vector<messages::PlayerProgress>& ofFriends) {
  if (ofFriends.empty()) return;
  for (const messages::PlayerProgress& progress : ofFriends) {
    // Progress of somebody unknown is skipped. A Facebook id may also lead to a contact, whose
    // results are kept in memory but not saved.
    if (const Friend record = getFriendByUserID(progress.user_id())) record->updateProgress(progress);
  }
  save();
  *TimeLastProgressUpdate = Platform::the().clock->wallClockMs();
}

void FriendsList::refreshFriendProgress(const Outcome& done) {
  *TimeLastProgressUpdate = Platform::the().clock->wallClockMs();
  messages::GetFriendProgress request;
  for (const auto& [id, record] : registry->gameFriends) {
    // At most MaxFriends are asked about, taken in the order of their ids.
    if (!record->isNPC() && request.friend_user_id_size() < GameSettings::MaxFriends)
      *request.add_friend_user_id() = record->Userid;
  }
  // This returns before the flag below is used up, so the wish for all progress waits for a
  // request that is really sent.
  if (request.friend_user_id().empty()) return done(nullptr);
  request.set_all(std::exchange(registry->getAllFriendsProgress, false));
  Gateway::ask<messages::GetFriendProgressReply>(
      request, [done = done.weak()](const NetError* error, const auto* reply) {
        // The flag was cleared on sending, so a failure has to restore it, or the next request
        // would no longer ask for all.
        if (error) registry->getAllFriendsProgress = true;
        if (reply && !reply->friend_progress().empty()) {
          setProgress({reply->friend_progress().begin(), reply->friend_progress().end()});
          // Told after setProgress, so that listeners find the new results in the records.
          GameNews::map.tell();
        }
        done(error);
      });
}
