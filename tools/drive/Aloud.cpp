/*
 * Hooks real sound and a real-time timer into the options, which must happen before a session is
 * made from them.
 */
#include "drive/Aloud.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "platform/sound/Sound.h"

void addSpeakers(Session::Options& options) {
  options.beforeDevice.push_back([](HostOptions& host) {
    // The files must be provided first, since makeSound takes them from the services.
    StepHost::provideFiles(host);
    host.services.sound = makeSound(host.services.files, host.services.work);
  });
}

void playAloud(Session::Options& options) {
  using std::chrono::steady_clock;
  addSpeakers(options);
  options.timer = [next = steady_clock::now()](const std::function<void()>& work, bool isFrame) mutable {
    work();
    if (!isFrame) return;
    constexpr std::chrono::duration<double, std::milli> Frame(StepHost::FrameMs);
    // After a late frame the schedule starts anew from now, without a rush to catch up.
    next = std::max(next + std::chrono::duration_cast<steady_clock::duration>(Frame), steady_clock::now());
    std::this_thread::sleep_until(next);
  };
}
