#pragma once

#include "platform/data/Value.h"

// A file that was fetched from a server, as the device store remembers it.
struct DownloadedAsset : StoredRecord {
  enum Source { SOURCE_CDN = 1, SOURCE_LEANPLUM = 2, SOURCE_WEB = 3 };

  int source = SOURCE_CDN;
  std::string sourceURL;  // of SOURCE_LEANPLUM: the file's name there
  std::string filename;   // under which it is stored
  std::string version;
  std::string hash;       // MD5 of the content; may be empty
  bool required = false;  // the game waits for this file at start
  ValueMap files;         // in the storage, with their sizes: those of a pack, or the file itself
  int wrongArrivals = 0;  // not stored: how often it came and could not be kept

  bool isCoursePack() const;                            // "course_12.zip"
  int getCoursePackID() const;                          // 0 for any other file
  bool isSameFile(const DownloadedAsset& other) const;  // by name, version and address

  std::string recordType() const override { return "tarvo.DownloadedAsset"; }
  Bytes encode() const override;
  static std::shared_ptr<DownloadedAsset> decode(const Bytes& bytes);
  std::string toString() const;  // for the log
};
