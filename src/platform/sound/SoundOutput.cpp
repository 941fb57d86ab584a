#include "platform/sound/SoundOutput.h"

#include <alsa/asoundlib.h>
#include <errno.h>
#include <pulse/simple.h>

#include <cstdint>

namespace {

using std::chrono::microseconds;

// PulseAudio, or PipeWire in its place. The server moves the sound when headphones come and go.
class ServerOutput : public SoundOutput {
 public:
  ServerOutput(int framesPerSecond, microseconds queued) {
    const pa_sample_spec format = {PA_SAMPLE_FLOAT32NE, static_cast<std::uint32_t>(framesPerSecond), 2};
    constexpr std::uint32_t Any = ~0U;
    const auto bytes =
        static_cast<std::uint32_t>(pa_usec_to_bytes(static_cast<pa_usec_t>(queued.count()), &format));
    const pa_buffer_attr queue = {Any, bytes, Any, Any, Any};
    _stream.reset(pa_simple_new(nullptr, program_invocation_short_name, PA_STREAM_PLAYBACK, nullptr, "game",
                                &format, nullptr, &queue, nullptr));
  }
  bool isOpen() const { return _stream != nullptr; }
  bool play(std::span<const float> stereo) override {
    return pa_simple_write(_stream.get(), stereo.data(), stereo.size_bytes(), nullptr) == 0;
  }

 private:
  struct Close {
    void operator()(pa_simple* stream) const {
      pa_simple_drain(stream, nullptr);
      pa_simple_free(stream);
    }
  };
  std::unique_ptr<pa_simple, Close> _stream;
};

class CardOutput : public SoundOutput {
 public:
  CardOutput(int framesPerSecond, microseconds queued) {
    snd_pcm_t* card = nullptr;
    if (snd_pcm_open(&card, "default", SND_PCM_STREAM_PLAYBACK, 0) != 0) return;
    _card.reset(card);
    constexpr int ConvertRate = 1;
    const auto rate = static_cast<unsigned>(framesPerSecond);
    const int error = snd_pcm_set_params(card, SND_PCM_FORMAT_FLOAT, SND_PCM_ACCESS_RW_INTERLEAVED, 2, rate,
                                         ConvertRate, static_cast<unsigned>(queued.count()));
    if (error != 0) _card.reset();
  }
  bool isOpen() const { return _card != nullptr; }
  bool play(std::span<const float> stereo) override {
    while (!stereo.empty()) {
      const auto played = snd_pcm_writei(_card.get(), stereo.data(), stereo.size() / 2);
      if (played >= 0) {
        stereo = stereo.subspan(2 * static_cast<std::size_t>(played));
      } else if (snd_pcm_recover(_card.get(), static_cast<int>(played), 1) != 0) {
        return false;
      }
    }
    return true;
  }

 private:
  struct Close {
    void operator()(snd_pcm_t* card) const {
      snd_pcm_drain(card);
      snd_pcm_close(card);
    }
  };
  std::unique_ptr<snd_pcm_t, Close> _card;
};

// The library fills standard error when there is no card: one line of ours says it.
void sayNothing(const char*, int, const char*, int, const char*, ...) {}

template <class Output>
std::unique_ptr<SoundOutput> tryToOpen(int framesPerSecond, microseconds queued) {
  auto output = std::make_unique<Output>(framesPerSecond, queued);
  return output->isOpen() ? std::move(output) : nullptr;
}

}  // namespace

std::unique_ptr<SoundOutput> SoundOutput::open(int framesPerSecond, std::chrono::milliseconds queued) {
  snd_lib_error_set_handler(&sayNothing);
  auto server = tryToOpen<ServerOutput>(framesPerSecond, queued);
  return server ? std::move(server) : tryToOpen<CardOutput>(framesPerSecond, queued);
}
