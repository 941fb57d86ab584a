#pragma once

#include <memory>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "platform/core/EventDispatcher.h"
#include "platform/data/Files.h"
#include "platform/data/FormEncoding.h"
#include "platform/display/Bitmap.h"

class Clock;

struct HttpRequest {
  enum class Method { Get, Post };
  using Fields = FormFields;  // sent form-encoded: as the body of a POST, in the address of a GET

  std::string url;  // file (of Files::url), https; http only to configured local test servers
  Method method = Method::Get;
  std::string contentType = {};
  std::variant<std::monostate, Bytes, std::string, Fields> body = {};
  bool followsRedirects = true;  // else a redirect completes the transfer, and the loader tells where to
};

// One transfer. Exactly one of "complete", "ioError" and "securityError" (TextEvents) comes, always later;
// after `close` none. The object lives until then without being held.
class HttpLoader : public EventDispatcher {
 public:
  enum class Form { Bytes, Text, Fields, Picture };
  Form form = Form::Bytes;

  virtual void load(const HttpRequest& request) = 0;  // closes a transfer that is still running
  virtual void close() = 0;

  // The answer in the wanted form, at "complete".
  Bytes bytes;
  std::string text;
  HttpRequest::Fields fields;
  std::shared_ptr<Bitmap> picture;
  std::string redirect;  // the address of a redirect that was not followed

  // At "ioError": something has answered, but with a failure, a cut text or nonsense.
  bool hasAnswered = false;
  int status = 0;  // then, if it was HTTP
};

class HttpClient {
 public:
  static constexpr std::size_t MaxBodyBytes = 64 << 20;  // a longer answer is an I/O error
  // So is a line that has fallen silent, or all but: whoever waits behind it goes on.
  static constexpr double PatienceMs = 30000;
  static constexpr std::size_t LeastBytes = 3000;  // in that time

  virtual ~HttpClient() = default;
  virtual std::shared_ptr<HttpLoader> createLoader() = 0;
  // Delivers what has arrived; the main loop calls it between frames.
  virtual void run() = 0;
};

// The address without its query, for logs: queries can carry tokens.
std::string withoutQuery(std::string_view url);

// plainHttpHosts: "host:port" of local test servers that may be reached without encryption.
std::shared_ptr<HttpClient> makeHttpClient(std::shared_ptr<Files> files, std::shared_ptr<BackgroundWork> work,
                                           std::shared_ptr<Clock> clock,
                                           std::vector<std::string> plainHttpHosts);
