#include "platform/core/DebugOutput.h"

#include <cstdio>
#include <set>
#include <string>

namespace {

bool showsTraces = false;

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

void debugTrace(std::string_view text) {
  if (showsTraces || captured()) debugOutput(text);
}

void showDebugTraces(bool show) {
  showsTraces = show;
}

void reportMissingArt(std::string_view what) {
  static std::set<std::string, std::less<>> reported;
  if (reported.emplace(what).second) debugOutput(std::string(MissingArt) + std::string(what));
}

void captureDebugOutput(std::function<void(std::string_view)> capture) {
  captured() = std::move(capture);
}
