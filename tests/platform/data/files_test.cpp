/*
 * Checks the disk-backed Files in a temporary folder and the MemoryFiles used by other tests.
 * Writes go to BackgroundWork, and their callbacks come when the test calls run(), so a test
 * queues its writes, runs the work and then looks at answers and content. The disk tests cover
 * names that try to leave the storage root, the order of writes to one name, and a write that
 * can't succeed.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>

#include "TemporaryFolder.h"
#include "platform/core/BackgroundWork.h"
#include "platform/data/ByteArray.h"
#include "platform/data/MemoryFiles.h"

namespace {

using Root = Files::Root;
namespace fs = std::filesystem;

void put(const fs::path& path, const std::string& content) {
  // An ofstream doesn't create folders, so they have to be there first.
  fs::create_directories(path.parent_path());
  std::ofstream(path) << content;
}

void runUntilIdle(BackgroundWork& work) {
  while (!work.idle()) work.run();
}

struct FilesTest : testing::Test {
  // Declared first and so destroyed last, after the objects that work in it. The two below it are
  // initialized in this order too, since makeFiles() needs both.
  TemporaryFolder folder;
  std::shared_ptr<BackgroundWork> work = std::make_shared<BackgroundWork>(4);
  std::shared_ptr<Files> files = makeFiles(folder.path + "/storage", folder.path + "/package", work);

  std::string text(std::string_view name) {
    // A file that can't be read gives an empty text, the same as an empty file.
    return toText(files->read(Root::Storage, name).value_or(Bytes()));
  }
};

TEST_F(FilesTest, NamesStayInTheirRoot) {
  put(folder.path + "/secret", "outside");
  put(folder.path + "/storage/inside", "inside");
  fs::create_symlink(folder.path, folder.path + "/storage/up");
  fs::create_symlink(folder.path + "/secret", folder.path + "/storage/link");
  // The one link whose target stays inside the root, and so the one that may be followed.
  fs::create_symlink("inside", folder.path + "/storage/alias");
  EXPECT_EQ(text("alias"), "inside");

  // The explicit length keeps the zero byte in the middle; as a plain literal the name would end
  // after "a".
  const std::string nul("a\0b", 3);
  for (const std::string& name :
       {std::string("../secret"), std::string("a/../../secret"), folder.path + "/secret",
        std::string("..\\secret"), std::string("C:secret"), std::string("up/secret"), std::string("link"),
        std::string(""), std::string("."), nul}) {
    SCOPED_TRACE(name);
    EXPECT_FALSE(files->exists(Root::Storage, name));
    EXPECT_FALSE(files->read(Root::Storage, name));
    EXPECT_FALSE(files->readUrl(files->url(Root::Storage, name)));
    int answers = 0;
    // A refusal adds 1 and a success 100, so a total of 1 means that the callback came once and
    // said no.
    files->write(name, toBytes("new"), [&](bool written) { answers += written ? 100 : 1; });
    files->remove(name);
    runUntilIdle(*work);
    EXPECT_EQ(answers, 1);
  }
  // Read with a plain stream, past the class under test, to show that neither the writes nor the
  // removals above got through the links.
  std::ifstream secret(folder.path + "/secret");
  EXPECT_EQ(std::string(std::istreambuf_iterator<char>(secret), {}), "outside");
}

TEST_F(FilesTest, WritesOfOneNameKeepTheirOrder) {
  std::vector<int> answered;
  for (int i = 0; i < 50; ++i) {
    files->write("deep/folder/ä #1?.txt", toBytes(std::to_string(i)), [&, i](bool written) {
      EXPECT_TRUE(written);
      answered.push_back(i);
    });
    // Unrelated names in between give the workers other jobs to do at the same time, so that the
    // order for one name isn't kept by mere chance.
    files->write("other" + std::to_string(i), toBytes("x"), nullptr);
  }
  EXPECT_TRUE(answered.empty());  // never from inside the call
  runUntilIdle(*work);
  ASSERT_EQ(answered.size(), 50u);
  EXPECT_TRUE(std::is_sorted(answered.begin(), answered.end()));
  EXPECT_EQ(text("deep/folder/ä #1?.txt"), "49");
  // The name has a space, a # and a ?, which would cut or change a URL if url() didn't escape them
  // and readUrl() didn't undo it.
  EXPECT_EQ(files->readUrl(files->url(Root::Storage, "deep/folder/ä #1?.txt")), toBytes("49"));

  files->write("deep/folder/ä #1?.txt", toBytes("last"), nullptr);
  // The removal is queued behind the write; if it overtook it, the file would be there at the end.
  files->remove("deep/folder/ä #1?.txt");
  runUntilIdle(*work);
  EXPECT_FALSE(files->exists(Root::Storage, "deep/folder/ä #1?.txt"));
}

TEST_F(FilesTest, AFailedWriteLeavesTheOldFile) {
  put(folder.path + "/storage/taken/file", "old");
  // Starts as true, so a callback that didn't come would fail the test as well.
  bool written = true;
  files->write("taken", toBytes("a file where a folder is"), [&](bool done) { written = done; });
  runUntilIdle(*work);
  EXPECT_FALSE(written);
  EXPECT_EQ(text("taken/file"), "old");
}

struct Screen : Object {
  void saved(bool done) { answers.push_back(done); }
  // Static, so the answers can still be read after the screen is gone.
  static inline std::vector<bool> answers;
};

TEST(MemoryFiles, FailsAndWaitsOnRequest) {
  const auto work = std::make_shared<BackgroundWork>();
  const auto files = std::make_shared<MemoryFiles>(work);
  auto screen = make<Screen>();
  files->failing = {"broken"};
  // Three bytes of room: "abc" just fits, "abcd" is one too many.
  files->freeSpace = 3;
  for (const char* name : {"broken", "good"})
    files->write(name, toBytes("abc"), screen->bind(&Screen::saved));
  files->write("large", toBytes("abcd"), screen->bind(&Screen::saved));
  work->run();
  EXPECT_EQ(Screen::answers, (std::vector<bool>{false, true, false}));

  files->holdWrites();
  files->write("good", toBytes("new"), screen->bind(&Screen::saved));
  work->run();
  // While writes are held, a reader still gets the old content.
  EXPECT_EQ(files->text(Root::Storage, "good"), "abc");
  screen = nullptr;  // its answer is dropped, the file is written all the same
  files->releaseWrites();
  work->run();
  EXPECT_EQ(files->text(Root::Storage, "good"), "new");
  EXPECT_EQ(Screen::answers.size(), 3u);
}

}  // namespace
