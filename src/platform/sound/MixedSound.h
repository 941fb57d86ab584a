#pragma once

#include <memory>
#include <mutex>
#include <span>
#include <vector>

#include "platform/sound/Sound.h"
#include "platform/sound/Voice.h"

// All sounds in one mix, for whoever takes it: the speakers, or a test. Files are decoded as they play: only
// what is heard is in memory as samples.
class MixedSound : public Sound, public std::enable_shared_from_this<MixedSound> {
 public:
  static constexpr int MaxChannels = 64;

  MixedSound(std::shared_ptr<Files> files, std::shared_ptr<BackgroundWork> work);
  ~MixedSound() override;

  std::shared_ptr<SoundSource> packaged(std::string_view name) override;
  std::shared_ptr<SoundSource> streamed(std::string_view url) override;
  std::shared_ptr<SoundSource> opened(Open open) override;
  void run() override;

  // The next frames at `Voice::MixRate`, left and right in turn. On any thread.
  void mix(std::span<float> stereo);
  void fadeOut();  // all that plays

 private:
  class Source;
  class Channel;

  std::shared_ptr<SoundChannel> play(const std::shared_ptr<Source>& source, const Voice::Options& options);
  void add(const std::shared_ptr<Voice>& voice);

  std::shared_ptr<Files> _files;
  std::shared_ptr<BackgroundWork> _work;
  std::vector<std::shared_ptr<Channel>> _channels;

  std::mutex _mixing;
  std::vector<std::shared_ptr<Voice>> _voices;  // also those that fade out after their channel's end
};
