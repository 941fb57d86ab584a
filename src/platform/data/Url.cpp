/*
 * Parses web addresses with libcurl and gives back an origin or a resolved address. Both functions
 * read into a fresh ParsedUrl and ask for its parts after read() has accepted the address.
 */
#include "platform/data/Url.h"

#include <curl/curl.h>

#include <memory>

namespace {

class ParsedUrl {
 public:
  // A second address is taken relative to the first.
  bool read(const std::string& url) {
    // c_str() would end at the NUL, and the rest of the address would go unseen.
    if (url.find('\0') != url.npos) return false;
    if (curl_url_set(_handle.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK) return false;
    const std::string scheme = part(CURLUPART_SCHEME);
    return scheme == "http" || scheme == "https";
  }

  std::string part(CURLUPart which, unsigned flags = 0) const {
    char* text = nullptr;
    curl_url_get(_handle.get(), which, &text, flags);
    const std::unique_ptr<char, decltype(&curl_free)> owned(text, &curl_free);
    return text ? text : "";
  }

 private:
  std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> _handle{curl_url(), &curl_url_cleanup};
};

}  // namespace

std::string originOf(const std::string& url) {
  ParsedUrl parsed;
  if (!parsed.read(url)) return {};
  // The default port is written out, so an https address with and without ":443" has one origin.
  return parsed.part(CURLUPART_SCHEME) + "://" + parsed.part(CURLUPART_HOST) + ":" +
         parsed.part(CURLUPART_PORT, CURLU_DEFAULT_PORT);
}

std::string resolveUrl(const std::string& base, const std::string& link) {
  ParsedUrl parsed;
  return parsed.read(base) && (link.empty() || parsed.read(link)) ? parsed.part(CURLUPART_URL) : "";
}
