/*
 * Writes and reads numbers, raw bytes and text in a chosen byte order. Numbers pass through
 * `integer` on both sides, floats as their bit patterns. The reader takes its data through
 * `bytes`, which checks the length and remembers a failure.
 */
#include "platform/data/ByteArray.h"

#include <bit>

void ByteWriter::integer(std::uint64_t value, int size) {
  for (int i = 0; i < size; ++i) {
    // 0x1234 in two bytes: little-endian shifts by 0, then 8, and writes 34 12; big-endian writes
    // 12 34.
    const int shift = 8 * (_order == ByteOrder::LittleEndian ? i : size - 1 - i);
    // The cast keeps the low 8 bits; what doesn't fit in `size` bytes is dropped.
    _target.push_back(static_cast<std::uint8_t>(value >> shift));
  }
}

void ByteWriter::float32(float value) {
  integer(std::bit_cast<std::uint32_t>(value), 4);
}
void ByteWriter::float64(double value) {
  integer(std::bit_cast<std::uint64_t>(value), 8);
}

void ByteWriter::bytes(std::span<const std::uint8_t> value) {
  _target.insert(_target.end(), value.begin(), value.end());
}

void ByteWriter::text(std::string_view utf8) {
  _target.insert(_target.end(), utf8.begin(), utf8.end());
}

std::span<const std::uint8_t> ByteReader::bytes(std::size_t count) {
  if (_failed || count > left()) {
    // The failure lasts: later reads come back empty too, even short ones, so one check after a
    // series is enough.
    _failed = true;
    return {};
  }
  _position += count;
  // A view into the source, not a copy: it is valid only as long as the source's data.
  return _source.subspan(_position - count, count);
}

std::uint64_t ByteReader::integer(int size) {
  std::uint64_t value = 0;
  int index = 0;
  // After a failed read there are no bytes to loop over, and the value is 0.
  for (const std::uint8_t byte : bytes(static_cast<std::size_t>(size))) {
    const int shift = 8 * (_order == ByteOrder::LittleEndian ? index : size - 1 - index);
    value |= static_cast<std::uint64_t>(byte) << shift;
    ++index;
  }
  return value;
}

float ByteReader::float32() {
  return std::bit_cast<float>(uint32());
}
double ByteReader::float64() {
  return std::bit_cast<double>(int64());
}
std::string ByteReader::text(std::size_t byteCount) {
  return toText(bytes(byteCount));
}

Bytes toBytes(std::string_view text) {
  return {text.begin(), text.end()};
}
std::string toText(std::span<const std::uint8_t> bytes) {
  return {bytes.begin(), bytes.end()};
}
