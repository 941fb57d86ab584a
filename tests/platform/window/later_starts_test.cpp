/*
 * Checks that links reported to a folder reach the LaterStarts living there, in the order they
 * came, and that a report fails once it is gone.
 */
#include "platform/window/LaterStarts.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

namespace {

TEST(LaterStarts, ReachTheRunningGameWithTheirLinks) {
  const std::string folder = testing::TempDir() + "later_starts";
  std::filesystem::create_directories(folder);
  std::ofstream(folder + "/starts") << "no pipe";  // whatever lies there
  {
    LaterStarts starts(folder);
    EXPECT_FALSE(starts.next());
    EXPECT_TRUE(LaterStarts::report(folder, ""));
    EXPECT_TRUE(LaterStarts::report(folder, "zinder://dialog/daily"));
    // Still counts as a start, but its link arrives empty.
    EXPECT_TRUE(LaterStarts::report(folder, "two\nlines"));
    for (const char* link : {"", "zinder://dialog/daily", ""}) EXPECT_EQ(starts.next(), link);
    EXPECT_FALSE(starts.next());
  }
  EXPECT_FALSE(LaterStarts::report(folder, "")) << "nobody runs";
}

}  // namespace
