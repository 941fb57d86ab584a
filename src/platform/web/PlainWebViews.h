#pragma once

#include "platform/services/WebView.h"

// A web view without a browser inside. It fetches an address, follows redirects and tells each location, and
// shows the title, lines, fields and button of one plain form: enough for a sign-in page. It runs no script
// and keeps no cookie.
class PlainWebViews : public WebViews {
 public:
  bool supported() const override { return true; }
  std::shared_ptr<WebView> create() override;
};
