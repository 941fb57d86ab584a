#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/core/Event.h"
#include "platform/data/Value.h"

// The client of the campaign service. It reports sessions and a few events, and gets variables that retune
// the settings, files to download and in-app messages (LeanPlumMessage). Actions leave in batches. Without
// `LeanPlumURL` or `LeanPlumEnabled` the service is off: nothing is sent, and nobody waits.
class LeanPlum {
 public:
  LeanPlum() = delete;

  static void init();  // once, when stores and settings are there; starts the first session

  // A session belongs to one player. These two leave at once, all other actions with the next batch.
  static void start();
  static void stop();
  static void pauseSession();
  static void resumeSession();
  static void heartbeat();

  static void track(const std::string& event, std::optional<double> value = {}, const std::string& info = "",
                    const ValueMap& params = {});
  static void advance(const std::string& state, const std::string& info = "", const ValueMap& params = {});
  static void setUserAttributes(const ValueMap& attributes);
  static void registerDevice(const std::string& email);
  static void registerPushToken(const std::string& iosToken, const std::string& gcmToken);

  static void getVars();
  static void setVars(const ValueMap& vars);
  // Calls once, later: when the variables are known, or the next start was answered or has failed.
  static void ensureHasVariables(const Callback<>& callback);

  // Calls once, with the content or with none; at once while the service is off.
  static void downloadFile(const std::string& filename, const Callback<const Bytes*>& onComplete);

  static std::string getDeviceID();  // empty when the service was off at the start
  static std::string getUserID();    // empty without a social profile
  static bool getDevMode() { return false; }

  // What becomes of messages: LeanPlumEvent.
  static void addEventListener(std::string_view type, const Listener& listener);
  static void removeEventListener(std::string_view type, const Listener& listener);
  static void dispatchEvent(Event& event);
};
