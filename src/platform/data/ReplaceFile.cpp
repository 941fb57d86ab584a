#include "platform/data/ReplaceFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstring>
#include <filesystem>

namespace fs = std::filesystem;

namespace {

class FileHandle {
 public:
  explicit FileHandle(int number) : _number(number) {}
  ~FileHandle() { close(); }
  FileHandle(const FileHandle&) = delete;
  FileHandle& operator=(const FileHandle&) = delete;

  bool isOpen() const { return _number >= 0; }
  int number() const { return _number; }
  bool close() {  // false: the disk refused late
    const int number = std::exchange(_number, -1);
    return number < 0 || ::close(number) == 0;
  }

 private:
  int _number;
};

bool writeAll(int file, std::span<const std::uint8_t> bytes) {
  while (!bytes.empty()) {
    const ssize_t written = ::write(file, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    bytes = bytes.subspan(static_cast<std::size_t>(written));
  }
  return true;
}

std::string lastError() {
  return std::strerror(errno);
}

std::string writeNewFile(const std::string& path, std::span<const std::uint8_t> bytes, bool waitsForDisk) {
  FileHandle file(::open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, S_IRUSR | S_IWUSR));
  if (!file.isOpen() || !writeAll(file.number(), bytes) || (waitsForDisk && ::fsync(file.number()) != 0) ||
      !file.close()) {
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

std::string replaceFile(const std::string& path, std::span<const std::uint8_t> bytes,
                        const std::string& scratchFolder, Durability durability) {
  static std::atomic<int> serial = 0;
  const fs::path folder = fs::path(path).parent_path();
  std::error_code error;
  fs::create_directories(folder, error);
  if (!error) fs::create_directories(scratchFolder, error);
  if (error) return error.message();

  const std::string fresh = scratchFolder + "/" + std::to_string(::getpid()) + "-" + std::to_string(serial++);
  std::string problem = writeNewFile(fresh, bytes, durability == Durability::Now);
  if (problem.empty() && ::rename(fresh.c_str(), path.c_str()) != 0) problem = lastError();
  if (!problem.empty()) {
    ::unlink(fresh.c_str());
    return problem;
  }
  if (durability == Durability::Now) syncFolder(folder);
  return {};
}

void clearScratch(const std::string& scratchFolder) {
  std::error_code ignored;
  fs::remove_all(scratchFolder, ignored);
}

std::optional<Bytes> readWholeFile(const std::string& path, std::size_t maxBytes, bool* missing) {
  // Not blocking: a pipe of that name must not hold up the game before it is refused.
  const FileHandle file(::open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK));
  if (missing) *missing = !file.isOpen() && errno == ENOENT;
  struct stat facts {};
  if (!file.isOpen() || ::fstat(file.number(), &facts) != 0 || !S_ISREG(facts.st_mode)) return std::nullopt;
  if (static_cast<std::size_t>(facts.st_size) > maxBytes) return std::nullopt;

  Bytes bytes(static_cast<std::size_t>(facts.st_size));
  std::size_t filled = 0;
  while (filled < bytes.size()) {
    const ssize_t count = ::read(file.number(), bytes.data() + filled, bytes.size() - filled);
    if (count < 0 && errno == EINTR) continue;
    if (count <= 0) return std::nullopt;  // a file cut while it is read is no whole file
    filled += static_cast<std::size_t>(count);
  }
  return bytes;
}
