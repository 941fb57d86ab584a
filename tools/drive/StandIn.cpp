/*
 * Puts a scripted server behind the network of a session yet to start. addStandIn() makes the
 * shared front and queues connectDevice(), which the session calls before it builds its device.
 * standIn() needs addStandIn() first, as the front is null until then.
 */
#include "drive/StandIn.h"

#include <filesystem>

#include "game/core/settings/GameSettings.h"
#include "platform/data/ValueCodec.h"

namespace {

std::shared_ptr<standin::ScriptedFront>& theFront() {
  static std::shared_ptr<standin::ScriptedFront> front;
  return front;
}

// The device's clock is made with the device, after the services that are handed to it.
class InstalledClock : public Clock {
 public:
  // Looks the clock up at each call, so this object can be made before there is one.
  std::int64_t runTimeMs() const override { return Platform::the().clock->runTimeMs(); }
  double wallClockMs() const override { return Platform::the().clock->wallClockMs(); }
  double timeZoneMs() const override { return Platform::the().clock->timeZoneMs(); }
};

void connectDevice(HostOptions& device) {
  Platform& services = device.services;
  StepHost::provideFiles(device);
  const auto http =
      std::make_shared<ScriptedHttpClient>(services.files, services.work, std::make_shared<InstalledClock>());
  standIn().connect(*http);
  services.http = http;
  GameSettings::configure(valueFromJson(standIn().server.configuration).map());
}

}  // namespace

void addStandIn(Session::Options& options) {
  if (!options.userFolder.empty()) std::filesystem::create_directories(options.userFolder);
  // A further call replaces the front, so don't keep a reference from standIn() across it.
  theFront() = std::make_shared<standin::ScriptedFront>(
      options.userFolder.empty() ? "" : options.userFolder + "/standin.sqlite");
  theFront()->isOn = false;
  options.beforeDevice.push_back(&connectDevice);
}

standin::ScriptedFront& standIn() {
  return *theFront();
}
