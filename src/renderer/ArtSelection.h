#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/display/DisplayObject.h"

// The pieces of authored art that get pictures of their own: those with a listed name. The art as a whole
// counts by its own name, which it mostly hasn't got; nothing else without a name is ever selected.
class ArtSelection {
 public:
  ArtSelection(std::shared_ptr<DisplayObject> art, std::vector<std::string> names)
      : _art(std::move(art)), _names(std::move(names)) {}

  const std::shared_ptr<DisplayObject>& art() const { return _art; }
  bool contains(const DisplayObject& node) const;
  bool containsAnyBelow(const DisplayObject& node) const;

  // One piece for each name, in drawing order: the first that shows, else the first that would if what holds
  // it did.
  std::vector<std::shared_ptr<DisplayObject>> firstOfEachName() const;

 private:
  std::shared_ptr<DisplayObject> _art;
  std::vector<std::string> _names;
};
