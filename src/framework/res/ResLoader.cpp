/*
 * Loads files over HTTP and keeps the results in a map for the whole run. getResource answers from
 * that map if it can, and otherwise makes a Request, which sets up a loader and waits for its
 * events. Success stores the result and hands it on; failure logs a message and hands on an empty
 * one.
 */
#include "framework/res/ResLoader.h"

#include <map>

#include "framework/Console.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/data/Http.h"

namespace {

struct State {
  std::string baseUrl;
  std::map<std::string, ResLoader::Resource> cache;
};

// Built on first use, so it is ready even for calls during static initialisation.
State& state() {
  static State state;
  return state;
}

HttpLoader::Form formOf(int kind) {
  switch (kind) {
    case ResLoader::VARS:
      return HttpLoader::Form::Fields;
    case ResLoader::BINARY:
      return HttpLoader::Form::Bytes;
    case ResLoader::TEXT:
      return HttpLoader::Form::Text;
    default:
      return HttpLoader::Form::Picture;
  }
}

// Empties the loader of its fields, bytes or text, so it can be called once for each transfer.
ResLoader::Resource takeResource(HttpLoader& loader) {
  switch (loader.form) {
    case HttpLoader::Form::Fields:
      return std::move(loader.fields);
    case HttpLoader::Form::Bytes:
      return std::move(loader.bytes);
    case HttpLoader::Form::Text:
      return std::move(loader.text);
    case HttpLoader::Form::Picture:
      break;
  }
  return loader.picture;
}

// One request, alive until its transfer has ended: the client holds the loader, and its listeners hold this.
class Request : public Object {
 public:
  Request(std::string url, int kind, const Callback<const ResLoader::Resource&>& onLoaded, bool cache)
      : _url(std::move(url)), _kind(kind), _onLoaded(onLoaded.weak()), _cache(cache) {}

  void setUp() override {
    const auto loader = Platform::the().http->createLoader();
    loader->form = formOf(_kind);
    // getResource drops its pointer to the request, so these strong listeners are what keeps it
    // alive.
    const EventDispatcher::Options strong{.strong = true};
    loader->addEventListener("complete", bind(&Request::onComplete), strong);
    loader->addEventListener("ioError", bind(&Request::onError), strong);
    loader->addEventListener("securityError", bind(&Request::onError), strong);
    loader->load({.url = _url});
  }

 private:
  void onComplete(Event& event) {
    const ResLoader::Resource resource = takeResource(static_cast<HttpLoader&>(*event.target));
    // Stored before the callback, so that a callback asking for the same address is answered at
    // once.
    if (_cache) ResLoader::cacheResource(_url, resource);
    _onLoaded(resource);
  }

  void onError(TextEvent& event) {
    Console::error("Error loading " + withoutQuery(_url) + ": " + event.text);
    // Nothing is cached here, so the next call for this address tries again.
    _onLoaded(ResLoader::Resource());
  }

  std::string _url;
  int _kind;
  Callback<const ResLoader::Resource&> _onLoaded;
  bool _cache;
};

}  // namespace

void ResLoader::init(const std::string& baseUrl) {
  state().baseUrl = baseUrl;
}

void ResLoader::getResource(const std::string& url, int kind, const Callback<const Resource&>& onLoaded,
                            bool cache) {
  const bool isAbsolute = url.find("://") != std::string::npos;
  // The full address is the cache key: with base "data/", "a.txt" is kept as "data/a.txt". Direct
  // users of the cache must pass that form.
  const std::string address = isAbsolute ? url : state().baseUrl + url;
  // The kind is not part of the key: what was loaded as TEXT comes back as a string even when
  // BITMAP is asked for.
  if (const Resource* cached = getCachedResource(address)) {
    const Resource resource = *cached;  // the callback may clear the cache
    return onLoaded(resource);
  }
  // Relies on the kinds being consecutive, with VARS first and BITMAP last.
  if (kind < VARS || kind > BITMAP) {
    Console::error("Couldn't load " + withoutQuery(address) + " because there was no loader for it");
    // Deferred so that the callback does not run inside this call; only remembered resources are
    // answered at once.
    Timer::once(0, [onLoaded = onLoaded.weak()] { onLoaded(Resource()); });
    return;
  }
  make<Request>(address, kind, onLoaded, cache);
}

void ResLoader::cacheResource(const std::string& url, Resource resource) {
  state().cache.insert_or_assign(url, std::move(resource));
}

// The pointer leads into the map: clearCache() invalidates it, and storing the same address again
// changes what it shows.
const ResLoader::Resource* ResLoader::getCachedResource(const std::string& url) {
  const auto found = state().cache.find(url);
  return found == state().cache.end() ? nullptr : &found->second;
}

void ResLoader::clearCache() {
  state().cache.clear();
}
