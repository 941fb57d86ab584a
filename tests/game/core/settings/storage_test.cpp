/*
 * Checks what the local storage keeps over a restart, a change of player and a full disk. Memory
 * stores take the place of files, and flushError makes their writing fail for as long as it is
 * set. LocalStorage::updateUser moves from one player's data to another's, after which
 * PlayerItems::init has to read the state anew. Progress is mostly measured by getCurrentHoleID,
 * which is the hole after the last one won.
 */
#include <gmock/gmock.h>

#include "game/StateTest.h"

using testing::ElementsAre;
using GameSession = messages::SyncOfflinePlay::GameSession;

namespace {

class LocalStorageTest : public StateTest {
 protected:
  void logIn(const std::string& id) {
    login = {id, id};
    // The data must be the new player's before init reads it; the other way round he would get the
    // state of the one before.
    LocalStorage::updateUser();
    PlayerItems::init();
  }
  static std::vector<messages::HoleStats> wonHoles(int from, int to) {
    std::vector<messages::HoleStats> results;
    // Both ends are included, so 1 to 3 makes three results and the next hole is 4.
    for (int id = from; id <= to; ++id) {
      results.emplace_back();
      results.back().set_hole_id(id);
      results.back().set_score(1000 + id);
      results.back().set_stars(2);
    }
    return results;
  }
  static std::vector<int> gamesStored() {
    std::vector<int> holes;
    for (const Value& game : LocalStorage::Data()["Games"].list()) {
      // The stored games are serialized messages; the hole's number is in the part about the
      // game's end.
      holes.push_back(messageIn<GameSession>(game)->end().hole_id());
    }
    return holes;
  }
};

}  // namespace

TEST_F(LocalStorageTest, DamagedSettingsAreDropped) {
  LocalStorage::setGameSettings(parse(R"({"CardPoints": 1})"));
  LocalStorage::setAbvars(parse(R"({"MaxLives": 9})"));
  LocalStorage::update();
  restart();
  EXPECT_EQ(LocalStorage::gameSettings()["CardPoints"].number(), 1);
  EXPECT_EQ(LocalStorage::abvars()["MaxLives"].number(), 9);

  Bytes blob = LocalStorage::GameData()["Settings"].bytes();
  // One changed bit in the middle is enough to drop both groups, since they share this record.
  blob[blob.size() / 2] ^= 1;
  LocalStorage::GameData()["Settings"] = blob;
  LocalStorage::update();
  restart();
  EXPECT_TRUE(LocalStorage::gameSettings().empty());
  EXPECT_TRUE(LocalStorage::abvars().empty());
  EXPECT_NE(LocalStorage::GameData()["Settings"].bytes(), blob);

  LocalStorage::setGameSettings(parse(R"({"CardPoints": 1})"));
  // One less than the current 35584, so the intact settings are dropped for their version alone.
  LocalStorage::GameData()["Version"] = 35583;
  LocalStorage::update();
  restart();
  EXPECT_TRUE(LocalStorage::gameSettings().empty());
}

TEST_F(LocalStorageTest, AChangedPlayerStateIsDropped) {
  PlayerItems::setBucks(500);
  PlayerItems::save();
  Bytes record = LocalStorage::Data()["playerInfo"].bytes();
  // Byte 8 is the low byte of the bucks. 500 ends in 0xf4, which becomes 0xf5, so the altered
  // record says 501.
  record[8] ^= 1;
  LocalStorage::Data()["playerInfo"] = record;
  LocalStorage::update();
  restart();
  EXPECT_EQ(PlayerItems::getBucks(), 0);

  // Without a digest there is nothing to compare with, so the altered record is accepted and 501
  // comes back.
  LocalStorage::Data().erase("Verify");  // of an old build that knew no digest
  LocalStorage::Data()["playerInfo"] = record;
  LocalStorage::update();
  restart();
  EXPECT_EQ(PlayerItems::getBucks(), 501);
}

TEST_F(LocalStorageTest, ANewAccountTakesOverWhatTheGuestHasPlayed) {
  login.socialId = "guest-1";
  LocalStorage::updateUser();
  PlayerItems::setHolesPlayed(wonHoles(1, 3));
  // Stores a game for each of the three holes, which the account then takes over as well.
  LocalStorage::fixMissingOfflineGames(1, 3);
  LocalStorage::Data()["entryCode"] = "green";
  LocalStorage::update();

  logIn("a");
  EXPECT_EQ(PlayerItems::getCurrentHoleID(), 4);
  EXPECT_EQ(LocalStorage::Data()["entryCode"].text(), "green");
  EXPECT_THAT(gamesStored(), ElementsAre(1, 2, 3));
  EXPECT_EQ(LocalStorage::getOldRaveID(), "guest-1");

  logIn("b");  // the next one begins anew
  EXPECT_EQ(PlayerItems::getCurrentHoleID(), 1);
  EXPECT_TRUE(gamesStored().empty());
  EXPECT_EQ(LocalStorage::Data()["entryCode"].text(), "");

  // A guest has no account id. This one comes after the first guest's progress went to a, so he
  // begins at hole 1.
  login = {"guest-2", ""};
  LocalStorage::updateUser();
  PlayerItems::init();
  EXPECT_EQ(PlayerItems::getCurrentHoleID(), 1);
  EXPECT_TRUE(gamesStored().empty());

  restart();
  logIn("a");
  EXPECT_EQ(PlayerItems::getCurrentHoleID(), 4);
}

