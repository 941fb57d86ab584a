#include "platform/video/FilmPlayer.h"

#include <utility>

#include "platform/core/BackgroundWork.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"
#include "platform/display/Picture.h"
#include "platform/display/Shape.h"
#include "platform/sound/Sound.h"
#include "platform/video/FilmSound.h"

namespace {

class ExtensionsWithFilms : public NativeExtensions {
 public:
  explicit ExtensionsWithFilms(std::shared_ptr<NativeExtensions> others) : _others(std::move(others)) {}

  std::shared_ptr<ExtensionContext> create(std::string_view id, std::string_view contextType) override {
    if (id == "com.durizuzavor.vellix-android" && contextType == "VideoContext") return make<FilmPlayer>();
    return _others->create(id, contextType);
  }

 private:
  std::shared_ptr<NativeExtensions> _others;
};

}  // namespace

void FilmPlayer::install() {
  auto& extensions = Platform::the().extensions;
  extensions = std::make_shared<ExtensionsWithFilms>(extensions);
}

Value FilmPlayer::call(std::string_view method, const ValueList& arguments) {
  if (method == "PlayVideo") return !arguments.empty() && play(arguments.front().text());
  if (method == "GetCurrentPosition") return positionMs();
  if (method == "GetVideoLength") return _film ? static_cast<int>(_film->lengthMs()) : 0;
  if (!_film) return {};
  if (method == "StopVideo") stop();
  if (method == "PauseVideo") pause();
  if (method == "ResumeVideo") resume();
  if (method == "ShowPlayer" || method == "HidePlayer") _screen->visible = method == "ShowPlayer";
  return {};
}

bool FilmPlayer::play(const std::string& name) {
  const Platform& services = Platform::the();
  const std::string path = services.files->nativePath(Files::Root::Package, name);
  if (_film || path.empty() || !name.starts_with("videos/")) return false;
  _film = Film::open(path, services.display->width());
  if (!_film) return false;

  buildScreen();
  _sound = services.sound->opened([path] { return openFilmSound(path); });
  resume();
  decodeNext();
  return true;
}

void FilmPlayer::buildScreen() {
  const Display& display = *Platform::the().display;
  const auto black = make<Shape>();
  black->rectangle({0, 0, 1.0 * display.width(), 1.0 * display.height()}, {.color = 0x000000});
  _picture = make<Picture>();
  _screen = make<DisplayContainer>();
  _screen->name = "film";
  _screen->mouseEnabled = _screen->mouseChildren = false;
  _screen->addChild(black);
  _screen->addChild(_picture);
  _screen->addEventListener("enterFrame", bind(&FilmPlayer::onFrame));
  display.root()->addChildAt(_screen, 0);
}

void FilmPlayer::stop() {
  pause();
  _screen->removeEventListener("enterFrame", bind(&FilmPlayer::onFrame));
  _screen->removeFromParent();
  _screen.reset();
  _picture.reset();
  _sound.reset();
  _film.reset();
  _next.reset();
  _playedMs = 0;
}

void FilmPlayer::pause() {
  _playedMs = positionMs();
  _resumedAtMs.reset();
  if (const auto channel = std::exchange(_channel, nullptr)) channel->stop();
}

void FilmPlayer::resume() {
  if (_resumedAtMs) return;
  _resumedAtMs = Platform::the().clock->runTimeMs();
  _channel = _sound->play(_playedMs);
}

int FilmPlayer::positionMs() const {
  return _playedMs + (_resumedAtMs ? Platform::the().clock->runTimeMs() - *_resumedAtMs : 0);
}

void FilmPlayer::onFrame() {
  if (!_next || positionMs() < _next->startMs) return;
  const Film::Still still = *std::exchange(_next, std::nullopt);
  if (!still.picture) {
    stop();
    StatusEvent status(still.isBroken ? "PLAYBACK_NOT_AVAILABLE" : "PLAYBACK_DID_FINISH", "status");
    return dispatchEvent(status);
  }
  const Display& display = *Platform::the().display;
  _picture->bitmap = still.picture;
  _picture->setX((display.width() - still.picture->width()) / 2);
  _picture->setY((display.height() - still.picture->height()) / 2);
  decodeNext();
}

void FilmPlayer::decodeNext() {
  const auto still = std::make_shared<Film::Still>();
  const auto decode = [film = _film, still, earliestMs = positionMs()] { *still = film->next(earliestMs); };
  const auto keep = [player = std::weak_ptr(self(this)), film = _film, still] {
    if (const auto alive = player.lock(); alive && alive->_film == film) alive->_next = *still;
  };
  Platform::the().work->post(decode, keep);
}
