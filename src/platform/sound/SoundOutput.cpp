/*
 * Queues stereo floats for the speakers, through a PulseAudio server or straight to an ALSA card.
 * open() tries the server and then the card; a constructor that fails leaves its object not open,
 * which tryToOpen() turns into none. play() blocks until the whole span is queued, and destroying
 * an output waits for the queue to be heard. PulseAudio calls back on a thread of its own, so the
 * server's waits are made under the loop's lock and end when wake() signals.
 */
#include "platform/sound/SoundOutput.h"

#include <alsa/asoundlib.h>
#include <errno.h>
#include <pulse/pulseaudio.h>

#include <algorithm>
#include <atomic>
#include <cstdint>
#include <utility>

namespace {

using std::chrono::microseconds;

// PulseAudio, or PipeWire in its place. The server moves the sound when headphones come and go.
class ServerOutput : public SoundOutput {
 public:
  ServerOutput(int framesPerSecond, microseconds queued) : _loop(pa_threaded_mainloop_new()) {
    // Held through the whole constructor, so that no state can change between being looked at and
    // being waited for, which would lose the signal. The wait itself lets go of the lock.
    const Lock lock(*_loop);
    if (pa_threaded_mainloop_start(_loop.get()) != 0) return;
    _context.reset(pa_context_new(pa_threaded_mainloop_get_api(_loop.get()), program_invocation_short_name));
    pa_context_set_state_callback(_context.get(), &wake<pa_context>, _loop.get());
    if (pa_context_connect(_context.get(), nullptr, PA_CONTEXT_NOFLAGS, nullptr) != 0) return;
    // A failed connection is no longer good and ends the loop too; waiting for readiness alone
    // could go on forever.
    while (PA_CONTEXT_IS_GOOD(pa_context_get_state(_context.get())) &&
           pa_context_get_state(_context.get()) != PA_CONTEXT_READY)
      pa_threaded_mainloop_wait(_loop.get());
    if (pa_context_get_state(_context.get()) == PA_CONTEXT_READY) connectStream(framesPerSecond, queued);
  }

  ~ServerOutput() override {
    {
      const Lock lock(*_loop);
      if (isOpen()) drain();
      _stream.reset();
      _context.reset();
    }
    // Comes after the lock is released: the loop's thread needs the lock to finish, so stopping it
    // from inside the block would hang.
    pa_threaded_mainloop_stop(_loop.get());
  }

  bool isOpen() const { return _stream && pa_stream_get_state(_stream.get()) == PA_STREAM_READY; }

  bool play(std::span<const float> stereo) override {
    const Lock lock(*_loop);
    while (!stereo.empty()) {
      while (isOpen() && pa_stream_writable_size(_stream.get()) == 0) pa_threaded_mainloop_wait(_loop.get());
      if (!isOpen()) return false;
      // Writes what fits and comes back for the rest: with 256 floats left and 640 bytes of room,
      // 160 floats go out and 96 remain. As no function to free them is passed, PulseAudio copies
      // the samples, and the caller may reuse its array.
      const std::size_t bytes = std::min(pa_stream_writable_size(_stream.get()), stereo.size_bytes());
      if (pa_stream_write(_stream.get(), stereo.data(), bytes, nullptr, 0, PA_SEEK_RELATIVE) != 0)
        return false;
      stereo = stereo.subspan(bytes / sizeof(float));
    }
    return true;
  }

  // Read and cleared in one step, since the callback may set the flag on the loop's thread at the
  // same moment.
  bool hasRunDry() override { return _hasRunDry.exchange(false); }

 private:
  struct Lock {
    explicit Lock(pa_threaded_mainloop& loop) : loop(loop) { pa_threaded_mainloop_lock(&loop); }
    ~Lock() { pa_threaded_mainloop_unlock(&loop); }
    pa_threaded_mainloop& loop;
  };
  template <class Source>
  static void wake(Source*, void* loop) {
    pa_threaded_mainloop_signal(static_cast<pa_threaded_mainloop*>(loop), 0);
  }

