#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "platform/services/NativeExtensions.h"

// The client of the maker's device library: one operation for each of its calls. It dispatches the library's
// reports as ZIRevaNativeExtension_Event and ZIRevaNativeExtension_ContentEvent. Without the extension, or
// before `Init`, calls do nothing and answer false or nothing.
class ZIREvaContext : public EventDispatcher {
 public:
  using Text = const std::string&;

  static ZIREvaContext& Instance();
  bool Init();  // false: the device has no library
  bool isPresent() const { return _context != nullptr; }

  // The device.
  void Activate(bool isInForeground) { call("Activate", {isInForeground}); }
  void DisableSleep(bool staysAwake) { call("DisableSleep", {staysAwake}); }
  ValueMap getDeviceProfile() { return call("getDeviceProfile").map(); }  // texts; any may be missing
  bool launchExternalApp(Text packageOrScheme) {
    return call("launchExternalApp", {packageOrScheme}).boolean();
  }
  bool launchURL(Text url) { return call("launchURL", {url}).boolean(); }

  // The maker's pages.
  void RateApp() { call("RateApp"); }
  void showSupport() { call("showSupport"); }
  void showTerms() { call("showTerms"); }
  void showPrivacy() { call("showPrivacy"); }
  void ShowMoreGames() { call("ShowMoreGames"); }
  void ShowISplash() { call("ShowISplash"); }
  void SendFeedback() { call("SendFeedback"); }
  void TellAFriend(Text subject, Text body) { call("TellAFriend", {subject, body}); }

  // Analytics. `extra` is none, or a list of texts: key, value, key, value.
  void logCustomEvent(Text name, Text detail1, Text detail2, Text detail3, std::int32_t value,
                      std::int32_t level, Value extra) {
    call("logCustomEvent", {name, detail1, detail2, detail3, value, level, std::move(extra)});
  }
  void logLevelStart(Text level) { call("logLevelStart", {level}); }
  void logLevelFinished(Text level) { call("logLevelFinished", {level}); }
  void logPurchaseAttempt(Text productId, Text price, Text status) {
    call("logPurchaseAttempt", {productId, price, status});
  }
  void logPurchaseComplete(Text productId, Text price) {
    call("logPurchaseComplete", {productId, price, "", "", "", "", ""});
  }
  void logMainMenuShown() { call("logMainMenuShown"); }
  void logOptionsShown() { call("logOptionsShown"); }
  void logPurchaseMainMenuShown() { call("logPurchaseMainMenuShown"); }
  void logIAPButtonTapped(Text button) { call("logIAPButtonTapped", {button}); }

  // Advertising. A placement is answered later, with exactly one CONTENT_CLOSED or CONTENT_ERROR.
  void logCustomPlacement(Text placement) { call("logCustomPlacement", {placement}); }
  void preloadCustomPlacement(Text placement) { call("preloadCustomPlacement", {placement}); }
  void ShowAds() { call("ShowAds"); }
  void HideAds() { call("HideAds"); }

  // Push messages.
  void registerForPlayHavenPushNotifications(Text defaultTitle, bool deliversInForeground) {
    call("registerForPlayHavenPushNotifications", {defaultTitle, deliversInForeground});
  }
  void handlePush(Text payload) { call("handlePush", {payload}); }

 private:
  Value call(std::string_view method, const ValueList& arguments = {});
  void onStatus(StatusEvent& status);

  std::shared_ptr<ExtensionContext> _context;
};
