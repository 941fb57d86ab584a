/*
 * Finds a file by name in storage or package, turns that into an address and reads it through the
 * same HTTP loader that talks to the asset server. Writes go to storage through a Write, which
 * also keeps the time limit. loadImage() joins both ways: a name that is found is read, any other
 * goes to a PictureFetch, which downloads, decodes, stores and answers. Write and PictureFetch
 * have no owner here; the closures that wait for their results hold them.
 */
#include "game/kit/assets/GameAssets.h"

#include <utility>

#include "framework/Console.h"
#include "game/core/settings/AppSettings.h"
#include "platform/core/BackgroundWork.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/data/ByteArray.h"
#include "platform/data/Http.h"
#include "platform/sound/Sound.h"

namespace {

// Counts only for the one who waits. The write itself isn't cancelled when the time is up.
constexpr double WriteTimeoutMs = 10000;

Files& files() {
  return *Platform::the().files;
}

// Calls back once, later: with the loader, or with none after a failure, which is logged.
void fetch(const std::string& url, HttpLoader::Form form, const Callback<HttpLoader*>& ended) {
  const auto loader = Platform::the().http->createLoader();
  loader->addEventListener(
      "complete", Listener([ended](Event& event) { ended(static_cast<HttpLoader*>(event.target)); }));
  const Listener failed([ended, url](Event& event) {
    Console::error("Error loading " + withoutQuery(url) + ": " + static_cast<TextEvent&>(event).text);
    ended(nullptr);
  });
  loader->addEventListener("ioError", failed);
  loader->addEventListener("securityError", failed);
  // Decides which field of the loader the caller may read in `ended`: text, bytes or picture.
  loader->form = form;
  HttpRequest request;
  request.url = url;
  loader->load(request);
}

// A file that is being written. Whoever waits for it goes on when it is there, has failed, or takes too long.
class Write : public Object {
 public:
  Write(std::string name, Callback<bool> onComplete)
      : _name(std::move(name)), _onComplete(std::move(onComplete)) {}

  void start(Bytes data) {
    // Set before the write begins, so that ended() finds the timer to stop even if the answer
    // comes at once.
    _timeout = Timer::once(WriteTimeoutMs, bind(&Write::timedOut));
    files().write(_name, std::move(data), [write = self(this)](bool done) { write->ended(done); });
  }

 private:
  // Can run twice: a write that needs 12 s is reported as failed after 10 s, and is still logged
  // and kept out of the backup when it succeeds 2 s later.
  void ended(bool done) {
    if (_timeout) std::exchange(_timeout, nullptr)->stop();
    if (done) {
      Console::info("wrote file " + _name);
      files().excludeFromBackup(_name);
    } else {
      Console::error("error writing file " + _name);
    }
    // Emptied before the call, so a second run of ended() tells nobody. This relies on an empty
    // Callback doing nothing when called, as does the default onComplete.
    std::exchange(_onComplete, nullptr)(done);
  }
  void timedOut() { ended(false); }

  std::string _name;
  Callback<bool> _onComplete;
  std::shared_ptr<Timer> _timeout;
};

// A picture that comes from the asset server.
class PictureFetch : public Object {
 public:
  PictureFetch(std::string name, const Callback<std::shared_ptr<Bitmap>>& callback)
      : _name(std::move(name)), _callback(callback.weak()) {}

  // Takes seconds where Timer wants milliseconds: 5 becomes 5000. With 0 no timer is made, and
  // only the loader's own end brings an answer.
  void start(double timeoutSeconds) {
    if (timeoutSeconds > 0)
      _timeout = Timer::once(timeoutSeconds * 1000, Callback<>(bind(&PictureFetch::timedOut)).weak());
    fetch(GameSettings::AssetsURL + _name, HttpLoader::Form::Bytes,
          [self = self(this)](HttpLoader* loader) { self->arrived(loader); });
  }

 private:
  // The download goes on. A picture that comes after this is still decoded and stored, so the next
  // loadImage() finds it; only the answer has been given already.
  void timedOut() { answer(nullptr); }

  void arrived(HttpLoader* loader) {
    // The limit covers the download, not the decoding: bytes that arrive after 4.9 of 5 seconds
    // are still answered with their picture.
    if (_timeout) _timeout->stop();
    if (!loader) return answer(nullptr);
    // Only what is a picture is kept: a server's error page would be found again for ever.
    GameAssets::decodeImage(loader->bytes,
                            [self = self(this), bytes = loader->bytes](std::shared_ptr<Bitmap> picture) {
                              if (picture) {
                                // The bytes are stored as they came, not encoded anew. The answer
                                // below doesn't wait for this write, nor depend on its success.
                                GameAssets::cacheAsset(self->_name, bytes);
                              } else {
                                Console::error("not a picture: " + self->_name);
                              }
                              self->answer(std::move(picture));
                            });
  }

