#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "platform/services/NativeExtensions.h"
#include "platform/video/Film.h"

class DisplayContainer;
class Picture;
class SoundChannel;
class SoundSource;

// The device's video extension: plays one film of the package at a time. The film fits the display's width
// and lies under the whole display tree; presses go through it. Pictures are decoded beside the game, one
// ahead, and those that come too late are left out.
//
// Calls: Init, PlayVideo (a file under videos/; answers whether it has started), StopVideo, PauseVideo,
// ResumeVideo, ShowPlayer, HidePlayer, GetCurrentPosition and GetVideoLength (ms). A film that is not stopped
// ends with the status PLAYBACK_DID_FINISH, or PLAYBACK_NOT_AVAILABLE where it is broken.
class FilmPlayer : public ExtensionContext {
 public:
  // Adds it to the extensions of the installed platform.
  static void install();

  Value call(std::string_view method, const ValueList& arguments) override;

 private:
  bool play(const std::string& name);
  void buildScreen();
  void stop();
  void pause();
  void resume();
  int positionMs() const;

  void onFrame();
  void decodeNext();

  std::shared_ptr<Film> _film;
  std::optional<Film::Still> _next;  // none while it is being decoded
  std::shared_ptr<DisplayContainer> _screen;
  std::shared_ptr<Picture> _picture;
  std::shared_ptr<SoundSource> _sound;
  std::shared_ptr<SoundChannel> _channel;
  int _playedMs = 0;                         // before the last pause
  std::optional<std::int64_t> _resumedAtMs;  // run time; none in a pause
};
