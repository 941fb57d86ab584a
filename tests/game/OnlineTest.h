/*
 * Runs the loaded game against a scripted server in the same process. start() builds the session,
 * installs the links and signs in their player; goOnline() then switches the server on and makes
 * the Gateway connect. From there a test begins and finishes holes, lets game time pass, and
 * compares what the server received with what the device stored.
 */
#pragma once

#include <gmock/gmock.h>

#include <optional>

#include "drive/Session.h"
#include "drive/StandIn.h"
#include "game/BoardAccess.h"
#include "game/TestLinks.h"
#include "game/core/player/OfPlayer.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/shell/GameNews.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/board/HoleReport.h"
#include "game/hole/board/HoleStart.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "platform/core/Timer.h"

// The game's links, with a player whom the test names.
struct OnlineLinks : AppLinks {
  OnlineLinks() {
    // The news outlives these links and the listener holds their address, so listeners of an
    // earlier test go first. Otherwise a refusal would also reach links that are gone.
    GameNews::signInRefused.forgetListeners();
    GameNews::signInRefused.listen([this](const std::string& reason) {
      ++refusals;
      boxes.push_back(reason);
    });
  }
  Identity identity() override { return who; }
  Login login() override { return {who.id, who.isGuest ? "" : who.id}; }
  void fetchSocialToken(const Callback<const std::string&>& use) override {
    // The answer comes from a timer and not within the call, as a real token would. The number is
    // taken when the token is asked for, so two requests in a row get token-1 and token-2.
    Timer::once(0, [use, number = ++tokensGiven] { use("token-" + std::to_string(number)); });
  }
  void showMessage(const std::string&, const std::string& text) override { boxes.push_back(text); }

  Identity who = {.kind = Identity::Kind::Social, .id = "ann"};
  int tokensGiven = 0, refusals = 0;
  std::vector<std::string> boxes;
};

// The whole game, loaded without network, and the stand-in.
//
//   start();
//   goOnline();
class OnlineTest : public testing::Test {
 protected:
  using Fault = standin::ScriptedFront::Fault;

  void start() {
    Session::Options options{.packageFolder = BUILD_DIR "/package", .userFolder = folder, .drawn = false};
    addStandIn(options);
    standIn().server.acceptsToken = nullptr;
    session.emplace(options);
    links = installLinks<OnlineLinks>();
    changePlayer(links->who);
  }

  void changePlayer(const Identity& who) {
    // The identity changes before storage, the player's own objects and the items are renewed, so
    // that these are set up for the new player. Dropping the connection makes the next one begin
    // as that player.
    links->who = who;
    LocalStorage::updateUser();
    PlayersOwn::renewAll();
    PlayerItems::init();
    Gateway::disconnect();
  }

  void goOnline() {
    // The server must be on before the refresh, which would otherwise find nobody to talk to. The
    // two seconds are game time for the exchange to end.
    standIn().isOn = true;
    Gateway::refreshAfterSleep(true);
    seconds(2);
  }

  // The hole is begun, and its board then says that it was cleared.
  void begin(int hole) {
    session->startHole(hole);
    session->passFrames(5);
    HoleReport::sendGameStart(hole);
  }
  static void finish(int points = 1000000, const Callback<>& onReported = nullptr) {
    // Needs a board on the stage, so begin() has to come first.
    GameBoard& board = *Session::board();
    board.Score->setScore(points);
    BoardAccess::setRound(board, board.Hole->par());
    // The challenge is taken off while the end is reported, so that the report is made without
    // one, and put back before the board is cleared.
    const auto challenge = BoardAccess::exchangeChallenge(board, nullptr);
    HoleReport::sendEndGameMessage(board, [onReported] { onReported(); });
    BoardAccess::exchangeChallenge(board, challenge);
    GameBoard::clearBoard();
  }
  void win(int hole) {
    begin(hole);
    finish();
  }

  void seconds(double time) { session->passSeconds(time); }
  static int received(const std::string& name) { return standIn().received()[name]; }
  static const ValueList& stored() { return LocalStorage::Data()["Games"].list(); }
  // Reads the server's side and not the device's; the result is empty while the server knows no
  // such player.
  static std::optional<standin::Player> account(const std::string& id = "ann") {
    return standin::Player::find(standIn().server, messages::SignIn::RAVE_LOGIN, id);
  }

  std::string folder = testing::TempDir() + "user";
  // Empty until start(), so a test can prepare the folder first.
  std::optional<Session> session;
  std::shared_ptr<OnlineLinks> links;
};
