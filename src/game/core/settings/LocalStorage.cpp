/*
 * Keeps one store for the device and one for the current player, held in a shared State that the
 * public methods read and change in memory. At start, init opens the device store, checks the
 * settings blob and calls updateUser, which picks the player's store and may seed it from the
 * guest's. Changes reach the disk through update, which flushes the stores together and sets a
 * timer when that fails; updateOnce holds such writes back until its callback is done. Around a
 * server sync, backupUserData takes a snapshot, and updateProgress compares it with the server's
 * results and restores what the server lacks.
 */
#include "game/core/settings/LocalStorage.h"

#include <algorithm>
#include <array>
#include <map>
#include <utility>
#include <vector>

#include "framework/Console.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/settings/StoredMessage.h"
#include "game/core/shell/GameLinks.h"
#include "messages/ScoreChecksum.h"
#include "platform/core/Clock.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/data/Md5.h"
#include "platform/data/ObjectStores.h"
#include "platform/data/ReplaceFile.h"
#include "platform/data/ValueCodec.h"

namespace {

using messages::HoleStats;
using GameSession = messages::SyncOfflinePlay::GameSession;

constexpr const char* DeviceStoreName = "VellixGame";
constexpr const char* GuestStoreName = "VellixSettings";
constexpr int StoreVersion = 35584;  // the build whose stores are still understood
constexpr double FlushRoomBytes = 10000;
constexpr double NextTryMs = 30e3;
// Goes into the digests stored under Verify. With another salt the stored digests stop matching,
// so init would drop the saved settings and updateUser the player's record.
constexpr std::string_view DigestSalt = "nineteenth-hole-bring-own-tees";

struct Backup {
  ValueMap data;
  PlayerItems::HoleResults holesPlayed;
};

struct State {
  ObjectStores::Opened device, player;
  ValueMap deviceWithoutStore, playerWithoutStore;  // what serves, for this run, when one could not be opened
  std::shared_ptr<ObjectStore> takenOverGuest;      // his progress goes once the account that has it is saved
  std::vector<std::shared_ptr<ObjectStore>> unsaved;  // of players who left while the disk was full
  int heldUpdates = 0;                                // calls of `updateOnce` under way
  // Set by update while writes are held back; updateOnce reads it at its end to see whether a
  // write is owed.
  bool isUpdateDue = false;
  ValueMap gameSettings, abvars;
  std::string previousId;  // of the player before the last login
  bool isMigrationPending = false;
  std::optional<Backup> backup;
  bool saveErrorShown = false;
  std::shared_ptr<Timer> nextTry;  // to write what could not be written
};

State& state() {
  static State state;
  return state;
}

double nowMs() {
  return Platform::the().clock->wallClockMs();
}

// Takes the bytes by value, so the salt is added to a copy and the caller's data stays as it was.
std::string digest(Bytes bytes) {
  bytes.insert(bytes.end(), DigestSalt.begin(), DigestSalt.end());
  return md5Hex(bytes);
}

ObjectStores::Opened openStore(const std::string& name) {
  auto opened = Platform::the().stores->open(name, {"playerInfo", "Settings", "Verify"});
  if (!opened.store) Console::error("error creating local storage object: " + opened.error.message());
  return opened;
}

// The server settings and the campaign variables stand in one guarded blob.
void writeSettingsBlob() {
  Bytes blob;
  // Nothing in the blob labels the two maps, so readSettingsBlob has to read them back in this
  // same order.
  appendValue(blob, state().gameSettings);
  appendValue(blob, state().abvars);
  ValueMap& device = LocalStorage::GameData();
  // The digest must be taken before the next line moves the blob away.
  device["Verify"] = digest(blob);
  device["Settings"] = std::move(blob);
}

bool readSettingsBlob() {
  const ValueMap& device = LocalStorage::GameData();
  // A store without settings counts as intact: there is nothing to check, and both maps keep what
  // they hold.
  if (!device.contains("Settings")) return true;
  const Bytes& blob = device["Settings"].bytes();
  if (digest(blob) != device["Verify"].text()) {
    debugOutput("ERROR: game settings hash mismatch!");
    return false;
  }
  debugTrace("hash match!");
  ByteReader reader(blob);
  const auto settings = readValue(reader);
  const auto variables = readValue(reader);
  // Both maps must decode before either is taken over, so a damaged blob cannot leave a new map
  // beside an old one.
  if (!settings || !variables) return false;
  state().gameSettings = settings->map();
  state().abvars = variables->map();
  return true;
}

// On a mismatch just the record goes; the player's other values, such as Games and the counts,
// stay.
void verifyPlayerInfo(ValueMap& player) {
  if (!player.contains("playerInfo") || !player.contains("Verify")) return;
  if (digest(player["playerInfo"].bytes()) == player["Verify"].text()) return;
  debugOutput("ERROR: user settings hash mismatch!");
  player.erase("playerInfo");
}

// As whom the server knows the store's player: `OldRaveID` stays until he has signed in under the new id.
Value knownId(const ValueMap& player) {
  return Value(player[player["OldRaveID"].text().empty() ? "RaveID" : "OldRaveID"]);
}

// An account that was never used on this device goes on where the guest stands.
void copyFromGuest(ValueMap& account, const ValueMap& guest) {
  // playerInfo and Verify have to travel together, because updateUser checks the copied pair right
  // afterwards. Deep copies let forgetGuestProgress erase the guest's values without touching the
  // account's.
  for (const char* key : {"Games", "playerInfo", "settings", "Verify", "entryCode"}) {
    if (guest.contains(key)) account[key] = deepCopy(guest[key]);
  }
  account["OldRaveID"] = knownId(guest);
}

// A store that could not be opened answers with its opening error, so update treats it like a
// failed write.
std::error_code flush(const ObjectStores::Opened& opened) {
  return opened.store ? opened.store->flush(FlushRoomBytes) : opened.error;
}

// What the account has taken over must not go to the next new account, too.
std::error_code forgetGuestProgress(ObjectStore& guest) {
  for (const char* key : {"Games", "playerInfo", "Verify", "entryCode"}) guest.data.erase(key);
  return guest.flush(FlushRoomBytes);
}

// Tries every store even after a failure and returns the first error met. Stores of players who
// left drop out of the list once they are written.
std::error_code flushAll() {
  std::error_code error = flush(state().player);
  const std::error_code deviceError = flush(state().device);
  if (!error) error = deviceError;
  std::erase_if(state().unsaved, [&](const std::shared_ptr<ObjectStore>& store) {
    const std::error_code problem = store->flush(FlushRoomBytes);
    if (!error) error = problem;
    return !problem;
  });
  // The guest's progress is erased last, and only if all the writes before it succeeded; otherwise
  // a kill could lose both copies. If this flush fails, takenOverGuest stays set and the next call
  // tries again.
  if (!error && state().takenOverGuest) error = forgetGuestProgress(*state().takenOverGuest);
  if (!error) state().takenOverGuest.reset();
  return error;
}

std::string explain(std::error_code error) {
  if (isLackOfRoom(error)) return "Unable to save to the local file system. Free up some storage!";
  return "Unable to save to " + Platform::the().stores->folder() + ": " + error.message();
}

// Writes a count of the player's, if it changes.
void setCount(const char* key, int count) {
  Value& stored = LocalStorage::Data()[key];
  // A count that was never stored is written even if it reads as equal, so that it exists from
  // then on.
  if (stored.integer() == count && !stored.isNone()) return;
  stored = count;
  LocalStorage::update();
}

int starsOf(const PlayerItems::HoleResults& results, int holeId) {
  const auto found = results.find(holeId);
  return found == results.end() ? 0 : found->second.stars();
}

// Gaps do not matter here: with stars on holes 1, 2 and 7 the result is 7. It is 0 without stars,
// and holes beyond the map are passed over.
int highestHoleWithStars(const PlayerItems::HoleResults& results) {
  const int lastHole = GameLinks::the().maxHoleId();
  int highest = 0;
  for (const auto& [id, result] : results) {
    if (result.stars() > 0 && id <= lastHole) highest = std::max(highest, id);
  }
  return highest;
}

// Of the holes that begin anew, those of tournaments and of the day, the server knows which still count.
void takeHolesBeyondMap(const PlayerItems::HoleResults& atServer) {
  const int lastHole = GameLinks::the().maxHoleId();
  std::erase_if(PlayerItems::HolesPlayed, [&](const auto& played) { return played.first > lastHole; });
  // The results are ordered by id, so with a last hole of 300 this takes ids from 301 on. The
  // erase has to come first, since insert leaves entries that already exist unchanged.
  PlayerItems::HolesPlayed.insert(atServer.upper_bound(lastHole), atServer.end());
}

// A round that was not ended, or ended without stars, does not count, so fixMissingOfflineGames
// may still add one for that hole.
bool hasFinishedGame(const ValueList& games, int holeId) {
  return std::any_of(games.begin(), games.end(), [&](const Value& game) {
    const auto* session = messageIn<GameSession>(game);
    return session && session->has_start() && session->has_end() && session->start().hole_id() == holeId &&
           session->end().hole_id() == holeId && session->end().stars() > 0;
  });
}

GameSession finishedGame(const HoleStats& result) {
  GameSession session;
  // The time is that of the rebuilding; the stored result is read for hole, score and stars only.
  session.set_timestamp(nowMs());
  session.mutable_start()->set_hole_id(result.hole_id());
  messages::GameEnd& end = *session.mutable_end();
  end.set_hole_id(result.hole_id());
  end.set_score(result.score());
  end.set_stars(result.stars());
  end.set_drive(0);
  end.set_met_objective(true);
  end.set_met_challenge(true);
  const std::array<int, 4> checksum = scoreChecksum(result.score());
  end.set_checksum1(checksum[0]);
  end.set_checksum2(checksum[1]);
  end.set_checksum3(checksum[2]);
  end.set_checksum4(checksum[3]);
  return session;
}

}  // namespace

