#include "game/core/settings/DownloadedAsset.h"

#include "platform/data/ValueCodec.h"

Bytes DownloadedAsset::encode() const {
  ValueMap fields;
  fields["source"] = source;
  fields["sourceURL"] = sourceURL;
  fields["filename"] = filename;
  fields["version"] = version;
  fields["hash"] = hash;
  fields["required"] = required;
  Bytes bytes;
  appendValue(bytes, fields);
  return bytes;
}

std::shared_ptr<DownloadedAsset> DownloadedAsset::decode(const Bytes& bytes) {
  ByteReader reader(bytes);
  const auto value = readValue(reader);
  if (!value || value->kind() != Value::Kind::Map) return nullptr;
  const ValueMap& fields = value->map();
  auto asset = std::make_shared<DownloadedAsset>();
  asset->source = fields["source"].integer(SOURCE_CDN);
  asset->sourceURL = fields["sourceURL"].text();
  asset->filename = fields["filename"].text();
  asset->version = fields["version"].text();
  asset->hash = fields["hash"].text();
  asset->required = fields["required"].boolean();
  return asset;
}

std::string DownloadedAsset::toString() const {
  return "DownloadedAsset: " + filename + " " + version + " " + (required ? "true" : "false");
}
