#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/Callback.h"
#include "platform/display/Bitmap.h"

// Pictures by address, each loaded once. One that could not be loaded is not asked for again.
class BitmapDataCache {
 public:
  using PictureCallback = Callback<std::shared_ptr<Bitmap>>;
  using Convert = std::function<std::shared_ptr<Bitmap>(std::shared_ptr<Bitmap>)>;

  static BitmapDataCache& getInstance();

  // The picture, or none while it isn't there. The callback gets it, at once or when it has come; `convert`
  // is applied to what is kept, by the request that starts the loading.
  std::shared_ptr<Bitmap> acquire(const std::string& url, bool loadIfNotFound = true,
                                  const PictureCallback& callback = nullptr, Convert convert = nullptr);

 private:
  struct Entry {
    std::shared_ptr<Bitmap> picture;
    bool loading = true;
    std::vector<PictureCallback> waiting;
  };
  void loaded(const std::string& url, std::shared_ptr<Bitmap> picture);

  std::map<std::string, Entry> _entries;
};
