/*
 * Passes film commands to the device's player and keeps track of whether a film is on. `Init` must
 * succeed first; `playVideo` then sets `_hasFilm`, and `stopVideo` or a final status clears it.
 * While it is unset, the other commands don't reach the player.
 */
#include "native/VideoContext.h"

#include "platform/core/Platform.h"

VideoContext& VideoContext::Instance() {
  static const auto instance = make<VideoContext>();
  return *instance;
}

bool VideoContext::Init() {
  if (_context) return true;
  _context = Platform::the().extensions->create(ExtensionId, "VideoContext");
  if (!_context) return false;
  _context->addEventListener("status", bind(&VideoContext::onStatus));
  _context->call("Init");
  return true;
}

bool VideoContext::playVideo(const std::string& name) {
  if (!_context || _hasFilm) return false;
  return _hasFilm = _context->call("PlayVideo", {name}).boolean();
}

void VideoContext::stopVideo() {
  callDuringFilm("StopVideo");
  _hasFilm = false;
}

double VideoContext::getCurrentPosition() {
  // The player answers in milliseconds: 1500 becomes 1.5.
  return callDuringFilm("GetCurrentPosition").integer() / 1000.0;
}

double VideoContext::getVideoLength() {
  return callDuringFilm("GetVideoLength").integer();
}

Value VideoContext::callDuringFilm(std::string_view method) {
  return _hasFilm ? _context->call(method) : Value();
}

// A listener may start the next film.
void VideoContext::onStatus(StatusEvent& status) {
  if (status.code != PLAYBACK_DID_FINISH && status.code != PLAYBACK_NOT_AVAILABLE) return;
  // Cleared before the dispatch, since `playVideo` refuses a new film while this is set.
  _hasFilm = false;
  dispatch(status.code);
}
