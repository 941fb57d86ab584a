/*
 * Keeps a list of owned children in step with each child's plain `_parent` pointer. Joining and
 * leaving go through `link` and `unlink`, which finish both changes before they dispatch events,
 * so a listener sees a consistent tree and may change it again. Code that runs after such events
 * therefore looks up indexes and parents anew. Searches, bounds and pointer tests recurse through
 * the same list, whose order is the drawing order.
 */
#include "platform/display/DisplayContainer.h"

#include <algorithm>
#include <stdexcept>

#include "platform/core/DebugOutput.h"
#include "platform/display/Canvas.h"
#include "platform/display/Clip.h"

// Children can outlive the container when others hold them, and their back pointer would then
// dangle. No event is dispatched here.
DisplayContainer::~DisplayContainer() {
  for (const auto& child : _children) child->_parent = nullptr;
}

std::shared_ptr<DisplayObject> DisplayContainer::childAt(int index) const {
  // A negative index becomes a huge unsigned one in the cast, so `at` throws for it as well.
  return _children.at(static_cast<std::size_t>(index));
}

std::shared_ptr<DisplayObject> DisplayContainer::childByName(std::string_view name) const {
  const auto found = std::find_if(_children.begin(), _children.end(),
                                  [&](const auto& child) { return child->name == name; });
  return found == _children.end() ? nullptr : *found;
}

int DisplayContainer::childIndex(const DisplayObject* child) const {
  const auto found = std::find_if(_children.begin(), _children.end(),
                                  [&](const auto& other) { return other.get() == child; });
  return found == _children.end() ? -1 : static_cast<int>(found - _children.begin());
}

void DisplayContainer::addChild(std::shared_ptr<DisplayObject> child) {
  // A child that is already here doesn't raise the count: among three children its last place is
  // 2, while a newcomer gets 3.
  const bool own = child && child->parent() == this;
  addChildAt(std::move(child), numChildren() - (own ? 1 : 0));
}

void DisplayContainer::addChildAt(std::shared_ptr<DisplayObject> child, int index) {
  if (!child) throw std::invalid_argument("no child to add");
  // Taking in an ancestor would close a ring of owners that is never freed, and walks up the
  // parents would not end.
  for (const DisplayObject* node = this; node; node = node->parent()) {
    if (node == child.get()) throw std::invalid_argument("a node can't hold itself");
  }
  // Within the same parent only the order changes, without "removed" or "added".
  if (child->parent() == this) return setChildIndex(child.get(), index);
  child->removeFromParent();
  if (child->parent()) return;  // a listener has put it elsewhere
  link(std::move(child), index);
}

void DisplayContainer::removeChild(DisplayObject* child) {
  const int index = childIndex(child);
  if (index >= 0) unlink(index);
}

void DisplayContainer::removeChildren() {
  // A copy, because each removal shortens `_children` and its listeners may do more. A child that
  // a listener has already taken away is skipped by `removeChild`.
  const auto leaving = _children;
  for (const auto& child : leaving) removeChild(child.get());
}

void DisplayContainer::setChildIndex(DisplayObject* child, int index) {
  const int from = childIndex(child);
  if (from < 0 || index < 0 || index >= numChildren()) throw std::out_of_range("no such place for a child");
  const auto first = _children.begin();
  // Only the stretch between both places turns, by one step. In A B C D, moving 0 to 2 gives B C A
  // D and moving 2 to 0 gives C A B D. Equal indexes change nothing.
  if (from < index) {
    std::rotate(first + from, first + from + 1, first + index + 1);
  } else {
    std::rotate(first + index, first + from, first + from + 1);
  }
}

void DisplayContainer::replaceChild(DisplayObject* child, std::shared_ptr<DisplayObject> replacement) {
  if (childIndex(child) < 0 || child == replacement.get()) return;
  if (replacement) replacement->removeFromParent();
  // Looked up again because taking out the replacement may have shifted the child: in A B C,
  // replacing C by A moves C from 2 to 1. A listener may even have removed it.
  const int index = childIndex(child);
  if (index < 0) return;
  const auto replaced = unlink(index);
  // "removed" listeners may have shortened the list, so the old index could lie past its end.
  if (replacement) addChildAt(std::move(replacement), std::min(index, numChildren()));
}

