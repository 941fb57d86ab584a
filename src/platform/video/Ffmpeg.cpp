#include "platform/video/Ffmpeg.h"

#include <dlfcn.h>

namespace ffmpeg {

// In the versions whose headers the game was built with. They stay loaded.
Calls::Address Calls::find(const char* name) {
  static void* const libraries[] = {
      dlopen("libavformat.so." AV_STRINGIFY(LIBAVFORMAT_VERSION_MAJOR), RTLD_LAZY),
      dlopen("libavcodec.so." AV_STRINGIFY(LIBAVCODEC_VERSION_MAJOR), RTLD_LAZY),
      dlopen("libavutil.so." AV_STRINGIFY(LIBAVUTIL_VERSION_MAJOR), RTLD_LAZY),
      dlopen("libswscale.so." AV_STRINGIFY(LIBSWSCALE_VERSION_MAJOR), RTLD_LAZY),
      dlopen("libswresample.so." AV_STRINGIFY(LIBSWRESAMPLE_VERSION_MAJOR), RTLD_LAZY)};
  for (void* const library : libraries) {
    if (void* const address = library ? dlsym(library, name) : nullptr) return {address};
  }
  _isWhole = false;
  return {nullptr};
}

const Calls& calls() {
  static const Calls found;
  return found;
}

}  // namespace ffmpeg
