/*
 * Checks all entry names first, then reads the entries one by one into a FileSet and commits it at
 * the end. Each failure returns before a successful commit, with the problem as text and no files
 * listed.
 */
#include "game/kit/assets/Unpack.h"

#include "platform/data/ByteArray.h"
#include "platform/data/FileSet.h"
#include "platform/data/Json.h"
#include "platform/data/Zip.h"

namespace {

constexpr std::string_view OurTextures = "_etc1.atf";

// A folder's closing slash is removed so that its name is judged like a file's. Links are refused,
// since they can point elsewhere.
bool staysInStorage(const ZipReader& zip, int entry) {
  std::string name = zip.name(entry);
  if (name.ends_with('/')) name.pop_back();
  return isSafeFileName(name) && !zip.isLink(entry);
}

// Empty: the entry is not for this device.
std::string storedNameOf(std::string name) {
  // "wood_etc1.atf" is stored as "wood.atf"; "wood_pvr.atf" and folders are skipped.
  if (name.ends_with('/') || name.ends_with("_pvr.atf") || name.ends_with("_dxt.atf")) return {};
  if (name.ends_with(OurTextures)) name.replace(name.size() - OurTextures.size(), name.npos, ".atf");
  return name;
}

bool isJsonObject(const Bytes& content) {
  const auto json = parseJson(toText(content));
  return json && json->is_object();
}

}  // namespace

Unpacked unpack(Bytes archive, const Files& files) {
  const auto zip = ZipReader::open(std::move(archive));
  if (!zip) return {"no ZIP archive"};
  for (int entry = 0; entry < zip->count(); ++entry) {
    if (!staysInStorage(*zip, entry)) return {"an entry leads out of the storage"};
  }

  FileSet set(files);
  Unpacked unpacked;
  // Backwards, so that of several course descriptions the first in the archive is the one named in
  // the result.
  for (int entry = zip->count() - 1; entry >= 0; --entry) {
    const std::string name = storedNameOf(zip->name(entry));
    if (name.empty()) continue;
    const auto content = zip->read(entry);
    if (!content) return {"an entry is broken or too large"};
    // Empty files are neither stored nor listed.
    if (content->empty()) continue;
    if (name.starts_with("course") && name.ends_with(".json")) {
      if (!isJsonObject(*content)) return {"the description of its course is no JSON"};
      unpacked.description = name;
    }
    if (const std::error_code error = set.add(name, *content)) return {error.message()};
    unpacked.files[name] = content->size();
  }
  if (const std::error_code error = set.commit()) return {error.message()};
  return unpacked;
}