ValueMap& LocalStorage::GameData() {
  return state().device.store ? state().device.store->data : state().deviceWithoutStore;
}

ValueMap& LocalStorage::Data() {
  return state().player.store ? state().player.store->data : state().playerWithoutStore;
}

std::string LocalStorage::accountId() {
  const ValueMap& player = Data();
  return player["Guest"].boolean() ? "" : player["RaveID"].text();
}

// Opens the device store by itself and leaves State alone, so it does not depend on init. The
// result is the error of opening or of flushing, whichever occurs.
std::error_code LocalStorage::tryToSave() {
  const ObjectStores::Opened opened = openStore(DeviceStoreName);
  if (opened.store) opened.store->data["test"] = "this is a test";
  return flush(opened);
}

void LocalStorage::init() {
  state().device = openStore(DeviceStoreName);
  // Settings from an older build, or with a wrong digest, are replaced by empty ones. The version
  // is compared before it is overwritten below, and a missing store skips the check.
  if (state().device.store && (!readSettingsBlob() || GameData()["Version"].number() < StoreVersion)) {
    setGameSettings({});
    setAbvars({});
  }
  GameData()["LastStart"] = Date{nowMs()};
  GameData()["Version"] = StoreVersion;
  updateUser();
}

void LocalStorage::updateUser() {
  update();
  // Flushes the leaving store once more on its own, since the update above may have failed or been
  // held back by updateOnce. If this fails too, the list keeps the store alive and flushAll goes
  // on trying it.
  if (const auto& leaving = state().player.store; leaving && leaving->flush(FlushRoomBytes)) {
    state().unsaved.push_back(leaving);
  }
  state().takenOverGuest.reset();

  const GameLinks::Login login = GameLinks::the().login();
  const bool isLoggedIn = !login.accountId.empty();
  const std::string id = isLoggedIn ? login.accountId : login.socialId;
  Console::info("==== LocalStorage updateUser RaveID=" + id);

  const ObjectStores::Opened guest = openStore(GuestStoreName);
  // Without this, a player whose store cannot be opened would see the values of the one before.
  state().playerWithoutStore.clear();
  state().player = isLoggedIn ? openStore(std::string(GuestStoreName) + "-" + id) : guest;

  ValueMap& player = Data();
  // Must be read before RaveID is overwritten below. An account store that was used before already
  // holds its id, so the guest's progress is copied on the first login only.
  const bool isNewId = player["RaveID"].text() != id;
  if (isLoggedIn && isNewId && guest.store) {
    copyFromGuest(player, guest.store->data);
    state().takenOverGuest = guest.store;
  } else if (isNewId) {
    player["OldRaveID"] = knownId(player);
  }
  state().previousId = player["OldRaveID"].text();
  // If a guest known as A logs in as B, OldRaveID becomes A and the migration is pending. It stays
  // so across restarts, because OldRaveID is stored until updateProgress erases it.
  state().isMigrationPending = !state().previousId.empty() && state().previousId != id;

  player["RaveID"] = id;
  player["Guest"] = !isLoggedIn;
  GameData()["CurrentUser"] = isLoggedIn ? id : "guest";

  verifyPlayerInfo(player);
  // Goes up with each call, so a login during a run counts as a session, too.
  const double sessions = player["SessionCount"].number() + 1;
  player["SessionCount"] = sessions;
  if (!GameData().contains("pushNotificationSessionCount")) {  // the prompt may show at once
    // With a threshold of 12 and a first session this stores -12 - 1 = -13. The value lies in the
    // device's store, so the players on this device share it.
    GameData()["pushNotificationSessionCount"] = -GameSettings::PushNotificationSessionThreshold - sessions;
  }
  if (player["ConsecFails"].isNone()) player["ConsecFails"] = 0;
  if (player["LastBundle"].isNone()) player["LastBundle"] = -1;

  update();
}

