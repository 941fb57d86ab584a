#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/core/settings/DownloadedAsset.h"
#include "platform/core/Callback.h"

// The files that came from a server, each with its record in the device's store. A file and its record are
// replaced only by a whole, checked, newer one. Digests and archives are worked on beside the game.
// DownloadQueue decides when what is fetched.
class Downloads {
 public:
  using Asset = std::shared_ptr<DownloadedAsset>;

  Downloads() = delete;

  static void init();  // when the stores are open
  static std::vector<Asset> records();
  // It isn't stored in that version, from there, with all its files.
  static bool shouldDownload(const DownloadedAsset& asset);

  // Fetches and stores it. Texts, hole settings and courses take effect at once. `done` is called in any
  // case. It is settled when it is stored, or when the server hasn't got it, or not as it should be; else it
  // may still come.
  static void load(const Asset& asset, const Callback<bool>& done);
  // How the files of the campaign service are fetched: their content, or none. Set by the application.
  static inline std::function<void(const std::string& name, const Callback<const Bytes*>& done)>
      loadCampaignFile;

  // A stored file that still matches its digest, or none; one that doesn't is forgotten.
  static void getData(const std::string& name, const Callback<const Bytes*>& done);
  // Record and stored copy; the store is written with its next save.
  static void deleteAsset(const std::string& name);
  static void deleteAssets(const Value& names);

  // Archives that are stored whole are unpacked, one after the other, and then removed.
  static void unzipDownloadedFiles(const Callback<>& done, bool coursePacksOnly = false);
  static void buildDownloadedCourses();
};
