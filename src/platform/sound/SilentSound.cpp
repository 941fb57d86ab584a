/*
 * Works out from a clock where sounds would be, and records each accepted play. A source's play()
 * adds an entry to `plays` and a channel to the list that run() sweeps. Channels have no timer:
 * their position follows from the clock whenever it is asked for, so an end is reported only when
 * run() is called. The same run() finishes the loading of streamed sources.
 */
#include "platform/sound/SilentSound.h"

#include <algorithm>
#include <cmath>

#include "platform/core/Clock.h"
#include "platform/sound/SoundFile.h"

class SilentSound::Channel : public SoundChannel {
 public:
  // With a length of 1000, a start of 400 and one extra repeat, the end lies at 2000 on a scale
  // that begins at 400, so it comes 1600 ms after the start.
  Channel(std::shared_ptr<Clock> clock, double lengthMs, const Play& play)
      : _clock(std::move(clock)),
        _lengthMs(lengthMs),
        _startMs(std::clamp(play.startMs, 0.0, lengthMs)),
        _endMs(lengthMs * (play.extraRepeats + 1)),
        _startedAtMs(_clock->runTimeMs()),
        _volume(play.volume) {}

  void setVolume(double volume) override { _volume = volume; }
  double volume() const override { return _volume; }
  // The end is asked first: fmod would give 0 there, and a sound of length 0, which ends at once,
  // must not be divided by.
  double positionMs() const override { return ended() ? _lengthMs : std::fmod(passedMs(), _lengthMs); }
  void stop() override {
    // Taken before the flag is set, as now() gives the stored time afterwards. A second stop
    // therefore keeps the time of the first.
    _stoppedAtMs = now();
    stopped = true;
  }

  bool ended() const { return passedMs() >= _endMs; }
  bool stopped = false;

 private:
  double now() const { return stopped ? _stoppedAtMs : _clock->runTimeMs(); }
  double passedMs() const { return _startMs + now() - _startedAtMs; }  // over all passes

  std::shared_ptr<Clock> _clock;
  double _lengthMs;
  double _startMs;
  double _endMs;
  double _startedAtMs;
  double _stoppedAtMs = 0;
  double _volume;
};

class SilentSound::Source : public SoundSource {
 public:
  Source(std::weak_ptr<SilentSound> sound, std::string name, double lengthMs, bool loaded)
      : _sound(std::move(sound)), _name(std::move(name)), _lengthMs(lengthMs), _loaded(loaded) {}

  double lengthMs() const override { return _loaded ? _lengthMs : 0; }

  std::shared_ptr<SoundChannel> play(double startMs, int extraRepeats, double volume, double pitch) override {
    const auto sound = _sound.lock();
    if (!sound || sound->refusing) return nullptr;
    sound->plays.push_back({_name, startMs, extraRepeats, volume, pitch});
    const auto channel = make<Channel>(sound->_clock, _lengthMs, sound->plays.back());
    sound->_channels.push_back(channel);
    return channel;
  }

  void load() {
    _loaded = true;
    if (_lengthMs > 0) dispatch("loaded");
  }

 private:
  std::weak_ptr<SilentSound> _sound;
  std::string _name;
  double _lengthMs;
  bool _loaded;
};

SilentSound::SilentSound(std::shared_ptr<Clock> clock, std::shared_ptr<Files> files)
    : _clock(std::move(clock)), _files(std::move(files)) {}
SilentSound::~SilentSound() = default;

std::vector<double> SilentSound::volumes() const {
  std::vector<double> volumes;
  for (const auto& channel : _channels) volumes.push_back(channel->volume());
  return volumes;
}

double SilentSound::lengthOf(const std::string& name, bool isUrl) const {
  if (const auto given = lengthsMs.find(name); given != lengthsMs.end()) return given->second;
  if (!_files) return defaultLengthMs;
  const auto file = isUrl ? _files->readUrl(name) : readPackagedSound(*_files, name);
  return file ? soundLengthMs(*file).value_or(0) : 0;
}

std::shared_ptr<SoundSource> SilentSound::packaged(std::string_view name) {
  const double lengthMs = lengthOf(std::string(name), false);
  if (lengthMs <= 0) return nullptr;
  return make<Source>(weak_from_this(), std::string(name), lengthMs, true);
}

std::shared_ptr<SoundSource> SilentSound::streamed(std::string_view url) {
  const auto source =
      make<Source>(weak_from_this(), std::string(url), lengthOf(std::string(url), true), false);
  _loading.push_back(source);
  return source;
}

std::shared_ptr<SoundSource> SilentSound::opened(Open) {
  return make<Source>(weak_from_this(), "opened", defaultLengthMs, true);
}

void SilentSound::run() {
  // The list is emptied first, so a listener that asks for another streamed sound adds to the next
  // round and doesn't disturb this loop.
  for (const auto& source : std::exchange(_loading, {})) source->load();

  std::vector<std::shared_ptr<Channel>> ended;
  for (const auto& channel : _channels) {
    if (!channel->stopped && channel->ended()) ended.push_back(channel);
  }
  // Ended channels leave before their listeners are told, since a listener may play the next sound
  // and so add to this list.
  std::erase_if(_channels, [](const auto& channel) { return channel->stopped || channel->ended(); });
  for (const auto& channel : ended) {
    // Asked again, because a listener called earlier in this loop may have stopped this channel.
    if (!channel->stopped) channel->dispatch("soundComplete");
  }
}
