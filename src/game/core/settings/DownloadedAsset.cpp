/*
 * Recognizes course packs by their file names and turns the record of a downloaded file into bytes
 * and back. encode() and decode() share their field names, so a key changed in one must change in
 * the other, and records already stored would lose that field.
 */
#include "game/core/settings/DownloadedAsset.h"

#include <algorithm>
#include <charconv>

#include "platform/data/ValueCodec.h"

namespace {

constexpr std::string_view CoursePackPrefix = "course_";

}  // namespace

bool DownloadedAsset::isCoursePack() const {
  return filename.starts_with(CoursePackPrefix) && filename.ends_with(".zip");
}

int DownloadedAsset::getCoursePackID() const {
  int id = 0;
  // For "course_12.zip" the parser sees "12.zi" and stops at the dot, giving 12. Without leading
  // digits, or with a number too large for an int, id stays 0; a negative one is raised to 0
  // below.
  if (isCoursePack()) std::from_chars(filename.data() + CoursePackPrefix.size(), &filename.back(), id);
  return std::max(0, id);
}

// The hash is not compared: a new hash alone does not make it another file.
bool DownloadedAsset::isSameFile(const DownloadedAsset& other) const {
  return filename == other.filename && version == other.version && sourceURL == other.sourceURL;
}

Bytes DownloadedAsset::encode() const {
  ValueMap fields;
  fields["source"] = source;
  fields["sourceURL"] = sourceURL;
  fields["filename"] = filename;
  fields["version"] = version;
  fields["hash"] = hash;
  fields["required"] = required;
  fields["files"] = files;
  Bytes bytes;
  appendValue(bytes, fields);
  return bytes;
}

std::shared_ptr<DownloadedAsset> DownloadedAsset::decode(const Bytes& bytes) {
  ByteReader reader(bytes);
  const auto value = readValue(reader);
  // Bytes that hold no map give no asset, so callers must expect null.
  if (!value || value->kind() != Value::Kind::Map) return nullptr;
  const ValueMap& fields = value->map();
  auto asset = std::make_shared<DownloadedAsset>();
  asset->source = fields["source"].integer(SOURCE_CDN);
  asset->sourceURL = fields["sourceURL"].text();
  asset->filename = fields["filename"].text();
  asset->version = fields["version"].text();
  asset->hash = fields["hash"].text();
  asset->required = fields["required"].boolean();
  asset->files = fields["files"].map();
  return asset;
}

std::string DownloadedAsset::toString() const {
  return "DownloadedAsset: " + filename + " " + version + " " + (required ? "true" : "false");
}
