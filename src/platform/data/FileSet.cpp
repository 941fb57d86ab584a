/*
 * Replaces a group of files by way of a scratch folder. `add` writes each new content there under
 * a number, `commit` moves them to their places in turn and, when one fails, takes the earlier
 * ones back.
 */
#include "platform/data/FileSet.h"

#include <atomic>

#include "platform/data/ReplaceFile.h"

namespace fs = std::filesystem;

FileSet::FileSet(const Files& files) : _files(files) {
  // Gives every set of this process its own folder, even when several threads create them.
  static std::atomic<int> serial = 0;
  _folder = files.nativePath(Files::Root::Storage, ScratchFolderName + ("/set-" + std::to_string(serial++)));
}

FileSet::~FileSet() {
  if (!_folder.empty()) clearScratch(_folder);
}

fs::path FileSet::fresh(std::size_t index) const {
  return _folder / ("new-" + std::to_string(index));
}

fs::path FileSet::old(std::size_t index) const {
  return _folder / ("old-" + std::to_string(index));
}

std::error_code FileSet::add(std::string_view name, std::span<const std::uint8_t> bytes) {
  const std::string target = _files.nativePath(Files::Root::Storage, name);
  if (target.empty() || _folder.empty()) return std::make_error_code(std::errc::invalid_argument);
  const std::error_code problem = replaceFile(fresh(_targets.size()), bytes, _folder);
  // The number is used up only on success, so the next `add` after a failure writes to the same
  // "new-" name.
  if (!problem) _targets.push_back(target);
  return problem;
}

std::error_code FileSet::commit() {
  for (std::size_t next = 0; next < _targets.size(); ++next) {
    const std::error_code error = put(next);
    // If the third file fails, `next` is 2, and files 1 and 0 are taken back in that order. Going
    // backwards also restores a name that was added twice.
    if (!error) continue;
    while (next-- > 0) takeBack(next);
    return error;
  }
  return {};
}

// The old file gets a second name first, so that its place is never empty.
std::error_code FileSet::put(std::size_t index) {
  const fs::path& target = _targets[index];
  std::error_code error, absent;
  fs::create_directories(target.parent_path(), error);
  if (!error && fs::exists(target, absent)) {
    fs::create_hard_link(target, old(index), error);
    if (error) fs::copy_file(target, old(index), error);  // a disk without links
  }
  if (!error) fs::rename(fresh(index), target, error);
  return error;
}

void FileSet::takeBack(std::size_t index) {
  std::error_code wasNew;
  fs::rename(old(index), _targets[index], wasNew);
  // Without an "old-" file there was nothing to replace, so the new file goes.
  if (wasNew) fs::remove(_targets[index], wasNew);
}
