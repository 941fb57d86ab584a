/*
 * Runs three voices, the track, the loop and the interlude, in one Player behind the static
 * functions. Playing the course's track plans the loop: once the track's length is known, a timer
 * starts the loop shortly before its end. A pause and an interlude both hold() track and loop, and
 * goOn() resumes them. The handlers for ended sounds compare the event's target with the voice's
 * present channel, so a late event of a replaced channel changes nothing.
 */
#include "game/kit/assets/Music.h"

#include <algorithm>
#include <map>
#include <optional>
#include <utility>

#include "framework/Console.h"
#include "game/core/settings/Settings.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/sound/Sound.h"

namespace {

constexpr double OverlapMs = 2000;  // the loop comes in this long before the course's track ends

// One of the channels. In a pause the channel has stopped, and its place is kept.
struct Voice {
  std::shared_ptr<SoundSource> sound;
  std::shared_ptr<SoundChannel> channel;
  // Set by pause(), cleared by start() and stop(). goOn() restarts only voices that have it.
  std::optional<double> pausedAtMs;

  bool start(const Listener& onEnd, double startMs, double volume) {
    pausedAtMs.reset();
    channel = sound ? sound->play(startMs, 0, volume) : nullptr;
    if (channel) channel->addEventListener("soundComplete", onEnd);
    return channel != nullptr;
  }
  void stop() {
    if (channel) channel->stop();
    channel.reset();
    pausedAtMs.reset();
  }
  // The channel is kept though it has stopped, so a paused voice still counts as in use:
  // isGameLoopPlaying() stays true, and a broken interlude still holds back the track.
  void pause() {
    if (!channel) return;
    pausedAtMs = channel->positionMs();
    channel->stop();
  }
  double positionMs() const { return channel ? channel->positionMs() : 0; }
  void setVolume(double volume) {
    if (channel) channel->setVolume(volume);
  }
};

class Player : public Object {
 public:
  std::map<std::string, std::shared_ptr<SoundSource>> sounds;

  void play(const std::string& id, bool loop);
  void stopTrack();
  void playGameLoop();
  void stopGameLoop();
  void pause();
  void unpause();
  void playInterlude(const std::shared_ptr<SoundSource>& tune);
  void breakInterlude();
  void endInterlude();
  void setVolume(double volume);
  void setBackground(bool inBackground);

  bool isGameLoopPlaying() const { return _loop.channel != nullptr; }

 private:
  void trackEnded(Event& event);
  void loopEnded(Event& event);
  void trackLoaded(Event& event);
  void planGameLoop();
  void startLoopTimer();
  void startInterlude();
  void interludeEnded(Event& event);
  void hold();
  void goOn();

  double volumeOf(double chosen) const { return Settings::Mute || _inBackground ? 0 : chosen; }
  double volume() const { return volumeOf(Settings::MusicVolume); }

  std::string _currentId;
  bool _repeats = false;
  Voice _track, _loop, _interlude;
  bool _isInterludeBroken = false;
  int _pauseDepth = 0;
  bool _inBackground = false;

