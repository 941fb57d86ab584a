/*
 * Plays one layout on the real board and tells whether the automatic player clears it. play sets
 * the board up, passes frames until the game is decided and clears the board again, so one table
 * can play many deals in turn. The session is made without drawing, and the stage is hidden.
 */
#include "TestTable.h"

#include "AutoPlayer.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/layouts/HoleLayout.h"
#include "game/kit/loading/LoadingScreen.h"
#include "platform/core/Platform.h"
#include "platform/core/Random.h"
#include "renderer/elements/VortStage.h"

namespace {

constexpr int HoleId = 30;  // any beyond the lessons

}  // namespace

TestTable::TestTable(const std::string& packageFolder)
    : _session({.packageFolder = packageFolder, .drawn = false}) {
  LoadingScreen::clear();
  KestrinTarvo::GameStage->visible = false;  // drawing takes most of a frame
}

bool TestTable::play(const std::shared_ptr<HoleLayout>& layout, const Deal& deal) {
  start(layout, deal);
  const bool isCleared = playToEnd();
  GameBoard::clearBoard();
  return isCleared;
}

// Without critters and power-ups, which only make it easier.
void TestTable::start(const std::shared_ptr<HoleLayout>& layout, const Deal& deal) {
  // Comes before anything is set up, so that whatever draws from the platform's random source
  // there follows the deal's seed.
  Platform::the().random = std::make_shared<SeededRandom>(deal.seed);
  const auto settings = std::make_shared<HoleSettings>(HoleId);
  ValueMap rules;
  rules["draw_pile_count"] = Value(deal.drawPileSize);
  rules["bonus_cards"] = Value(ValueList());
  settings->initFromJSONObject(rules);
  settings->layouts.emplace_back(layout);
  // Replaces the settings of the play before. The descriptor below names the same hole.
  GameSettings::Holes[HoleId] = settings;
  GameBoard::setupBoard();
  Session::board()->startMapGame(make<HoleDescriptor>(1, HoleId, HoleId, 0, 0, std::vector<double>()));
}

bool TestTable::playToEnd() {
  // At most 7200 frames; a game still undecided then counts as not cleared.
  constexpr int MostFrames = 60 * 120;
  const auto board = Session::board();
  for (int frame = 0; frame < MostFrames; ++frame) {
    _session.passFrames(1);
    // A round above 0 is the sign of a cleared board. It is tested before Running, so a board that
    // has stopped by then still counts.
    if (board->CurrentRound > 0) return true;
    if (!board->Running) continue;
    const AutoPlayer player(*board);
    if (player.isWatching()) continue;
    const auto move = player.chooseMove();
    // No move left means that the deal is lost, so the remaining frames are spared.
    if (!move) return false;
    board->cardClicked(move);
  }
  return false;
}
