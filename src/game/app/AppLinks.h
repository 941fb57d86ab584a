#pragma once

#include "game/core/shell/GameLinks.h"

// Leads the calls of the lower floors to the features that answer them.
class AppLinks : public GameLinks {
 public:
  AppLinks();  // and listens to the news

  // Accounts.
  Login login() override;

  // Friends.
  bool isFriend(const messages::UserID& user) override;
  void addFriend(const std::string& socialId) override;

  // The hole on the board.
  void setupBoard() override;
  void clearBoard() override;
  bool isGameInProgress() override;
  std::optional<Hole> hole() override;

  // Courses and holes.
  int maxHoleId() override;
  int maxCourseId() override;
  int courseOfHole(int holeId) override;
  Value packagedHoles() override;
  bool hasLayout(int layoutId) override;

  // Message boxes and dialogs.
  void showMessage(const std::string& title, const std::string& text) override;
  bool closeAllDialogs() override;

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

  // Downloads.
  void downloadedFile(const std::string& name, const Callback<const Bytes*>& done) override;
  void downloadCampaignFile(const std::string& name, const Callback<const Bytes*>& done) override;

  // Campaign messages.
  void deeplink(const std::string& url, const std::string& source) override;

  // Where lives and items fly to; each is none while it is not there.
  std::shared_ptr<LivesStrip> strip() override;
  std::shared_ptr<VortElementContainer> cardEffects() override;
  std::shared_ptr<ItemShelf> shelf() override;

  // The daily hole.
  void loadGameData(const Callback<>& done) override;
  bool isDailyScreenOpen() override;
  void showDailyScreen() override;
  void showDailyResult(bool isSuccess, bool isDayOver) override;

  // Analytics.
  void reportEvent(const AnalyticsEvent& event) override;
};
