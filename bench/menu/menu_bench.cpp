// What the pause menu costs over a hole at 1920 x 1080, on the game's own thread: opening it until its first
// frame is drawn (to reach: 60 ms), a frame while it moves (3 ms), and a frame while it stands. Frames hold
// the board beneath; the software rasteriser works on threads of its own and doesn't count.

#include <cmath>
#include <cstdio>
#include <numeric>

#include "bench/FrameCost.h"
#include "drive/Session.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/screens/menus/PauseMenu.h"
#include "platform/display/Display.h"

namespace {

constexpr int Openings = 7, Frames = 120;

double openingMs(Session& session) {
  return frameMs(session, [] { PauseMenu::showPauseMenu(); });
}

// The menu sways as a whole while its cards slide, a button bounces and a slider moves.
std::vector<double> movingFramesMs(Session& session) {
  const auto menu = KestrinTarvo::ModalOverlay->findAs<DisplayContainer>("menu");
  std::vector<double> frames;
  for (int frame = 0; frame < Frames; ++frame) {
    const double swing = std::sin(frame / 8.0);
    menu->setX(512 + 10 * swing);
    menu->find("cardBacks")->setX(-260 + 250 * swing);
    menu->find("Resume")->setScaleX(1 + swing / 10);
    menu->find("DragThumb")->setX(230 + 150 * swing);
    frames.push_back(frameMs(session));
  }
  return frames;
}

}  // namespace

int main() {
  Session::Options options;
  options.width = 1920;
  options.height = 1080;
  options.packageFolder = PACKAGE;
  Session session(options);
  session.startHole(30);
  session.passSeconds(5);

  std::printf("first opening  %.1f ms (goal 60)\n", openingMs(session));
  std::vector<double> openings;
  for (int opening = 0; opening < Openings; ++opening) {
    PauseMenu::close();
    session.passFrames(2);
    openings.push_back(openingMs(session));
  }
  std::printf("later openings %.1f ms\n", median(openings));

  session.passSeconds(2.5);
  const double standing = measureMs(Threads::ThisOne, [&] { session.passFrames(Frames); }) / Frames;
  std::printf("standing       %.2f ms a frame\n", standing);
  const std::vector<double> moving = movingFramesMs(session);
  std::printf("in motion      %.2f ms a frame, median %.2f (goal 3)\n",
              std::accumulate(moving.begin(), moving.end(), 0.0) / Frames, median(moving));
}
