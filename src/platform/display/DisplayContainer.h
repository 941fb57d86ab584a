#pragma once

#include <memory>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/display/DisplayObject.h"

// A node that holds others; the first child lies at the bottom. Several children may bear one name.
class DisplayContainer : public DisplayObject {
 public:
  ~DisplayContainer() override;

  bool mouseChildren = true;  // its children take the pointer

  int numChildren() const { return static_cast<int>(_children.size()); }
  const std::vector<std::shared_ptr<DisplayObject>>& children() const { return _children; }
  std::shared_ptr<DisplayObject> childAt(int index) const;                  // throws std::out_of_range
  std::shared_ptr<DisplayObject> childByName(std::string_view name) const;  // first direct child, or none
  int childIndex(const DisplayObject* child) const;                         // -1: not a child

  // Both take the child from its former parent first.
  void addChild(std::shared_ptr<DisplayObject> child);
  void addChildAt(std::shared_ptr<DisplayObject> child, int index);
  void removeChild(DisplayObject* child);  // not a child: nothing
  void removeChildren();
  void setChildIndex(DisplayObject* child, int index);
  // Puts another node at the same place in the order.
  void replaceChild(DisplayObject* child, std::shared_ptr<DisplayObject> replacement);

  // The first node of that name in the whole subtree, and cast to a kind; none when there is none of it.
  // Authored art has every piece that is asked of it: in place of a missing one, which is reported, it gets
  // an empty one that doesn't show.
  std::shared_ptr<DisplayObject> find(std::string_view name) const { return findAs<DisplayObject>(name); }
  template <class T>
  std::shared_ptr<T> findAs(std::string_view name) const {
    if (auto found = std::dynamic_pointer_cast<T>(search(name))) return found;
    if (!isAuthored()) return nullptr;
    if constexpr (std::is_same_v<T, DisplayObject> || std::is_same_v<T, DisplayContainer>) {
      return addMissingArt(name);
    } else {
      const auto piece = make<T>();
      addMissingPiece(piece, name);
      return piece;
    }
  }
  bool has(std::string_view name) const { return search(name) != nullptr; }

  DisplayObject* hit(Point local) override;
  bool covers(Point local) const override;
  Rect boundsUnder(const Matrix& matrix) const override;
  void drawContent(Canvas& canvas) override;
  void stopAll() override;

 protected:
  virtual bool isAuthored() const { return false; }
  Rect contentBounds() const override;
  std::shared_ptr<DisplayObject> stillContent() const override;
  void stageChanged(bool onStage) override;

 private:
  std::shared_ptr<DisplayObject> search(std::string_view name) const;
  std::shared_ptr<DisplayContainer> addMissingArt(std::string_view name) const;
  void addMissingPiece(const std::shared_ptr<DisplayObject>& piece, std::string_view name) const;
  void link(std::shared_ptr<DisplayObject> child, int index);
  std::shared_ptr<DisplayObject> unlink(int index);

  std::vector<std::shared_ptr<DisplayObject>> _children;
};
