#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <span>
#include <thread>

class SoundOutput;

// The machine's speakers, which take what `fill` gives. They are looked for on a thread of their own, for a
// sound server may take half a minute to answer, and again whenever they are lost. Little is queued, so that
// a tap is heard at once; a machine that can't keep up with that gets a longer queue.
class Speakers {
 public:
  // Of the next frames: left and right in turn. Called on several threads, one at a time.
  using Fill = std::function<void(std::span<float>)>;
  using Open =
      std::function<std::unique_ptr<SoundOutput>(int framesPerSecond, std::chrono::milliseconds queued)>;
  Speakers(int framesPerSecond, Fill fill, Open open);
  ~Speakers();  // takes a last moment, in which `fill` may fade out
  Speakers(const Speakers&) = delete;
  Speakers& operator=(const Speakers&) = delete;

  // While there are no speakers this takes what they would have taken. The main loop calls it.
  void run();

 private:
  struct Shared;
  static void keepPlaying(const std::shared_ptr<Shared>& shared);

  std::shared_ptr<Shared> _shared;
  std::thread _thread;
  bool _isMissing = false;
};
