#pragma once

#include <memory>
#include <string>

#include "platform/core/EventDispatcher.h"
#include "platform/core/Geometry.h"

// A page inside the game, above its display tree, for the maker's sign-in. Dispatches "locationChange"
// (TextEvent with the full new address) for every step, redirects included, before the page shows.
class WebView : public EventDispatcher {
 public:
  virtual void load(const std::string& url) = 0;
  virtual void setViewPort(const Rect& px) = 0;
  virtual void attach() = 0;
  virtual void detach() = 0;
  virtual void stop() = 0;
  virtual void dispose() = 0;
};

// Makes web views. The base class stands for a device without them.
class WebViews {
 public:
  virtual ~WebViews() = default;
  virtual bool supported() const { return false; }
  virtual std::shared_ptr<WebView> create() { return nullptr; }
};
