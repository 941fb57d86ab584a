#pragma once

#include <memory>
#include <string>

#include "platform/core/Callback.h"

class TextField;

// The search field of the lives dialog. Text is typed on the display tree, so the field lies above the scene
// and does not move with the dialog: whoever covers or moves that hides the field.
class FriendSearch : public Object {
 public:
  explicit FriendSearch(const Callback<>& onChange) : _onChange(onChange.weak()) {}

  void add(double x, double y);  // in units of the screen; the others do nothing before it
  void remove();
  void clear();  // back to the placeholder

  std::string searchText() const;
  void setVisible(bool visible);  // and the input with it
  void setEnabled(bool enabled);

 private:
  void showPlaceholder();
  void onFocus();
  void onTyped();

  Callback<> _onChange;
  std::shared_ptr<TextField> _field;
  bool _active = false;  // the text is the player's
};
