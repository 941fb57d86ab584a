// What the prize wheel costs at 1920 x 1080, on the game's own thread: the dearest frame while its pictures
// are uploaded behind the waiting sign, the dearest from then until it stands (to reach: 60 ms), and a frame
// while it turns (4 ms). Also what each visit leaves behind.

#include <cstdio>

#include "bench/FrameCost.h"
#include "drive/Session.h"
#include "framework/TimeMan.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/GameBoard.h"
#include "game/screens/title/TitleScreen.h"
#include "game/screens/wheel/DailySpin.h"
#include "game/screens/wheel/DailySpinLoader.h"
#include "game/screens/wheel/Wheel.h"
#include "platform/core/BackgroundWork.h"
#include "platform/core/Memory.h"

namespace {

void visitWheel(Session& session) {
  double loading = measureMs(Threads::ThisOne, &DailySpinLoader::loadWheel), opening = 0;
  while (!DailySpin::Instance || DailySpin::Instance->state() != DailySpin::State::Ready) {
    const double ms = frameMs(session);
    double& dearest = DailySpin::Instance ? opening : loading;
    dearest = std::max(dearest, ms);
  }
  std::vector<double> turning;
  for (int frame = 0; frame < 60; ++frame) {
    DailySpin::Instance->getChildByName<Wheel>("paidWheel")->setRotation(frame * 6);
    turning.push_back(frameMs(session));
  }
  DailySpin::Instance->close();
  session.passSeconds(4);
  returnFreeMemory();
  std::printf(
      "loading %.1f ms, opening %.1f ms (goal 60), turning %.2f ms (goal 4); after it %d listeners, %d "
      "calls, %d MB\n",
      loading, opening, median(turning), TimeMan::frameListenerCount(), TimeMan::pendingCallCount(),
      static_cast<int>(memoryInUse() >> 20));
}

}  // namespace

int main() {
  Session::Options options{.width = 1920, .height = 1080, .packageFolder = PACKAGE};
  // As in the game, pictures are read beside the frames.
  options.beforeDevice.push_back(
      [](HostOptions& device) { device.services.work = std::make_shared<BackgroundWork>(2); });
  Session session(options);
  session.startHole(1);
  session.passSeconds(1);
  GameBoard::clearBoard();
  TitleScreen::showTitleScreen();
  session.passSeconds(2);
  for (int visit = 0; visit < 5; ++visit) visitWheel(session);
}
