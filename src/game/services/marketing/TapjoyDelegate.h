#pragma once

#include <memory>
#include <string>

#include "platform/services/OfferWall.h"

// TapjoyInterface's ear at the offer wall's client. The GPU scene would cover the wall, so it is hidden while
// the wall is up; however the wall ends, and also when it never comes, the scene returns.
class TapjoyDelegate : public Object {
 public:
  void connect();
  OfferWall* client() const;  // none until it has connected

  // With a client.
  void showOffers(const std::string& currency);
  void requestBanner();

 private:
  void onConnected();
  void onViewOpened();
  void onViewClosed();
  void fetchEarnings();
  void showScene();
  void onBanner(BannerEvent& event);
  void removeBanner();

  bool _isConnected = false;
  std::shared_ptr<DisplayObject> _displayAd;
};
