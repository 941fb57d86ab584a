// The busiest moment of the real game at 1920 x 1080: in Tarvo mode a bomb sets off a Skyball and a worm. The
// GPU merely records, so this is the game's own work. To reach: 4 ms in the worst frame.

#include <cstdio>
#include <stdexcept>

#include "bench/Measure.h"
#include "drive/Session.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/board/LongDrive.h"
#include "game/hole/cards/PlayBoard.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Random.h"
#include "platform/gpu/RecordingContext.h"
#include "renderer/elements/VortStage.h"

namespace {

constexpr int Hole = 20, Runs = 5, MeasuredFrames = 240;
constexpr double GoalMs = 4;

void enterTarvoMode(Session& session) {
  constexpr double TimeToPlay = 10, TimeToTarvo = 3, FireSeconds = 60;
  session.startHole(Hole, {TABLEAU});
  static_cast<RecordingContext&>(*KestrinTarvo::GameStage->context()).keepsCalls = false;
  session.passSeconds(TimeToPlay);
  GameSettings::FireModeTime = FireSeconds;
  FlawlessMode::setFlawlessMode(true);
  PlayBoard::current()->Longdrive->startFireMode();
  session.passSeconds(TimeToTarvo);
}

// Each run is the same: the first one also pays for whatever is used for the first time.
std::vector<double> measureRun(Session& session) {
  Platform::the().random = std::make_shared<SeededRandom>(1);
  enterTarvoMode(session);
  PlayBoard& board = *PlayBoard::current();
  const auto bomb = std::ranges::find_if(board.ClickableCards,
                                         [](const auto& card) { return cardName(*card) == "explosive"; });
  std::vector<double> frameMs;
  for (int frame = 0; frame < MeasuredFrames; ++frame) {
    frameMs.push_back(measureMs(Threads::ThisOne, [&] {
      if (frame == 0) board.cardClicked(GameCard::Ptr(*bomb));
      session.passFrames(1);
    }));
  }
  const MiniLog& log = board.Minilog;
  if (!board.tarvoMode() || log.NumCardsClearedBySkyball == 0 || log.NumCardsClearedByWorm == 0)
    throw std::runtime_error("the moment did not come");
  return frameMs;
}

}  // namespace

int main() {
  captureDebugOutput([](std::string_view) {});
  Session session({.width = 1920, .height = 1080, .packageFolder = PACKAGE_FOLDER, .drawn = false});
  const std::vector<double> first = measureRun(session);
  std::vector<double> best = first;  // of each frame: what other programs add drops out
  for (int run = 1; run < Runs; ++run) {
    std::ranges::transform(best, measureRun(session), best.begin(),
                           [](double a, double b) { return std::min(a, b); });
  }
  std::printf("middle frame            %.2f ms\n", median(best));
  std::printf("worst frame, first run  %.2f ms\n", std::ranges::max(first));
  std::printf("worst frame             %.2f ms (goal %.0f)\n", std::ranges::max(best), GoalMs);
}
