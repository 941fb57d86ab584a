#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "platform/core/EventDispatcher.h"

class BackgroundWork;
class Files;
class SoundReader;

// One playing sound. Dispatches "soundComplete" once, after the last repeat; not after `stop`.
class SoundChannel : public EventDispatcher {
 public:
  virtual void setVolume(double volume) = 0;  // above 1 amplifies
  virtual double volume() const = 0;
  virtual double positionMs() const = 0;  // from the beginning of the sound
  virtual void stop() = 0;
};

// A sound to play any number of times. Streamed ones are opened when they are first played, and dispatch
// "loaded" once their length is known.
class SoundSource : public EventDispatcher {
 public:
  virtual double lengthMs() const = 0;  // 0 until loaded
  // extraRepeats 0 to 1000, joined without a gap; only the first pass uses the start position.
  // pitch: 2 is an octave higher. None while all channels are busy. A streamed file that is missing or broken
  // ends at once; it is looked for again each time.
  virtual std::shared_ptr<SoundChannel> play(double startMs = 0, int extraRepeats = 0, double volume = 1,
                                             double pitch = 1) = 0;
};

class Sound {
 public:
  virtual ~Sound() = default;
  virtual std::shared_ptr<SoundSource> packaged(std::string_view name) = 0;  // none when unknown
  virtual std::shared_ptr<SoundSource> streamed(std::string_view url) = 0;
  // What `open` gives on another thread, whenever it is played; none: it is silent.
  using Open = std::function<std::unique_ptr<SoundReader>()>;
  virtual std::shared_ptr<SoundSource> opened(Open open) = 0;
  // Reports ended channels; the main loop calls it between frames.
  virtual void run() = 0;
};

// Through the machine's speakers, as soon and as long as there are any: without them sounds take their time
// unheard. Packaged sounds are the package's files "sounds/NAME" with any ending of `SoundFileEndings`;
// streamed ones are read from an address of `Files::url`. SilentSound.h has the silent one.
std::shared_ptr<Sound> makeSound(std::shared_ptr<Files> files, std::shared_ptr<BackgroundWork> work);
