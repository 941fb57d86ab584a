#pragma once

#include <filesystem>
#include <span>
#include <string>
#include <system_error>
#include <vector>

#include "platform/data/Files.h"

// Several files of the storage that replace their old versions together or not at all. They are gathered
// under temporary names; what is not committed vanishes with the set. It works on the calling thread, so it
// belongs into a job of BackgroundWork.
class FileSet {
 public:
  explicit FileSet(const Files& files);
  ~FileSet();
  FileSet(const FileSet&) = delete;
  FileSet& operator=(const FileSet&) = delete;

  std::error_code add(std::string_view name, std::span<const std::uint8_t> bytes);
  std::error_code commit();  // in the order of adding

 private:
  std::filesystem::path fresh(std::size_t index) const;
  std::filesystem::path old(std::size_t index) const;
  std::error_code put(std::size_t index);
  void takeBack(std::size_t index);

  const Files& _files;
  std::filesystem::path _folder;
  std::vector<std::filesystem::path> _targets;
};
