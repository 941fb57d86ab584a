/*
 * Takes an exclusive `flock` on a file named "lock"; closing the descriptor releases it, so the
 * file itself can stay.
 */
#include "platform/data/FolderLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <stdexcept>

FolderLock::FolderLock(const std::string& folder) {
  std::error_code ignored;
  std::filesystem::create_directories(folder, ignored);
  _file = ::open((folder + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, S_IRUSR | S_IWUSR);
  // Only a lock held elsewhere leads to the exception; other failures leave the folder unlocked.
  if (_file < 0 || ::flock(_file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
  ::close(_file);
  throw std::runtime_error("The game is running already with the player in " + folder);
}

FolderLock::~FolderLock() {
  if (_file >= 0) ::close(_file);
}