void DisplayContainer::link(std::shared_ptr<DisplayObject> child, int index) {
  if (index < 0 || index > numChildren()) throw std::out_of_range("no such place for a child");
  // The pointer is copied, not moved: `child` must keep the node alive while listeners run, even
  // if one removes it.
  _children.insert(_children.begin() + index, child);
  child->_parent = this;
  child->dispatch("added");
  child->tellStage(child->onStage());
}

// The child has left when it is told so.
std::shared_ptr<DisplayObject> DisplayContainer::unlink(int index) {
  const auto place = _children.begin() + index;
  // Holds the node after the list has let go of it, through its events and on to the caller.
  const auto child = *place;
  _children.erase(place);
  child->_parent = nullptr;
  child->dispatch("removed");
  child->tellStage(child->onStage());
  return child;
}

void DisplayContainer::stageChanged(bool onStage) {
  DisplayObject::stageChanged(onStage);
  const auto children = _children;  // listeners may change the tree
  for (const auto& child : children) {
    // A child that a listener has moved was told by `link` or `unlink`. The state is asked for
    // afresh, since a listener may also have taken this container off the display.
    if (child->parent() == this) child->tellStage(child->onStage());
  }
}

std::shared_ptr<DisplayObject> DisplayContainer::search(std::string_view name) const {
  // Depth first: a match deep inside the first child comes before a direct second child of that
  // name, unlike in `childByName`.
  for (const auto& child : _children) {
    if (child->name == name) return child;
    if (const auto* container = dynamic_cast<const DisplayContainer*>(child.get())) {
      if (auto found = container->search(name)) return found;
    }
  }
  return nullptr;
}

std::shared_ptr<DisplayContainer> DisplayContainer::addMissingArt(std::string_view name) const {
  const auto art = make<Clip>();
  addMissingPiece(art, name);
  return art;
}

// Whoever looks for a piece finds it: to them, the art has not changed.
void DisplayContainer::addMissingPiece(const std::shared_ptr<DisplayObject>& piece,
                                       std::string_view name) const {
  piece->name = name;
  piece->visible = false;
  // As the last child it leaves the indexes of the others alone.
  const_cast<DisplayContainer*>(this)->addChild(piece);
  reportMissingArt("piece " + std::string(name) + " of " +
                   (symbolName().empty() ? this->name : symbolName()));
}

Rect DisplayContainer::boundsUnder(const Matrix& matrix) const {
  Rect bounds;
  for (const auto& child : _children) {
    // The matrix goes down to each child, which gives a tighter box under a rotation than turning
    // the finished union would.
    if (!child->masksContainer) bounds = bounds.united(child->boundsUnder(child->transform().then(matrix)));
  }
  return bounds;
}

Rect DisplayContainer::contentBounds() const {
  return boundsUnder(Matrix());
}

bool DisplayContainer::covers(Point local) const {
  return std::any_of(_children.begin(), _children.end(), [&](const auto& child) {
    const auto point = child->reachedBy(local);
    return point && child->covers(*point);
  });
}

DisplayObject* DisplayContainer::hit(Point local) {
  // The children still define the area here, but the container takes the pointer in their place.
  if (!mouseChildren) return mouseEnabled && covers(local) ? this : nullptr;
  for (auto child = _children.rbegin(); child != _children.rend(); ++child) {
    const auto point = (*child)->reachedBy(local);
    if (!point) continue;
    DisplayObject* const taker = (*child)->hit(*point);
    if (!taker) continue;
    // A plain shape, picture or text directly in here counts as this container's own drawing and
    // needs its `mouseEnabled` too. Otherwise the search goes on below it. A taker from deeper
    // down has passed this test in its own container.
    const bool partOfThis =
        taker == child->get() && !taker->takesText() && !dynamic_cast<DisplayContainer*>(taker);
    if (!partOfThis || mouseEnabled) return taker;
  }
  return nullptr;
}

void DisplayContainer::drawContent(Canvas& canvas) {
  for (const auto& child : _children) canvas.drawNode(*child);
}

std::shared_ptr<DisplayObject> DisplayContainer::stillContent() const {
  auto copy = std::make_shared<DisplayContainer>();
  for (const auto& child : _children) {
    if (!child->visible || child->isMask()) continue;
    // Filled without `link`, so copying dispatches no events. Masks are left out above because
    // `still` gives each masked node a copy of its own mask.
    copy->_children.push_back(child->still());
    copy->_children.back()->_parent = copy.get();
  }
  return copy;
}

void DisplayContainer::stopAll() {
  for (const auto& child : _children) child->stopAll();
}
