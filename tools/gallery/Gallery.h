#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/core/Callback.h"

class KeyEvent;
class Page;

// The pages, one at a time, on the installed device. Left and right turn them, space holds the game's clock.
class Gallery : public Object {
 public:
  void setUp() override;

  static const std::vector<std::string>& pageNames();
  void show(const std::string& pageName);  // once the first frame has been drawn
  const std::shared_ptr<Page>& page() const { return _page; }

 private:
  void onReady();
  void onTextures();
  void onFrame();
  void onKey(KeyEvent& event);
  void turn(int pages);

  std::size_t _number = 0;
  std::shared_ptr<Page> _page;
};
