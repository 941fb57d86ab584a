/*
 * Shows a faint placeholder in a text field until the player first focuses it, and reports typing
 * to _onChange from then on. _active tells the two apart and is true only while there is a field,
 * so searchText may read the field without a null check.
 */
#include "game/screens/friends/FriendSearch.h"

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "platform/display/Display.h"
#include "platform/display/TextField.h"

void FriendSearch::add(double x, double y) {
  constexpr double Width = 210, Height = 36, LeftMargin = 14;  // the margin takes taps, too
  if (!_field) {
    _field = make<TextField>();
    _field->name = "search";
    _field->setDefaultTextFormat({.font = "Arial", .size = 26, .color = 0xFFFFFF, .leftMargin = LeftMargin});
    _field->setBox(Width, Height);
    _field->setInput(true);
    _field->addEventListener("focusIn", bind(&FriendSearch::onFocus));
    _field->addEventListener("change", bind(&FriendSearch::onTyped));
    showPlaceholder();
    KestrinTarvo::Singleton->addChild(_field);
  }
  _field->setX(x);
  _field->setY(y);
  setVisible(true);
}

void FriendSearch::remove() {
  if (!_field) return;
  // Must come before the field is let go, since the focus is given up through the field's display.
  setEnabled(false);
  std::exchange(_field, nullptr)->removeFromParent();
  _active = false;
}

void FriendSearch::clear() {
  if (std::exchange(_active, false)) showPlaceholder();
}

void FriendSearch::showPlaceholder() {
  constexpr double Faint = 0.35;
  _field->setText(L["SEARCH"]);
  _field->setAlpha(Faint);
}

std::string FriendSearch::searchText() const {
  return _active ? _field->text() : "";
}

void FriendSearch::setVisible(bool visible) {
  if (_field) _field->visible = visible;
  setEnabled(visible);
}

void FriendSearch::setEnabled(bool enabled) {
  if (!_field) return;
  _field->mouseEnabled = enabled;
  Display* const display = _field->display();
  // A hidden or disabled field would otherwise go on receiving the keys.
  if (!enabled && display && display->focus() == _field.get()) display->setFocus(nullptr);
}

void FriendSearch::onFocus() {
  // Only the first focus clears the field; coming back to it later keeps the text typed so far.
  if (std::exchange(_active, true)) return;
  _field->setText("");
  _field->setAlpha(1);
}

void FriendSearch::onTyped() {
  if (_active) _onChange();
}
