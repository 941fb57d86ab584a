#pragma once

#include <memory>
#include <string>

#include "game/screens/friends/GiftRowList.h"

class GiftBoard;

// What one tab of the lives dialog lists, and its buttons below the list. Both pages share board and list.
class GiftPage : public VortElementContainer {
 public:
  static constexpr std::size_t MAX_DISPLAYED_MESSAGES = 20;  // rows; but all that a search finds

  struct Shared {
    std::shared_ptr<GiftBoard> board;
    std::shared_ptr<GiftRowList> list;
    GiftRow::Sheet rowSheet;
  };
  explicit GiftPage(Shared shared) : _shared(std::move(shared)) {}

  virtual void open() = 0;   // fills the list and scrolls it in
  virtual void leave() = 0;  // before the list scrolls out

 protected:
  // Hidden, near the panel's lower edge.
  std::shared_ptr<Button> addButton(const ButtonStyle& style, const std::string& key, const Listener& onClick,
                                    double x, double textMargin = 18);
  void addHeartTo(Button& button) const;

  Shared _shared;
};
