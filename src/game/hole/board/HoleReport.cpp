/*
 * Tells the server of a hole's start and end, and keeps the result on the device until the server
 * has answered. sendGameStart opens the current game and a deed, the note of what the server has
 * not confirmed yet; sendEndGameMessage needs both, fills them in, stores them and then sends the
 * result. The stored game goes when the server accepts or refuses it, and stays for a later upload
 * after other errors. Replies may come long after the hole, so the callbacks hold their own copies
 * and do not touch the board.
 */
#include "game/hole/board/HoleReport.h"

#include <optional>
#include <utility>

#include "framework/Console.h"
#include "game/core/player/OfPlayer.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/server/OfflineGames.h"
#include "game/core/server/ServerLine.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/Settings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/board/HoleOutcome.h"
#include "game/hole/board/HoleStart.h"
#include "game/hole/courses/Daily.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "game/services/accounts/LoginHelper.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/services/GameServices.h"

namespace {

using messages::GameEnd;
using messages::GameEndReply;
using messages::GameStats;
using StoredGame = std::optional<OfflineGames::Game>;

// Set by sendGameStart and taken out by record, which leaves null behind.
OfPlayer<std::shared_ptr<PlayerItems::Deed>> deedInHole;  // that is begun and not reported yet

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
  // Runs over a range of ids, so an item numbered outside it is not reported. Unused items are
  // left out of the message.
  for (int id = PremiumItems::ITEMID_MULLIGAN; id <= PremiumItems::ITEMID_BULLSEYE; ++id) {
    const int used = PlayerItems::getInventoryItemUsedCount(id);
    if (used == 0) continue;
    messages::InventoryItem& item = *stats.add_powerups_used();
    item.set_item_id(id);
    item.set_quantity(used);
  }
  // An unlimited pile has no meaningful count and reports 0.
  stats.set_draw_cards_left(board.isLimitedDeck() ? board.Draw->length() : 0);
}

// Reads the board and the list of used purchases, so it must run before record clears the escrow.
GameEnd resultOf(const GameBoard& board) {
  const int hole = board.Hole->id;
  const HoleOutcome outcome = board.outcome();
  GameEnd result;
  result.set_hole_id(hole);
  for (const int item : PlayerItems::getUsedPurchasedList()) result.add_items_purchased(item);
  result.set_score(outcome.score);
  result.set_drive(board.Longdrive->getLongestDrive());
  result.set_stars(outcome.stars());
  // Means that all tableaus were cleared, with or without the challenge. The stars above need
  // both.
  result.set_met_objective(outcome.hasClearedAll);
  // Computed from the score in the message, which therefore has to be set first.
  const auto checksum = ScoreDisplay::getChecksum(result.score());
  result.set_checksum1(checksum[0]);
  result.set_checksum2(checksum[1]);
  result.set_checksum3(checksum[2]);
  result.set_checksum4(checksum[3]);
  result.set_met_challenge(outcome.hasMetChallenge);
  // False in one case: a daily hole played by someone who is not logged in.
  result.set_record_score(!Daily::isDaily(hole) || LoginHelper::isLoggedIn());
  fillStats(board, *result.mutable_stats());
  return result;
}

// The game's record, as long as the store has room. Without it the result is only sent.
StoredGame store(const GameEnd& result, const std::shared_ptr<PlayerItems::Deed>& deed) {
  // A reference, so that the exchange below empties the shell's own pointer once the game is
  // stored. If storing fails, the current game stays where it is.
  auto& game = KestrinTarvo::Singleton->CurrentGame;
  if (!game) return std::nullopt;
  *game->mutable_end() = result;
  game->set_timestamp(Platform::the().clock->wallClockMs());
  if (!OfflineGames::store(*game, deed)) return std::nullopt;
  return *std::exchange(game, nullptr);
}

// All that the hole has changed in one write, whenever the program may end: stars that no result stands
// behind are lost when the server's arrive.
StoredGame record(const GameEnd& result, bool givesLifeBack) {
  StoredGame game;
  LocalStorage::updateOnce([&] {
    TournamentEvent::dropPastResults();
    PlayerItems::updateHole(result.hole_id(), result.score(), result.stars());
    // Must not be null, as it is written to just below: a hole's start has to be sent before its
    // end.
    const auto deed = std::exchange(*deedInHole, nullptr);
    // The life joins what the start left in the deed. If that cost 1 life and is unconfirmed, -1
    // becomes 0; if the server has confirmed it, 0 becomes 1.
    if (givesLifeBack && PlayerItems::addLifeOnHoleCompletion()) ++deed->lives;
    deed->itemsUsed.assign(result.items_purchased().begin(), result.items_purchased().end());
    PlayerItems::clearEscrow();
    game = store(result, deed);
  });
  return game;
}

