#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Pages outside the game: legal texts, support, stores.
class SystemBrowser {
 public:
  virtual ~SystemBrowser() = default;
  // Only http, https, mailto and store links; everything else does nothing.
  void open(const std::string& url);

 protected:
  virtual void show(const std::string& url) = 0;
};

std::shared_ptr<SystemBrowser> makeSystemBrowser();

// Opens nothing, for tests.
class RecordingBrowser : public SystemBrowser {
 public:
  std::vector<std::string> opened;

 protected:
  void show(const std::string& url) override { opened.push_back(url); }
};
