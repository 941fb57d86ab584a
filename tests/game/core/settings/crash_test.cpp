/*
 * Kills a saving process at random moments and checks that the files it leaves hold one whole
 * state. A forked child counts upwards, saves each number in several places and reports it through
 * a pipe. The parent kills it, reads the last report, opens the stores afresh and compares; what
 * it finds is the start of the next round.
 */
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <random>

#include "game/StateTest.h"

namespace {

class CrashTest : public StateTest {
 protected:
  void SetUp() override {
    StateTest::SetUp();
    start();
  }
  void TearDown() override {
    StateTest::TearDown();
    std::filesystem::remove_all(folder);
  }

  void start() {
    Platform::the().stores = makeObjectStores(folder);
    // What is still in memory has to go before init, or the checks would not see the files.
    LocalStorage::forgetRun();
    LocalStorage::init();
    PlayerItems::init();
  }

  // Every state names its number in each of its parts, and is reported once it is saved.
  [[noreturn]] static void saveForEver(int number, int reports) {
    while (true) {
      ++number;
      PlayerItems::setTees(number);
      LocalStorage::Data()["number"] = number;
      // The length jumps between saves: 49 gives 49000 characters, 50 gives none.
      LocalStorage::Data()["padding"] = std::string(static_cast<std::size_t>(number % 50 * 1000), 'x');
      LocalStorage::GameData()["number"] = number;
      PlayerItems::setBucks(number);
      PlayerItems::save();
      if (write(reports, &number, sizeof(number)) != sizeof(number)) _exit(1);
    }
  }

  const std::string folder = std::filesystem::temp_directory_path() / ("stores-" + std::to_string(getpid()));
};

}  // namespace

TEST_F(CrashTest, AKilledGameLeavesTheOldStateOrTheNewOne) {
  std::mt19937 random(7);
  std::uniform_int_distribution<useconds_t> lifeMicroseconds(0, 30000);
  int lastSaved = 0;
  int lastDevice = 0;
  int kills = 0;
  for (; kills < 100; ++kills) {
    int pipeEnds[2];
    ASSERT_EQ(pipe(pipeEnds), 0);
    const pid_t child = fork();
    ASSERT_GE(child, 0);
    if (child == 0) saveForEver(lastSaved, pipeEnds[1]);
    // While the parent held this end open, the reading loop below would never see the end of the
    // pipe.
    close(pipeEnds[1]);
    // However slow the disk: every third one saves at least once.
    if (kills % 3 == 0) {
      ASSERT_GT(read(pipeEnds[0], &lastSaved, sizeof(lastSaved)), 0);
    }
    usleep(lifeMicroseconds(random));
    kill(child, SIGKILL);
    ASSERT_EQ(waitpid(child, nullptr, 0), child);
    while (read(pipeEnds[0], &lastSaved, sizeof(lastSaved)) == sizeof(lastSaved)) {
    }
    close(pipeEnds[0]);

    start();
    const int found = PlayerItems::getTees();
    // The child may die after saving a number and before reporting it, hence one more.
    ASSERT_TRUE(found == lastSaved || found == lastSaved + 1) << found << " after " << lastSaved;
    ASSERT_EQ(PlayerItems::getBucks(), found);
    ASSERT_EQ(LocalStorage::Data()["number"].integer(), found);
    ASSERT_EQ(LocalStorage::Data()["padding"].text().size(), static_cast<std::size_t>(found % 50 * 1000));
    // The device's store is written after the player's.
    const int device = LocalStorage::GameData()["number"].integer();
    ASSERT_TRUE(device == found || device == found - 1 || device == lastDevice)
        << device << " with " << found;
    lastSaved = found;
    lastDevice = device;
  }
  // 34 of the 100 rounds wait for a save, so the number must pass 25.
  EXPECT_GT(lastSaved, kills / 4);
}
