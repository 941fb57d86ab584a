// What the prize wheel costs at 1920 x 1080, on the game's own thread: the dearest frame on the way down (to
// reach: 60 ms), and a frame while it turns (4 ms). Also what each visit leaves behind on the frame clock.

#include <cstdio>

#include "bench/Measure.h"
#include "drive/Session.h"
#include "framework/TimeMan.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/screens/title/TitleScreen.h"
#include "game/screens/wheel/DailySpin.h"
#include "game/screens/wheel/DailySpinLoader.h"
#include "game/screens/wheel/Wheel.h"
#include "platform/core/Memory.h"

namespace {

// Without the swap, at which this thread helps the rasteriser.
double frameMs(Session& session) {
  session.picture();
  return measureMs(Threads::ThisOne, [&] { session.passFrames(1); });
}

void visitWheel(Session& session) {
  double dearest = measureMs(Threads::ThisOne, &DailySpinLoader::loadWheel);
  while (!DailySpin::Instance || DailySpin::Instance->state() != DailySpin::State::Ready)
    dearest = std::max(dearest, frameMs(session));
  std::vector<double> turning;
  for (int frame = 0; frame < 60; ++frame) {
    DailySpin::Instance->getChildByName<Wheel>("paidWheel")->setRotation(frame * 6);
    turning.push_back(frameMs(session));
  }
  DailySpin::Instance->close();
  session.passSeconds(4);
  std::printf(
      "dearest frame %.1f ms (goal 60), turning %.2f ms (goal 4); after it %d listeners, %d calls, %d MB\n",
      dearest, median(turning), TimeMan::frameListenerCount(), TimeMan::pendingCallCount(),
      static_cast<int>(memoryInUse() >> 20));
}

}  // namespace

int main() {
  Session::Options options;
  options.width = 1920;
  options.height = 1080;
  options.packageFolder = PACKAGE;
  Session session(options);
  session.startHole(1);
  session.passSeconds(1);
  KestrinTarvo::Singleton->clearBoard();
  TitleScreen::showTitleScreen();
  session.passSeconds(2);
  for (int visit = 0; visit < 3; ++visit) visitWheel(session);
}
