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
  constexpr float Straight = 0.9F, Rest = 1 - Straight;
  const float over = std::abs(sample) - Straight;
  return over <= 0 ? sample : std::copysign(Straight + Rest * std::tanh(over / Rest), sample);
}

}  // namespace

class MixedSound::Source : public SoundSource {
 public:
  using Open = std::function<std::unique_ptr<SoundReader>()>;
  enum class Opening { AtOnce, Beside };  // Beside: on another thread, for what takes long

  Source(std::weak_ptr<MixedSound> sound, Open open, Opening opening, double lengthMs = 0)
      : open(std::move(open)), opening(opening), _sound(std::move(sound)), _lengthMs(lengthMs) {}

  double lengthMs() const override { return _lengthMs; }
  std::shared_ptr<SoundChannel> play(double startMs, int extraRepeats, double volume, double pitch) override {
    const auto sound = _sound.lock();
    if (!sound) return nullptr;
    const int passes = std::clamp(extraRepeats, 0, MostRepeats) + 1;
    return sound->play(self(this), {startMs, passes, audible(volume), pitch});
  }

  void opened(const SoundReader* reader) {
    isMissing = !reader;
    const bool lengthIsNews = reader && _lengthMs == 0;
    if (lengthIsNews) _lengthMs = reader->lengthMs();
    if (lengthIsNews) dispatch("loaded");
  }

  static double audible(double volume) { return std::isfinite(volume) ? std::max(volume, 0.0) : 0; }

  const Open open;
  const Opening opening;
  bool isMissing = false;

 private:
  static constexpr int MostRepeats = 1000;

  std::weak_ptr<MixedSound> _sound;
  double _lengthMs;
};

class MixedSound::Channel : public SoundChannel {
 public:
  explicit Channel(const Voice::Options& options) : _options(options) {}

  // What is played may still have to be opened.
  std::shared_ptr<Voice> start(std::unique_ptr<SoundReader> sound) {
    _isWaiting = false;
    if (sound && !_isStopped) _voice = std::make_shared<Voice>(std::move(sound), _options);
    return _voice;
  }

  void setVolume(double volume) override {
    _options.volume = Source::audible(volume);
    if (_voice) _voice->setVolume(_options.volume);
  }
  double volume() const override { return _options.volume; }
  double positionMs() const override {
    return _voice ? _stoppedAtMs.value_or(_voice->positionMs()) : _options.startMs;
  }

  void stop() override {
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
  const auto open = [files = _files, url = std::string(url)] {
    return openSound(std::make_shared<const Bytes>(files->readUrl(url).value_or(Bytes())));
  };
  return make<Source>(weak_from_this(), open, Source::Opening::Beside);
}

std::shared_ptr<SoundSource> MixedSound::sampled(Decoder decode) {
  const auto samples = std::make_shared<std::shared_ptr<const SoundSamples>>();
  const auto open = [decode = std::move(decode), samples] {
    if (!*samples) {
      if (auto decoded = decode()) *samples = std::make_shared<const SoundSamples>(std::move(*decoded));
    }
    return openSound(*samples);
  };
  return make<Source>(weak_from_this(), open, Source::Opening::Beside);
}

std::shared_ptr<SoundChannel> MixedSound::play(const std::shared_ptr<Source>& source,
                                               const Voice::Options& options) {
  if (source->isMissing) return nullptr;
  const auto channel = _channels.size() < MaxChannels ? make<Channel>(options) : nullptr;
  if (channel) _channels.push_back(channel);
  if (source->opening == Source::Opening::AtOnce) {
    if (channel) add(channel->start(source->open()));
    return channel;
  }
  const auto reader = std::make_shared<std::unique_ptr<SoundReader>>();
  const auto start = [self = weak_from_this(), source, channel, reader] {
    source->opened(reader->get());
    const auto sound = self.lock();
    if (sound && channel) sound->add(channel->start(std::move(*reader)));
  };
  _work->post([open = source->open, reader] { *reader = open(); }, start, "sound");
  return channel;
}

void MixedSound::add(const std::shared_ptr<Voice>& voice) {
  if (!voice) return;
  const std::lock_guard lock(_mixing);
  _voices.push_back(voice);
}

void MixedSound::run() {
  std::erase_if(_channels, [](const auto& channel) { return channel->isStopped(); });
  const auto firstEnded = std::stable_partition(_channels.begin(), _channels.end(),
                                                [](const auto& channel) { return !channel->hasEnded(); });
  const std::vector<std::shared_ptr<Channel>> ended(firstEnded, _channels.end());
  _channels.erase(firstEnded, _channels.end());
  for (const auto& channel : ended) {
    if (channel->isStopped()) continue;  // by a listener of the one before
    channel->stop();
    channel->dispatch("soundComplete");
  }
}

void MixedSound::mix(std::span<float> stereo) {
  std::fill(stereo.begin(), stereo.end(), 0.0F);
  const std::lock_guard lock(_mixing);
  for (const auto& voice : _voices) voice->mixInto(stereo);
  std::erase_if(_voices, [](const auto& voice) { return voice->isOver(); });
  std::transform(stereo.begin(), stereo.end(), stereo.begin(), bent);
}

void MixedSound::fadeOut() {
  const std::lock_guard lock(_mixing);
  for (const auto& voice : _voices) voice->stop();
}

namespace {

class HeardSound : public MixedSound {
 public:
  using MixedSound::MixedSound;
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