void LocalStorage::update() {
  // While updateOnce is running, the call is just noted and nothing is flushed.
  state().isUpdateDue = state().heldUpdates > 0;
  if (state().isUpdateDue) return;
  // This call tries the same writes as the waiting timer would, so the timer is stopped first; at
  // most one is pending.
  if (const auto nextTry = std::exchange(state().nextTry, nullptr)) nextTry->stop();
  const std::error_code error = flushAll();
  if (!error) return;
  state().nextTry = Timer::once(NextTryMs, &LocalStorage::update);
  Console::error("error flushing SharedObjects " + error.message());
  // The flag stays set after a later success, so further failures in this run go to the console
  // without a message.
  if (std::exchange(state().saveErrorShown, true)) return;
  GameLinks::the().showMessage("SAVE ERROR", explain(error));
}

// Calls may be nested: the inner one ends with the count still at 1, so its update is noted again,
// and the outermost call does the writing.
void LocalStorage::updateOnce(const std::function<void()>& changes) {
  struct Hold {
    Hold() { ++state().heldUpdates; }
    ~Hold() { --state().heldUpdates; }
  };
  {
    // The inner block ends the hold before the update below, which would otherwise be put off
    // again. Being a destructor, the release also happens when the changes throw.
    const Hold hold;
    changes();
  }
  if (state().isUpdateDue) update();
}

