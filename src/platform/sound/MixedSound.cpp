/*
 * Plays sounds by decoding them while they are heard and adding them into one stereo mix. A source
 * keeps a function that opens its file; `play` calls it at once or as background work and wraps
 * the result in a `Voice`. That voice goes to the channel, which the game steers, and to
 * `_voices`, from which `mix` takes its samples. `mix` may run on another thread, so `_mixing`
 * guards the list of voices, while `_channels` has no lock and belongs to the thread of `play` and
 * `run`. `run` has to be called regularly: it frees ended channels and dispatches "soundComplete".
 */
#include "platform/sound/MixedSound.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "platform/core/BackgroundWork.h"
#include "platform/core/DebugOutput.h"
#include "platform/sound/SoundFile.h"
#include "platform/sound/SoundOutput.h"
#include "platform/sound/Speakers.h"

namespace {

// Leaves a mix as it is, and bends what would go over full scale in place of breaking it.
float bent(float sample) {
  // Up to 0.9 a sample stays as it is; the rest is squeezed into the last 0.1. For 1.0, `over` is
  // 0.1 and tanh(1) is about 0.76, which gives 0.976; 2.0 comes out just about at 1. The sign is
  // put back at the end, so both halves of the wave bend alike.
  constexpr float Straight = 0.9F, Rest = 1 - Straight;
  const float over = std::abs(sample) - Straight;
  return over <= 0 ? sample : std::copysign(Straight + Rest * std::tanh(over / Rest), sample);
}

}  // namespace

class MixedSound::Source : public SoundSource {
 public:
  enum class Opening { AtOnce, Beside };  // Beside: on another thread, for what takes long

  // A length of 0 means not known yet; `learn` fills it in after the first successful opening.
  Source(std::weak_ptr<MixedSound> sound, Open open, Opening opening, double lengthMs = 0)
      : open(std::move(open)), opening(opening), _sound(std::move(sound)), _lengthMs(lengthMs) {}

  double lengthMs() const override { return _lengthMs; }
  std::shared_ptr<SoundChannel> play(double startMs, int extraRepeats, double volume, double pitch) override {
    const auto sound = _sound.lock();
    if (!sound) return nullptr;
    // The first pass is not counted in `extraRepeats`: 0 or -1 gives one pass, 5000 gives 1001.
    const int passes = std::clamp(extraRepeats, 0, MostRepeats) + 1;
    return sound->play(self(this), {startMs, passes, audible(volume), pitch});
  }

  void learn(const Voice* voice) {
    // Decided before the length is overwritten, and dispatched after it, so that a listener of
    // "loaded" already reads the new length. A failed opening has no voice and changes nothing.
    const bool lengthIsNews = voice && _lengthMs == 0;
    if (lengthIsNews) _lengthMs = voice->lengthMs();
    if (lengthIsNews) dispatch("loaded");
  }

  // NaN, infinities and negative values become silence; values above 1 are kept, since `bent`
  // deals with a mix that grows too loud.
  static double audible(double volume) { return std::isfinite(volume) ? std::max(volume, 0.0) : 0; }

  const Open open;
  const Opening opening;

 private:
  static constexpr int MostRepeats = 1000;

  std::weak_ptr<MixedSound> _sound;
  double _lengthMs;
};

class MixedSound::Channel : public SoundChannel {
 public:
  explicit Channel(const Voice::Options& options) : _options(options) {}

  // With what has been opened, if it could be. False: nothing is to be heard.
  bool start(std::shared_ptr<Voice> voice) {
    // Cleared even if opening failed: `hasEnded` is then true, and `run` ends the channel like one
    // that has played out. A channel stopped while its file was being opened drops the voice here,
    // so it is not heard late.
    _isWaiting = false;
    if (!voice || _isStopped) return false;
    _voice = std::move(voice);
    _voice->setVolume(_options.volume);  // may have changed since
    return true;
  }

  void setVolume(double volume) override {
    _options.volume = Source::audible(volume);
    if (_voice) _voice->setVolume(_options.volume);
  }
  double volume() const override { return _options.volume; }
  double positionMs() const override {
    // Before the voice exists this is the start asked for. After a stop it is the position noted
    // then, because the voice itself may still be fading out.
    return _voice ? _stoppedAtMs.value_or(_voice->positionMs()) : _options.startMs;
  }

  void stop() override {
    // The mark is set even without a voice, so that a later `start` refuses. A second call leaves
    // the noted position alone.
    if (std::exchange(_isStopped, true) || !_voice) return;
    _stoppedAtMs = _voice->positionMs();
    _voice->stop();
  }
  bool isStopped() const { return _isStopped; }
  bool hasEnded() const { return !_isWaiting && (!_voice || _voice->isOver()); }

 private:
  Voice::Options _options;
  std::shared_ptr<Voice> _voice;
  std::optional<double> _stoppedAtMs;
  bool _isWaiting = true;
  bool _isStopped = false;
};

MixedSound::MixedSound(std::shared_ptr<Files> files, std::shared_ptr<BackgroundWork> work)
    : _files(std::move(files)), _work(std::move(work)) {}

MixedSound::~MixedSound() = default;

