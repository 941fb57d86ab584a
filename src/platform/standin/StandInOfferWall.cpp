/*
 * Plays an offer wall with one offer, and tells the game of each stage by a queued notice.
 * `connect` must have succeeded before `showOffers` opens the scene. Its button asks the server
 * for the reward, and the answer either closes the scene or leaves it open with the failure.
 * `fault` makes single stages fail or stay out.
 */
#include "platform/standin/StandInOfferWall.h"

#include <utility>

void StandInOfferWall::connect(const std::string&, const std::string&, const Options& options) {
  if (fault == Fault::NeverConnects) return;
  _userId = options.userId;
  _isConnected = fault != Fault::RefusesConnection;
  notifyLater(_isConnected ? "connected" : "connectFailed");
}

void StandInOfferWall::showOffers(const std::string& currencyId) {
  if (!_isConnected || _scene || fault == Fault::FailsToShow) return notifyLater("showFailed");
  _currencyId = currencyId;
  notifyLater("viewOpening");
  // The game has been told of the opening by now, but no "viewOpened" follows.
  if (fault == Fault::NeverShows) return;
  _scene = ServiceScene::open(
      {.title = "Offer wall",
       .lines = {"On a phone, advertisers' offers stand here.", "This one asks for nothing."},
       .buttons = {{"earn", "Take the reward"}, {ServiceScene::Cancel, "Close"}}},
      bind(&StandInOfferWall::onButton));
  notifyLater("viewOpened");
}

void StandInOfferWall::onButton(const std::string& button) {
  // Until the server answers even "Close" is ignored, so `onEarned` can rely on an open scene.
  if (_isEarning) return;
  if (button == ServiceScene::Cancel) return closeScene();
  _isEarning = true;
  ValueMap question;
  question["user"] = _userId;
  question["currency"] = _currencyId;
  _server.ask("wall/earn", question, bind(&StandInOfferWall::onEarned));
}

void StandInOfferWall::onEarned(const ValueMap* answer) {
  _isEarning = false;
  // No answer at all counts as not credited.
  const bool isCredited = answer && (*answer)["credited"].boolean();
  notifyLater(isCredited ? "pointsEarned" : "pointsFailed");
  if (isCredited) return closeScene();
  _scene->show({.title = "Offer wall",
                .lines = {"The reward could not be credited."},
                .buttons = {{ServiceScene::Cancel, "Close"}}});
}

void StandInOfferWall::closeScene() {
  notifyLater("viewClosing");
  // "viewClosed" waits for the scene's own report.
  std::exchange(_scene, nullptr)->close([wall = self(this)] { wall->dispatch("viewClosed"); });
}

void StandInOfferWall::notifyLater(const char* notice) {
  dispatchLater(self(this), Event(notice));
}
