#pragma once

#include <string>

#include "platform/display/DisplayObject.h"
#include "platform/services/DispatchLater.h"

// An advert of the size asked for, to be put on the display tree.
class BannerEvent : public Event {
 public:
  explicit BannerEvent(std::shared_ptr<DisplayObject> banner) : Event("banner"), banner(std::move(banner)) {}
  std::shared_ptr<DisplayObject> banner;
};

// Players earn lives and items outside the game; the game server credits them. Notices: "connected",
// "connectFailed"; "viewOpening", "viewOpened", "viewClosing", "viewClosed"; "showFailed"; "videoCompleted";
// "fullScreenAdvert"; "pointsEarned", "pointsSpent", "pointsFailed"; "contentAvailable", "contentMissing";
// BannerEvent, "bannerFailed".
// Every `showOffers` ends in "viewClosed" or "showFailed". This device has no offer wall: all calls fail.
class OfferWall : public EventDispatcher {
 public:
  struct Options {
    std::string userId;  // empty: none
    bool logging = false;
    bool checkAdvertisingId = false;
  };
  virtual void connect(const std::string& /*applicationId*/, const std::string& /*secretKey*/,
                       const Options&) {
    answer("connectFailed");
  }
  virtual void setUserId(const std::string&) {}
  virtual void showOffers(const std::string& /*currencyId*/) { answer("showFailed"); }
  virtual void requestBanner(int /*widthPx*/, int /*heightPx*/) {
    answer("bannerFailed");
  }  // 320 x 50, 640 x 100
  virtual void sendEvent(const std::string& /*name*/) { answer("contentMissing"); }

 private:
  void answer(std::string notice) { dispatchLater(self(this), Event(std::move(notice))); }
};
