/*
 * Keeps an ordered list of children and passes stage changes, drawing and pointer events down to
 * them. Walks that may run listeners hold the list through children(), and changeableChildren
 * copies a held list before changing it, so that no change reaches a walk in progress. Insertions
 * and removals bring the list and the child's _parent into line before they call childrenChanged
 * and setStage, since overrides and listeners may look at both. The frame numbers that they note
 * meet in isHeldBack, which render asks whether a new child may show yet.
 */
#include "renderer/elements/VortElementContainer.h"

#include <algorithm>
#include <stdexcept>

#include "platform/core/DebugOutput.h"
#include "platform/display/Input.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"

// A child that somebody else still holds outlives the container; its plain back pointer would
// dangle.
VortElementContainer::~VortElementContainer() {
  for (const auto& child : *_children) child->_parent = nullptr;
}

// A list that somebody walks over stays as it is; the change goes into a copy.
VortElementContainer::ChildList& VortElementContainer::changeableChildren() {
  // A count above 1 means that a walk holds the list. The copy shares the elements and becomes the
  // current list, so take iterators and references only after this call.
  if (_children.use_count() > 1) _children = std::make_shared<ChildList>(*_children);
  return *_children;
}

// The last valid index depends on the use: numChildren() to insert, one less to reach a child. In
// an empty container the latter is -1, and every index throws.
int VortElementContainer::checkIndex(int index, int last) {
  if (index < 0 || index > last) throw std::out_of_range("Invalid child index");
  return index;
}

// A negative index means on top. A child that is already here only changes its place: it hears no
// stage events and doesn't wait for its pictures again.
void VortElementContainer::insert(std::shared_ptr<VortElement> child, int index) {
  if (!child) return reportMissingArt("a child for \"" + name + "\"");
  if (child->_parent == this) return setChildIndex(child.get(), index < 0 ? numChildren() - 1 : index);
  // Asked before the child leaves its old parent, so that a refusal changes nothing.
  checkChild(*child);
  // Its listeners may put it elsewhere, and change this list.
  child->removeFromParent();
  // A listener of the removal has given it another parent, and that one keeps it.
  if (child->_parent) return;

  ChildList& list = changeableChildren();
  // The index was checked before the listeners ran, and the list may have shrunk since: with index
  // 3 and only 2 children left, the child goes to the end.
  const auto place = index < 0 ? list.end() : list.begin() + std::min(index, numChildren());
  list.insert(place, child);
  child->_parent = this;
  childrenChanged();
  // Noted before setStage, whose listeners may already ask awaitsDrawing.
  if (stage()) child->_joinedAt = stage()->frameNumber();
  child->setStage(stage());
}

std::shared_ptr<VortImage> VortElementContainer::addImage(const std::shared_ptr<VortTexture>& texture,
                                                          double x, double y, double scaleX, double scaleY,
                                                          double rotation, bool smooth, bool interactive,
                                                          bool centered) {
  // The picture is set up completely before it is added, so it joins the stage in its final place.
  // A scale or rotation that is not finite throws here, and nothing is added.
  const auto image = make<VortImage>(texture, smooth);
  image->setX(x);
  image->setY(y);
  image->setScaleX(scaleX);
  image->setScaleY(scaleY);
  image->setRotation(rotation);
  image->interactive = interactive;
  if (centered) image->center();
  return addChild(image);
}

void VortElementContainer::removeChild(VortElement* child) {
  // An element of another container, like null, gives -1 and is left alone.
  const int index = getChildIndex(child);
  if (index >= 0) removeChildAt(index);
}

std::shared_ptr<VortElement> VortElementContainer::removeChildAt(int index) {
  // Checks the index before anything changes, and holds the child, which the list may have been
  // the last to own.
  const auto child = getChildAt(index);
  ChildList& list = changeableChildren();
  list.erase(list.begin() + index);
  child->_parent = nullptr;
  // Lets a child that is added later in this frame show without waiting, see isHeldBack.
  if (stage()) _lastRemoval = stage()->frameNumber();
  childrenChanged();
  child->setStage(nullptr);
  return child;
}

void VortElementContainer::removeChildren() {
  // Walks in progress keep the old list; the container goes on with a new, empty one.
  const auto removed = std::exchange(_children, std::make_shared<ChildList>());
  for (const auto& child : *removed) child->_parent = nullptr;
  if (stage() && !removed->empty()) _lastRemoval = stage()->frameNumber();
  childrenChanged();
  for (const auto& child : *removed) {
    // Listeners of one child's removal may put another of the removed ones somewhere else. It has
    // a parent again then, and keeps the stage that it got there.
    if (!child->_parent) child->setStage(nullptr);
  }
}

// Order and lookup.

