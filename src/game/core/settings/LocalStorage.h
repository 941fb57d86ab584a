#pragma once

#include <functional>
#include <string>
#include <system_error>

#include "platform/data/Value.h"

// What the game keeps on this device between runs. One store belongs to the device, one to the player: the
// guest's, or one for every account that was logged in here. Whoever changes values of theirs calls `update`.
//
//   LocalStorage::Data()["mute"] = true;
//   LocalStorage::update();
class LocalStorage {
 public:
  LocalStorage() = delete;

  static ValueMap& GameData();     // the device's
  static ValueMap& Data();         // the current player's
  static std::string accountId();  // of the current player; empty: a guest

  static std::error_code tryToSave();  // whether this device can keep anything

  // Opens both stores; the first start-up step that touches the disk.
  static void init();
  // Turns to the store of who is logged in now. A new account takes over what the guest has played.
  static void updateUser();
  // Writes both stores to disk. When that fails, the player is told once in a run, and everything is written
  // by the next call; half a minute later without one.
  static void update();
  // All that `changes` wants written goes to disk at its end, together: a kill finds all of it there or
  // nothing.
  static void updateOnce(const std::function<void()>& changes);
  static void clear();  // forgets everything on this device

  // The last server settings and campaign variables. Setting them writes them on the next `update`.
  static const ValueMap& gameSettings();
  static void setGameSettings(ValueMap settings);
  static const ValueMap& abvars();
  static void setAbvars(ValueMap variables);

  // The player's saved state, guarded by a digest.
  static void setPlayerInfo(const Bytes& record);

  // Around the moment when the server's view of the player arrives: holes that the server does not know yet
  // are restored afterwards and wait for upload.
  static void backupUserData();
  static void updateProgress();
  static void fixMissingOfflineGames(int holeFrom, int holeTo);
  // The id under which the player was known before a login, while the server has yet to join the two.
  static std::string getOldRaveID();

  static int ConsecutiveFails();  // holes failed in a row
  static void addHoleFailure();
  static void resetHoleFailure();
  static int LastOfferedBundle();  // -1: none yet
  static void setLastOfferedBundle(int tier);

  static void forgetRun();  // as at program start; for tests that start the game again
};
