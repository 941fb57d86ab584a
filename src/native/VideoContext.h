#pragma once

#include <memory>
#include <string>

#include "platform/services/NativeExtensions.h"

// The client of the device's video player, which plays one film at a time. It dispatches one of its two
// events when a film ends by itself. Without the extension, or before `Init`, no film starts.
class VideoContext : public EventDispatcher {
 public:
  static constexpr const char* ExtensionId = "com.durizuzavor.vellix-android";
  static constexpr const char* PLAYBACK_DID_FINISH = "PLAYBACK_DID_FINISH";
  static constexpr const char* PLAYBACK_NOT_AVAILABLE = "PLAYBACK_NOT_AVAILABLE";

  static VideoContext& Instance();
  bool Init();  // false: the device has no player

  bool playVideo(const std::string& name);  // true: it has started
  void stopVideo();
  void pauseVideo() { callDuringFilm("PauseVideo"); }
  void resumeVideo() { callDuringFilm("ResumeVideo"); }
  void showPlayer() { callDuringFilm("ShowPlayer"); }
  void hidePlayer() { callDuringFilm("HidePlayer"); }
  // 0 without a film.
  double getCurrentPosition();  // seconds
  double getVideoLength();      // as the player tells it

 private:
  Value callDuringFilm(std::string_view method);
  void onStatus(StatusEvent& status);

  std::shared_ptr<ExtensionContext> _context;
  bool _hasFilm = false;
};
