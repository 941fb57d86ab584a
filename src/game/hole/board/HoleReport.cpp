#include "game/hole/board/HoleReport.h"

#include <algorithm>
#include <memory>

#include "framework/Console.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/Settings.h"
#include "game/core/settings/StoredMessage.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/courses/Daily.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/services/GameServices.h"

namespace {

using messages::GameEnd;
using messages::GameEndReply;
using messages::GameStats;
using messages::SyncOfflinePlay;

constexpr const char* StoredGames = "Games";

void fillStats(const GameBoard& board, GameStats& stats) {
  const MiniLog& log = board.Minilog;
  stats.set_clubs_cleared(log.NumClubsCleared);
  stats.set_hearts_cleared(log.NumHeartsCleared);
  stats.set_spades_cleared(log.NumSpadesCleared);
  stats.set_diamonds_cleared(log.NumDiamondsCleared);
  stats.set_cards_cleared(log.NumCardsCleared);
  stats.set_sand_hazards_cleared(log.NumSandHazardsCleared);
  stats.set_water_hazards_cleared(log.NumWaterHazardsCleared);
  stats.set_roughs_cleared(log.NumRoughHazardsCleared);
  stats.set_crabgrass_cleared(log.NumCrabgrassHazardsCleared);
  stats.set_flawless_entered(log.EntryCountFlawless);
  stats.set_fire_entered(log.EntryCountFire);
  stats.set_tarvo_entered(log.EntryCountTarvo);
  stats.set_highest_streak(log.HighestStreak);
  stats.set_cardback(Settings::CardBack);
  for (int id = PremiumItems::ITEMID_MULLIGAN; id <= PremiumItems::ITEMID_BULLSEYE; ++id) {
    const int used = PlayerItems::getInventoryItemUsedCount(id);
    if (used == 0) continue;
    messages::InventoryItem& item = *stats.add_powerups_used();
    item.set_item_id(id);
    item.set_quantity(used);
  }
  stats.set_draw_cards_left(board.isLimitedDeck() ? board.Draw->length() : 0);
}

GameEnd resultOf(const GameBoard& board) {
  const int hole = board.Hole->id;
  const bool isCleared = board.CurrentRound >= board.Hole->par();
  const int stars = isCleared && board.MetChallenge() ? board.NumStarsEarned() : 0;

  GameEnd result;
  result.set_hole_id(hole);
  for (const int item : PlayerItems::getUsedPurchasedList()) result.add_items_purchased(item);
  result.set_score(isCleared ? board.TotalScore() : board.ScoreBase());
  result.set_drive(board.Longdrive->getLongestDrive());
  result.set_stars(stars);
  result.set_met_objective(isCleared);
  const auto checksum = ScoreDisplay::getChecksum(result.score());
  result.set_checksum1(checksum[0]);
  result.set_checksum2(checksum[1]);
  result.set_checksum3(checksum[2]);
  result.set_checksum4(checksum[3]);
  result.set_met_challenge(board.MetChallenge());
  result.set_record_score(!Daily::isDaily(hole) || !GameLinks::the().login().accountId.empty());
  fillStats(board, *result.mutable_stats());
  return result;
}

// The game's record, as long as the store has room. Without it the result is only sent.
std::shared_ptr<StoredRecord> store(const GameEnd& result) {
  auto& game = KestrinTarvo::Singleton->CurrentGame;
  ValueList& games = LocalStorage::Data()[StoredGames].makeList();
  if (!game || static_cast<int>(games.size()) >= GameSettings::MaxOfflineGamesStored) return nullptr;
  *game->mutable_end() = result;
  game->set_timestamp(Platform::the().clock->wallClockMs());
  games.push_back(storedMessage(*game));
  game.reset();
  LocalStorage::update();
  return games.back().record();
}

void removeFromStore(const std::shared_ptr<StoredRecord>& game) {
  if (!game) return;
  std::erase_if(LocalStorage::Data()[StoredGames].makeList(),
                [&](const Value& stored) { return stored.record() == game; });
  LocalStorage::update();
}

// The server's view of the player counts when it refuses a result. Anything else leaves the game for upload.
void handleError(const Gateway::Error& error, const std::shared_ptr<StoredRecord>& game, int holeId) {
  Console::error("EndGameReply error " + error.kind + " " + std::to_string(error.code));
  const bool isRefused = error.kind == "ServerError" && (error.code == messages::ErrorReply::CHEAT ||
                                                         error.code == messages::ErrorReply::NO_LIVES);
  if (!isRefused) return;
  removeFromStore(game);
  PlayerItems::refresh();
  PlayerItems::updateHole(holeId, 0, 0);
}

void handleReply(const GameEndReply* reply, const std::shared_ptr<StoredRecord>& game) {
  removeFromStore(game);
  if (!reply) return;
  if (reply->has_playerinfo()) PlayerItems::updateFromPlayerInfo(reply->playerinfo());
  if (reply->has_segment_data()) PlayerItems::setSegmentData(reply->segment_data());
}

void submitStars(int holeId, int stars) {
  const int gained = stars - PlayerItems::getHoleStars(holeId);
  if (gained <= 0) return;
  Platform::the().gameServices->submitScore(PlayerItems::getTotalStars() + gained, "zinder_stars");
}

}  // namespace

void HoleReport::sendEndGameMessage(GameBoard& board, const Callback<const Gateway::Error*>& onReply) {
  const GameEnd result = resultOf(board);
  const int hole = result.hole_id();
  submitStars(hole, result.stars());
  PlayerItems::updateHole(hole, result.score(), result.stars());
  const auto game = store(result);

  Gateway::sendMessage(result, [game, hole, onReply](const Gateway::Error* error,
                                                     const Gateway::Message* reply, const Gateway::Message&) {
    if (error) {
      handleError(*error, game, hole);
    } else {
      handleReply(dynamic_cast<const GameEndReply*>(reply), game);
    }
    onReply(error);
  });
  if (result.met_objective() && board.NumStarsEarned() > 0) PlayerItems::addLifeOnHoleCompletion();
  PlayerItems::clearEscrow();
}
