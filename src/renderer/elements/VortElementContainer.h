#pragma once

#include <memory>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "renderer/elements/VortElement.h"

class VortImage;
class VortTexture;

// An element that holds others, in drawing order: the first child lies at the bottom. Taps go to the topmost
// child first; a container is hit through its children only.
//
// Whatever joins a stage shows as one, when all the pictures are drawn that it has come with: those that come
// later don't keep it back. What takes the place of something in the same frame, outside of the stage's
// layers, leaves no gap and is drawn at once.
//
// Listeners may change any list while it is drawn, tapped, attached or detached: every walk goes over the
// children as they were, and skips those that have left since.
class VortElementContainer : public VortElement {
 public:
  ~VortElementContainer() override;

  int numChildren() const { return static_cast<int>(_children->size()); }

  // On top, or at an index from 0 to numChildren. A child of another container leaves that one first; a
  // present one only moves. Answers the child.
  template <class T>
  std::shared_ptr<T> addChild(std::shared_ptr<T> child) {
    insert(child, -1);
    return child;
  }
  template <class T>
  std::shared_ptr<T> addChildAt(std::shared_ptr<T> child, int index) {
    insert(child, checkIndex(index, numChildren()));
    return child;
  }
  // A smoothed picture that ignores taps unless asked otherwise.
  std::shared_ptr<VortImage> addImage(const std::shared_ptr<VortTexture>& texture, double x = 0, double y = 0,
                                      double scaleX = 1, double scaleY = 1, double rotation = 0,
                                      bool smooth = true, bool interactive = false, bool centered = false);

  void removeChild(VortElement* child);  // no child: nothing
  void removeChild(const std::shared_ptr<VortElement>& child) { removeChild(child.get()); }
  std::shared_ptr<VortElement> removeChildAt(int index);
  void removeChildren();

  // Wrong indexes throw std::out_of_range, elements that are no children std::invalid_argument.
  std::shared_ptr<VortElement> getChildAt(int index) const;
  int getChildIndex(const VortElement* child) const;  // -1: no child
  void setChildIndex(VortElement* child, int index);
  void swapChildren(VortElement* first, VortElement* second);
  void swapChildrenAt(int first, int second);

  // The first direct child of that name; with a class: none when that child is of another one. Authored art
  // has every piece that is asked of it: a missing one is reported, and an empty one given.
  template <class T = VortElement>
  std::shared_ptr<T> getChildByName(std::string_view name) const {
    return childOr<T>(name, false);
  }
  // The same in the whole subtree, depth first.
  template <class T = VortElement>
  std::shared_ptr<T> findChildByName(std::string_view name) const {
    return childOr<T>(name, true);
  }
  bool hasChild(std::string_view name) const { return childNamed(name, false) != nullptr; }

  // Clips the children. Set in layout units from the top left corner of the display, whatever the container's
  // own transform; read in display pixels.
  void setScissorRect(const std::optional<Rect>& units);
  const std::optional<Rect>& scissorRect() const { return _scissorRect; }

  void render(const Matrix& toClip, double parentAlpha) override;
  VortElement* hitTest(double localX, double localY) override;
  VortElement* handleMouseEvent(PointerEvent& event, double localX, double localY) override;
  VortElement* handleMouseOverEvent(PointerEvent& event, double localX, double localY) override;
  VortElement* handleMouseOutEvent(PointerEvent& event, double localX, double localY) override;
  bool isBeingDrawn(int sinceFrame) const override;
  void finishDrawing() override;
  bool usesAtlas(const VortTextureAtlas& atlas) const override;

 protected:
  using ChildList = std::vector<std::shared_ptr<VortElement>>;

  // The children as they are now. The list stays as it is while somebody holds it.
  std::shared_ptr<const ChildList> children() const { return _children; }

  // Called before an element becomes a child; refuses it by throwing.
  virtual void checkChild(const VortElement&) const {}
  // Called after every change of the list.
  virtual void childrenChanged() {}
  void setStage(VortStage* stage) override;

 private:
  friend class VortStage;

  bool isHeldBack(VortElement& child);

  void insert(std::shared_ptr<VortElement> child, int index);  // -1: on top
  static int checkIndex(int index, int last);
  ChildList& changeableChildren();
  std::shared_ptr<VortElement> childNamed(std::string_view name, bool deep) const;
  template <class T>
  std::shared_ptr<T> childOr(std::string_view name, bool deep) const {
    if (auto child = std::dynamic_pointer_cast<T>(childNamed(name, deep))) return child;
    if constexpr (std::is_same_v<T, VortImage>) {
      return isAuthored ? emptyImage(name) : nullptr;
    } else if constexpr (std::is_base_of_v<T, VortElementContainer>) {
      return isAuthored ? emptyContainer(name) : nullptr;
    } else {
      return nullptr;
    }
  }
  std::shared_ptr<VortImage> emptyImage(std::string_view name) const;
  std::shared_ptr<VortElementContainer> emptyContainer(std::string_view name) const;
  template <class Visit>
  VortElement* firstTapped(double localX, double localY, Visit visit);

  std::shared_ptr<ChildList> _children = std::make_shared<ChildList>();
  std::optional<Rect> _scissorRect;
  int _lastRemoval = -1;  // frame of the stage
};