  void connectStream(int framesPerSecond, microseconds queued) {
    const pa_sample_spec format = {PA_SAMPLE_FLOAT32NE, static_cast<std::uint32_t>(framesPerSecond), 2};
    constexpr std::uint32_t Any = ~0U;
    // At 44100 frames per second, 24 ms hold 1058 whole frames of 8 bytes, which makes 8464 bytes.
    const auto bytes =
        static_cast<std::uint32_t>(pa_usec_to_bytes(static_cast<pa_usec_t>(queued.count()), &format));
    // The second field is how much the server tries to keep queued; the others are left to it.
    // With PA_STREAM_ADJUST_LATENCY that amount stands for the whole delay, the device's own part
    // included.
    const pa_buffer_attr queue = {Any, bytes, Any, Any, Any};
    _stream.reset(pa_stream_new(_context.get(), "game", &format, nullptr));
    pa_stream_set_state_callback(_stream.get(), &wake<pa_stream>, _loop.get());
    pa_stream_set_write_callback(
        _stream.get(), [](pa_stream* stream, std::size_t, void* loop) { wake(stream, loop); }, _loop.get());
    pa_stream_set_underflow_callback(
        _stream.get(),
        [](pa_stream*, void* output) { static_cast<ServerOutput*>(output)->_hasRunDry = true; }, this);
    pa_stream_connect_playback(_stream.get(), nullptr, &queue, PA_STREAM_ADJUST_LATENCY, nullptr, nullptr);
    while (pa_stream_get_state(_stream.get()) == PA_STREAM_CREATING) pa_threaded_mainloop_wait(_loop.get());
  }

  void drain() {
    pa_operation* const end = pa_stream_drain(
        _stream.get(), [](pa_stream* stream, int, void* loop) { wake(stream, loop); }, _loop.get());
    // Needs the caller's lock. If the server goes away meanwhile, the stream is no longer open and
    // the wait ends without the drain.
    while (isOpen() && end && pa_operation_get_state(end) == PA_OPERATION_RUNNING)
      pa_threaded_mainloop_wait(_loop.get());
    if (end) pa_operation_unref(end);
  }

  struct Close {
    void operator()(pa_threaded_mainloop* loop) const { pa_threaded_mainloop_free(loop); }
    void operator()(pa_context* context) const {
      pa_context_disconnect(context);
      pa_context_unref(context);
    }
    void operator()(pa_stream* stream) const {
      pa_stream_disconnect(stream);
      pa_stream_unref(stream);
    }
  };
  std::unique_ptr<pa_threaded_mainloop, Close> _loop;
  std::unique_ptr<pa_context, Close> _context;
  std::unique_ptr<pa_stream, Close> _stream;
  std::atomic<bool> _hasRunDry = false;
};

class CardOutput : public SoundOutput {
 public:
  CardOutput(int framesPerSecond, microseconds queued) {
    snd_pcm_t* card = nullptr;
    if (snd_pcm_open(&card, "default", SND_PCM_STREAM_PLAYBACK, 0) != 0) return;
    // Owned before the settings are tried, so that a card which refuses them is closed again.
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
      } else {
        if (played == -EPIPE) _hasRunDry = true;
        // After a run dry or an interruption this makes the card ready, and the loop offers the
        // same frames again. An error it can't mend counts as losing the card.
        if (snd_pcm_recover(_card.get(), static_cast<int>(played), 1) != 0) return false;
      }
    }
    return true;
  }
  bool hasRunDry() override { return std::exchange(_hasRunDry, false); }

 private:
  struct Close {
    void operator()(snd_pcm_t* card) const {
      // Waits until the queue has been heard; closing alone would cut it off.
      snd_pcm_drain(card);
      snd_pcm_close(card);
    }
  };
  std::unique_ptr<snd_pcm_t, Close> _card;
  bool _hasRunDry = false;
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
  // Holds for the whole process, and has to be set before the card is tried.
  snd_lib_error_set_handler(&sayNothing);
  auto server = tryToOpen<ServerOutput>(framesPerSecond, queued);
  return server ? std::move(server) : tryToOpen<CardOutput>(framesPerSecond, queued);
}