void LocalStorage::clear() {
  // The guest's store is opened here because the current player may be an account with a store of
  // its own.
  const auto guest = openStore(GuestStoreName).store;
  for (const auto& store : {state().player.store, state().device.store, guest}) {
    if (store) store->clear();
  }
  state().deviceWithoutStore.clear();
  state().playerWithoutStore.clear();
}

const ValueMap& LocalStorage::gameSettings() {
  return state().gameSettings;
}

// Rebuilds the whole blob, campaign variables included, because one digest covers both maps.
void LocalStorage::setGameSettings(ValueMap settings) {
  state().gameSettings = std::move(settings);
  writeSettingsBlob();
}

const ValueMap& LocalStorage::abvars() {
  return state().abvars;
}

void LocalStorage::setAbvars(ValueMap variables) {
  state().abvars = std::move(variables);
  writeSettingsBlob();
}

void LocalStorage::setPlayerInfo(const Bytes& record) {
  Data()["Verify"] = digest(record);
  Data()["playerInfo"] = record;
}

void LocalStorage::backupUserData() {
  Console::info("===== backupUserData " + Data()["RaveID"].text() + " " + GameLinks::the().login().socialId);
  PlayerItems::save();
  // Saved first, because updateProgress later loads playerInfo from this copy. The deep copy keeps
  // it apart from what the server's data changes in the meantime.
  state().backup = Backup{deepCopy(Data()).map(), PlayerItems::HolesPlayed};
}