  // The loop is to take over from the track, once that is known to be long enough.
  bool _loopWaits = false;
  // May be missing while _loopWaits is set: the track's length isn't known yet, or
  // startLoopTimer() was called during a pause or an interlude.
  std::shared_ptr<Timer> _loopTimer;
};

void Player::play(const std::string& id, bool loop) {
  if (id == _currentId) return;
  stopTrack();
  _repeats = loop;
  // Kept even when the id has no sound, so asking for the same silence again neither does anything
  // nor warns again.
  _currentId = id;
  const auto sound = sounds.find(id);
  if (sound == sounds.end() || !sound->second) return Console::warning("Unknown music: " + id);

  _track.sound = sound->second;
  if (!_track.start(bind(&Player::trackEnded), 0, volume())) {
    debugOutput("Music: Failed to play sound (" + id + ").");
  }
  if (id == Music::Game) planGameLoop();
}

void Player::stopTrack() {
  if (!_track.channel) return;
  _track.stop();
  _currentId.clear();
}

void Player::trackEnded(Event& event) {
  if (event.target != _track.channel.get()) return;
  // Copied, because stopTrack() clears _currentId. It has to be cleared, or play() would take the
  // track for one that is still playing.
  const std::string id = _currentId;
  stopTrack();
  if (_repeats && id != Music::Game) return play(id, true);
  // A broken track ends at once, and has no length to wait for.
  if (_loopWaits && !_loopTimer) playGameLoop();
}

// The loop.

void Player::planGameLoop() {
  // Comes first, since it also clears _loopWaits.
  stopGameLoop();
  _loopWaits = true;
  if (_track.sound->lengthMs() > 0) return startLoopTimer();
  _track.sound->addEventListener("loaded", bind(&Player::trackLoaded));
}

void Player::trackLoaded(Event& event) {
  // Listens once per plan. The course may have got another track while this one was loading, hence
  // the comparison of the sound below.
  event.target->removeEventListener("loaded", bind(&Player::trackLoaded));
  if (_loopWaits && event.target == _track.sound.get()) startLoopTimer();
}

// From wherever the track is now.
void Player::startLoopTimer() {
  // goOn() calls this again when the hold is over.
  if (_pauseDepth > 0 || _interlude.channel) return;
  // A track of 60000 ms that is at 10000 gets a delay of 48000. One shorter than the overlap gives
  // a negative value, and the loop starts without delay.
  const double delayMs = _track.sound->lengthMs() - OverlapMs - _track.positionMs();
  _loopTimer = Timer::once(std::max(0.0, delayMs), bind(&Player::playGameLoop));
}

void Player::playGameLoop() {
  stopGameLoop();
  _loop.sound = sounds[Music::GameLoop];
  _loop.start(bind(&Player::loopEnded), 0, volume());
}

void Player::loopEnded(Event& event) {
  if (event.target == _loop.channel.get()) playGameLoop();
}

void Player::stopGameLoop() {
  if (_loopTimer) _loopTimer->stop();
  _loopTimer.reset();
  _loopWaits = false;
  _loop.stop();
}

// The interlude.

void Player::playInterlude(const std::shared_ptr<SoundSource>& tune) {
  if (volumeOf(Settings::EffectsVolume) == 0) return endInterlude();
  // A broken interlude passes: it goes on from its kept place, with the tune given now. Track and
  // loop are held already in that case, so hold() is left out.
  if (_interlude.channel && !_isInterludeBroken) return;
  if (!_interlude.channel) hold();
  _interlude.sound = tune;
  startInterlude();
}

void Player::startInterlude() {
  _isInterludeBroken = false;
  // Read before start(), which resets pausedAtMs. A new interlude has none and begins at 0.
  const double startMs = _interlude.pausedAtMs.value_or(0), volume = volumeOf(Settings::EffectsVolume);
  if (!_interlude.start(bind(&Player::interludeEnded), startMs, volume)) goOn();
}

// Track and loop stay held until the interlude is resumed or ended; unpause() doesn't revive a
// broken one.
void Player::breakInterlude() {
  _interlude.pause();
  _isInterludeBroken = true;
}

void Player::interludeEnded(Event& event) {
  if (event.target == _interlude.channel.get()) endInterlude();
}

void Player::endInterlude() {
  if (!_interlude.channel) return;
  // Releases the channel before goOn(), because startLoopTimer() refuses to work while the
  // interlude has one. In a pause, goOn() is left to the last unpause().
  _interlude.stop();
  if (_pauseDepth == 0) goOn();
}

// Pause and volume.

void Player::pause() {
  if (++_pauseDepth > 1) return;
  hold();
  _interlude.pause();
}

void Player::unpause() {
  // Only the call that brings the depth to 0 resumes anything: after two pauses the first
  // unpause() does nothing. One without a pause is ignored.
  if (_pauseDepth == 0 || --_pauseDepth > 0) return;
  if (!_interlude.channel) return goOn();
  if (!_isInterludeBroken) startInterlude();
}

void Player::hold() {
  _track.pause();
  _loop.pause();
  // Its delay was reckoned from the running track, so goOn() makes a new timer from the kept place
  // instead of continuing this one.
  if (_loopTimer) _loopTimer->stop();
}

void Player::goOn() {
  if (_track.pausedAtMs) _track.start(bind(&Player::trackEnded), *_track.pausedAtMs, volume());
  if (_loop.pausedAtMs) _loop.start(bind(&Player::loopEnded), *_loop.pausedAtMs, volume());
  // With a length of 0 the track is still loading, and trackLoaded() starts the timer later.
  if (!_loopWaits || _track.sound->lengthMs() == 0) return;
  _track.channel ? startLoopTimer() : playGameLoop();
}

// Leaves out the interlude, which follows the effects' volume.
void Player::setVolume(double volume) {
  const double heard = _inBackground ? 0 : volume;
  _track.setVolume(heard);
  _loop.setVolume(heard);
}

void Player::setBackground(bool inBackground) {
  if (std::exchange(_inBackground, inBackground) == inBackground) return;
  setVolume(volume());
  _interlude.setVolume(volumeOf(Settings::EffectsVolume));
}

// Gives a reference to the pointer itself, so that init() can put a new Player in its place.
std::shared_ptr<Player>& player() {
  static auto player = make<Player>();
  return player;
}

}  // namespace

void Music::init() {
  player()->stopTrack();
  player()->stopGameLoop();
  player() = make<Player>();
  for (const auto& [id, file] : {std::pair{GameLoop, "gameplay_loop"}, std::pair{Title, "title_loop"}}) {
    player()->sounds[id] = Platform::the().sound->packaged(file);
  }
}

void Music::play(const std::string& id, bool loop) {
  player()->play(id, loop);
}
void Music::stop() {
  // The track goes first: ending an interlude calls goOn(), which would otherwise start the held
  // track again.
  player()->stopTrack();
  player()->endInterlude();
}
void Music::setGameMusic(std::shared_ptr<SoundSource> track) {
  player()->sounds[Game] = std::move(track);
}

void Music::playGameLoop() {
  player()->playGameLoop();
}
void Music::stopGameLoop() {
  player()->stopGameLoop();
}
bool Music::isGameLoopPlaying() {
  return player()->isGameLoopPlaying();
}

void Music::playInterlude(const std::shared_ptr<SoundSource>& tune) {
  player()->playInterlude(tune);
}
void Music::breakInterlude() {
  player()->breakInterlude();
}
void Music::endInterlude() {
  player()->endInterlude();
}

void Music::pause() {
  player()->pause();
}
void Music::unpause() {
  player()->unpause();
}

void Music::volumeChanged(double volume) {
  // While muted the new value isn't applied here; mutingChanged() takes it from Settings when the
  // sound comes back.
  if (!Settings::Mute) player()->setVolume(volume);
}
void Music::mutingChanged(bool muted) {
  player()->setVolume(muted ? 0 : Settings::MusicVolume);
}
void Music::setBackground(bool inBackground) {
  player()->setBackground(inBackground);
}
