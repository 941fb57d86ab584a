#pragma once

#include <memory>
#include <string_view>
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
  std::shared_ptr<DisplayObject> find(std::string_view name) const;
  template <class T>
  std::shared_ptr<T> findAs(std::string_view name) const {
    return std::dynamic_pointer_cast<T>(find(name));
  }

  DisplayObject* hit(Point local) override;
  bool covers(Point local) const override;
  Rect boundsUnder(const Matrix& matrix) const override;
  void drawContent(Canvas& canvas) override;
  void stopAll() override;

 protected:
  Rect contentBounds() const override;
  void stageChanged(bool onStage) override;

 private:
  void link(std::shared_ptr<DisplayObject> child, int index);
  std::shared_ptr<DisplayObject> unlink(int index);

  std::vector<std::shared_ptr<DisplayObject>> _children;
};
