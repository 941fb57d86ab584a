// Starts every test program: in the build folder, and with a temporary folder that nobody else uses.

#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>
#include <string>

int main(int argc, char** argv) {
  std::filesystem::current_path(WORKING_FOLDER);
  std::string folder = std::filesystem::temp_directory_path() / "vellix-test-XXXXXX";
  if (!mkdtemp(folder.data())) return 1;
  setenv("TEST_TMPDIR", (folder + "/").c_str(), 1);

  testing::InitGoogleMock(&argc, argv);
  const int status = RUN_ALL_TESTS();
  std::error_code ignored;
  std::filesystem::remove_all(folder, ignored);
  return status;
}
