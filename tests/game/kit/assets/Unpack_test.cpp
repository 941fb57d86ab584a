/*
 * Unpacks zipped courses into a temporary folder and compares everything in it before and after,
 * to show that a pack is installed whole or changes nothing. The fixture installs version 1 first,
 * and that state is what later packs are measured against.
 */
#include "game/kit/assets/Unpack.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "Mutate.h"
#include "platform/core/BackgroundWork.h"
#include "platform/data/ByteArray.h"
#include "standin/features/assets.h"

namespace {

using standin::Entries;
using standin::zipOf;

// A storage with an installed course.
class UnpackTest : public testing::Test {
 protected:
  UnpackTest() {
    const Unpacked first = unpack(toBytes(zipOf(version("1"))), *files);
    EXPECT_EQ(first.problem, "");
    EXPECT_EQ(first.description, "courses/course_7.json");
    installed = everything();
  }

  // Only the course and the etc1 texture differ between versions.
  static Entries version(const std::string& number) {
    return {{"courses/course_7.json", R"({"version": )" + number + "}"},
            {"textures/", ""},
            {"textures/map_etc1.atf", "etc " + number},
            {"textures/map_pvr.atf", "pvr"},
            {"textures/map_dxt.atf", "dxt"}};
  }
  Entries everything() const { return standin::entriesOfFolder(folder); }

  std::string folder = testing::TempDir() + "unpack";
  // Uses the folder, so it must be declared after it.
  std::shared_ptr<Files> files =
      makeFiles(folder + "/user/files", folder + "/package", std::make_shared<BackgroundWork>());
  Entries installed;
};

TEST_F(UnpackTest, OfATextureOnlyOurVariantIsKept) {
  EXPECT_EQ(installed, (Entries{{"user/files/courses/course_7.json", R"({"version": 1})"},
                                {"user/files/textures/map.atf", "etc 1"}}));
}

TEST_F(UnpackTest, AHostilePackChangesNothing) {
  // A link that leads out of the files folder, for the entry "away/x" to follow.
  std::filesystem::create_directory_symlink(folder, folder + "/user/files/away");
  const Entries hostile = {
      {"../../x.json", "{}"},
      {folder + "/x", "x"},
      {"C:x", "x"},
      {"a\\b", "x"},
      {"../", ""},
      {"away/x", "x"},
      {"course_8.json", "<html>"},
      {"courses", "a file in place of a folder, found when the others are in their places"}};
  for (const auto& entry : hostile) {
    Entries pack = version("2");
    // The good files of version 2 come along, so a pack refused halfway would show.
    pack.insert({entry, {"textures/new.png", "new"}});
    EXPECT_NE(unpack(toBytes(zipOf(pack)), *files).problem, "") << entry.first;
    EXPECT_EQ(everything(), installed) << entry.first;
  }

  constexpr std::size_t ModeInDirectoryEntry = 41;
  std::string link = zipOf({{"link", "../.."}});
  // The top byte of the external attributes holds the Unix file type, and a leading 0xA there
  // means a symbolic link.
  link[link.find("PK\1\2") + ModeInDirectoryEntry] = '\xA1';
  EXPECT_NE(unpack(toBytes(link), *files).problem, "");
}

TEST_F(UnpackTest, ADamagedPackIsTakenWholeOrNotAtAll) {
  const Bytes sound = toBytes(zipOf(version("2")));
  for (int round = 0; round < 100; ++round) {
    const bool isTaken = unpack(mutated(sound), *files).problem.empty();
    const Entries now = everything();
    ASSERT_TRUE(isTaken || now == installed);
    for (const auto& [name, content] : now) ASSERT_THAT(name, testing::StartsWith("user/files/"));
    // A damaged pack may still be accepted; its result is then the state the next round must keep.
    installed = now;
  }
}

}  // namespace
