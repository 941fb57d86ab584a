/*
 * Plays sounds through OpenAL, each decoded whole into a device buffer beforehand. `load` decodes
 * as background work; its answer uploads the samples and sets the source's state. `play` may come
 * earlier: the channel then waits, and `run` starts it once the source is ready. `run` also
 * notices a lost device, removes finished channels and dispatches "soundComplete", so it has to be
 * called regularly. Buffers and channels share ownership of the device, and make its context
 * current before their OpenAL calls.
 */
#include "platform/sound/OpenAlSound.h"

// Mixing into memory is an extension of the library that we build with.
#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "platform/core/BackgroundWork.h"
#include "platform/core/DebugOutput.h"

namespace {

// The sound libraries fill standard error when there is no device: one line of ours says it.
class QuietStandardError {
 public:
  // The old descriptor is copied first, because `dup2` replaces the original. This holds for the
  // whole process, so the object should live briefly. If /dev/null can't be opened, standard error
  // stays as it was.
  QuietStandardError() : _before(::dup(STDERR_FILENO)) {
    const int nowhere = ::open("/dev/null", O_WRONLY | O_CLOEXEC);
    if (nowhere < 0) return;
    ::dup2(nowhere, STDERR_FILENO);
    ::close(nowhere);
  }
  ~QuietStandardError() {
    if (_before < 0) return;
    ::dup2(_before, STDERR_FILENO);
    ::close(_before);
  }
  // A copy would restore and close the same descriptor twice.
  QuietStandardError(const QuietStandardError&) = delete;
  QuietStandardError& operator=(const QuietStandardError&) = delete;

 private:
  int _before;
};

}  // namespace

// An open device. Everything made on it keeps it open.
class OpenAlSound::Device {
 public:
  static std::shared_ptr<Device> open(Output output) {
    // Lives until the function returns, so it covers creating the context too. On the early
    // returns the device's destructor clears up whatever had been opened.
    const QuietStandardError quiet;
    auto device = std::make_shared<Device>();
    // Pairs of name and value, ended by 0. A loopback device has no hardware to take a format from
    // and must be told rate, channels and sample type; speakers get none and choose their own.
    const std::array<ALCint, 7> mixed = {
        ALC_FREQUENCY,  MixRate, ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
        ALC_SHORT_SOFT, 0};
    const bool speakers = output == Output::Speakers;
    device->_device = speakers ? alcOpenDevice(nullptr) : alcLoopbackOpenDeviceSOFT(nullptr);
    if (!device->_device) return nullptr;
    device->_context = alcCreateContext(device->_device, speakers ? nullptr : mixed.data());
    if (!device->_context || !device->use()) return nullptr;
    // Skipped for mixing into memory, where the half step stays 0 and adds nothing to positions.
    if (speakers) device->measureStep();
    return device;
  }

  ~Device() {
    // The order matters: a context must not be current when it is destroyed, and a device can't be
    // closed while it has contexts.
    alcMakeContextCurrent(nullptr);
    if (_context) alcDestroyContext(_context);
    if (_device) alcCloseDevice(_device);
  }

  // OpenAL calls carry no device and act on the current context, so this comes before them.
  bool use() const { return alcMakeContextCurrent(_context); }
  double halfStepMs() const { return _halfStepMs; }

  bool connected() const {
    // Starts as true, so a query that writes nothing counts as connected.
    ALCint connected = ALC_TRUE;
    alcGetIntegerv(_device, ALC_CONNECTED, 1, &connected);
    return connected;
  }

  void mix(std::vector<std::int16_t>& frames) const {
    // The library counts frames, and a stereo frame is two values.
    alcRenderSamplesSOFT(_device, frames.data(), static_cast<ALCsizei>(frames.size() / 2));
  }

 private:
  // Positions move in the steps in which the device mixes, some 20 ms: the middle of a step is closest to all
  // of it.
  void measureStep() {
    ALCint stepsPerSecond = 0;
    alcGetIntegerv(_device, ALC_REFRESH, 1, &stepsPerSecond);
    // Half a step in milliseconds: 50 steps a second last 20 ms each, which gives 10. Without a
    // usable answer it stays 0.
    if (stepsPerSecond > 0) _halfStepMs = 500.0 / stepsPerSecond;
  }

  ALCdevice* _device = nullptr;
  ALCcontext* _context = nullptr;
  double _halfStepMs = 0;
};

// The samples of one sound on the device.
class OpenAlSound::Buffer {
 public:
  Buffer(std::shared_ptr<Device> device, const SoundSamples& samples)
      : lengthMs(samples.lengthMs()),
        rate(samples.rate),
        frames(static_cast<int>(samples.stereo.size() / 2)),
        _device(std::move(device)) {
    _device->use();
    alGenBuffers(1, &id);
    const auto bytes = static_cast<ALsizei>(samples.stereo.size() * sizeof(std::int16_t));
    // OpenAL copies the samples, so the caller's may go afterwards. The size is in bytes: one
    // second at 44100 is 88200 values, or 176400 bytes.
    alBufferData(id, AL_FORMAT_STEREO16, samples.stereo.data(), bytes, samples.rate);
  }
  ~Buffer() {
    _device->use();
    alDeleteBuffers(1, &id);
  }
  // Two owners of one id would delete it twice.
  Buffer(const Buffer&) = delete;
  Buffer& operator=(const Buffer&) = delete;

