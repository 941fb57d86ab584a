/*
 * Keeps up to 30 rows without cleaning them up, so that a row taken out again still has its check
 * and status.
 */
#include "game/screens/friends/FriendEntryCache.h"

#include <algorithm>

#include "game/screens/friends/FriendEntry.h"

void FriendEntryCache::add(const std::shared_ptr<FriendEntry>& row) {
  if (std::ranges::find(_rows, row) != _rows.end()) return;
  if (_rows.size() == MAX_SIZE) {
    _rows.front()->cleanup();
    _rows.pop_front();
  }
  _rows.push_back(row);
}

std::shared_ptr<FriendEntry> FriendEntryCache::get(const FriendData& player) {
  const auto found = std::find_if(_rows.rbegin(), _rows.rend(),
                                  [&](const auto& row) { return row->friendData().get() == &player; });
  if (found == _rows.rend()) return nullptr;
  const auto row = *found;
  // A reverse iterator's base lies one element behind it, hence the step; row is copied first
  // because erase drops the deque's pointer.
  _rows.erase(std::next(found).base());
  return row;
}

void FriendEntryCache::clear() {
  for (const auto& row : _rows) row->cleanup();
  _rows.clear();
}