std::shared_ptr<SoundSource> MixedSound::packaged(std::string_view name) {
  auto bytes = readPackagedSound(*_files, name);
  const auto file = bytes ? std::make_shared<const Bytes>(std::move(*bytes)) : nullptr;
  // Opened once here to find out whether it can be played and how long it is. This reader is then
  // dropped: each play opens its own over the same shared bytes, so plays can overlap.
  const auto reader = file ? openSound(file) : nullptr;
  if (!reader) {
    debugOutput("No packaged sound " + std::string(name));
    return nullptr;
  }
  return make<Source>(
      weak_from_this(), [file] { return openSound(file); }, Source::Opening::AtOnce, reader->lengthMs());
}

// The file is in memory only while it is heard.
std::shared_ptr<SoundSource> MixedSound::streamed(std::string_view url) {
  // Holds `_files` and not this object, as the work may outlast it. An address that can't be read
  // gives empty bytes to `openSound`.
  const auto open = [files = _files, url = std::string(url)] {
    return openSound(std::make_shared<const Bytes>(files->readUrl(url).value_or(Bytes())));
  };
  return make<Source>(weak_from_this(), open, Source::Opening::Beside);
}

std::shared_ptr<SoundSource> MixedSound::opened(Open open) {
  return make<Source>(weak_from_this(), std::move(open), Source::Opening::Beside);
}

std::shared_ptr<SoundChannel> MixedSound::play(const std::shared_ptr<Source>& source,
                                               const Voice::Options& options) {
  // With all channels taken the caller gets null. A source opened beside is opened even so, and
  // can learn its length; one opened at once is left alone.
  const auto channel = _channels.size() < MaxChannels ? make<Channel>(options) : nullptr;
  if (channel) _channels.push_back(channel);
  // A slot shared by both steps: `open` fills it, perhaps on another thread, and `start` reads it
  // afterwards. It stays null if the file could not be opened.
  const auto voice = std::make_shared<std::shared_ptr<Voice>>();
  const auto open = [open = source->open, options, voice] {
    if (auto sound = open()) *voice = std::make_shared<Voice>(std::move(sound), options);
  };
  const auto start = [self = weak_from_this(), source, channel, voice] {
    source->learn(voice->get());
    const auto sound = self.lock();
    // The channel sets the current volume before the voice joins the mix, so no sample is mixed at
    // an outdated one.
    if (sound && channel && channel->start(*voice)) sound->add(*voice);
  };
  if (source->opening == Source::Opening::Beside) {
    _work->post(open, start);
  } else if (channel) {
    open();
    start();
  }
  return channel;
}

void MixedSound::add(const std::shared_ptr<Voice>& voice) {
  const std::lock_guard lock(_mixing);
  _voices.push_back(voice);
}

void MixedSound::run() {
  // Channels stopped by the game leave without "soundComplete".
  std::erase_if(_channels, [](const auto& channel) { return channel->isStopped(); });
  // Ended channels are taken out of the list before any listener hears of them, since a listener
  // may call `play`, which adds to that list. The stable partition keeps them in the order in
  // which they were started.
  const auto firstEnded = std::stable_partition(_channels.begin(), _channels.end(),
                                                [](const auto& channel) { return !channel->hasEnded(); });
  const std::vector<std::shared_ptr<Channel>> ended(firstEnded, _channels.end());
  _channels.erase(firstEnded, _channels.end());
  for (const auto& channel : ended) {
    if (channel->isStopped()) continue;  // by a listener of the one before
    // Stopped before the notice, so that the position is fixed and a `stop` from the listener does
    // nothing more.
    channel->stop();
    channel->dispatch("soundComplete");
  }
}

void MixedSound::mix(std::span<float> stereo) {
  std::fill(stereo.begin(), stereo.end(), 0.0F);
  const std::lock_guard lock(_mixing);
  for (const auto& voice : _voices) voice->mixInto(stereo);
  std::erase_if(_voices, [](const auto& voice) { return voice->isOver(); });
  // Bent once, after all voices are summed: two voices at 0.6 give 1.2, which neither shows alone.
  std::transform(stereo.begin(), stereo.end(), stereo.begin(), bent);
}

// Voices are told to stop but stay in the list until `mix` finds them over, so the fade is heard
// only if mixing goes on.
void MixedSound::fadeOut() {
  const std::lock_guard lock(_mixing);
  for (const auto& voice : _voices) voice->stop();
}

namespace {

class HeardSound : public MixedSound {
 public:
  using MixedSound::MixedSound;
  // After this body `_speakers` is destroyed, before the base class with the voices and the lock
  // that its callback uses.
  ~HeardSound() override { fadeOut(); }
  void run() override {
    _speakers.run();
    MixedSound::run();
  }

 private:
  Speakers _speakers{Voice::MixRate, [this](std::span<float> stereo) { mix(stereo); }, &SoundOutput::open};
};

}  // namespace

std::shared_ptr<Sound> makeSound(std::shared_ptr<Files> files, std::shared_ptr<BackgroundWork> work) {
  return std::make_shared<HeardSound>(std::move(files), std::move(work));
}
