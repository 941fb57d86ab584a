#pragma once

#include <memory>
#include <string>
#include <variant>

#include "platform/core/Callback.h"
#include "platform/data/Files.h"
#include "platform/data/FormEncoding.h"
#include "platform/display/Bitmap.h"

// Fetches one file by its address and remembers it for the run, by that address:
//
//   ResLoader::getResource(url, ResLoader::BITMAP, [](const ResLoader::Resource& resource) {
//     if (const auto picture = std::get_if<std::shared_ptr<Bitmap>>(&resource)) ...
//   });
//
// The callback comes exactly once: at once for what is remembered, else later. It gets std::monostate when
// there is nothing to give; such an outcome is never remembered.
class ResLoader {
 public:
  enum Kind { VARS = 1, BINARY, TEXT, BITMAP };
  using Resource = std::variant<std::monostate, FormFields, Bytes, std::string, std::shared_ptr<Bitmap>>;

  ResLoader() = delete;

  static void init(const std::string& baseUrl);  // put before addresses that are not absolute
  static void getResource(const std::string& url, int kind, const Callback<const Resource&>& onLoaded,
                          bool cache = true);

  static void cacheResource(const std::string& url, Resource resource);
  static const Resource* getCachedResource(const std::string& url);  // or none
  static void clearCache();
};
