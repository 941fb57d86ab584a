/*
 * Keeps the one loaded film in loadedVideo, which playVideo sets and complete clears. An ending
 * reported by VideoContext, a call of stopVideo and a failed start all lead to complete, which
 * undoes the listeners and timer before it tells the owner.
 */
#include "game/kit/assets/VortVideo.h"

#include <utility>

#include "framework/Console.h"
#include "framework/TimeMan.h"
#include "game/core/shell/KestrinTarvo.h"
#include "native/VideoContext.h"
#include "platform/core/Timer.h"
#include "renderer/elements/VortStage.h"

namespace {

constexpr const char* FilmEndings[] = {VideoContext::PLAYBACK_DID_FINISH,
                                       VideoContext::PLAYBACK_NOT_AVAILABLE};

// Keeps the film alive while it is loaded, even if the caller drops the answer of playVideo.
std::shared_ptr<VortVideo> loadedVideo;

// Settings may still name a film in the older format.
std::string asMp4(std::string name) {
  // "intro.flv" becomes "intro.mp4". The length check keeps the subtraction below from wrapping
  // around.
  constexpr std::size_t EndingLength = 4;
  if (name.find("flv") == name.npos || name.size() < EndingLength) return name;
  return name.replace(name.size() - EndingLength, EndingLength, ".mp4");
}

}  // namespace

std::shared_ptr<VortVideo> VortVideo::playVideo(std::string fileName, const Callback<>& onComplete,
                                                const TimeUpdate& onTimeUpdate) {
  if (loadedVideo) return nullptr;
  loadedVideo = make<VortVideo>();
  loadedVideo->_onComplete = onComplete;
  loadedVideo->_onTimeUpdate = onTimeUpdate;
  loadedVideo->start(asMp4(std::move(fileName)));
  return loadedVideo;
}

void VortVideo::start(const std::string& fileName) {
  constexpr double ReportEveryMs = 100;
  // Bound weakly: the film owns the timer, and a strong binding would close a circle that keeps
  // both alive.
  _playTimer = make<Timer>(ReportEveryMs, 0, Callback<>(bind(&VortVideo::reportPosition)).weak());
  for (const char* ending : FilmEndings)
    VideoContext::Instance().addEventListener(ending, bind(&VortVideo::complete));
  if (VideoContext::Instance().playVideo(fileName)) return _playTimer->start();
  Console::warning("The film " + fileName + " can't be played");
  // Put off so that playVideo has returned before the owner is called back.
  TimeMan::callAfterNextFrame(bind(&VortVideo::complete));
}

void VortVideo::reportPosition() {
  _onTimeUpdate(VideoContext::Instance().getCurrentPosition());
}

// The owner comes last: he may start another film.
void VortVideo::complete() {
  // A second ending of the same film, such as an event followed by the delayed call from start,
  // stops here and can't end a newer film.
  if (loadedVideo.get() != this) return;
  // loadedVideo may be the last owner, so this reference keeps the object alive to the end of the
  // method.
  const auto keepAlive = std::exchange(loadedVideo, nullptr);
  for (const char* ending : FilmEndings)
    VideoContext::Instance().removeEventListener(ending, bind(&VortVideo::complete));
  VideoContext::Instance().stopVideo();
  KestrinTarvo::GameStage->showGpuStage();
  _playTimer->stop();
  _onTimeUpdate = nullptr;
  std::exchange(_onComplete, nullptr)();
}

void VortVideo::stopVideo() {
  if (loadedVideo) loadedVideo->complete();
}

void VortVideo::pause() {
  if (!loadedVideo) return;
  loadedVideo->_playTimer->stop();
  VideoContext::Instance().pauseVideo();
}

void VortVideo::resume() {
  if (!loadedVideo) return;
  loadedVideo->_playTimer->start();
  VideoContext::Instance().resumeVideo();
}

// Also true while the film is paused.
bool VortVideo::isVideoPlaying() {
  return loadedVideo != nullptr;
}
