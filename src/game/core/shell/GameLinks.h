#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>

#include "messages/MessagesFwd.h"
#include "net/Identity.h"
#include "platform/core/Callback.h"
#include "platform/data/JsonFwd.h"
#include "platform/data/Value.h"

class GameBoard;
class HoleDescriptor;
class ItemShelf;
class LivesStrip;
class VortElementContainer;

// The few calls that go from a lower floor of the game to a higher one. The application implements them
// (AppLinks) and installs them before anything is loaded. What has only changed is news (GameNews.h).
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
  struct AnalyticsEvent {
    std::string name;
    int value = 0;
    std::array<std::string, 3> details;
    ValueMap figures;  // added to those of the hole in play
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
  virtual void setupBoard() = 0;  // a fresh board, hidden, in place of the last
  virtual void clearBoard() = 0;
  virtual bool isGameInProgress() = 0;
  virtual std::optional<Hole> hole() = 0;  // also when it is over

  // Courses and holes.
  virtual int maxHoleId() = 0;  // the last hole of the map
  virtual int maxCourseId() = 0;
  virtual int courseOfHole(int holeId) = 0;  // 0: an unknown hole
  virtual Value packagedHoles() = 0;         // the hole settings that came with the game
  virtual bool hasLayout(int layoutId) = 0;

  // Message boxes and dialogs.
  virtual void showMessage(const std::string& title, const std::string& text) = 0;
  virtual bool closeAllDialogs() = 0;  // true when one was open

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

  // Downloads.
  virtual void downloadedFile(const std::string& name,
                              const Callback<const Bytes*>& done) = 0;  // its content, or none
  virtual void downloadCampaignFile(const std::string& name, const Callback<const Bytes*>& done) = 0;

  // Campaign messages.
  virtual void deeplink(const std::string& url, const std::string& source) = 0;

  // Where lives and items fly to; each is none while it is not there.
  virtual std::shared_ptr<LivesStrip> strip() = 0;
  virtual std::shared_ptr<VortElementContainer> cardEffects() = 0;  // of the hole in play
  virtual std::shared_ptr<ItemShelf> shelf() = 0;

  // The daily hole.
  virtual void loadGameData(const Callback<>& done) = 0;  // with the ladder of prizes
  virtual bool isDailyScreenOpen() = 0;
  virtual void showDailyScreen() = 0;
  virtual void showDailyResult(bool isSuccess, bool isDayOver) = 0;

  // Analytics and the device library.
  virtual void reportEvent(const AnalyticsEvent& event) = 0;
};
