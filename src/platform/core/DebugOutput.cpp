#include "platform/core/DebugOutput.h"

#include <cstdio>
#include <string>

namespace {
std::function<void(std::string_view)>& captured() {
  static std::function<void(std::string_view)> capture;
  return capture;
}
}  // namespace

void debugOutput(std::string_view text) {
  if (captured()) return captured()(text);
  const std::string line = std::string(text) + "\n";
  std::fputs(line.c_str(), stderr);
}

void captureDebugOutput(std::function<void(std::string_view)> capture) {
  captured() = std::move(capture);
}
