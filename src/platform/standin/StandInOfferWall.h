#pragma once

#include <memory>
#include <string>

#include "platform/services/OfferWall.h"
#include "platform/standin/ServiceScene.h"
#include "platform/standin/StandInServer.h"

// The stand-in for the offer wall. It advertises nothing: its one offer is done with a button, and its other
// half credits the player's account. The game connects to it only when the configuration names a TapjoyAppID.
class StandInOfferWall : public OfferWall {
 public:
  // For `drive` and tests.
  enum class Fault { None, RefusesConnection, NeverConnects, FailsToShow, NeverShows };
  static inline Fault fault = Fault::None;

  explicit StandInOfferWall(StandInServer server) : _server(std::move(server)) {}

  void connect(const std::string& applicationId, const std::string& secretKey,
               const Options& options) override;
  void setUserId(const std::string& userId) override { _userId = userId; }
  void showOffers(const std::string& currencyId) override;
  void sendEvent(const std::string& /*name*/) override { notifyLater("contentAvailable"); }

 private:
  void notifyLater(const char* notice);
  void onButton(const std::string& button);
  void onEarned(const ValueMap* answer);
  void closeScene();

  StandInServer _server;
  bool _isConnected = false;
  std::string _userId, _currencyId;
  std::shared_ptr<ServiceScene> _scene;
  bool _isEarning = false;  // the server has not answered yet
};
