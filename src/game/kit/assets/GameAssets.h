#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/core/Callback.h"
#include "platform/data/Value.h"
#include "platform/display/Bitmap.h"

class SoundSource;

// Every file that the game reads at run time. One rule finds it: the copy in the game's own storage first,
// the one in the package second. So whatever is downloaded replaces the packaged file of the same name.
//
//   GameAssets::getTextAsset("hole_layouts.json", [](const std::string* text) { if (text) ... });
//
// What a callback gets is none when there is nothing to give, and good for the length of the call.
class GameAssets {
 public:
  GameAssets() = delete;

  static bool fileExists(const std::string& name);
  static bool isCached(const std::string& name) { return fileExists(name); }
  // The address for loaders. Without a file: that of the storage copy.
  static std::string assetFilenameToURL(const std::string& name);

  // Answer at once when there is no such file, later otherwise.
  static void getTextAsset(const std::string& name, const Callback<const std::string*>& callback);
  static void getBinaryAsset(const std::string& name, const Callback<const Bytes*>& callback);
  static void getBitmapAsset(const std::string& name, const Callback<std::shared_ptr<Bitmap>>& callback);
  // At once, with a sound that is still being loaded. A missing file is a silent sound.
  static void getSoundAsset(const std::string& name, const Callback<std::shared_ptr<SoundSource>>& callback);

  // Writes the storage copy. onComplete is told once whether that was done, in time.
  static void cacheAsset(const std::string& name, Bytes data, const Callback<bool>& onComplete = nullptr);
  static void cacheAsset(const std::string& name, const std::string& text,
                         const Callback<bool>& onComplete = nullptr);
  static void cacheAsset(const std::string& name, const Bitmap& picture,
                         const Callback<bool>& onComplete = nullptr);
  // The packaged copy stays.
  static void deleteCachedAsset(const std::string& name);

  static Bytes encodeImage(const Bitmap& picture) { return encodePng(picture); }
  static void decodeImage(Bytes bytes, const Callback<std::shared_ptr<Bitmap>>& callback);

  // A picture of the asset server, stored for the next time. The callback is called once, with none after the
  // time-out (real time; 0: no limit). Without a callback the picture is only stored.
  static void loadImage(const std::string& name, const Callback<std::shared_ptr<Bitmap>>& callback = nullptr,
                        double timeoutSeconds = 5);
};
