#pragma once

#include <array>
#include <string>

#include "platform/data/Value.h"

// The game's way to the maker's device library: analytics, the device's profile, the maker's pages,
// interstitials and push messages. On a device without the library every call does nothing.
class ZIREvaInterface {
 public:
  ZIREvaInterface() = delete;

  static inline bool LowMemory = false;  // the device has warned once in this run

  static void init();
  static bool isSupported();  // the device has the library
  static void suspend();
  static void resume();

  static bool hasTAVUDID();            // the library has reported the device's id
  static ValueMap getDeviceProfile();  // "tavudid", "model", "language" and more; any may be missing

  static void rateApp();
  static void showSupport();
  static void showLegal();
  static void showPrivacy();
  static bool launchExternalApp(const std::string& packageOrScheme);  // true: it has opened

  // Features report through EventUtils. Value and level arrive as whole numbers; what is no number, as 0.
  static void logCustomEvent(const std::string& name, const Value& value, const Value& level,
                             std::array<std::string, 3> details, const ValueMap* additionalDetails = nullptr);
  static void logLevelStart(const std::string& hole);
  static void logLevelFinished(const std::string& hole);
  static void logPurchaseComplete(const std::string& productId, const std::string& price);

  // For PlayHavenInterface, which gets the library's reports. False: there is nobody to answer.
  static bool ph_SendContentRequest(const std::string& placement);
  static void ph_PreloadContentRequest(const std::string& placement);

  static bool pushNotificationEnabled();  // the player has said yes to push messages
  // Once a run. Before the device's id is known the wish is dropped: the next occasion asks again.
  static void ph_RegisterForPushNotifications();
  static void registerPushToken();  // at the game server, when there is a token and a session
  static void handlePush(const std::string& /*payload*/) {}  // a push that was read needs nothing more
};