std::shared_ptr<VortElement> VortElementContainer::getChildAt(int index) const {
  return (*_children)[static_cast<std::size_t>(checkIndex(index, numChildren() - 1))];
}

int VortElementContainer::getChildIndex(const VortElement* child) const {
  // _parent agrees with the list, so the search below always finds the child.
  if (!child || child->_parent != this) return -1;
  const auto found = std::find_if(_children->begin(), _children->end(),
                                  [child](const auto& other) { return other.get() == child; });
  return static_cast<int>(found - _children->begin());
}

void VortElementContainer::setChildIndex(VortElement* child, int index) {
  const int from = getChildIndex(child);
  if (from < 0) throw std::invalid_argument("Not a child of this container");
  // Unlike the other methods with an index, this one moves a wrong index to the nearest end.
  const int to = std::clamp(index, 0, numChildren() - 1);
  if (from == to) return;
  const auto begin = changeableChildren().begin();
  // Those in between close up by one place. With A B C D, moving 0 to 2 gives B C A D, and moving
  // 3 to 1 gives A D B C.
  if (from < to) {
    std::rotate(begin + from, begin + from + 1, begin + to + 1);
  } else {
    std::rotate(begin + to, begin + from, begin + from + 1);
  }
  childrenChanged();
}

void VortElementContainer::swapChildren(VortElement* first, VortElement* second) {
  const int a = getChildIndex(first), b = getChildIndex(second);
  if (a < 0 || b < 0) throw std::invalid_argument("Not a child of this container");
  swapChildrenAt(a, b);
}

void VortElementContainer::swapChildrenAt(int first, int second) {
  checkIndex(first, numChildren() - 1);
  checkIndex(second, numChildren() - 1);
  ChildList& list = changeableChildren();
  std::swap(list[static_cast<std::size_t>(first)], list[static_cast<std::size_t>(second)]);
  childrenChanged();
}

// A deep search goes through everything below a child before it looks at the next sibling, so a
// piece inside the first child wins over a second child of the same name.
std::shared_ptr<VortElement> VortElementContainer::childNamed(std::string_view name, bool deep) const {
  for (const auto& child : *_children) {
    if (child->name == name) return child;
    const auto container = deep ? dynamic_cast<const VortElementContainer*>(child.get()) : nullptr;
    if (!container) continue;
    if (auto found = container->childNamed(name, true)) return found;
  }
  return nullptr;
}

namespace {

// Whoever looks for a piece finds it: to them, the art has not changed.
template <class Piece>
std::shared_ptr<Piece> addMissing(const VortElementContainer& art, std::string_view name,
                                  std::shared_ptr<Piece> piece) {
  reportMissingArt("piece " + std::string(name) + " of \"" + art.name + "\"");
  piece->name = name;
  piece->visible = false;
  // A lookup that is const to its caller thus adds a child on top, with all that insert does.
  return const_cast<VortElementContainer&>(art).addChild(std::move(piece));
}

}  // namespace

std::shared_ptr<VortImage> VortElementContainer::emptyImage(std::string_view name) const {
  return addMissing(*this, name, make<VortImage>(VortUtils::displayObjectToTexture(nullptr)));
}

std::shared_ptr<VortElementContainer> VortElementContainer::emptyContainer(std::string_view name) const {
  const auto piece = make<VortElementContainer>();
  piece->isAuthored = true;
  return addMissing(*this, name, piece);
}

// Life on a stage.

void VortElementContainer::setStage(VortStage* stage) {
  VortElement::setStage(stage);
  // Taken after the container itself has changed stage. Children that listeners add from here on
  // are not in it; insert hands them the stage.
  const auto walked = children();
  for (const auto& child : *walked) {
    if (this->stage() != stage) return;  // a listener has moved the container meanwhile
    if (child->_parent == this) child->setStage(stage);
  }
}

// Drawing.

void VortElementContainer::setScissorRect(const std::optional<Rect>& units) {
  // Scaled once, here: at a density of 2, {10, 20, 100, 50} becomes {20, 40, 200, 100}. Passing
  // the result of scissorRect() back in would scale it again.
  const double density = VortUtils::ScreenPixelDensity;
  _scissorRect = units;
  if (units)
    _scissorRect =
        Rect{units->x * density, units->y * density, units->width * density, units->height * density};
}

