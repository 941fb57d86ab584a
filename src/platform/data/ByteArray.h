#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "platform/data/Files.h"

enum class ByteOrder { BigEndian, LittleEndian };

// Appends numbers and texts to bytes.
class ByteWriter {
 public:
  explicit ByteWriter(Bytes& target, ByteOrder order = ByteOrder::BigEndian)
      : _target(target), _order(order) {}

  void uint8(std::uint8_t value) { _target.push_back(value); }
  void uint16(std::uint16_t value) { integer(value, 2); }
  void uint32(std::uint32_t value) { integer(value, 4); }
  void int32(std::int32_t value) { integer(static_cast<std::uint32_t>(value), 4); }
  void int64(std::int64_t value) { integer(static_cast<std::uint64_t>(value), 8); }
  void float32(float value);
  void float64(double value);
  void bytes(std::span<const std::uint8_t> value);
  void text(std::string_view utf8);  // the bytes alone, without a length

 private:
  void integer(std::uint64_t value, int size);

  Bytes& _target;
  ByteOrder _order;
};

// Reads them back. Bytes come from outside: a read past the end gives 0 or nothing, moves nowhere and makes
// `failed` true for good, so a caller can read a whole record and ask once.
class ByteReader {
 public:
  explicit ByteReader(std::span<const std::uint8_t> source, ByteOrder order = ByteOrder::BigEndian)
      : _source(source), _order(order) {}

  std::uint8_t uint8() { return static_cast<std::uint8_t>(integer(1)); }
  std::uint16_t uint16() { return static_cast<std::uint16_t>(integer(2)); }
  std::uint32_t uint32() { return static_cast<std::uint32_t>(integer(4)); }
  std::int32_t int32() { return static_cast<std::int32_t>(uint32()); }
  std::int64_t int64() { return static_cast<std::int64_t>(integer(8)); }
  float float32();
  double float64();
  std::span<const std::uint8_t> bytes(std::size_t count);  // a view into the source
  std::string text(std::size_t byteCount);

  std::size_t position() const { return _position; }
  std::size_t left() const { return _source.size() - _position; }
  std::span<const std::uint8_t> rest() const { return _source.subspan(_position); }
  bool failed() const { return _failed; }
  void fail() { _failed = true; }  // for callers that find nonsense

 private:
  std::uint64_t integer(int size);

  std::span<const std::uint8_t> _source;
  ByteOrder _order;
  std::size_t _position = 0;
  bool _failed = false;
};

// Text and bytes of the same content.
Bytes toBytes(std::string_view text);
std::string toText(std::span<const std::uint8_t> bytes);
