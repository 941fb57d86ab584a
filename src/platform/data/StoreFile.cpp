#include "platform/data/StoreFile.h"

#include <algorithm>
#include <string_view>

#include "platform/data/Md5.h"
#include "platform/data/ValueCodec.h"

namespace {

// An entry: this mark, length of the body, digest of the body; the body: key length, key, value.
constexpr std::string_view EntryMark = "\xA5VX\n";
constexpr std::size_t DigestLength = 32;

// The entry at the reader's place. When it is damaged the reader has failed.
void readEntry(ByteReader& file, ValueMap& data) {
  if (file.text(EntryMark.size()) != EntryMark) return file.fail();
  const std::uint32_t length = file.uint32();
  const std::string digest = file.text(DigestLength);
  const auto body = file.bytes(length);
  if (file.failed() || md5Hex(body) != digest) return file.fail();

  ByteReader reader(body, ByteOrder::LittleEndian);
  const std::string key = reader.text(reader.uint32());
  auto value = readValue(reader);
  if (!value) return file.fail();
  data[key] = std::move(*value);
}

}  // namespace

Bytes encodeStore(const ValueMap& data) {
  Bytes file;
  for (const auto& entry : data) {
    Bytes body;
    ByteWriter bodyWriter(body, ByteOrder::LittleEndian);
    bodyWriter.uint32(static_cast<std::uint32_t>(entry.key.size()));
    bodyWriter.text(entry.key);
    appendValue(body, entry.value);

    ByteWriter writer(file, ByteOrder::LittleEndian);
    writer.text(EntryMark);
    writer.uint32(static_cast<std::uint32_t>(body.size()));
    writer.text(md5Hex(body));
    writer.bytes(body);
  }
  return file;
}

DecodedStore decodeStore(std::span<const std::uint8_t> file) {
  DecodedStore store;
  while (!file.empty()) {
    ByteReader reader(file, ByteOrder::LittleEndian);
    readEntry(reader, store.data);
    if (!reader.failed()) {
      file = file.subspan(reader.position());
      continue;
    }
    store.damaged = true;
    const auto next = std::search(file.begin() + 1, file.end(), EntryMark.begin(), EntryMark.end(),
                                  [](std::uint8_t a, char b) { return a == static_cast<std::uint8_t>(b); });
    file = file.subspan(static_cast<std::size_t>(next - file.begin()));
  }
  return store;
}
