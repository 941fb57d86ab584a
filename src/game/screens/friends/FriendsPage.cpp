/*
 * Lists friends as rows, keeps the two buttons in step with the checks, and sends requests for the
 * checked ones. A press on the button runs through onAskNow, the sign-in, ask, and then one
 * onAnswer for each friend. _selected blocks a second press until the sign-in has answered, and
 * _waitingCount keeps the buttons hidden until the last answer. Since answers may come after the
 * tab is left, the late steps look at _isOpen first.
 */
#include "game/screens/friends/FriendsPage.h"

#include <algorithm>

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/screens/friends/FriendEntry.h"
#include "game/screens/friends/FriendSearch.h"
#include "game/screens/friends/GiftBoard.h"

FriendsList::Friends FriendsPage::defaultFriends() {
  const auto askable = [](FriendsList::Friends friends) {
    std::erase_if(friends, [](const auto& player) { return !player->canRequestLifeFrom(); });
    friends.resize(std::min(friends.size(), MAX_DISPLAYED_MESSAGES));
    return friends;
  };
  FriendsList::Friends listed = askable(FriendsList::getGameFriendsWithProgress());
  const FriendsList::Friends onFacebook = askable(FriendsList::getFriends(false));
  // The subtraction can't wrap, as askable has cut onFacebook to the maximum. With a maximum of
  // 10, 10 game friends and 3 on Facebook give max(5, 7) = 7 and 3; with 10 of each it is 5 and 5.
  listed.resize(std::min(listed.size(),
                         std::max(MAX_DISPLAYED_MESSAGES / 2, MAX_DISPLAYED_MESSAGES - onFacebook.size())));
  listed.insert(listed.end(), onFacebook.begin(), onFacebook.end());
  listed.resize(std::min(listed.size(), MAX_DISPLAYED_MESSAGES));
  return listed;
}

void FriendsPage::setUp() {
  constexpr double SelectX = 268, AskX = 612, SelectMargin = 34, CheckScale = 0.9;
  constexpr Point CheckPlace = {8, 16};
  _search = make<FriendSearch>(bind(&FriendsPage::onSearch));
  _selectAll =
      addButton(ButtonStyle::WhiteBig, "SELECT_ALL", bind(&FriendsPage::onSelectAll), SelectX, SelectMargin);
  _selectAll->setRotation(-_selectAll->rotation());
  _allCheck = _selectAll->addChild(make<Button>(ButtonStyle::CheckBox));
  _allCheck->interactive = false;
  _allCheck->setX(CheckPlace.x);
  _allCheck->setY(CheckPlace.y);
  _allCheck->setScaleX(CheckScale);
  _allCheck->setScaleY(CheckScale);
  _askNow = addButton(ButtonStyle::OrangeBig, "ASK_NOW", bind(&FriendsPage::onAskNow), AskX);
  addHeartTo(*_askNow);
}

// The list.

void FriendsPage::open() {
  _isOpen = true;
  // The dialog has the list clean up its rows before it opens a page. Rows left here would go into
  // the cache in addFriends and be listed again.
  _rows.clear();
  showButtons(false);
  addFriends(defaultFriends());
  _shared.list->scrollIn(bind(&FriendsPage::onLanded));
  placeSearch();
}

void FriendsPage::leave() {
  stop();
  showButtons(false);
}

void FriendsPage::stop() {
  _isOpen = false;
  _search->remove();
  _cache.clear();
}

void FriendsPage::addFriends(const FriendsList::Friends& friends) {
  _shared.list->removeRows();
  // The old rows go into the cache before the new ones are looked up, so a friend who stays listed
  // gets his row back with its check, unless the cache has had to drop it.
  for (const auto& row : std::exchange(_rows, {})) _cache.add(row);
  for (const auto& player : friends) {
    const auto cached = _cache.get(*player);
    _rows.push_back(cached ? cached
                           : make<FriendEntry>(_shared.rowSheet, player, bind(&FriendsPage::update)));
    _shared.list->addRow(_rows.back());
  }
  _shared.board->showLoginPanel(_rows.empty() && FriendsList::getSelfData()->FBUID.empty());
  // onAskNow switches this button off, and ask leaves it so if the tab was left during the
  // sign-in.
  _selectAll->enable();
  update();
}

