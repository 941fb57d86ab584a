#pragma once

#include <memory>
#include <optional>
#include <string>

#include "platform/data/Files.h"

// Reads a ZIP archive that is held in memory, entries in any order. Archives come from outside: an entry that
// is broken, encrypted or too large gives none, the others stay readable.
class ZipReader {
 public:
  static constexpr int MaxEntries = 10000;
  static constexpr std::size_t MaxEntryBytes = 64 << 20;
  static constexpr std::size_t MaxTotalBytes = 256 << 20;  // of all entries read, together

  static std::unique_ptr<ZipReader> open(Bytes archive);  // none for anything but an archive
  ~ZipReader();

  int count() const { return _count; }
  std::string name(int index) const;
  bool isLink(int index) const;          // its content names another file
  std::optional<Bytes> read(int index);  // empty for a folder

 private:
  ZipReader() = default;

  Bytes _archive;  // libzip reads from it
  void* _zip = nullptr;
  int _count = 0;
  std::size_t _totalBytes = 0;
};
