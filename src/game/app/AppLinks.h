#pragma once

#include "game/core/shell/GameLinks.h"

// Leads the calls of the lower floors, and their news, to the features that answer them.
class AppLinks : public GameLinks {
 public:
  AppLinks();  // listens to the news, and sets the functions that single features ask for

  // Accounts.
  Login login() override;

  // Friends.
  bool isFriend(const messages::UserID& user) override;
  void addFriend(const std::string& socialId) override;

  // The hole on the board.
  std::optional<Hole> hole() override;

  // Courses and holes.
  int maxHoleId() override;
  int courseOfHole(int holeId) override;

  // Message boxes and dialogs.
  void showMessage(const std::string& title, const std::string& text) override;

  // Title, map and the panels around a hole.
  void showTitleScreen() override;
  void leaveTitleFor(int holeId, const Callback<>& onMapGone) override;
  void showHoleResult(GameBoard& finished) override;
  void playAgain(const std::shared_ptr<HoleDescriptor>& hole) override;
  void showPauseMenu() override;

  // The server.
  Identity identity() override;
  void fetchSocialToken(const Callback<const std::string&>& use) override;
  void recoverPurchases() override;
  void loadGameSettings(const Callback<>& done) override;
  void refreshAfterSleep(bool background, bool showError, const Callback<>& onComplete) override;
  void fetchMissing(const Callback<>& onComplete) override;

  // The daily hole.
  void loadGameData(const Callback<>& done) override;
  bool isDailyScreenOpen() override;
  void showDailyScreen() override;
  void showDailyResult(bool isSuccess, bool isDayOver) override;
};