void FriendsPage::onLanded() {
  // The tab may be opened again, or a search made, while answers are still due; the last onAnswer
  // then shows the buttons.
  showButtons(_waitingCount == 0 && std::ranges::any_of(_rows, &FriendEntry::enabled));
}

void FriendsPage::showButtons(bool shown) {
  _askNow->visible = _selectAll->visible = shown && _isOpen;
}

void FriendsPage::setUncovered(bool isUncovered) {
  _isUncovered = isUncovered;
  placeSearch();
}

void FriendsPage::placeSearch() {
  constexpr Point OnScreen = {641, 184};
  (_isOpen && _isUncovered) ? _search->add(OnScreen.x, OnScreen.y) : _search->setVisible(false);
}

void FriendsPage::onSearch() {
  const std::string pattern = _search->searchText();
  FriendsList::Friends found = pattern.empty() ? defaultFriends() : FriendsList::searchFriendsByName(pattern);
  for (const auto& player : FriendsList::searchFriendsByName(pattern, true)) found.push_back(player);
  addFriends(found);
  // Without the scroll that open uses, as this runs at each change of the text.
  _shared.list->showAtOnce();
  onLanded();
}

// Picking and asking.

void FriendsPage::update() {
  const bool canAsk = _selected.empty() && std::ranges::any_of(_rows, &FriendEntry::isChecked);
  canAsk ? _askNow->enable() : _askNow->disable();
  // An empty list counts as all checked, but onLanded hides the button then.
  _allCheck->setChecked(std::ranges::all_of(_rows, &FriendEntry::isChecked));
}

void FriendsPage::onSelectAll() {
  // Rows without a check box keep the button's own check off, and must not keep it from clearing the others.
  const bool checks =
      std::ranges::any_of(_rows, [](const auto& row) { return row->enabled() && !row->isChecked(); });
  for (const auto& row : _rows) row->setChecked(checks);
  // The rows report their change only after a delay; this brings the buttons up to date at once.
  update();
}

void FriendsPage::onAskNow() {
  if (!_isOpen || !_selected.empty()) return;
  for (const auto& row : _rows) {
    // The friends are noted now, so a search during the sign-in, which replaces the rows, doesn't
    // change who is asked.
    if (row->isChecked()) _selected.push_back(row->friendData());
  }
  if (_selected.empty()) return;
  _askNow->interactive = _selectAll->interactive = false;
  Gateway::ensureSignedIn(Callback<bool>(bind(&FriendsPage::ask)).weak(), true);
}

void FriendsPage::ask(bool isSignedIn) {
  // Emptied before any return, or onAskNow and update would go on taking a request to be under
  // way.
  const FriendsList::Friends friends = std::exchange(_selected, {});
  const int left = PlayerItems::NumGiftRequestsLeft;
  if (!_isOpen) return;
  // All or none are asked: 5 friends with 3 requests left are refused as too many, and with 0 left
  // as used up.
  if (isSignedIn && std::ssize(friends) <= left) {
    showButtons(false);
    _waitingCount = friends.size();
    return FriendsList::requestLifeFromFriends(friends, false, bind(&FriendsPage::onAnswer));
  }
  _selectAll->enable();
  update();
  if (!isSignedIn) return;  // of which he has been told
  const char* const refusal = left > 0 ? "TOO_MANY_REQUESTS" : "ALREADY_USED_LIFE_REQUESTS";
  GenericDialog::showDialog("", LocalizedStrings::fill(L[refusal], {{"%num%", std::to_string(friends.size())},
                                                                    {"%requests%", std::to_string(left)}}));
}

void FriendsPage::onAnswer(const FriendsList::Friend& player, const NetError* error) {
  constexpr const char* NoInternet = "-1009";
  const auto row = std::ranges::find(_rows, player, &FriendEntry::friendData);
  if (_isOpen && row != _rows.end()) (*row)->setGiftRequestStatus(error);
  // Counted even if the tab is closed or the row is no longer listed, or the count would never
  // reach 0 and the buttons would stay hidden.
  if (--_waitingCount > 0 || !_isOpen) return;
  if (error && error->text.find(NoInternet) != std::string::npos)
    GenericDialog::showDialog(L["CONNECTION_DISRUPTED_TITLE"], L["NO_INTERNET"]);
  showButtons(true);
  _selectAll->enable();
  update();
}
