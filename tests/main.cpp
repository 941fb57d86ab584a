// Starts every test program: in the build folder, and each test in a process and a temporary folder of its
// own. The game, like any program, is started once in a process: what it keeps in static state lasts as long.

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <string>
#include <vector>

namespace {

int runHere() {
  std::string folder = std::filesystem::temp_directory_path() / "vellix-test-XXXXXX";
  if (!mkdtemp(folder.data())) return 1;
  setenv("TEST_TMPDIR", (folder + "/").c_str(), 1);
  const int status = RUN_ALL_TESTS();
  std::error_code ignored;
  std::filesystem::remove_all(folder, ignored);
  return status;
}

// Those that the command line asks for.
std::vector<std::string> chosenTests() {
  GTEST_FLAG_SET(list_tests, true);  // chooses them without a run, and prints them
  testing::internal::CaptureStdout();
  if (RUN_ALL_TESTS() != 0) return {};
  testing::internal::GetCapturedStdout();
  GTEST_FLAG_SET(list_tests, false);

  std::vector<std::string> names;
  const testing::UnitTest& all = *testing::UnitTest::GetInstance();
  for (int i = 0; i < all.total_test_suite_count(); ++i) {
    const testing::TestSuite& suite = *all.GetTestSuite(i);
    for (int j = 0; j < suite.total_test_count(); ++j) {
      const testing::TestInfo& test = *suite.GetTestInfo(j);
      if (test.should_run()) names.push_back(std::string(suite.name()) + "." + test.name());
    }
  }
  return names;
}

bool passesAlone(const std::string& test) {
  std::cout.flush();
  const pid_t child = fork();
  if (child == 0) {
    GTEST_FLAG_SET(filter, test);
    std::exit(runHere());
  }
  int status = 1;
  return child > 0 && waitpid(child, &status, 0) == child && status == 0;
}

}  // namespace

int main(int argc, char** argv) {
  std::filesystem::current_path(WORKING_FOLDER);
  testing::InitGoogleMock(&argc, argv);
  if (GTEST_FLAG_GET(list_tests)) return RUN_ALL_TESTS();
  const std::vector<std::string> tests = chosenTests();
  if (tests.size() <= 1) return runHere();

  std::vector<std::string> failed;
  for (const std::string& test : tests) {
    if (!passesAlone(test)) failed.push_back(test);
  }
  std::cout << "\n" << tests.size() - failed.size() << " of " << tests.size() << " tests passed\n";
  for (const std::string& test : failed) std::cout << "FAILED: " << test << "\n";
  return failed.empty() ? 0 : 1;
}
