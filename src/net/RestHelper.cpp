/*
 * Runs single HTTP calls and reports the outcome of each one once. Every call gets its own
 * TimeoutLoader, which listens to an HttpLoader and, if a limit is given, to a timer. Whichever
 * ends first goes through `end`, which stops the timer and uses up the callback. `get`, `post` and
 * `checkOnline` all come down to `send`.
 */
#include "net/RestHelper.h"

#include <utility>

#include "framework/Console.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"

namespace {

constexpr double OnlineCheckTimeoutMs = 9000;

// One call. Its loader keeps it alive until it has ended.
class TimeoutLoader : public Object {
 public:
  explicit TimeoutLoader(const RestHelper::Done& done) : _done(done.weak()) {}

  void start(const HttpRequest& request, double timeoutMs) {
    _address = withoutQuery(request.url);
    const auto loader = Platform::the().http->createLoader();
    _loader = loader;
    // This strong binding keeps the object alive while the loader runs, since `send` drops its own
    // pointer on return.
    loader->addEventListener("complete", bind(&TimeoutLoader::onComplete), {.strong = true});
    loader->addEventListener(NetError::Io, bind(&TimeoutLoader::onError));
    loader->addEventListener(NetError::Security, bind(&TimeoutLoader::onError));
    if (timeoutMs > 0) _timer = Timer::once(timeoutMs, wayToGiveUp());
    loader->load(request);
  }

  Callback<> wayToGiveUp() { return Callback<>(bind(&TimeoutLoader::onTimeout)).weak(); }

 private:
  void onComplete() { end(&_loader.lock()->bytes, nullptr); }

  void onError(TextEvent& event) {
    const char* what = event.type == NetError::Io ? "IOError" : "Security error";
    Console::warning(std::string(what) + " waiting for " + _address + ": " + event.text);
    const auto loader = _loader.lock();
    // A loader that failed after an answer had come counts as unreadable and passes its status on.
    // Without an answer the event's own kind stays and the status is 0.
    const bool hasAnswered = loader && loader->hasAnswered;
    const NetError error{hasAnswered ? NetError::Unreadable : event.type, event.text,
                         hasAnswered ? loader->status : 0};
    end(nullptr, &error);
  }

  void onTimeout() {
    Console::warning("Timeout waiting for " + _address);
    if (const auto loader = _loader.lock()) loader->close();
    const NetError error{NetError::Io, "Timeout waiting for server response"};
    end(nullptr, &error);
  }

  void end(Bytes* body, const NetError* error) {
    if (_timer) _timer->stop();
    // The callback is taken out before it runs, so a late event or a second giving up finds an
    // empty one.
    std::exchange(_done, nullptr)(body, error);
  }

  RestHelper::Done _done;
  std::string _address;  // for the log: a query can hold keys
  std::weak_ptr<HttpLoader> _loader;
  std::shared_ptr<Timer> _timer;
};

}  // namespace

void RestHelper::get(const std::string& url, const Done& done, double timeoutMs) {
  send({.url = url}, done, timeoutMs);
}

void RestHelper::post(const std::string& url, decltype(HttpRequest::body) data, const Done& done,
                      double timeoutMs) {
  send({.url = url, .method = HttpRequest::Method::Post, .body = std::move(data)}, done, timeoutMs);
}

Callback<> RestHelper::send(const HttpRequest& request, const Done& done, double timeoutMs) {
  const auto call = make<TimeoutLoader>(done);
  // Without a callback nobody waits, so no timer is started.
  call->start(request, done ? timeoutMs : NoTimeout);
  return call->wayToGiveUp();
}

void RestHelper::checkOnline(const std::string& url, const Callback<bool>& onAnswer) {
  // The time makes the address differ from earlier checks, so that a cached answer doesn't pass
  // for a network: at 5000 ms the query is `?t=5000`.
  const auto now = static_cast<std::int64_t>(Platform::the().clock->wallClockMs());
  get(
      url + "?t=" + std::to_string(now),
      [onAnswer = onAnswer.weak()](const Bytes* body, const NetError*) { onAnswer(body && !body->empty()); },
      OnlineCheckTimeoutMs);
}