TEST_F(LocalStorageTest, AGuestsFirstIdStaysWhileTheServerKnowsNoOther) {
  // The id changes twice, but the first one must be kept, even when an account follows.
  for (const char* id : {"guest-1", "guest-2", "guest-3"}) {
    login.socialId = id;
    LocalStorage::updateUser();
  }
  EXPECT_EQ(LocalStorage::getOldRaveID(), "guest-1");
  logIn("a");
  EXPECT_EQ(LocalStorage::getOldRaveID(), "guest-1");
}

TEST_F(LocalStorageTest, TheGuestKeepsEverythingWhenTheAccountCannotBeSaved) {
  PlayerItems::setHolesPlayed(wonHoles(1, 3));
  stores->flushError = std::make_error_code(std::errc::no_space_on_device);
  logIn("a");
  EXPECT_EQ(PlayerItems::getCurrentHoleID(), 4);
  EXPECT_THAT(links->boxes, ElementsAre("SAVE ERROR"));
  // Back to the guest: the failed move must not have taken anything from his stored data.
  login = {};
  restart();
  EXPECT_EQ(PlayerItems::getCurrentHoleID(), 4);
}

TEST_F(LocalStorageTest, WhoLeavesWhileTheDiskIsFullIsSavedOnceThereIsRoom) {
  logIn("a");
  stores->flushError = std::make_error_code(std::errc::no_space_on_device);
  PlayerItems::setHolesPlayed(wonHoles(1, 3));
  logIn("b");
  stores->flushError = {};
  // By now b is logged in, so this update also has to write what is still waiting for a.
  LocalStorage::update();
  restart();
  logIn("a");
  EXPECT_EQ(PlayerItems::getCurrentHoleID(), 4);
}

TEST_F(LocalStorageTest, WhatAFullDiskHasRefusedIsTriedAgainWithinAMinute) {
  const auto passMinute = [this] {
    clock->advance(60e3);
    Platform::the().timers->run();
  };
  stores->flushError = std::make_error_code(std::errc::no_space_on_device);
  PlayerItems::setHolesPlayed(wonHoles(1, 3));
  LocalStorage::update();
  // The first retry still meets the full disk and must lead to another one.
  passMinute();
  stores->flushError = {};
  passMinute();
  // After a success no timer may go on running.
  EXPECT_EQ(Platform::the().timers->runningCount(), 0);
  restart();
  EXPECT_EQ(PlayerItems::getCurrentHoleID(), 4);
}

// The server knows holes 1 to 9, this device 12.
TEST_F(LocalStorageTest, ProgressThatTheServerLacksIsRestoredAndUploaded) {
  PlayerItems::setHolesPlayed(wonHoles(1, 12));
  PlayerItems::setLives(5);
  LocalStorage::backupUserData();
  PlayerItems::setHolesPlayed(wonHoles(1, 9));
  PlayerItems::setLives(2);
  // The holes of both sides are joined, which leads to 13, but the lives stay at the 2 set last.
  // Only 10 to 12 are queued as games, as the server has the rest.
  LocalStorage::updateProgress();
  EXPECT_EQ(PlayerItems::getCurrentHoleID(), 13);
  EXPECT_EQ(PlayerItems::getLives(), 2);
  EXPECT_THAT(gamesStored(), ElementsAre(10, 11, 12));

  // Adds the games of 1 to 9 and must not double the three already queued.
  LocalStorage::fixMissingOfflineGames(1, 12);
  EXPECT_EQ(gamesStored().size(), 12u);
}

TEST_F(LocalStorageTest, FailedSavesAreToldOnce) {
  stores->flushError = std::make_error_code(std::errc::no_space_on_device);
  LocalStorage::update();
  LocalStorage::update();
  EXPECT_THAT(links->boxes, ElementsAre("SAVE ERROR"));
  EXPECT_EQ(log.size(), 2u);
}

TEST_F(LocalStorageTest, WhatBelongsTogetherIsWrittenTogether) {
  const auto savedHole = [this] {
    // Opens a copy of what was written, so that changes still in memory do not show.
    auto next = std::make_shared<MemoryObjectStores>();
    next->saved = stores->saved;
    return next->open("VellixSettings").store->data["hole"].integer();
  };
  LocalStorage::updateOnce([&] {
    LocalStorage::Data()["hole"] = 1;
    LocalStorage::update();
    // The inner call ends first and must not write, because the outer one is still under way.
    LocalStorage::updateOnce(&LocalStorage::update);
    EXPECT_EQ(savedHole(), 0);
  });
  EXPECT_EQ(savedHole(), 1);
}

TEST_F(LocalStorageTest, RunsWithoutStores) {
  stores = std::make_shared<MemoryObjectStores>();
  stores->openError = std::make_error_code(std::errc::io_error);
  Platform::the().stores = stores;
  LocalStorage::forgetRun();
  LocalStorage::init();
  LocalStorage::addHoleFailure();
  LocalStorage::addHoleFailure();
  // The counting works in memory alone when no store can be opened.
  EXPECT_EQ(LocalStorage::ConsecutiveFails(), 2);
  EXPECT_EQ(LocalStorage::LastOfferedBundle(), -1);
  EXPECT_EQ(LocalStorage::GameData()["Version"].integer(), 35584);
}
