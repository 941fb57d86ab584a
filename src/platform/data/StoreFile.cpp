#include "platform/data/StoreFile.h"

#include <algorithm>
#include <optional>
#include <string_view>

#include "platform/data/Md5.h"
#include "platform/data/ValueCodec.h"

namespace {

// A file: a head with the number of its entries, which tells a whole file from a cut one, and the entries:
// key length, key, value. Files of older games have no head. Each part is a block: its mark, the length of
// its body, the body's digest, the body.
constexpr std::string_view HeadMark = "\xA5VX#";
constexpr std::string_view EntryMark = "\xA5VX\n";
constexpr std::string_view AnyMark = "\xA5VX";
constexpr std::size_t DigestLength = 32;

void appendBlock(Bytes& file, std::string_view mark, const Bytes& body) {
  ByteWriter writer(file, ByteOrder::LittleEndian);
  writer.text(mark);
  writer.uint32(static_cast<std::uint32_t>(body.size()));
  writer.text(md5Hex(body));
  writer.bytes(body);
}

// The body of the block at the reader's place. When that is damaged, or another block, the reader has failed.
std::span<const std::uint8_t> readBlock(ByteReader& file, std::string_view mark) {
  if (file.text(mark.size()) != mark) file.fail();
  const std::uint32_t length = file.uint32();
  const std::string digest = file.text(DigestLength);
  const auto body = file.bytes(length);
  if (!file.failed() && md5Hex(body) != digest) file.fail();
  return file.failed() ? std::span<const std::uint8_t>() : body;
}

void readEntry(ByteReader& file, ValueMap& data) {
  ByteReader body(readBlock(file, EntryMark), ByteOrder::LittleEndian);
  const std::string key = body.text(body.uint32());
  auto value = readValue(body);
  if (file.failed() || !value) return file.fail();
  data[key] = std::move(*value);
}

std::span<const std::uint8_t> fromNextMark(std::span<const std::uint8_t> file) {
  const auto next = std::search(file.begin() + 1, file.end(), AnyMark.begin(), AnyMark.end(),
                                [](std::uint8_t a, char b) { return a == static_cast<std::uint8_t>(b); });
  return file.subspan(static_cast<std::size_t>(next - file.begin()));
}

}  // namespace

Bytes encodeStore(const ValueMap& data) {
  Bytes file, head;
  ByteWriter(head, ByteOrder::LittleEndian).uint32(static_cast<std::uint32_t>(data.size()));
  appendBlock(file, HeadMark, head);
  for (const auto& [key, value] : data) {
    Bytes body;
    ByteWriter writer(body, ByteOrder::LittleEndian);
    writer.uint32(static_cast<std::uint32_t>(key.size()));
    writer.text(key);
    appendValue(body, value);
    appendBlock(file, EntryMark, body);
  }
  return file;
}

DecodedStore decodeStore(std::span<const std::uint8_t> file) {
  DecodedStore store;
  store.damaged = file.empty();
  std::optional<std::uint32_t> entries;
  while (!file.empty()) {
    ByteReader reader(file, ByteOrder::LittleEndian);
    if (const auto head = readBlock(reader, HeadMark); !reader.failed()) {
      entries = ByteReader(head, ByteOrder::LittleEndian).uint32();
    } else {
      reader = ByteReader(file, ByteOrder::LittleEndian);
      readEntry(reader, store.data);
    }
    if (reader.failed()) store.damaged = true;
    file = reader.failed() ? fromNextMark(file) : reader.rest();
  }
  if (entries && *entries != store.data.size()) store.damaged = true;
  return store;
}
