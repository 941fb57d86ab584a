#include "platform/data/Files.h"

#include <unistd.h>

#include <algorithm>
#include <cctype>
#include <filesystem>

#include "platform/core/BackgroundWork.h"
#include "platform/core/DebugOutput.h"
#include "platform/data/FormEncoding.h"
#include "platform/data/ReplaceFile.h"

namespace fs = std::filesystem;

namespace {

constexpr std::string_view StorageUrl = "file://storage/";
constexpr std::string_view PackageUrl = "file://package/";

// Empty when the links cannot be followed.
fs::path withLinksFollowed(const fs::path& path) {
  std::error_code error;
  const fs::path whole = fs::absolute(path, error);
  // Resolves the part of the path that exists and keeps the rest as it is, so files still to be
  // created get a path too.
  return error ? fs::path() : fs::weakly_canonical(whole, error);
}

// Most names hold no link: that is found out sooner than where a whole path leads.
bool holdsLink(fs::path folder, std::string_view name) {
  std::error_code ignored;
  for (const fs::path& part : fs::path(name)) {
    folder /= part;
    // Looks at the entry itself and not at its target. For "a/b" this tests "a", then "a/b";
    // missing parts count as no link.
    if (fs::is_symlink(fs::symlink_status(folder, ignored))) return true;
  }
  return false;
}

class FolderFiles : public Files {
 public:
  FolderFiles(const std::string& storageFolder, const std::string& packageFolder,
              std::shared_ptr<BackgroundWork> work)
      : _storage(withLinksFollowed(storageFolder)),
        _package(withLinksFollowed(packageFolder)),
        _scratch((_storage / ScratchFolderName).string()),
        _work(std::move(work)) {
    std::error_code ignored;
    fs::create_directories(_storage, ignored);
    // Removes what an earlier run may have left, before this object writes anything there.
    clearScratch(_scratch);
  }

  std::optional<std::size_t> size(Root root, std::string_view name) const override {
    const std::string path = nativePath(root, name);
    std::error_code error;
    const auto size = fs::file_size(path, error);
    // The size of a file can be had without the right to read it, hence the second question.
    // Missing files, folders and refused names already fail at the first.
    if (error || ::access(path.c_str(), R_OK) != 0) return std::nullopt;
    return size;
  }

  // Links are followed here, for names of every use: what they lead to must lie in the root as well.
  std::string nativePath(Root root, std::string_view name) const override {
    if (!isSafeFileName(name)) return {};
    const fs::path& folder = root == Root::Storage ? _storage : _package;
    if (folder.empty()) return {};
    if (!name.empty() && !holdsLink(folder, name)) return (folder / name).string();
    const fs::path path = withLinksFollowed(folder / name);
    // Compares whole parts, not letters: "/data/store2/x" begins with the text "/data/store" but
    // differs from it in the second folder name.
    const auto [inFolder, inPath] = std::mismatch(folder.begin(), folder.end(), path.begin(), path.end());
    // The root itself doesn't count as inside; something has to follow it.
    const bool inside = inFolder == folder.end() && inPath != path.end();
    return inside ? path.string() : std::string();
  }

  std::optional<Bytes> read(Root root, std::string_view name) const override {
    const std::string path = nativePath(root, name);
    return path.empty() ? std::nullopt : readWholeFile(path, MaxReadBytes);
  }

  void write(std::string_view name, Bytes bytes, Callback<bool> done) override {
    // Starts as a failure. For a refused name the job does nothing, and this value makes the
    // answer false.
    const auto problem = std::make_shared<std::error_code>(std::make_error_code(std::errc::invalid_argument));
    const std::string path = nativePath(Root::Storage, name);
    const auto job = [path, problem, scratch = _scratch, bytes = std::move(bytes)] {
      if (!path.empty()) *problem = replaceFile(path, bytes, scratch);
    };
    const auto answer = [problem, name = std::string(name), done = done.weak()] {
      if (*problem) debugOutput("Cannot write " + name + ": " + problem->message());
      done(!*problem);
    };
    _work->post(job, answer, "file " + path);
  }

  void remove(std::string_view name) override {
    const std::string path = nativePath(Root::Storage, name);
    if (path.empty()) return;
    const auto job = [path] {
      std::error_code ignored;
      // `fs::remove` would delete an empty folder too, so anything but a regular file is left
      // alone.
      if (fs::is_regular_file(path, ignored)) fs::remove(path, ignored);
    };
    _work->post(job, {}, "file " + path);
  }

  double freeSpaceBytes() const override {
    std::error_code error;
    const auto space = fs::space(_storage, error);
    // An unknown amount is reported as a full disk.
    return error ? 0 : static_cast<double>(space.available);
  }

 private:
  fs::path _storage;
  fs::path _package;
  std::string _scratch;
  std::shared_ptr<BackgroundWork> _work;
};

}  // namespace

bool isSafeFileName(std::string_view name) {
  if (name.empty() || name.front() == '/' || name.back() == '/') return false;
  if (name.find('\\') != name.npos || name.find('\0') != name.npos) return false;
  const bool driveLetter =
      name.size() > 1 && name[1] == ':' && std::isalpha(static_cast<unsigned char>(name[0]));
  if (driveLetter) return false;
  const fs::path path(name);
  // Only a whole part counts: "a/../b" is refused, "a..b" is not.
  return std::find(path.begin(), path.end(), "..") == path.end();
}

std::string Files::url(Root root, std::string_view name) const {
  return std::string(root == Root::Storage ? StorageUrl : PackageUrl) + percentEncode(name, "/");
}

std::optional<std::pair<Files::Root, std::string>> parseFileUrl(std::string_view url) {
  const bool storage = url.starts_with(StorageUrl);
  if (!storage && !url.starts_with(PackageUrl)) return std::nullopt;
  url = url.substr(0, url.find('?'));  // loaders add versions to any address
  const std::string name = percentDecode(url.substr(storage ? StorageUrl.size() : PackageUrl.size()));
  return std::pair(storage ? Files::Root::Storage : Files::Root::Package, name);
}

std::optional<Bytes> Files::readUrl(std::string_view url) const {
  const auto address = parseFileUrl(url);
  return address ? read(address->first, address->second) : std::nullopt;
}

std::shared_ptr<Files> makeFiles(std::string storageFolder, std::string packageFolder,
                                 std::shared_ptr<BackgroundWork> work) {
  return std::make_shared<FolderFiles>(storageFolder, packageFolder, std::move(work));
}
