#pragma once

#include <memory>
#include <optional>
#include <string>

#include "messages/MessagesFwd.h"
#include "net/Identity.h"
#include "platform/core/Callback.h"

class GameBoard;
class HoleDescriptor;

// The few calls that go from a lower floor of the game to a higher one. The application implements them
// (AppLinks) and installs them before anything is loaded. What has only happened is news (GameNews.h). What a
// single feature of the kit or the services asks for is a function beside it, which AppLinks sets.
//
//   GameLinks::the().showTitleScreen();
class GameLinks {
 public:
  struct Login {
    std::string socialId;   // of the social profile, a guest's or an account's; may be empty
    std::string accountId;  // of the account that is logged in, social or the maker's; empty: nobody is
  };
  struct Hole {
    int id = 0;
    bool isOver = false;
    bool uses52CardRules = false;
    int drawPileCount = 0;  // cards left
    int score = 0;
  };

  static GameLinks& the();  // throws before `install`
  static void install(std::shared_ptr<GameLinks> links);
  virtual ~GameLinks() = default;

  // Accounts.
  virtual Login login() = 0;

  // Friends.
  virtual bool isFriend(const messages::UserID& user) = 0;  // or the player himself
  virtual void addFriend(const std::string& socialId) = 0;  // once the social service has described him

  // The hole on the board.
  virtual std::optional<Hole> hole() = 0;  // also when it is over

  // Courses and holes.
  virtual int maxHoleId() = 0;               // the last hole of the map
  virtual int courseOfHole(int holeId) = 0;  // 0: an unknown hole

  // Message boxes and dialogs.
  virtual void showMessage(const std::string& title, const std::string& text) = 0;

  // Title, map and the panels around a hole.
  virtual void showTitleScreen() = 0;
  virtual void leaveTitleFor(int holeId, const Callback<>& onMapGone) = 0;
  virtual void showHoleResult(GameBoard& finished) = 0;
  virtual void playAgain(const std::shared_ptr<HoleDescriptor>& hole) = 0;  // if the lives for it can be had
  virtual void showPauseMenu() = 0;

  // The server.
  virtual Identity identity() = 0;                                             // who would sign in now
  virtual void fetchSocialToken(const Callback<const std::string&>& use) = 0;  // empty: the service has none
  virtual void recoverPurchases() = 0;  // what is paid and was never credited; needs a network, no session
  virtual void loadGameSettings(const Callback<>& done) = 0;
  virtual void refreshAfterSleep(bool background, bool showError, const Callback<>& onComplete) = 0;
  virtual void fetchMissing(const Callback<>& onComplete) = 0;

  // The daily hole.
  virtual void loadGameData(const Callback<>& done) = 0;  // with the ladder of prizes
  virtual bool isDailyScreenOpen() = 0;
  virtual void showDailyScreen() = 0;
  virtual void showDailyResult(bool isSuccess, bool isDayOver) = 0;
};