  // Time-out and arrival both end here; the exchange lets the first of them answer and makes the
  // other one silent.
  void answer(std::shared_ptr<Bitmap> picture) { std::exchange(_callback, nullptr)(std::move(picture)); }

  std::string _name;
  Callback<std::shared_ptr<Bitmap>> _callback;
  std::shared_ptr<Timer> _timeout;
};

}  // namespace

// Lookup.

bool GameAssets::fileExists(const std::string& name) {
  return files().exists(Files::Root::Storage, name) || files().exists(Files::Root::Package, name);
}

std::string GameAssets::assetFilenameToURL(const std::string& name) {
  const bool packagedOnly =
      !files().exists(Files::Root::Storage, name) && files().exists(Files::Root::Package, name);
  return files().url(packagedOnly ? Files::Root::Package : Files::Root::Storage, name);
}

// Reading.

void GameAssets::getTextAsset(const std::string& name, const Callback<const std::string*>& callback) {
  if (!fileExists(name)) return callback(nullptr);
  // The pointer leads into the loader, so a caller that needs the text after the callback has to
  // copy it.
  fetch(assetFilenameToURL(name), HttpLoader::Form::Text,
        [callback](HttpLoader* loader) { callback(loader ? &loader->text : nullptr); });
}

void GameAssets::getBinaryAsset(const std::string& name, const Callback<const Bytes*>& callback) {
  if (!fileExists(name)) return callback(nullptr);
  fetch(assetFilenameToURL(name), HttpLoader::Form::Bytes,
        [callback](HttpLoader* loader) { callback(loader ? &loader->bytes : nullptr); });
}

void GameAssets::getBitmapAsset(const std::string& name, const Callback<std::shared_ptr<Bitmap>>& callback) {
  if (!fileExists(name)) return callback(nullptr);
  fetch(assetFilenameToURL(name), HttpLoader::Form::Picture,
        [callback](HttpLoader* loader) { callback(loader ? loader->picture : nullptr); });
}

void GameAssets::getSoundAsset(const std::string& name,
                               const Callback<std::shared_ptr<SoundSource>>& callback) {
  callback(Platform::the().sound->streamed(assetFilenameToURL(name)));
}

// Writing.

void GameAssets::cacheAsset(const std::string& name, Bytes data, const Callback<bool>& onComplete) {
  make<Write>(name, onComplete)->start(std::move(data));
}

void GameAssets::cacheAsset(const std::string& name, const std::string& text,
                            const Callback<bool>& onComplete) {
  cacheAsset(name, toBytes(text), onComplete);
}

// The PNG is encoded in the calling thread, before the write starts; only decoding is handed to
// the background.
void GameAssets::cacheAsset(const std::string& name, const Bitmap& picture,
                            const Callback<bool>& onComplete) {
  cacheAsset(name, encodeImage(picture), onComplete);
}

// After this fileExists() may still be true, through a packaged file of that name, and reading
// then gives that one.
void GameAssets::deleteCachedAsset(const std::string& name) {
  files().remove(name);
}

// Pictures.

void GameAssets::decodeImage(Bytes bytes, const Callback<std::shared_ptr<Bitmap>>& callback) {
  // A shared cell for the result: the two closures below are separate objects, and the first one
  // leaves the picture here for the second.
  const auto picture = std::make_shared<std::shared_ptr<Bitmap>>();
  Platform::the().work->post([picture, bytes = std::move(bytes)] { *picture = decodePicture(bytes); },
                             [picture, callback] { callback(*picture); });
}

void GameAssets::loadImage(const std::string& name, const Callback<std::shared_ptr<Bitmap>>& callback,
                           double timeoutSeconds) {
  // A packaged file counts as cached, so the server is asked only for names found in neither
  // place. The time-out isn't applied to reading a local file.
  if (!isCached(name)) return make<PictureFetch>(name, callback)->start(timeoutSeconds);
  getBitmapAsset(name, [name, callback = callback.weak()](std::shared_ptr<Bitmap> picture) {
    if (!picture) deleteCachedAsset(name);  // the next call fetches it anew
    callback(std::move(picture));
  });
}
