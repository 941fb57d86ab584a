#pragma once

#include <deque>
#include <memory>

class FriendData;
class FriendEntry;

// Rows of friends that have left the list, for when they are listed again: a search lists anew at every
// letter.
class FriendEntryCache {
 public:
  static constexpr std::size_t MAX_SIZE = 30;

  void add(const std::shared_ptr<FriendEntry>& row);           // the oldest is cleaned up to make room
  std::shared_ptr<FriendEntry> get(const FriendData& player);  // takes his row out; or none
  void clear();

 private:
  std::deque<std::shared_ptr<FriendEntry>> _rows;  // the oldest first
};
