/*
 * Gives a test a uniquely named folder in the system's temporary directory.
 */
#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

// An empty folder that goes with the object.
class TemporaryFolder {
 public:
  TemporaryFolder() {
    // mkdtemp() writes the final name over the six X, so it needs a string it can change.
    std::string pattern = (std::filesystem::temp_directory_path() / "vellix-test-XXXXXX").string();
    path = ::mkdtemp(pattern.data());
  }
  ~TemporaryFolder() {
    // Keeps a failed removal from throwing out of the destructor.
    std::error_code ignored;
    std::filesystem::remove_all(path, ignored);
  }
  // A copy would delete the same folder a second time, perhaps while it is in use.
  TemporaryFolder(const TemporaryFolder&) = delete;
  TemporaryFolder& operator=(const TemporaryFolder&) = delete;

  std::string path;
};
