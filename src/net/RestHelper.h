#pragma once

#include <memory>
#include <string>

#include "net/NetError.h"
#include "platform/core/Callback.h"
#include "platform/data/Http.h"

// Plain HTTP calls with a time limit, in real time. The callback is called exactly once, later, with the
// answer's body or with an error; its object is held weakly.
//
//   RestHelper::get(url, [](const Bytes* body, const NetError* error) { ... });
class RestHelper {
 public:
  RestHelper() = delete;

  using Done = Callback<Bytes*, const NetError*>;  // the body may be moved away
  static constexpr double DefaultTimeoutMs = 6000;
  static constexpr double NoTimeout = 0;

  static void get(const std::string& url, const Done& done = nullptr, double timeoutMs = DefaultTimeoutMs);
  // `data` is a text, or fields that are sent form-encoded.
  static void post(const std::string& url, decltype(HttpRequest::body) data, const Done& done = nullptr,
                   double timeoutMs = DefaultTimeoutMs);
  // Gives a way to end the wait early, as if its time had run out.
  static Callback<> send(const HttpRequest& request, const Done& done, double timeoutMs);

  // Whether the network answers: anything but an empty body from that address.
  static void checkOnline(const std::string& url, const Callback<bool>& onAnswer);
};
