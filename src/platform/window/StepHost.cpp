#include "platform/window/StepHost.h"

#include "platform/data/Files.h"
#include "platform/display/Display.h"
#include "platform/gpu/GlWindow.h"
#include "platform/sound/SilentSound.h"

namespace {

HostOptions withStandIns(HostOptions options, const std::shared_ptr<SteppedClock>& clock) {
  // Replaces a clock of the caller's: the services must read the one that the steps advance.
  options.services.clock = clock;
  // One missing side replaces both: 800 by 0 becomes 1024 by 768.
  if (options.width <= 0 || options.height <= 0) {
    options.width = 1024;
    options.height = 768;
  }
  // Before the sound, which is given the files.
  StepHost::provideFiles(options);
  Platform& services = options.services;
  if (!services.sound) services.sound = std::make_shared<SilentSound>(clock, services.files);  // true lengths
  return options;
}

std::shared_ptr<GlWindow> makeSurface(const HostOptions& options) {
  return std::make_shared<GlWindow>(GlWindow::Options{
      .title = options.title, .width = options.width, .height = options.height, .headless = true});
}

}  // namespace

StepHost::StepHost(HostOptions options, Picture picture)
    : StepHost(std::move(options), picture, std::make_shared<SteppedClock>()) {}

StepHost::StepHost(HostOptions options, Picture picture, std::shared_ptr<SteppedClock> clock)
    : StepHost(withStandIns(std::move(options), clock), clock, picture) {}

StepHost::StepHost(const HostOptions& ready, std::shared_ptr<SteppedClock> clock, Picture picture)
    : Host(ready, picture == Picture::Drawn ? makeSurface(ready) : nullptr, 0), _clock(std::move(clock)) {}

void StepHost::provideFiles(HostOptions& options) {
  Platform& services = options.services;
  // The files are built on this work, and `Host` takes the same one from the options.
  if (!services.work) services.work = std::make_shared<BackgroundWork>();
  if (!services.files) {
    services.files = makeFiles(options.userFolder + "/files", options.packageFolder, services.work);
  }
}

void StepHost::step(double ms) {
  if (window()) window()->swap();  // the last picture has been looked at
  // Before the round, so that a timer due in 60 ms runs within a step of 100.
  _clock->advance(ms);
  deliver();
  static_cast<void>(frame());  // `picture` makes up for one that is left out
}

void StepHost::stepUnseen() {
  _clock->advance(FrameMs);
  deliver();
  Display& display = *Platform::the().display;
  // Holds for this one display frame only; the compositor is not asked, so nothing new is
  // composed.
  display.isUnseenStep = true;
  display.frame();
  display.isUnseenStep = false;
}

std::shared_ptr<Bitmap> StepHost::picture() {
  // Without a surface there is no compositor, so the display draws itself onto a bitmap of its own
  // size.
  if (compositor()) return compositor()->picture();
  const Display& display = *Platform::the().display;
  auto screen = std::make_shared<Bitmap>(display.width(), display.height(), false, 0xFF000000);
  Platform::the().display->drawOver(*screen);
  return screen;
}