  ALuint id = 0;
  const double lengthMs;
  const int rate;
  const int frames;

 private:
  std::shared_ptr<Device> _device;
};

class OpenAlSound::Source : public SoundSource {
 public:
  enum class State { Loading, Ready, Missing };
  Source(std::weak_ptr<OpenAlSound> sound, double lengthMs) : _sound(std::move(sound)), _lengthMs(lengthMs) {}

  double lengthMs() const override { return _lengthMs; }
  std::shared_ptr<SoundChannel> play(double startMs, int extraRepeats, double volume) override {
    const auto sound = _sound.lock();
    return sound ? sound->play(self(this), startMs, extraRepeats, volume) : nullptr;
  }

  // Null means that decoding failed or there is no device; the source is then `Missing`, and `run`
  // ends the channels waiting for it.
  void loaded(std::shared_ptr<Buffer> samples) {
    buffer = std::move(samples);
    state = buffer ? State::Ready : State::Missing;
    // Asked before the next line sets the length. A packaged sound has its length from the start
    // and gives no "loaded".
    const bool lengthIsNews = _lengthMs == 0 && buffer;
    if (buffer) _lengthMs = buffer->lengthMs;
    if (lengthIsNews) dispatch("loaded");
  }

  State state = State::Loading;
  std::shared_ptr<Buffer> buffer;

 private:
  std::weak_ptr<OpenAlSound> _sound;
  double _lengthMs;
};

class OpenAlSound::Channel : public SoundChannel {
 public:
  Channel(std::shared_ptr<Device> device, std::shared_ptr<Source> source, double startMs, int extraRepeats,
          double volume)
      : source(std::move(source)),
        _device(std::move(device)),
        _startMs(std::max(startMs, 0.0)),
        _passes(std::clamp(extraRepeats, 0, 1000) + 1),
        _volume(volume) {}
  // The OpenAL source goes first and `_buffer` is let go after it: OpenAL refuses to delete a
  // buffer that a source still uses.
  ~Channel() override { release(); }

  // All passes wait in one queue, which the device plays without a gap.
  void start() {
    _buffer = source->buffer;
    _device->use();
    alGenSources(1, &_id);
    // Sends left and right straight to their speakers, without the virtual placing that OpenAL may
    // apply to stereo.
    alSourcei(_id, AL_DIRECT_CHANNELS_SOFT, AL_TRUE);
    constexpr float LoudestGain = 16;  // the default cuts at 1
    alSourcef(_id, AL_MAX_GAIN, LoudestGain);
    // Needs `_id`, and brings in a volume that was changed while the channel waited.
    setVolume(_volume);
    // The same buffer id once per pass, so repeats need no further samples in memory.
    const std::vector<ALuint> queue(static_cast<std::size_t>(_passes), _buffer->id);
    alSourceQueueBuffers(_id, static_cast<ALsizei>(queue.size()), queue.data());
    // OpenAL rejects an offset beyond the queue, so a late start is held to the last frame of the
    // first pass. 500 ms at 44100 is frame 22050. Further passes begin at their first frame.
    const double startFrame = std::min(_startMs / 1000 * _buffer->rate, _buffer->frames - 1.0);
    alSourcei(_id, AL_SAMPLE_OFFSET, static_cast<ALint>(std::lround(startFrame)));
    alSourcePlay(_id);
  }

  bool waiting() const { return !_buffer; }
  // Needs a started channel. The source stops after the whole queue, not after each pass; a failed
  // query counts as still playing.
  bool ended() const {
    _device->use();
    ALint state = AL_PLAYING;
    alGetSourcei(_id, AL_SOURCE_STATE, &state);
    return state == AL_STOPPED;
  }

  void setVolume(double volume) override {
    _volume = std::isfinite(volume) ? std::max(volume, 0.0) : 0;
    // Without a source the value is just kept, for `start` to apply.
    if (!_id) return;
    _device->use();
    alSourcef(_id, AL_GAIN, static_cast<float>(_volume));
  }
  double volume() const override { return _volume; }

  double positionMs() const override {
    if (!_id) return _startMs;
    // This call also makes the context current for the query below.
    if (ended()) return _buffer->lengthMs;
    ALint frame = 0;  // over all passes
    alGetSourcei(_id, AL_SAMPLE_OFFSET, &frame);
    // The remainder gives the place within the pass. With one second at 44100, frame 66150 is
    // 22050 into the second pass, so 500 ms; a half step of 10 makes it 510. The cap keeps that
    // addition from passing the end.
    const double passMs = 1000.0 * (frame % _buffer->frames) / _buffer->rate;
    return std::min(passMs + _device->halfStepMs(), _buffer->lengthMs);
  }

  void stop() override { release(); }
  bool stopped() const { return _stopped; }

  const std::shared_ptr<Source> source;

