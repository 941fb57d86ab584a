/*
 * Checks that saved objects survive odd names, a full disk, damaged or missing files and a kill in
 * the middle of a save. A store is opened by name, changed in memory through its data and written
 * by flush(), which returns an error or, if all went well, nothing that counts as true. A set of
 * stores hands out again what it already has in memory, so the tests make a new set on the same
 * folder to see what is on disk. The damage is done directly to the store's file and to the copy
 * beside it, which ends in ".good".
 */
#include "platform/data/ObjectStores.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <random>
#include <thread>

#include "TemporaryFolder.h"
#include "platform/data/FolderLock.h"
#include "platform/data/ReplaceFile.h"

namespace {

TEST(ObjectStores, KeepEveryNameApart) {
  const TemporaryFolder folder;
  // What file systems tend to mix up or refuse: names that differ only in case, slashes and dots,
  // no name at all, and two names beyond the usual 255 bytes that differ only in their last
  // letter.
  const std::string names[] = {"VellixSettings",
                               "vellixsettings",
                               "VellixSettings-../../x",
                               "a/b",
                               ".",
                               std::string(300, 'n'),
                               std::string(301, 'n'),
                               ""};
  {
    const auto stores = makeObjectStores(folder.path + "/stores");
    for (const std::string& name : names) {
      const auto store = stores->open(name).store;
      ASSERT_TRUE(store);
      store->data["name"] = name;
      EXPECT_FALSE(store->flush());
      // A second open must give the same object, or two of them would overwrite each other's
      // changes.
      EXPECT_EQ(stores->open(name).store, store);
    }
  }
  const auto stores = makeObjectStores(folder.path + "/stores");
  for (const std::string& name : names) EXPECT_EQ(stores->open(name).store->data["name"].text(), name);
}

TEST(ObjectStores, FailuresLoseNothingInMemory) {
  const TemporaryFolder folder;
  const auto stores = makeObjectStores(folder.path + "/stores");
  const auto store = stores->open("a").store;
  store->data["x"] = 1;
  EXPECT_FALSE(store->flush());
  store->data["x"] = 2;
  EXPECT_TRUE(isLackOfRoom(store->flush(1e18)));  // more room than any disk has
  EXPECT_EQ(store->data["x"].number(), 2);
  // The failed flush has left the file alone: memory has 2, while a new set reads 1 from the disk.
  EXPECT_EQ(makeObjectStores(folder.path + "/stores")->open("a").store->data["x"].number(), 1);

  // A folder stands where the file belongs, and there is no copy to fall back on. The open then
  // gives an error and no store, so callers must look before they use it.
  std::filesystem::create_directories(folder.path + "/stores/b.store");
  const auto failed = stores->open("b");
  EXPECT_FALSE(failed.store);
  EXPECT_TRUE(failed.error);
}

// One changed byte costs the entry it hits, at most.
TEST(ObjectStores, DamageStaysWhereItIs) {
  constexpr int Entries = 5;
  const auto first = std::make_shared<MemoryObjectStores>();
  const auto store = first->open("a").store;
  for (int i = 0; i < Entries; ++i) store->data["key" + std::to_string(i)] = "value" + std::to_string(i);
  ASSERT_FALSE(store->flush());

  const Bytes good = first->saved["a"];
  for (std::size_t at = 0; at < good.size(); ++at) {
    const auto next = std::make_shared<MemoryObjectStores>();
    // Only this one file is handed on, without a copy, so nothing can be repaired and the loss
    // shows.
    next->saved["a"] = good;
    next->saved["a"][at] ^= 0x41;
    const auto damaged = next->open("a").store;
    ASSERT_TRUE(damaged);
    ASSERT_GE(damaged->data.size(), Entries - 1u) << "byte " << at;
    // The number behind "key" tells the value: key3 must still hold value3. An entry that was hit
    // has to vanish and may not come back changed.
    for (const auto& [key, value] : damaged->data) ASSERT_EQ(value.text(), "value" + key.substr(3));
  }
}

// Cut after any byte, also between two entries, emptied, gone or unreadable.
TEST(ObjectStores, WhatAFileLosesComesFromItsCopy) {
  const TemporaryFolder folder;
  const std::string file = folder.path + "/a.store";
  const auto first = makeObjectStores(folder.path);
  const auto store = first->open("a").store;
  for (const char* key : {"hole", "stars", "coins"}) store->data[key] = std::string("value of ") + key;
  ASSERT_FALSE(store->flush());
  const ValueMap saved = store->data;
  const Bytes whole = readWholeFile(file, 1000).value();

  // Opens the store anew and compares each saved key. A failed ASSERT leaves only this lambda, so
  // the loop below goes on to the next length.
  const auto expectAll = [&](const std::string& damage) {
    const auto found = makeObjectStores(folder.path)->open("a").store;
    ASSERT_TRUE(found) << damage;
    for (const auto& [key, value] : saved) ASSERT_EQ(found->data[key], value) << damage;
  };
  for (std::size_t length = 0; length < whole.size(); ++length) {
    replaceFile(file, std::span(whole).first(length), folder.path);
    expectAll("cut after byte " + std::to_string(length));
  }
  // The damaged file is put aside under this name, and a later one takes its place. The last round
  // cut off a single byte, so all but that byte is found here.
  EXPECT_EQ(readWholeFile(file + ".damaged", 1000), Bytes(whole.begin(), whole.end() - 1));
  std::filesystem::remove(file);
  expectAll("gone");
  std::filesystem::create_directory(file);
  expectAll("unreadable");
  EXPECT_FALSE(std::filesystem::exists(file));  // it would be in the way of the next save
}

TEST(ObjectStores, KeysThatCountOnlyTogetherComeFromOneCopy) {
  const TemporaryFolder folder;
  const auto save = [&](int value) {
    const auto stores = makeObjectStores(folder.path);
    const auto store = stores->open("a").store;
    for (const char* key : {"other", "state", "digest"}) store->data[key] = value;
    ASSERT_FALSE(store->flush());
  };
  const std::string file = folder.path + "/a.store";
  save(1);
  // Kept from the first save, to be put back after the second. The file then has 2 in each key and
  // its copy has 1.
  const Bytes older = readWholeFile(file + ".good", 1000).value();
  save(2);
  replaceFile(file + ".good", older, folder.path);  // the disk was full when the copy's turn came
  Bytes damaged = readWholeFile(file, 1000).value();
  damaged.back() ^= 1;  // in the digest, which comes last
  replaceFile(file, damaged, folder.path);

  // The second argument names the keys that belong together. The digest in the newer file is
  // damaged, so the state is taken from the older copy with it, although the newer state could be
  // read. The other key stands alone and stays at 2.
  const auto store = makeObjectStores(folder.path)->open("a", {"state", "digest"}).store;
  EXPECT_EQ(store->data["other"].integer(), 2);
  EXPECT_EQ(store->data["state"].integer(), 1);
  EXPECT_EQ(store->data["digest"].integer(), 1);
}

// Games before this one wrote entries only.
TEST(ObjectStores, FilesOfOlderGamesAreWhole) {
  const TemporaryFolder folder;
  const std::string file = folder.path + "/a.store";
  const auto stores = makeObjectStores(folder.path);
  stores->open("a").store->data["value"] = 1;
  ASSERT_FALSE(stores->open("a").store->flush());
  Bytes content = readWholeFile(file, 1000).value();
  // Has to match what flush() writes before the first entry. If the head changes its size, this
  // cut would leave a part of it or take some of the entry.
  constexpr std::size_t HeadBytes = 4 + 4 + 32 + 4;
  content.erase(content.begin(), content.begin() + HeadBytes);
  replaceFile(file, content, folder.path);
  EXPECT_EQ(makeObjectStores(folder.path)->open("a").store->data["value"].integer(), 1);
  // The copy holds the same 1, so the value alone proves little. That nothing was put aside shows
  // that the file itself was taken as whole.
  EXPECT_FALSE(std::filesystem::exists(file + ".damaged"));
}

TEST(ObjectStores, TheFirstFlushOfARunReallyWrites) {
  const TemporaryFolder folder;
  const auto first = makeObjectStores(folder.path);
  first->open("a").store->data["test"] = 1;
  ASSERT_FALSE(first->open("a").store->flush());
  const auto second = makeObjectStores(folder.path);
  replaceFile(folder.path + "/.writing", {}, folder.path);  // a file where the scratch folder belongs
  // Nothing has changed since the first set saved, so a flush that skipped unchanged data would
  // report success here. Since any real write must fail on the file in its way, the error shows
  // that one was tried.
  EXPECT_TRUE(second->open("a").store->flush());
}

TEST(FolderLock, HasOneHolderAtATime) {
  const TemporaryFolder folder;
  {
    const FolderLock first(folder.path + "/player");
    // The lock counts within one process too, and it is given up at the end of the block.
    EXPECT_THROW(FolderLock(folder.path + "/player"), std::runtime_error);
  }
  EXPECT_NO_THROW(FolderLock(folder.path + "/player"));
}

// Saves numbered states for ever, each in every key, and reports each one that is safe.
[[noreturn]] void saveUntilKilled(const std::string& folder, int first, int reports) {
  const auto keeper = makeObjectStores(folder);
  const auto player = keeper->open("player").store;
  for (int state = first;; ++state) {
    for (int key = 0; key < 20; ++key) {
      // All twenty keys carry the number, so a mixture of two saves would show. The 40000 letters
      // give the kill more writing to strike in.
      player->data["key" + std::to_string(key)] = ValueList{state, std::string(2000, 'x')};
    }
    if (player->flush()) _exit(1);
    // Reported only after the flush, so a number in the pipe is already on disk. The other order
    // would make the parent expect states that were never saved.
    if (write(reports, &state, sizeof(state)) != sizeof(state)) _exit(2);
  }
}

TEST(ObjectStores, AKillLeavesTheOldStateOrTheNewOne) {
  const TemporaryFolder folder;
  std::mt19937 random(std::random_device{}());
  int safe = 0;
  for (int kill = 0; kill < 60; ++kill) {
    int pipeEnds[2];
    ASSERT_EQ(pipe(pipeEnds), 0);
    const pid_t saver = fork();
    if (saver == 0) saveUntilKilled(folder.path, safe + 1, pipeEnds[1]);
    // The parent must give up its own writing end, or the reads below would never see the end of
    // the pipe and would wait for ever once the child is dead.
    close(pipeEnds[1]);
    // However slow the disk: every third one saves at least once.
    if (kill % 3 == 0) {
      ASSERT_GT(read(pipeEnds[0], &safe, sizeof(safe)), 0);
    }
    std::this_thread::sleep_for(std::chrono::microseconds(2000 + random() % 20000));
    ::kill(saver, SIGKILL);
    int status = 0;
    waitpid(saver, &status, 0);
    // A saver that left by itself, with 1 or 2 after an error, was not killed and fails the test.
    ASSERT_TRUE(WIFSIGNALED(status));
    // Takes the reports that are still in the pipe; the last one is the newest.
    for (int state = 0; read(pipeEnds[0], &state, sizeof(state)) == sizeof(state);) safe = state;
    close(pipeEnds[0]);

    const auto store = makeObjectStores(folder.path)->open("player").store;
    ASSERT_TRUE(store);
    // Killed before anything was ever saved, so an empty store is the right one.
    if (safe == 0 && store->data.empty()) continue;
    const int found = store->data["key0"].list().at(0).integer();
    ASSERT_GE(found, safe);
    // The kill can fall between a flush and its report, so the disk may be one ahead. With 7
    // reported, 7 and 8 are right; 6 would be a lost save, and 9 can't be there because 8 is
    // reported first.
    ASSERT_LE(found, safe + 1);
    ASSERT_EQ(store->data.size(), 20u);
    for (const auto& [key, value] : store->data) ASSERT_EQ(value.list().at(0).integer(), found);
    safe = found;
  }
  // Twenty of the sixty rounds wait for a report, and each of them raises the state by at least
  // one.
  EXPECT_GT(safe, 10);
}

}  // namespace
