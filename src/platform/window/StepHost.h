#pragma once

#include "platform/core/Clock.h"
#include "platform/window/Host.h"

// The device without a display, moved by hand: tests, `drive`, pictures. Time passes only in `step`; input
// goes to Platform::the().display between two steps.
class StepHost : public Host {
 public:
  enum class Picture { Drawn, Recorded };  // by the software rasteriser, or not at all
  static constexpr double FrameMs = 1000.0 / 60;

  // Sound is silent unless `services` holds another one.
  explicit StepHost(HostOptions options, Picture picture = Picture::Drawn);

  // For services that are handed in and need files: what `options` will have, too.
  static void provideFiles(HostOptions& options);

  // Lets time pass, delivers what came due, runs one frame.
  void step(double ms = FrameMs);
  // The same with nothing drawn, as for a frame that only makes up for lost time.
  void stepUnseen();
  // The composed screen of the last frame. A recorded GPU picture is black.
  std::shared_ptr<Bitmap> picture();

  SteppedClock& clock() const { return *_clock; }

 private:
  StepHost(HostOptions options, Picture picture, std::shared_ptr<SteppedClock> clock);
  StepHost(const HostOptions& ready, std::shared_ptr<SteppedClock> clock, Picture picture);
  std::shared_ptr<SteppedClock> _clock;
};
