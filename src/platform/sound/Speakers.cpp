/*
 * Runs a thread that opens an output, feeds it small blocks from `fill`, and opens another when it
 * is lost or its queue proves too short. The thread and the main loop share one locked state:
 * while nothing plays, run() calls `fill` for the time that has passed and drops the result. On
 * destruction the thread may take a last few blocks, and is left behind if it doesn't finish soon.
 */
#include "platform/sound/Speakers.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <utility>
#include <vector>

#include "platform/core/DebugOutput.h"
#include "platform/sound/SoundOutput.h"

namespace {

using std::chrono::steady_clock;
using namespace std::chrono_literals;

constexpr std::size_t FramesAtOnce = 128;
constexpr auto LooksAgainAfter = 1s;
constexpr auto PatienceAtEnd = 500ms;
constexpr std::size_t FramesAtEnd = 1024;  // in which the sound may fade out

// How much is queued.
class Queue {
 public:
  std::chrono::milliseconds length() const { return _length; }

  // Told whenever it has run dry. True: that happens again and again, and it is longer now.
  bool grows() {
    const auto now = steady_clock::now();
    // Runs dry count together while each follows the last within ten seconds. At 0, 4 and 9 s the
    // third turns 24 ms into 48; at 0, 4 and 15 s the gap of 11 starts the count again.
    if (now - std::exchange(_dryAt, now) > Memory) _timesDry = 0;
    if (++_timesDry < TimesBorne || _length >= Longest) return false;
    _length *= 2;
    _timesDry = 0;
    return true;
  }

 private:
  static constexpr auto Shortest = 24ms, Longest = 96ms;
  static constexpr int TimesBorne = 3;
  static constexpr auto Memory = 10s;

  std::chrono::milliseconds _length = Shortest;
  steady_clock::time_point _dryAt;
  int _timesDry = 0;
};

}  // namespace

// What the program shares with the thread that plays, which may outlive it.
struct Speakers::Shared {
  enum class State { Looking, Playing, Missing };
  const int framesPerSecond;
  const Fill fill;
  const Open open;

  std::mutex mutex;
  std::condition_variable changed;
  State state = State::Looking;
  bool isClosing = false;
  std::size_t lastFrames = FramesAtEnd;  // to be taken while closing
  bool hasClosed = false;
  steady_clock::time_point takenUntil = steady_clock::now();

  // False at the program's end.
  bool take(std::span<float> stereo) {
    const std::lock_guard lock(mutex);
    if (isClosing && lastFrames == 0) return false;
    // The 1024 last frames make eight blocks of 128, and the ninth call is turned away.
    if (isClosing) lastFrames -= std::min(lastFrames, stereo.size() / 2);
    // Called under the lock, which keeps the two threads from filling at once. A `fill` that
    // called run() would wait for itself.
    fill(stereo);
    takenUntil = steady_clock::now();
    state = State::Playing;
    return true;
  }
  bool waitWithout(steady_clock::duration time) {
    std::unique_lock lock(mutex);
    state = State::Missing;
    return !changed.wait_for(lock, time, [this] { return isClosing; });
  }
};

Speakers::Speakers(int framesPerSecond, Fill fill, Open open)
    : _shared(new Shared{framesPerSecond, std::move(fill), std::move(open)}),
      _thread(&Speakers::keepPlaying, _shared) {}

Speakers::~Speakers() {
  std::unique_lock lock(_shared->mutex);
  _shared->isClosing = true;
  _shared->changed.notify_all();
  const bool hasClosed =
      _shared->changed.wait_for(lock, PatienceAtEnd, [this] { return _shared->hasClosed; });
  // Set before the lock is released, so that a thread left behind can't call `fill` once the
  // things it uses are gone.
  _shared->lastFrames = 0;
  lock.unlock();
  hasClosed ? _thread.join() : _thread.detach();  // a server that doesn't answer must not hold up the end
}

void Speakers::keepPlaying(const std::shared_ptr<Shared>& shared) {
  SDL_SetThreadPriority(SDL_THREAD_PRIORITY_HIGH);
  Queue queue;
  bool plays = false;
  do {
    const auto output = shared->open(shared->framesPerSecond, queue.length());
    std::array<float, 2 * FramesAtOnce> stereo;
    plays = output != nullptr;
    // When the queue grows, `plays` is still true, so the next output is opened without the wait.
    // The old one is destroyed before that, at the end of the outer loop's body.
    while (plays && !(output->hasRunDry() && queue.grows())) {
      plays = shared->take(stereo) && output->play(stereo);
    }
  } while (plays || shared->waitWithout(LooksAgainAfter));
  // The last output is gone by now, so the destructor's patience has to cover the playing of its
  // queue too.
  const std::lock_guard lock(shared->mutex);
  shared->hasClosed = true;
  shared->changed.notify_all();
}

void Speakers::run() {
  const std::lock_guard lock(_shared->mutex);
  const bool isMissing = _shared->state == Shared::State::Missing;
  if (isMissing && !_isMissing) debugOutput("No sound device: the game is silent");
  _isMissing = isMissing;
  if (_shared->state == Shared::State::Playing) return;

  constexpr std::chrono::duration<double> MostAtOnce = 1s;  // after a standstill of the whole program
  const auto now = steady_clock::now();
  // After 16 ms at 44100 frames per second 705 frames are taken; after a standstill of five
  // seconds, one second is taken and four are dropped.
  const auto passed = std::min<std::chrono::duration<double>>(now - _shared->takenUntil, MostAtOnce);
  _shared->takenUntil = now;
  std::vector<float> unheard(2 * static_cast<std::size_t>(passed.count() * _shared->framesPerSecond));
  _shared->fill(unheard);
}
