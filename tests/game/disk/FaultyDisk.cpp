// Preloaded into a program (LD_PRELOAD), it counts each change that the program makes to the files below
// DISK_FOLDER, and lets one go wrong. DISK_FAULT says how, and DISK_FAULT_AT which, from 1 on:
//
//   once   that change finds the disk full
//   full   so does every one after it
//   kill   the program is killed just before it
//
// DISK_CHANGES names a file that gets the number of changes.

#include <dlfcn.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <string_view>

namespace {

std::string setting(const char* name) {
  const char* const value = std::getenv(name);
  return value ? value : "";
}

const std::string folder = setting("DISK_FOLDER"), fault = setting("DISK_FAULT");
const int faultAt = std::atoi(setting("DISK_FAULT_AT").c_str());
int changes = 0;

struct Report {
  ~Report() {
    const std::string file = setting("DISK_CHANGES");
    if (FILE* const out = file.empty() ? nullptr : std::fopen(file.c_str(), "w")) {
      std::fprintf(out, "%d\n", changes);
      std::fclose(out);
    }
  }
} report;

bool isWatched(std::string_view path) {
  return !folder.empty() && path.starts_with(folder);
}

bool isWatched(int file) {
  char path[4096];
  const ssize_t length = readlink(("/proc/self/fd/" + std::to_string(file)).c_str(), path, sizeof(path));
  return length > 0 && isWatched(std::string_view(path, static_cast<std::size_t>(length)));
}

bool goesWrong() {
  ++changes;
  if (faultAt == 0 || changes < faultAt || (changes > faultAt && fault != "full")) return false;
  if (fault == "kill") raise(SIGKILL);
  errno = ENOSPC;
  return true;
}

// The function that the program would have called.
template <class Function>
Function* real(const char* name) {
  return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}

int openWatched(const char* name, const char* path, int flags, mode_t mode) {
  if (flags & O_CREAT && isWatched(path) && goesWrong()) return -1;
  return real<int(const char*, int, ...)>(name)(path, flags, mode);
}

mode_t modeOf(int flags, va_list rest) {
  return flags & O_CREAT ? va_arg(rest, mode_t) : 0;
}

}  // namespace

extern "C" {

int open(const char* path, int flags, ...) {
  va_list rest;
  va_start(rest, flags);
  const mode_t mode = modeOf(flags, rest);
  va_end(rest);
  return openWatched("open", path, flags, mode);
}

int open64(const char* path, int flags, ...) {
  va_list rest;
  va_start(rest, flags);
  const mode_t mode = modeOf(flags, rest);
  va_end(rest);
  return openWatched("open64", path, flags, mode);
}

ssize_t write(int file, const void* bytes, std::size_t count) {
  if (isWatched(file) && goesWrong()) return -1;
  return real<ssize_t(int, const void*, std::size_t)>("write")(file, bytes, count);
}

int fsync(int file) {
  if (isWatched(file) && goesWrong()) return -1;
  return real<int(int)>("fsync")(file);
}

int rename(const char* from, const char* to) noexcept {
  if (isWatched(to) && goesWrong()) return -1;
  return real<int(const char*, const char*)>("rename")(from, to);
}

int mkdir(const char* path, mode_t mode) noexcept {
  if (isWatched(path) && goesWrong()) return -1;
  return real<int(const char*, mode_t)>("mkdir")(path, mode);
}

}  // extern "C"
