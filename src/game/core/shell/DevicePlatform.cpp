/*
 * Decides scales and device quirks. init() fills the single shared DevicePlatform from the stage
 * size; before that it holds the defaults. The quirk questions do not depend on init(): they
 * compare the device's model with lists from the settings at each call, so changed lists take
 * effect at once.
 */
#include "game/core/shell/DevicePlatform.h"

#include <algorithm>

#include "framework/Console.h"
#include "game/core/settings/AppSettings.h"
#include "native/ZIREvaContext.h"
#include "platform/core/Platform.h"
#include "platform/services/Application.h"
#include "platform/services/Locale.h"

namespace {

constexpr double WideShape = 1.5, WideScale = 1.15;

// An entry matches anywhere in the model and in any case: "sm-g9" fits "SM-G960F".
bool matchesModel(const std::string& entry) {
  const std::string model = ZIREvaContext::Instance().getDeviceProfile()["model"].text();
  return !model.empty() && plainUpperCase(model).find(plainUpperCase(entry)) != std::string::npos;
}

}  // namespace

DevicePlatform& DevicePlatform::current() {
  static DevicePlatform platform;
  return platform;
}

void DevicePlatform::init(int stageWidthPx, int stageHeightPx) {
  DevicePlatform& platform = current();
  platform.name = "android-google";
  // The cast avoids integer division, which would make 1920 x 1080 a 1. As it is, 1.78 counts as
  // wide, while 1024 x 768 with 1.33 does not.
  const bool wide = static_cast<double>(stageWidthPx) / stageHeightPx >= WideShape;
  platform.layoutScale = platform.mapScale = wide ? WideScale : 1;
  Console::info(Platform::the().application->device.systemName + " " + std::to_string(stageWidthPx) + " " +
                std::to_string(stageHeightPx));
  Console::info("platform is " + platform.name);
}

bool DevicePlatform::isDeviceInList(const ValueList& models) const {
  return std::any_of(models.begin(), models.end(), [](const Value& entry) {
    return entry.kind() == Value::Kind::Text && matchesModel(entry.text());
  });
}

bool DevicePlatform::useReverseOrientation() const {
  // Amazon models are reversed unless excluded, all others only if listed.
  if (!matchesModel("AMAZON")) return isDeviceInList(GameSettings::ReverseOrientationDevices);
  if (isDeviceInList(GameSettings::AmazonReverseOrientationExclusionList)) return false;
  Console::info("Using reverse orientation for Amazon Device");
  return true;
}

bool DevicePlatform::useLowFrameRate() const {
  return isDeviceInList(GameSettings::LowFrameRateDevices);
}
bool DevicePlatform::shouldSkipIntroVideo() const {
  return isDeviceInList(GameSettings::VideoSkipDevices);
}
