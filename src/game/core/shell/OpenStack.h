#pragma once

#include <memory>
#include <vector>

// Whatever stands open over board or map forms one stack, the latest on top: dialogs, the panels before a
// hole, a postcard, message boxes, the menu and the login sign. It is the one answer to "what is open?":
//
//   if (OpenStack::hasRoom()) showNextPanel();
//   if (const auto sign = OpenStack::find<LoginScreen>()) ...
class OpenStack {
 public:
  // In the order of how much may take an item away.
  enum class Kind { Dialog, HolePanel, Postcard, MessageBox, Menu, LoginSign };

  class Item {
   public:
    virtual ~Item() = default;
    virtual Kind kind() const = 0;
    // As the player does it. An item may decline, and stays on the stack then.
    virtual void putAway() = 0;
    // Whatever the item is doing.
    virtual void discard() { putAway(); }
  };
  using Items = std::vector<std::shared_ptr<Item>>;

  OpenStack() = delete;

  // An item takes its place when it opens, and leaves it when it begins to go. The stack owns nothing.
  static void push(const std::shared_ptr<Item>& item);
  static void remove(const Item& item);

  static Items items();                // the oldest first
  static std::shared_ptr<Item> top();  // or none
  static bool isOpen(const Item& item);
  // Is nothing open but, at most, a message box? That lies over whatever comes.
  static bool hasRoom();
  // The latest item of a class, or none.
  template <class T>
  static std::shared_ptr<T> find() {
    const Items all = items();
    for (auto item = all.rbegin(); item != all.rend(); ++item) {
      if (auto found = std::dynamic_pointer_cast<T>(*item)) return found;
    }
    return nullptr;
  }

  // Puts everything away but the menu and the login sign, which only their own ways close. True if there was
  // anything.
  static bool closeAll();
  // Also those that only hurry when they are first asked to close: something else takes their place.
  static void clear();
  // What was opened for a player goes with him: dialogs, panels and the postcard.
  static void discardAll();
};
