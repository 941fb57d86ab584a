/*
 * Gathers what the campaign service is told of this device: an id, a name and the parameters of a
 * start. Each public method fetches the device profile anew and prefers it. Without an id there, a
 * stored one serves, made up on first need; with an empty profile, the platform's own description
 * stands in for the start parameters.
 */
#include "game/services/marketing/campaign/LeanPlumDevice.h"

#include <cstdint>
#include <limits>

#include "framework/Util.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/core/Random.h"
#include "platform/services/Application.h"
#include "platform/services/Locale.h"

namespace {

// How a system describes itself: "Linux 6.1 ...", "Mac OS 10.9".
constexpr struct {
  std::string_view firstWord, name;
  std::size_t versionWord;
} KnownSystems[] = {
    {"linux", "Android", 1}, {"iphone", "iPhone OS", 2}, {"mac", "Mac OS", 2}, {"windows", "Windows", 1}};

ValueMap describedByPlatform() {
  const Application::DeviceFacts& device = Platform::the().application->device;
  const std::vector<std::string> words = Util::split(device.systemDescription, " ");
  ValueMap description;
  for (const auto& system : KnownSystems) {
    if (words.empty() || plainLowerCase(words.front()) != system.firstWord) continue;
    description["systemName"] = system.name;
    // Counted from 0: "Mac OS 10.9" splits into three words, and word 2 is "10.9". A description
    // that ends before that word goes without a systemVersion.
    if (system.versionWord < words.size()) description["systemVersion"] = words[system.versionWord];
  }
  description["locale"] = device.language;
  return description;
}

ValueMap describedByProfile(const ValueMap& profile) {
  constexpr std::pair<const char*, const char*> Names[] = {{"deviceModel", "model"},
                                                           {"systemName", "systemName"},
                                                           {"systemVersion", "systemVersion"},
                                                           {"locale", "language"}};
  ValueMap description;
  for (const auto& [parameter, key] : Names) {
    // A key that the profile lacks is left out, not filled in from the platform.
    if (profile.contains(key)) description[parameter] = profile[key];
  }
  return description;
}

// The chance in it is not the game's: a seeded run deals the same cards at its first start as at any other.
std::string madeUpDeviceId() {
  // A draw of 0.5 gives 1073741823, whose digits follow those of the time. The product fits the 32
  // bits below as long as the draw lies between 0 and 1.
  const double chance = SeededRandom().next() * std::numeric_limits<std::int32_t>::max();
  return std::to_string(static_cast<std::int64_t>(Platform::the().clock->wallClockMs())) +
         std::to_string(static_cast<std::int32_t>(chance));
}

}  // namespace

std::string LeanPlumDevice::id() {
  const ValueMap profile = ZIREvaInterface::getDeviceProfile();
  // An id in the profile wins even over one that was stored earlier, so the id can change once the
  // profile has one.
  if (!profile["id"].text().empty()) return profile["id"].text();
  if (LocalStorage::GameData()["DeviceID"].text().empty()) {
    LocalStorage::GameData()["DeviceID"] = madeUpDeviceId();
    LocalStorage::update();
  }
  return LocalStorage::GameData()["DeviceID"].text();
}

std::string LeanPlumDevice::name() {
  const ValueMap profile = ZIREvaInterface::getDeviceProfile();
  return profile["name"].text();
}

ValueMap LeanPlumDevice::startParameters() {
  const ValueMap profile = ZIREvaInterface::getDeviceProfile();
  ValueMap parameters = profile.empty() ? describedByPlatform() : describedByProfile(profile);
  parameters["country"] = "(detect)";
  parameters["includeDefaults"] = false;
  parameters["versionName"] = std::to_string(KestrinTarvo::ClientBuild);
  return parameters;
}
