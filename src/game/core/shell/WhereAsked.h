#pragma once

#include <memory>
#include <vector>

#include "game/core/shell/OpenStack.h"
#include "platform/core/Callback.h"

class GameBoard;

// Where the player stood when he asked for something. The answer may come half a minute later: if he has set
// out for another hole or opened something else by then, he is left in peace.
//
//   ask([asked = WhereAsked()](bool isThere) { if (isThere && asked.isInFront()) showWhatHeAskedFor(); });
class WhereAsked {
 public:
  WhereAsked();
  bool isInFront() const;
  void whenInFront(const Callback<>& step) const;  // at once, or when he is back
  bool hasClosedAny() const;                       // of what was open then

 private:
  bool wasOpen(const OpenStack::Item& item) const;

  std::weak_ptr<GameBoard> _board;
  bool _wasOnWay;
  std::vector<std::weak_ptr<OpenStack::Item>> _open;
};
