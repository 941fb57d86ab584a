/*
 * Opens a ZIP archive in memory through libzip and unpacks single entries within size limits.
 * open() gives a reader only once libzip has accepted the archive; the other methods work on its
 * handle. All calls of read() draw on one total, so an entry read twice counts twice.
 */
#include "platform/data/Zip.h"

#include <sys/stat.h>
#include <zip.h>

#include <algorithm>

std::unique_ptr<ZipReader> ZipReader::open(Bytes archive) {
  if (archive.empty()) return nullptr;  // to libzip, an archive without entries
  std::unique_ptr<ZipReader> reader(new ZipReader);
  // Must come before the source is made: libzip keeps a pointer to these bytes and does not copy
  // them.
  reader->_archive = std::move(archive);
  constexpr int FreeByUs = 0;
  zip_source_t* source =
      zip_source_buffer_create(reader->_archive.data(), reader->_archive.size(), FreeByUs, nullptr);
  if (!source) return nullptr;
  zip_t* zip = zip_open_from_source(source, ZIP_RDONLY, nullptr);
  if (!zip) {
    // A failed open leaves the source with the caller; a successful one takes it over.
    zip_source_free(source);
    return nullptr;
  }
  // From here the destructor closes the archive, also on the early return below.
  reader->_zip = zip;
  const zip_int64_t count = zip_get_num_entries(zip, 0);
  if (count > MaxEntries) return nullptr;
  reader->_count = static_cast<int>(count);
  return reader;
}

ZipReader::~ZipReader() {
  if (_zip) zip_discard(static_cast<zip_t*>(_zip));
}

std::string ZipReader::name(int index) const {
  const char* name =
      zip_get_name(static_cast<zip_t*>(_zip), static_cast<zip_uint64_t>(index), ZIP_FL_ENC_GUESS);
  return name ? name : "";
}

bool ZipReader::isLink(int index) const {
  constexpr int UnixModeShift = 16;
  zip_uint8_t system = 0;
  zip_uint32_t attributes = 0;
  zip_file_get_external_attributes(static_cast<zip_t*>(_zip), static_cast<zip_uint64_t>(index), 0, &system,
                                   &attributes);
  // Unix systems keep the file mode in the upper 16 bits: 0xA1FF0000 gives 0xA1FF, a link. If the
  // call fails, both zeros stay and the answer is no.
  return system == ZIP_OPSYS_UNIX && S_ISLNK(attributes >> UnixModeShift);
}

std::optional<Bytes> ZipReader::read(int index) {
  zip_file_t* file = zip_fopen_index(static_cast<zip_t*>(_zip), static_cast<zip_uint64_t>(index), 0);
  if (!file) return std::nullopt;

  // The listed size may lie: what really comes out is counted.
  Bytes content;
  constexpr std::size_t StepBytes = 256 << 10;
  // Cannot wrap below zero, as each read adds at most its own limit to the total.
  const std::size_t limit = std::min(MaxEntryBytes, MaxTotalBytes - _totalBytes);
  zip_int64_t count = 0;
  do {
    const std::size_t before = content.size();
    content.resize(before + StepBytes);
    count = zip_fread(file, content.data() + before, StepBytes);
    content.resize(before + static_cast<std::size_t>(std::max<zip_int64_t>(count, 0)));
  } while (count > 0 && content.size() <= limit);
  const bool closedWell = zip_fclose(file) == 0;
  _totalBytes += std::min(content.size(), limit);
  // A count above 0 means that the limit was passed, one below 0 that reading failed.
  if (count != 0 || !closedWell) return std::nullopt;
  return content;
}
