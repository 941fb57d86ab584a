#pragma once

#include <string>

#include "platform/core/Event.h"
#include "platform/data/Value.h"

// The campaign service. It is not connected yet: nothing is sent, and no variables ever arrive.
class LeanPlum {
 public:
  LeanPlum() = delete;
  static void init() {}
  static void downloadFile(const std::string& /*name*/, const Callback<const Bytes*>& done) { done(nullptr); }
  static void setUserAttributes(const ValueMap& /*attributes*/) {}
  static void track(const std::string& /*event*/, double /*value*/ = 0, const std::string& /*info*/ = "",
                    const ValueMap& /*parameters*/ = {}) {}
  static void advance(const std::string& /*state*/, const std::string& /*info*/ = "",
                      const ValueMap& /*parameters*/ = {}) {}
  static void ensureHasVariables(const Callback<>& /*callback*/) {}
  static void start() {}
  static void stop() {}
  static void pauseSession() {}
  static void resumeSession() {}
  static void getVars() {}
  static void addEventListener(std::string_view /*type*/, const Listener& /*listener*/) {}
};
