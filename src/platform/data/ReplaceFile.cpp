/*
 * Replaces, reads and sets aside whole files through POSIX calls. A replacement is written under a
 * fresh name in the scratch folder, synced if asked, closed, and only then renamed over the old
 * file, so a reader finds either the old content or the new. Failures travel as `errno` and are
 * turned into an error code before another call can change it.
 */
#include "platform/data/ReplaceFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <filesystem>

namespace fs = std::filesystem;

namespace {

// Owns one file descriptor and closes it once, at the latest in its destructor. Copying is
// forbidden, since two owners would close the same number twice.
class FileHandle {
 public:
  explicit FileHandle(int number) : _number(number) {}
  ~FileHandle() { close(); }
  FileHandle(const FileHandle&) = delete;
  FileHandle& operator=(const FileHandle&) = delete;

  bool isOpen() const { return _number >= 0; }
  int number() const { return _number; }
  bool close() {  // false: the disk refused late
    // The number is given up before closing, so a second call, or the destructor after it, does
    // nothing and counts as success.
    const int number = std::exchange(_number, -1);
    return number < 0 || ::close(number) == 0;
  }

 private:
  int _number;
};

// One call may write less than asked, so the rest is offered again until none is left; a call
// broken off by a signal is repeated.
bool writeAll(int file, std::span<const std::uint8_t> bytes) {
  while (!bytes.empty()) {
    const ssize_t written = ::write(file, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    // A write of zero bytes sets no `errno`, and the caller would report whatever error came
    // before.
    if (written == 0) errno = EIO;
    if (written <= 0) return false;
    bytes = bytes.subspan(static_cast<std::size_t>(written));
  }
  return true;
}

std::error_code lastError() {
  return {errno, std::generic_category()};
}

std::error_code writeNewFile(const std::string& path, std::span<const std::uint8_t> bytes,
                             bool waitsForDisk) {
  // O_EXCL makes an existing name an error instead of writing into that file.
  FileHandle file(::open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, S_IRUSR | S_IWUSR));
  if (!file.isOpen() || !writeAll(file.number(), bytes) || (waitsForDisk && ::fsync(file.number()) != 0) ||
      !file.close()) {
    // The code is taken before the destructor of `file` runs, whose own close could change
    // `errno`.
    return lastError();
  }
  return {};
}

// A renamed file is only safe once its folder is on the disk as well.
void syncFolder(const fs::path& folder) {
  const FileHandle handle(::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
  if (handle.isOpen()) ::fsync(handle.number());
}

}  // namespace

std::error_code replaceFile(const std::string& path, std::span<const std::uint8_t> bytes,
                            const std::string& scratchFolder, Durability durability) {
  static std::atomic<int> serial = 0;
  const fs::path folder = fs::path(path).parent_path();
  std::error_code error;
  fs::create_directories(folder, error);
  if (!error) fs::create_directories(scratchFolder, error);
  if (error) return error;

  // The process id keeps programs apart, and the serial keeps apart the writes within one: process
  // 4711 uses "4711-0", then "4711-1".
  const std::string fresh = scratchFolder + "/" + std::to_string(::getpid()) + "-" + std::to_string(serial++);
  error = writeNewFile(fresh, bytes, durability == Durability::Now);
  // The error is kept before `unlink` below can overwrite `errno`.
  if (!error && ::rename(fresh.c_str(), path.c_str()) != 0) error = lastError();
  if (error) {
    ::unlink(fresh.c_str());
    return error;
  }
  if (durability == Durability::Now) syncFolder(folder);
  return {};
}

void clearScratch(const std::string& scratchFolder) {
  std::error_code ignored;
  fs::remove_all(scratchFolder, ignored);
}

bool isLackOfRoom(std::error_code error) {
  // EDQUOT means that the user's quota is used up; `std::errc` has no name for it.
  return error == std::errc::no_space_on_device || error == std::error_code(EDQUOT, std::generic_category());
}

std::optional<Bytes> readWholeFile(const std::string& path, std::size_t maxBytes, std::error_code* problem) {
  const auto refuse = [&](std::error_code reason) {
    if (problem) *problem = reason;
    return std::nullopt;
  };
  // Not blocking: a pipe of that name must not hold up the game before it is refused.
  const FileHandle file(::open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK));
  struct stat facts {};
  // Asked of the open file and not of its path, so the facts belong to the file that is read, even
  // if another takes its name meanwhile.
  if (!file.isOpen() || ::fstat(file.number(), &facts) != 0) return refuse(lastError());
  if (!S_ISREG(facts.st_mode)) return refuse(std::make_error_code(std::errc::not_supported));
  // Checked before the buffer is made, so that a huge file costs no memory.
  if (static_cast<std::size_t>(facts.st_size) > maxBytes) {
    return refuse(std::make_error_code(std::errc::file_too_large));
  }

  Bytes bytes(static_cast<std::size_t>(facts.st_size));
  std::size_t filled = 0;
  while (filled < bytes.size()) {
    // A read may bring fewer bytes than asked for, so each one continues at `filled`.
    const ssize_t count = ::read(file.number(), bytes.data() + filled, bytes.size() - filled);
    if (count < 0 && errno == EINTR) continue;
    if (count < 0) return refuse(lastError());
    if (count == 0) return refuse(std::make_error_code(std::errc::io_error));  // it is cut at this moment
    filled += static_cast<std::size_t>(count);
  }
  return bytes;
}

std::error_code putAside(const std::string& path) {
  std::error_code error;
  fs::remove_all(path + AsideEnding, error);  // a folder and a file don't replace each other
  // This overwrites the result of the removal, so the caller learns whether the rename worked.
  fs::rename(path, path + AsideEnding, error);
  return error;
}