 private:
  void release() {
    if (_id) {
      // Read before the source is deleted, as OpenAL can't tell it afterwards; from then on
      // `positionMs` returns this value. A channel that is still waiting keeps its start.
      _startMs = positionMs();  // stays readable
      alDeleteSources(1, &_id);
    }
    _id = 0;
    _stopped = true;
  }

  std::shared_ptr<Device> _device;
  std::shared_ptr<Buffer> _buffer;
  double _startMs;
  int _passes;
  double _volume;
  ALuint _id = 0;
  bool _stopped = false;
};

OpenAlSound::OpenAlSound(std::shared_ptr<Files> files, std::shared_ptr<BackgroundWork> work, Output output)
    : _files(std::move(files)), _work(std::move(work)), _device(Device::open(output)) {
  if (!_device) debugOutput("No sound device: the game is silent");
}

OpenAlSound::~OpenAlSound() = default;

std::shared_ptr<SoundSource> OpenAlSound::packaged(std::string_view name) {
  auto file = readPackagedSound(*_files, name);
  // The length is found now, so the caller has it at once; decoding follows in the background.
  const auto lengthMs = file ? soundLengthMs(*file) : std::nullopt;
  if (!lengthMs) {
    debugOutput("No packaged sound " + std::string(name));
    return nullptr;
  }
  const auto source = make<Source>(weak_from_this(), *lengthMs);
  load(source, [file = std::move(*file)] { return decodeSound(file); });
  return source;
}

std::shared_ptr<SoundSource> OpenAlSound::streamed(std::string_view url) {
  return sampled([files = _files, url = std::string(url)] {
    return decodeSound(files->readUrl(url).value_or(Bytes()));
  });
}

std::shared_ptr<SoundSource> OpenAlSound::sampled(Decoder decode) {
  // 0 stands for a length not yet known, which lets `loaded` announce it.
  const auto source = make<Source>(weak_from_this(), 0);
  load(source, std::move(decode));
  return source;
}

void OpenAlSound::load(const std::shared_ptr<Source>& source, Decoder decode) {
  // Shared by the two steps: the work fills it, the answer reads it. It stays empty if the sound
  // can't be decoded.
  const auto samples = std::make_shared<std::optional<SoundSamples>>();
  const auto answer = [source, samples, self = weak_from_this()] {
    // Held weakly, so loading doesn't keep the whole sound system alive; if that has gone, the
    // source is left as it is.
    const auto sound = self.lock();
    if (!sound) return;
    const bool playable = *samples && sound->_device;
    source->loaded(playable ? std::make_shared<Buffer>(sound->_device, **samples) : nullptr);
  };
  _work->post([samples, decode = std::move(decode)] { *samples = decode(); }, answer);
}

std::shared_ptr<SoundChannel> OpenAlSound::play(const std::shared_ptr<Source>& source, double startMs,
                                                int extraRepeats, double volume) {
  const bool playable = _device && source->state != Source::State::Missing;
  // A source still loading does get a channel. Null means no device, a sound that could not be
  // loaded, or too many channels.
  if (!playable || _channels.size() >= MaxChannels) return nullptr;
  const auto channel = make<Channel>(_device, source, startMs, extraRepeats, volume);
  if (source->state == Source::State::Ready) channel->start();
  _channels.push_back(channel);
  return channel;
}

void OpenAlSound::run() {
  if (_device && !_device->connected()) {
    debugOutput("The sound device is gone: the game is silent");
    // Buffers and channels may hold the device a little longer. Below, all channels count as
    // missing and end in this same run, so a game waiting for "soundComplete" goes on.
    _device = nullptr;
  }
  std::vector<std::shared_ptr<Channel>> ended;
  for (const auto& channel : _channels) {
    const bool missing = !_device || channel->source->state == Source::State::Missing;
    // Stopped by the game: removed below without a notice.
    if (channel->stopped()) continue;
    // `ended` is asked only of channels that have started, since it needs an OpenAL source.
    if (missing || (!channel->waiting() && channel->ended())) {
      ended.push_back(channel);
    } else if (channel->waiting() && channel->source->state == Source::State::Ready) {
      channel->start();
    }
  }
  // The list is settled before any notice goes out, because a listener may call `play` and add to
  // it.
  std::erase_if(_channels, [&](const auto& channel) {
    return channel->stopped() || std::find(ended.begin(), ended.end(), channel) != ended.end();
  });
  for (const auto& channel : ended) {
    if (channel->stopped()) continue;  // by a listener of the one before
    // Before the notice, so that the listener finds the channel stopped and its OpenAL source
    // already freed for new sounds.
    channel->stop();
    channel->dispatch("soundComplete");
  }
}

std::vector<std::int16_t> OpenAlSound::mix(int frames) {
  // Two values a frame, all zero at first: without a device the result is silence of the length
  // asked for.
  std::vector<std::int16_t> mixed(static_cast<std::size_t>(frames) * 2);
  if (_device) _device->mix(mixed);
  return mixed;
}

std::shared_ptr<Sound> makeSound(std::shared_ptr<Files> files, std::shared_ptr<BackgroundWork> work) {
  return std::make_shared<OpenAlSound>(std::move(files), std::move(work), OpenAlSound::Output::Speakers);
}
