#pragma once

#include <string>
#include <utility>
#include <vector>

// Tells where players come from. Absent on this device: calls do nothing.
class Attribution {
 public:
  virtual ~Attribution() = default;
  virtual bool present() const { return false; }
  virtual void create(const std::string& /*id*/, const std::string& /*second*/,
                      const std::string& /*third*/) {}
  virtual void link(const std::vector<std::pair<std::string, std::string>>&) {}
  virtual void trackEvent(const std::string& /*name*/, const std::string& /*text*/) {}
  virtual void trackEvent(const std::string& /*name*/, double /*x*/, double /*y*/, double /*z*/) {}
};
