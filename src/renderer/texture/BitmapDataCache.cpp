/*
 * Keeps one entry for each address, made when loading starts; later requests join its waiting list
 * or get the finished picture.
 */
#include "renderer/texture/BitmapDataCache.h"

#include <utility>

#include "renderer/texture/loadFile.h"

BitmapDataCache& BitmapDataCache::getInstance() {
  static BitmapDataCache cache;
  return cache;
}

std::shared_ptr<Bitmap> BitmapDataCache::acquire(const std::string& url, bool loadIfNotFound,
                                                 const PictureCallback& callback, Convert convert) {
  const auto known = _entries.find(url);
  if (known != _entries.end() && !known->second.loading) {
    const auto picture = known->second.picture;
    callback(picture);
    return picture;
  }
  if (!loadIfNotFound) return nullptr;
  if (callback) _entries[url].waiting.push_back(callback);
  // Still tells whether an entry existed before the line above, since inserting into a map leaves
  // its iterators valid.
  if (known != _entries.end()) return nullptr;

  _entries.try_emplace(url);
  loadFile(url, HttpLoader::Form::Picture, [this, url, convert](HttpLoader& loader) {
    loaded(url, loader.picture && convert ? convert(loader.picture) : loader.picture);
  });
  return nullptr;
}

void BitmapDataCache::loaded(const std::string& url, std::shared_ptr<Bitmap> picture) {
  Entry& entry = _entries[url];
  entry.picture = picture;
  // Set before the callbacks run, so one that asks again is answered at once.
  entry.loading = false;
  for (const auto& callback : std::exchange(entry.waiting, {})) callback(picture);
}
