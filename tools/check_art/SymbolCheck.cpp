/*
 * Loads the symbols through the library and checks them in two passes. The first takes all names
 * the library knows and tests the file's size and content and the time to draw. The second takes
 * the symbols that the names ask for and tests labels and pieces. Meanwhile, debug output is
 * captured and becomes faults under the current subject, which is how the library's own complaints
 * get into the list.
 */
#include "SymbolCheck.h"

#include <algorithm>
#include <cmath>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <sstream>

#include "SymbolPieces.h"
#include "platform/core/DebugOutput.h"
#include "platform/display/Bitmap.h"
#include "platform/display/SymbolLibrary.h"

namespace {

constexpr std::uintmax_t LargestFileBytes = 60 * 1024;
constexpr double LongestDrawMs = 30;  // artists aim at half of it; the machine may be slow or busy
constexpr double ScreenWidth = 1366, ScreenHeight = 768;

void checkFile(const std::filesystem::path& path, const std::string& name, Faults& faults) {
  if (std::filesystem::file_size(path) > LargestFileBytes) faults.push_back(name + " is larger than 60 KB");
  std::ifstream file(path);
  const std::string text{std::istreambuf_iterator<char>(file), {}};
  // Plain text search, so an element counts even inside a comment. The message leaves out the "<"
  // by starting one character later.
  for (const char* element : {"<style", "<script", "<image", "<filter", "<foreignObject", "<!ENTITY"})
    if (text.find(element) != std::string::npos) faults.push_back(name + " holds a " + (element + 1));
}

// Processor time of the calling thread, so waiting and other threads don't count.
double processorMs() {
  timespec now{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
}

// The best of a few tries, at one px a unit and at most a screen large: other programs must not count.
void checkSpeed(Clip& symbol, const std::string& name, Faults& faults) {
  // Keeps what lies within one screen of the origin on either side. The drawing is then shifted:
  // bounds that begin at -100, -50 are moved by 100, 50 to start at the bitmap's corner.
  const Rect bounds =
      symbol.localBounds().intersection({-ScreenWidth, -ScreenHeight, 2 * ScreenWidth, 2 * ScreenHeight});
  if (bounds.empty()) return faults.push_back(name + " shows nothing");
  Bitmap screen(static_cast<int>(std::min(std::ceil(bounds.width), ScreenWidth)),
                static_cast<int>(std::min(std::ceil(bounds.height), ScreenHeight)));
  double best = 1e9;
  // Ends at the first try within the limit, so a fast symbol is drawn once and only a slow one up
  // to 20 times.
  for (int i = 0; i < 20 && best > LongestDrawMs; ++i) {
    const double begin = processorMs();
    screen.draw(symbol, Matrix::translation(-bounds.x, -bounds.y));
    best = std::min(best, processorMs() - begin);
  }
  if (best > LongestDrawMs) {
    std::ostringstream text;
    text.precision(3);
    text << name << " takes " << best << " ms to draw, may take " << LongestDrawMs;
    faults.push_back(text.str());
  }
}

void checkLabels(Clip& symbol, const std::string& name, const Names& labels, Faults& faults) {
  for (const std::string label : labels)
    if (!symbol.labels().contains(label)) faults.push_back(name + " has no frame labelled " + label);
}

}  // namespace

void checkSymbols(const Names& names, const std::string& folder, Faults& faults) {
  std::string subject;
  // The callback holds references to subject and faults. Set subject before calling the library,
  // or its lines are put down to the symbol before.
  captureDebugOutput([&](std::string_view line) { faults.push_back(subject + ": " + std::string(line)); });
  const auto library = makeSymbolLibrary(folder);
  for (const std::string& name : library->names()) {
    subject = name;
    checkFile(folder + "/" + name + ".svg", name, faults);
    if (const auto symbol = library->create(name)) checkSpeed(*symbol, name, faults);
  }
  for (const auto& [name, wanted] : names["symbols"].items()) {
    subject = "art/names";
    const auto symbol = library->create(name);
    if (!symbol) continue;  // the library has told
    checkLabels(*symbol, name, wanted.value("labels", Names::array()), faults);
    checkPieces(*symbol, name, wanted, faults);
  }
  // Replaces the callback before subject, to which it refers, goes out of scope.
  captureDebugOutput({});
}