// The server's view of the player counts when it refuses a result. Anything else leaves the game for upload.
void handleError(const Gateway::Error& error, const StoredGame& game, int holeId) {
  Console::error("EndGameReply error " + error.kind + " " + std::to_string(error.code));
  if (!error.isRefusal(messages::ErrorReply::CHEAT) && !error.isRefusal(messages::ErrorReply::NO_LIVES))
    return;
  // Dropped, so that a refused result is not uploaded again.
  if (game) OfflineGames::remove(*game);
  PlayerItems::refresh();
  PlayerItems::updateHole(holeId, 0, 0);
}

void handleReply(const GameEndReply& reply, const StoredGame& game) {
  // One write for both, so the game does not vanish from the store without the server's figures
  // taking its place.
  LocalStorage::updateOnce([&] {
    if (game) OfflineGames::remove(*game);
    if (reply.has_playerinfo()) PlayerItems::updateFromPlayerInfo(reply.playerinfo());
  });
  if (reply.config_id() > Gateway::ConfigID) Gateway::loadGameSettings();
  if (reply.has_segment_data()) PlayerItems::setSegmentData(reply.segment_data());
}

void send(const GameEnd& result, const StoredGame& game, const Callback<const Gateway::Error*>& onReply) {
  if (game) OfflineGames::setInFlight(*game, true);
  // Noted at sending, because the connection may have changed by the time the callback runs.
  const bool isOffline = !Gateway::hasServerConnection();
  Gateway::ask<GameEndReply>(result, [game, isOffline, hole = result.hole_id(), onReply](
                                         const Gateway::Error* error, const GameEndReply* reply) {
    if (game) OfflineGames::setInFlight(*game, false);
    // Sent without a connection, the result counts as unanswered: the stored game stays and the
    // caller gets an Io error, so whoever waits for onReply is not left hanging.
    if (isOffline) {
      const Gateway::Error unreachable{Gateway::Error::Io, "no connection"};
      return onReply(&unreachable);
    }
    error ? handleError(*error, game, hole) : handleReply(*reply, game);
    onReply(error);
  });
}

// A guest who has come far enough gets his account on the server, which then learns of all his holes.
void askForGuestAccount() {
  const bool isDue = !LoginHelper::isLoggedIn() && Gateway::isGuestAccountDue();
  // Asks when the network is there but the server connection is not.
  if (isDue && KestrinTarvo::NetAvailable && !Gateway::hasServerConnection())
    Gateway::refreshAfterSleep(true);
}

void submitStars(int holeId, int stars) {
  // Compares with the stored stars, so it must run before record stores the new ones. With 1 star
  // before, 3 now and a total of 40, it submits 42; an equal or worse result submits nothing.
  const int gained = stars - PlayerItems::getHoleStars(holeId);
  if (gained <= 0) return;
  Platform::the().gameServices->submitLeaderboardScore(PlayerItems::getTotalStars() + gained, "zinder_stars");
}

}  // namespace

void HoleReport::sendGameStart(int holeId) {
  messages::GameStart start;
  start.set_hole_id(holeId);
  const auto session = std::make_shared<OfflineGames::Game>();
  *session->mutable_start() = start;
  KestrinTarvo::Singleton->CurrentGame = session;

  const int lives = HoleStart::livesToPlay(holeId);
  // Noted before the message goes out, so the lives count as unconfirmed from the start. The
  // callback shares this deed and can still correct it after record has taken it from deedInHole.
  const auto deed = *deedInHole = PlayerItems::noteUnconfirmed({.lives = -lives});
  Gateway::sendMessage(
      start, [lives, deed](const Gateway::Error* error, const Gateway::Message*, const Gateway::Message&) {
        // Accepted or refused, the server has decided about the lives and the deed no longer
        // carries them: -1 goes back to 0. After any other error they stay unconfirmed.
        if (!error || ServerLine::isRefusal(*error)) deed->lives += lives;
        if (error && error->code == messages::ErrorReply::NO_LIVES) PlayerItems::setLives(0);
      });
  // Taken at once on the device, without waiting for the reply.
  PlayerItems::removeLives(lives);
}

void HoleReport::sendEndGameMessage(GameBoard& board, const Callback<const Gateway::Error*>& onReply) {
  const GameEnd result = resultOf(board);
  submitStars(result.hole_id(), result.stars());
  // The record is made before send runs, so the result is in the store, if it has room, before it
  // goes out.
  send(result, record(result, board.outcome().givesLifeBack()), onReply);
  askForGuestAccount();
}
