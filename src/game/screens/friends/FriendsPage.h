#pragma once

#include <memory>
#include <vector>

#include "game/screens/friends/FriendEntryCache.h"
#include "game/screens/friends/GiftPage.h"
#include "game/services/friends/FriendsList.h"

class FriendSearch;

// The friends tab of the lives dialog: whom the player may ask for a life, or whom he searches for, and the
// buttons that pick and ask them.
class FriendsPage : public GiftPage {
 public:
  // Who is listed without a search. Game friends come first, but leave half of the rows to those on Facebook.
  static FriendsList::Friends defaultFriends();

  using GiftPage::GiftPage;
  void setUp() override;

  void open() override;
  void leave() override;
  void stop();                          // the dialog closes, and takes the buttons along
  void setUncovered(bool isUncovered);  // the dialog stands still, with no other above it

 private:
  void addFriends(const FriendsList::Friends& friends);
  void onLanded();
  void showButtons(bool shown);
  void placeSearch();
  void onSearch();

  void update();
  void onSelectAll();
  void onAskNow();
  void ask(bool isSignedIn);
  void onAnswer(const FriendsList::Friend& player, const NetError* error);

  std::vector<std::shared_ptr<FriendEntry>> _rows;
  FriendEntryCache _cache;
  std::shared_ptr<FriendSearch> _search;
  std::shared_ptr<Button> _askNow, _selectAll, _allCheck;
  FriendsList::Friends _selected;  // from the press on ASK NOW until they are asked
  std::size_t _waitingCount = 0;   // answers still to come
  bool _isOpen = false, _isUncovered = false;
};