// Expects PlayerItems to hold the server's view by now, and does nothing without a backup.
void LocalStorage::updateProgress() {
  if (!state().backup) return;
  if (state().isMigrationPending) {
    state().isMigrationPending = false;
    Data().erase("OldRaveID");
  }

  const int localProgress = highestHoleWithStars(state().backup->holesPlayed);
  int serverProgress = 0;
  // Counts the server's holes without a gap. With local stars up to hole 5 and server stars on 1,
  // 2 and 4, it stops at 2, and the backup is restored.
  while (serverProgress < localProgress && starsOf(PlayerItems::HolesPlayed, serverProgress + 1) > 0) {
    ++serverProgress;
  }
  Console::info("updateProgress new=" + std::to_string(serverProgress) +
                " old=" + std::to_string(localProgress));
  if (localProgress <= serverProgress) return;

  const ValueMap& backup = state().backup->data;
  Data()["Games"] = deepCopy(backup["Games"]);
  // Lives and server results must be read before load replaces them with the backup's.
  const int lives = PlayerItems::getLives();
  const PlayerItems::HoleResults atServer = PlayerItems::HolesPlayed;
  PlayerItems::load(backup["playerInfo"].bytes());
  takeHolesBeyondMap(atServer);
  PlayerItems::updateCurrentHoleID();
  // Keeps the lives from before the load: if the backup brings 5 and there were 3, 2 are removed.
  PlayerItems::removeLives(PlayerItems::getLives() - lives);
  PlayerItems::save();
  for (int id = serverProgress + 1; id <= localProgress; ++id) {
    // In the example above, holes 3 and 5 get a game to upload, while hole 4 is skipped.
    if (starsOf(atServer, id) == 0) fixMissingOfflineGames(id, id);  // else it would count twice
  }
  update();
}

// Both ends are included. Holes without a score or stars are skipped, and so are those with a
// finished game in the list, so repeated calls add no duplicates.
void LocalStorage::fixMissingOfflineGames(int holeFrom, int holeTo) {
  ValueList& games = Data()["Games"].makeList();
  for (int id = holeFrom; id <= holeTo; ++id) {
    const auto found = PlayerItems::HolesPlayed.find(id);
    if (found == PlayerItems::HolesPlayed.end() || found->second.score() == 0 || found->second.stars() == 0) {
      debugOutput("no result of hole " + std::to_string(id));
    } else if (!hasFinishedGame(games, id)) {
      games.push_back(storedMessage(finishedGame(found->second)));
    }
  }
}

std::string LocalStorage::getOldRaveID() {
  return state().isMigrationPending ? state().previousId : std::string();
}

int LocalStorage::ConsecutiveFails() {
  return Data()["ConsecFails"].integer();
}
void LocalStorage::addHoleFailure() {
  // The lower bound turns a negative stored count into 0 instead of counting up from it.
  setCount("ConsecFails", std::max(0, ConsecutiveFails() + 1));
}
void LocalStorage::resetHoleFailure() {
  setCount("ConsecFails", 0);
}
int LocalStorage::LastOfferedBundle() {
  return Data()["LastBundle"].integer(-1);
}
void LocalStorage::setLastOfferedBundle(int tier) {
  setCount("LastBundle", tier);
}

// Nothing is flushed first, so call update before this if changes are to last.
void LocalStorage::forgetRun() {
  state() = State();
}
