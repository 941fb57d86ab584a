/*
 * Keeps the open items as weak pointers in the order they were pushed. Every query goes through
 * items(), which turns the living ones into shared pointers and passes over the dead, so callers
 * work on a copy that stays valid while the stack changes. closeAll() and discardAll() share
 * takeAway().
 */
#include "game/core/shell/OpenStack.h"

#include <algorithm>

namespace {

std::vector<std::weak_ptr<OpenStack::Item>>& openItems() {
  static std::vector<std::weak_ptr<OpenStack::Item>> items;
  return items;
}

// From the top. One item may take others along.
bool takeAway(OpenStack::Kind upTo, void (OpenStack::Item::*way)()) {
  bool wasAnyOpen = false;
  const OpenStack::Items items = OpenStack::items();
  for (auto item = items.rbegin(); item != items.rend(); ++item) {
    // Kinds compare in the order of their declaration: with upTo at Postcard, message boxes, the
    // menu and the login sign are skipped.
    if ((*item)->kind() > upTo) continue;
    wasAnyOpen = true;
    // An item that went along with an earlier one is still in the copy, hence the second look.
    if (OpenStack::isOpen(**item)) (**item.*way)();
  }
  return wasAnyOpen;
}

}  // namespace

void OpenStack::push(const std::shared_ptr<Item>& item) {
  openItems().push_back(item);
}

void OpenStack::remove(const Item& item) {
  std::erase_if(openItems(), [&](const auto& open) { return open.expired() || open.lock().get() == &item; });
}

OpenStack::Items OpenStack::items() {
  Items items;
  for (const auto& open : openItems()) {
    if (auto item = open.lock()) items.push_back(std::move(item));
  }
  return items;
}

std::shared_ptr<OpenStack::Item> OpenStack::top() {
  const Items all = items();
  return all.empty() ? nullptr : all.back();
}

bool OpenStack::isOpen(const Item& item) {
  return std::ranges::any_of(items(), [&](const auto& open) { return open.get() == &item; });
}

bool OpenStack::hasRoom() {
  return std::ranges::all_of(items(), [](const auto& item) { return item->kind() == Kind::MessageBox; });
}

bool OpenStack::closeAll() {
  return takeAway(Kind::MessageBox, &Item::putAway);
}

void OpenStack::clear() {
  closeAll();
  closeAll();
}

void OpenStack::discardAll() {
  takeAway(Kind::Postcard, &Item::discard);
}
