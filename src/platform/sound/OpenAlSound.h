#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/sound/Sound.h"
#include "platform/sound/SoundFile.h"

// Sound through OpenAL. Files are decoded whole, beside the game; a sound that is played before that is heard
// as soon as it is there.
class OpenAlSound : public Sound, public std::enable_shared_from_this<OpenAlSound> {
 public:
  enum class Output { Speakers, Memory };  // Memory: nothing is heard, `mix` gives what would be
  static constexpr int MaxChannels = 64;
  static constexpr int MixRate = 44100;  // of `mix`

  OpenAlSound(std::shared_ptr<Files> files, std::shared_ptr<BackgroundWork> work, Output output);
  ~OpenAlSound() override;

  std::shared_ptr<SoundSource> packaged(std::string_view name) override;
  std::shared_ptr<SoundSource> streamed(std::string_view url) override;
  std::shared_ptr<SoundSource> sampled(Decoder decode) override;
  void run() override;

  // The next frames, left and right in turn.
  std::vector<std::int16_t> mix(int frames);

 private:
  class Device;
  class Buffer;
  class Source;
  class Channel;

  void load(const std::shared_ptr<Source>& source, Decoder decode);
  std::shared_ptr<SoundChannel> play(const std::shared_ptr<Source>& source, double startMs, int extraRepeats,
                                     double volume);

  std::shared_ptr<Files> _files;
  std::shared_ptr<BackgroundWork> _work;
  std::shared_ptr<Device> _device;  // none without one
  std::vector<std::shared_ptr<Channel>> _channels;
};
