// What dealing a tableau of 52 cards costs: the worst frame from the hole's first one until play begins, at
// 1920 x 1080. The GPU merely records, so this is the game's own work. A frame has 16.7 ms.

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <string>

#include "bench/Measure.h"
#include "drive/Session.h"
#include "game/hole/cards/PlayBoard.h"
#include "platform/core/DebugOutput.h"

namespace {

constexpr int Cards = 52, Columns = 13, HoleId = 30, Deals = 5;

// Four rows, each over the one before.
std::string writeTableau() {
  const std::string file = std::filesystem::temp_directory_path() / "bench_deal.json";
  std::ofstream output(file);
  output << R"({"hole": {"cards": [)";
  for (int card = 0; card < Cards; ++card) {
    const int covers = card - Columns;
    output << (card ? ", " : "") << R"({"id": ")" << card << R"(", "x": ")" << 110 + card % Columns * 66
           << R"(", "y": ")" << 200 + card / Columns * 60 << R"(", "faceUp": "1", "type": "N", "covers": [")"
           << std::max(covers, -1) << R"("]})";
  }
  output << "]}}";
  return file;
}

struct Deal {
  double buildMs = 0, worstFrameMs = 0;
  int frames = 0;
};

Deal deal(Session& session, const std::string& tableau) {
  constexpr int MostFrames = 1000;
  const auto takesTaps = [] { return PlayBoard::current() && PlayBoard::current()->Running; };
  Deal result;
  result.buildMs = measureMs(Threads::ThisOne, [&] { session.startHole(HoleId, {tableau}); });
  for (; result.frames < MostFrames && !takesTaps(); ++result.frames) {
    result.worstFrameMs =
        std::max(result.worstFrameMs, measureMs(Threads::ThisOne, [&] { session.passFrames(1); }));
  }
  return result;
}

}  // namespace

int main() {
  captureDebugOutput([](std::string_view) {});
  const std::string tableau = writeTableau();
  Session session({.width = 1920, .height = 1080, .packageFolder = PACKAGE_FOLDER, .drawn = false});
  deal(session, tableau);  // the first one decodes the sheets, which a window does in the background
  std::printf("%d cards\n", Cards);
  for (int i = 0; i < Deals; ++i) {
    const Deal result = deal(session, tableau);
    std::printf("worst frame %.2f ms of %d; start of the hole %.2f ms\n", result.worstFrameMs, result.frames,
                result.buildMs);
  }
}
