/*
 * Sets up the services the program runs on and drives it round by round. The constructor chooses
 * between the window's GPU context and a recording one, then `install` fills the empty places in
 * the caller's set and publishes it through `Platform`. From then on `deliver` launches the
 * program in its first round and hands it what has arrived or come due, and `frame` moves the
 * display on and composes it. The steps find each other's services through `Platform::the()`, so
 * `install` has to come before them.
 */
#include "platform/window/Host.h"

#include "platform/core/Clock.h"
#include "platform/core/Memory.h"
#include "platform/core/Random.h"
#include "platform/core/Timer.h"
#include "platform/data/Files.h"
#include "platform/data/Http.h"
#include "platform/data/ObjectStores.h"
#include "platform/display/Display.h"
#include "platform/display/Fonts.h"
#include "platform/display/PixelMemory.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/gpu/GlWindow.h"
#include "platform/services/AbsentServices.h"
#include "platform/services/Application.h"
#include "platform/services/EncryptedStore.h"
#include "platform/services/Locale.h"
#include "platform/services/SystemBrowser.h"
#include "platform/sound/Sound.h"

namespace {

// Fills an empty place; a stand-in stays.
template <class Service, class Make>
void provide(std::shared_ptr<Service>& place, Make make) {
  if (!place) place = make();
}

}  // namespace

// The members are made in the header's order: `_window` has taken over the parameter by the time
// `_gpu` is chosen, which is why the member is tested and not the emptied parameter.
Host::Host(const HostOptions& options, std::shared_ptr<GlWindow> window, int workThreads)
    : _window(std::move(window)),
      _work(options.services.work ? options.services.work : std::make_shared<BackgroundWork>(workThreads)),
      _gpu(_window ? makeGlGpu(_window) : makeRecordingGpu()),
      _arguments(options.arguments) {
  keepNoLargeBlocks();
  install(options);
  // Last, because it takes the display that `install` has just published. Without a window there
  // is none, and `frame` answers false.
  if (_window) _compositor = std::make_unique<Compositor>(_window, _gpu, Platform::the().display);
}

Host::~Host() {
  _compositor.reset();
  _work->close();  // a job may hold the files, and these the work
  Platform::install({});
}

void Host::install(const HostOptions& options) {
  const int width = _window ? _window->width() : options.width;
  const int height = _window ? _window->height() : options.height;

  // A copy that the makers below read from while it fills up. This fixes their order: the clock
  // before timers, display and HTTP, the files before HTTP and sound.
  Platform all = options.services;
  all.gpu = _gpu;
  all.work = _work;
  provide(all.clock, [] { return std::make_shared<SystemClock>(); });
  provide(all.random, [] { return std::make_shared<SeededRandom>(); });
  provide(all.timers, [&] { return std::make_shared<Timers>(all.clock); });
  provide(all.application, [] { return make<Application>(); });
  provide(all.display, [&] { return std::make_shared<Display>(width, height, all.clock); });
  provide(all.fonts, makeFonts);
  provide(all.symbols, [&] { return makeSymbolLibrary(options.packageFolder + "/symbols"); });
  provide(all.files, [&] { return makeFiles(options.userFolder + "/files", options.packageFolder, _work); });
  provide(all.http, [&] { return makeHttpClient(all.files, _work, all.clock, options.plainHttpHosts); });
  provide(all.sound, [&] { return makeSound(all.files, _work); });
  provide(all.locale, [&] { return makeLocaleServices(options.languages); });
  provide(all.stores, [&] { return makeObjectStores(options.userFolder + "/stores"); });
  provide(all.secrets, [&] { return makeEncryptedStore(options.userFolder + "/secrets"); });
  provide(all.browser, makeSystemBrowser);
  provideAbsentServices(all);

  auto& device = all.application->device;
  device.screenWidth = width;
  device.screenHeight = height;
  const auto languages = all.locale->preferredLanguages();
  // A language already set stays. Otherwise the first two letters of the first preferred one
  // count, "de-AT" giving "de", and an empty list gives "en".
  if (device.language.empty()) device.language = languages.empty() ? "en" : languages.front().substr(0, 2);
  Platform::install(std::move(all));
}

void Host::launch() {
  // Set before the events, so that a round begun from one of their handlers does not launch again.
  _launched = true;
  const auto application = Platform::the().application;
  application->dispatch("loaded");
  application->returnFromBackground();
  InvokeEvent invoke("standard", _arguments);
  application->dispatchEvent(invoke);
}

void Host::deliver() {
  if (!_launched) launch();
  const Platform& services = Platform::the();
  services.http->run();  // an answer that lies there is in time, however long the program stood still
  services.timers->run();
  _gpu->run();
  _work->run();
  services.sound->run();
  constexpr int RoundsWithoutNeed = 300;
  // Counted in rounds, not in time: the counter is raised before the test, so this first happens
  // in round 300.
  if (++_rounds % RoundsWithoutNeed == 0) PixelMemory::dropUnused();
}

bool Host::frame() {
  // Runs without a compositor too, so the program's frames go on when nothing is drawn.
  Platform::the().display->frame();
  return _compositor && _compositor->compose();
}
