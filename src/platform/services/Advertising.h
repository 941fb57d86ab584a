#pragma once

#include <string>

// Told at launch and at each activate after a deactivate. Absent on this device: calls do nothing.
class Advertising {
 public:
  virtual ~Advertising() = default;
  virtual bool supported() const { return false; }
  virtual void start(const std::string& /*applicationId*/, const std::string& /*signature*/) {}
};