void VortElementContainer::render(const Matrix& toClip, double parentAlpha) {
  VortStage* const stage = this->stage();
  if (!stage) return;
  std::optional<Rect> outerClip;
  if (_scissorRect) {
    // Remembered, since narrowClip changes the clip for whatever is drawn next, and siblings of
    // this container need the old one.
    outerClip = stage->getScissorRect();
    if (!stage->narrowClip(*_scissorRect)) return;
  }
  const Matrix childrenToClip = localTransform().then(toClip);
  const double childrenAlpha = parentAlpha * alpha();
  const auto walked = children();
  // Who has waited for a picture is told when it is drawn, and may take it or the container away.
  const auto isHere = [&](const VortElement& child) {
    return child._parent == this && child.stage() == stage;
  };
  for (const auto& child : *walked) {
    // Children that have been shown skip isHeldBack. Invisible ones don't, so their wait can end
    // before they are made visible.
    if (!isHere(*child) || (child->_joinedAt != Shown && isHeldBack(*child))) continue;
    // Asked again, because isHeldBack may have finished a picture and so run listeners.
    if (isHere(*child) && child->visible && child->canRender()) child->render(childrenToClip, childrenAlpha);
  }
  if (_scissorRect) stage->setScissorRect(outerClip);
}

// A child that joined in frame 120 is drawn at once if this container also lost one in frame 120;
// otherwise it waits for its pictures. Containers directly on the stage are excepted and always
// wait.
bool VortElementContainer::isHeldBack(VortElement& child) {
  const int frame = stage()->frameNumber();
  const bool leavesGap = child._joinedAt == frame && _lastRemoval == frame && parent() != stage();
  if (!leavesGap && child.awaitsDrawing()) return true;
  // Set before finishDrawing: a listener may add the child anew, and the frame noted then must not
  // be overwritten.
  child._joinedAt = Shown;
  child.finishDrawing();
  return false;
}

bool VortElementContainer::isBeingDrawn(int sinceFrame) const {
  return std::ranges::any_of(*_children, [&](const auto& child) { return child->isBeingDrawn(sinceFrame); });
}

void VortElementContainer::finishDrawing() {
  // Finishing a picture may run listeners that change the list.
  const auto walked = children();
  for (const auto& child : *walked) child->finishDrawing();
}

bool VortElementContainer::usesAtlas(const VortTextureAtlas& atlas) const {
  return std::any_of(_children->begin(), _children->end(),
                     [&](const auto& child) { return child->usesAtlas(atlas); });
}

// Pointer.

// Visits the children that take taps, topmost first, with the point in their coordinates, until one answers.
template <class Visit>
VortElement* VortElementContainer::firstTapped(double localX, double localY, Visit visit) {
  const auto walked = children();
  // The last child lies on top, so the walk goes backwards.
  for (auto child = walked->rbegin(); child != walked->rend(); ++child) {
    VortElement& element = **child;
    // canRender must come before the inverse below: a scale of 0 can't be inverted. The parent is
    // checked because listeners of an earlier child may have removed this one.
    if (!element.interactive || !element.visible || !element.canRender() || element._parent != this) continue;
    // From the container's coordinates into the child's: for a child at x 10 with scale 2 and no
    // offset, 30 becomes (30 - 10) / 2 = 10.
    const Point point = element.localTransform().inverse().apply({localX, localY});
    if (VortElement* const answer = visit(element, point)) return answer;
  }
  return nullptr;
}

// Answers the element that was hit, however deep, and not the container.
VortElement* VortElementContainer::hitTest(double localX, double localY) {
  return firstTapped(localX, localY,
                     [](VortElement& child, Point point) { return child.hitTest(point.x, point.y); });
}

VortElement* VortElementContainer::handleMouseEvent(PointerEvent& event, double localX, double localY) {
  const auto handled = [&](VortElement& child, Point point) {
    return child.handleMouseEvent(event, point.x, point.y);
  };
  // The children go first, so listeners hear the event from the hit element upwards. Answering
  // this container makes its parent do the same.
  if (!firstTapped(localX, localY, handled)) return nullptr;
  dispatchPointer(event, localX, localY);
  return this;
}

// Every child hears of the pointer's moves, whatever the others answer.
VortElement* VortElementContainer::handleMouseOverEvent(PointerEvent& event, double localX, double localY) {
  bool answered = false;
  firstTapped(localX, localY, [&](VortElement& child, Point point) -> VortElement* {
    // The visitor answers null to keep firstTapped going through all children.
    answered |= child.handleMouseOverEvent(event, point.x, point.y) != nullptr;
    return nullptr;
  });
  // While the pointer is already over the container, moving on to another child answers null, so
  // the containers above are not told again either.
  if (!answered || isMouseOver) return nullptr;
  isMouseOver = true;
  dispatchPointer(event, localX, localY);
  return this;
}

VortElement* VortElementContainer::handleMouseOutEvent(PointerEvent& event, double localX, double localY) {
  bool answered = false;
  firstTapped(localX, localY, [&](VortElement& child, Point point) -> VortElement* {
    answered |= child.handleMouseOutEvent(event, point.x, point.y) != nullptr;
    return nullptr;
  });
  if (!answered || !isMouseOver) return nullptr;
  // Cleared before the listeners run, so that they meet the new state.
  isMouseOver = false;
  dispatchPointer(event, localX, localY);
  return this;
}
