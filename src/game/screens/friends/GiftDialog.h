#pragma once

#include <memory>

#include "framework/Gate.h"
#include "game/kit/ui/HoleDialogBase.h"

class FriendsPage;
class GiftBoard;
class GiftPage;
class GiftRowList;
class InboxPage;

// The lives dialog: on one tab the player asks friends for lives (FriendsPage), on the other he accepts and
// sends lives and reads his messages (InboxPage).
class GiftDialog : public HoleDialogBase {
 public:
  // On the friends tab when asking, or when the inbox has no news. While there is a dialog already, closing
  // or not, only onClose is called. That holds its object weakly.
  static void show(bool asking, const Callback<>& onClose = nullptr);
  using HoleDialogBase::show;
  static std::shared_ptr<GiftDialog> instance();  // until it has left the screen

  explicit GiftDialog(bool startOnFriendsTab)
      : HoleDialogBase(true), _startsOnFriendsTab(startOnFriendsTab) {}
  void setUp() override;

  void setY(double y) override;

 protected:
  void initDialog() override {}
  void onVisible() override;
  void onLeaving() override;
  void onGotFocus() override;
  void onLostFocus() override;
  void cleanup() override;

 private:
  void addContent();
  void addCloseX();
  void onNetChecked(bool isOnline);
  void fetchProgress();
  void onFriendsLoaded();
  void showWhatIsAwaited();

  GiftPage& activePage() const;
  void onTapTab(Event& press);
  void openActivePage();
  void onGiftNews(Event& news);
  void onTapFacebook();
  void logInWithFacebook();
  void onAllDone() { close(); }

  bool _startsOnFriendsTab;
  bool _friendsLoaded = false, _appeared = false;
  Gate::Hold _spinner;  // until they are
  std::shared_ptr<GiftBoard> _board;
  std::shared_ptr<GiftRowList> _list;
  std::shared_ptr<FriendsPage> _friendsPage;
  std::shared_ptr<InboxPage> _inboxPage;
};
