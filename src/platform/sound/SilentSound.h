#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/sound/Sound.h"

class Clock;

// Plays nothing, with the timing of the real thing on a clock that is handed in, and keeps a record: for
// tests and runs without a window.
class SilentSound : public Sound, public std::enable_shared_from_this<SilentSound> {
 public:
  struct Play {
    std::string sound;  // name or address
    double startMs;
    int extraRepeats;
    double volume;
    double pitch;
  };

  // Lengths come from the files. Without files every name is a sound of `defaultLengthMs`.
  explicit SilentSound(std::shared_ptr<Clock> clock, std::shared_ptr<Files> files = nullptr);
  ~SilentSound() override;

  std::vector<Play> plays;  // in order, refused ones left out
  bool refusing = false;    // every play gives none
  double defaultLengthMs = 1000;
  std::map<std::string, double> lengthsMs;  // by name or address, before the files; 0: missing
  int playingCount() const { return static_cast<int>(_channels.size()); }
  std::vector<double> volumes() const;  // of what plays, the latest last

  std::shared_ptr<SoundSource> packaged(std::string_view name) override;
  std::shared_ptr<SoundSource> streamed(std::string_view url) override;
  std::shared_ptr<SoundSource> opened(Open open) override;  // never opens: `defaultLengthMs`
  void run() override;

 private:
  class Source;
  class Channel;
  double lengthOf(const std::string& name, bool isUrl) const;

  std::shared_ptr<Clock> _clock;
  std::shared_ptr<Files> _files;
  std::vector<std::shared_ptr<Channel>> _channels;
  std::vector<std::shared_ptr<Source>> _loading;
};
