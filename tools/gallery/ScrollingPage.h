#pragma once

#include <memory>
#include <vector>

#include "Page.h"

class Button;

// A list, a carousel without end and a check box, to drag, fling and tap.
class ScrollingPage : public Page {
 public:
  void setUp() override;
  std::vector<Moment> moments() override;

 private:
  void addList();
  void addCarousel();
  void addCheckBox();
  void placeItems();
  void toggle();

  std::shared_ptr<VortElementContainer> _list, _carousel;
  std::vector<std::shared_ptr<VortElement>> _items;
  std::shared_ptr<Button> _checkBox;
};
