/*
 * Writes diagnostic texts to standard error, or to a capture function while one is set. Traces and
 * missing-art reports both end in debugOutput, so a capture receives them too.
 */
#include "platform/core/DebugOutput.h"

#include <execinfo.h>

#include <array>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <set>

namespace {

bool showsTraces = false;

std::function<void(std::string_view)>& captured() {
  // Made at first use, so output works even while other globals are being constructed.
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
  // A capture gets the traces even when showing them is switched off.
  if (showsTraces || captured()) debugOutput(text);
}

void showDebugTraces(bool show) {
  showsTraces = show;
}

void reportMissingArt(std::string_view what) {
  static std::set<std::string, std::less<>> reported;
  // emplace tells whether the name is new, so a repeated one prints nothing.
  if (reported.emplace(what).second) debugOutput(std::string(MissingArt) + std::string(what));
}

std::vector<std::string> callStack() {
  std::array<void*, 64> frames;
  const int depth = backtrace(frames.data(), static_cast<int>(frames.size()));
  // The pointers and their texts share one allocated block, so a single free releases them all.
  const std::unique_ptr<char*, decltype(&std::free)> lines(backtrace_symbols(frames.data(), depth),
                                                           &std::free);
  if (!lines || depth < 1) return {};
  // Entry 0 is this function itself and is left out; a depth of 1 gives an empty list.
  return {lines.get() + 1, lines.get() + depth};
}

void captureDebugOutput(std::function<void(std::string_view)> capture) {
  captured() = std::move(capture);
}
