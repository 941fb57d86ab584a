/*
 * Keeps finished games in the player's store and uploads them in batches. syncOfflinePlay sends
 * one batch; onBatchEnded removes its games and calls syncOfflinePlay again, until nothing is left
 * to send or a batch gets no verdict, and then those who wait are told. Store and tables know a
 * game by its serialized content, so it must stay unchanged from store to remove.
 */
#include "game/core/server/OfflineGames.h"

#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "framework/Console.h"
#include "game/core/player/PassingResults.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/ServerLine.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/StoredMessage.h"
#include "game/core/shell/GameNews.h"
#include "game/core/shell/KestrinTarvo.h"

namespace {

using Game = OfflineGames::Game;

// Lives in memory only; after a restart recallUnconfirmed fills unconfirmed again from the stored
// games.
struct Uploads {
  std::set<std::string> inFlight;                                         // by `contentOf`
  std::map<std::string, std::shared_ptr<PlayerItems::Deed>> unconfirmed;  // by `contentOf`, too
  bool isBatchInFlight = false;
  std::vector<Callback<bool>> waiting;  // for the end of the upload
};

Uploads& uploads() {
  static Uploads uploads;
  return uploads;
}

ValueList& storedGames() {
  return LocalStorage::Data()["Games"].makeList();
}

// A game is known by its content, time included: the store may have been copied since it was sent.
std::string contentOf(const Game& game) {
  // The partial form also takes a game that lacks required fields, which recallUnconfirmed can
  // meet before setBadGamesAside has run.
  return game.SerializePartialAsString();
}

void eraseGame(const Game& game) {
  uploads().unconfirmed.erase(contentOf(game));
  ValueList& games = storedGames();
  const auto found = std::find_if(games.begin(), games.end(), [&](const Value& entry) {
    const Game* stored = messageIn<Game>(entry);
    // The timestamp is compared first, which spares serializing most entries that differ.
    return stored && stored->timestamp() == game.timestamp() && contentOf(*stored) == contentOf(game);
  });
  if (found != games.end()) games.erase(found);
}

// One entry that cannot be sent must not hold up the others. The latest are kept, for a developer to look at.
void setBadGamesAside() {
  ValueList good, bad;
  for (const Value& entry : storedGames()) {
    const Game* game = messageIn<Game>(entry);
    (game && game->IsInitialized() ? good : bad).push_back(entry);
  }
  if (bad.empty()) return;
  Console::error("offline games that cannot be sent: " + std::to_string(bad.size()));
  storedGames() = std::move(good);
  LocalStorage::Data()["GamesSetAside"] = std::move(bad);
  LocalStorage::update();
}

messages::SyncOfflinePlay nextBatch() {
  messages::SyncOfflinePlay batch;
  // With 120 games and none in flight the batches hold 50, 50 and 20. Games in flight are skipped
  // and don't count towards the size.
  for (const Value& entry : storedGames()) {
    if (batch.offline_games_size() == OfflineGames::BatchSize) break;
    // Dereferenced unchecked, so setBadGamesAside must have run just before, as in
    // syncOfflinePlay.
    const Game& game = *messageIn<Game>(entry);
    if (!uploads().inFlight.contains(contentOf(game))) *batch.add_offline_games() = game;
  }
  return batch;
}

void applyUploadReply(const messages::SyncOfflinePlayReply& reply) {
  LocalStorage::updateOnce([&] {
    PlayerItems::updateFromPlayerInfo(reply.player_info());
    if (!reply.has_player_progress() || Gateway::missing->data) return;  // the device may know more
    const auto& results = reply.player_progress().holes_played();
    PlayerItems::setHolesPlayed({results.begin(), results.end()});
    OfflineGames::restoreWaitingResults();
  });
  GameNews::map.tell();
}

void tellUploadEnded(bool isComplete) {
  // The list is emptied before the calls, so a callback that starts another sync joins a new list,
  // not the one being walked.
  for (const auto& done : std::exchange(uploads().waiting, {})) done(isComplete);
}

void onBatchEnded(const messages::SyncOfflinePlay& batch, const NetError* error,
                  const messages::SyncOfflinePlayReply* reply) {
  // Must be cleared before syncOfflinePlay is called below, which would otherwise return at once.
  uploads().isBatchInFlight = false;
  if (error) Console::error("error sync'ing offline play: " + error->toString());
  // Without a verdict the games stay for a later upload. A refused batch is removed like an
  // accepted one, or it would be sent and refused again and again.
  if (error && !ServerLine::isRefusal(*error)) return tellUploadEnded(false);
  for (const Game& game : batch.offline_games()) eraseGame(game);
  LocalStorage::update();
  // Comes after the erasing, so that restoreWaitingResults adds only games this reply cannot have
  // counted.
  if (reply) applyUploadReply(*reply);
  OfflineGames::syncOfflinePlay();
}

}  // namespace

bool OfflineGames::store(const Game& game, const std::shared_ptr<PlayerItems::Deed>& deed) {
  // A full store turns the new game away; no older one is dropped for it.
  if (static_cast<int>(storedGames().size()) >= GameSettings::MaxOfflineGamesStored) return false;
  storedGames().push_back(storedMessage(game));
  uploads().unconfirmed[contentOf(game)] = deed;
  LocalStorage::update();
  return true;
}

void OfflineGames::remove(const Game& game) {
  eraseGame(game);
  LocalStorage::update();
}

void OfflineGames::recallUnconfirmed() {
  for (const Value& entry : storedGames()) {
    const Game* const game = messageIn<Game>(entry);
    if (!game) continue;
    const auto& items = game->end().items_purchased();
    // The deed itself is not stored, so it is rebuilt from the game's end: lives is 1 if the
    // objective was met, otherwise -1.
    uploads().unconfirmed[contentOf(*game)] = PlayerItems::noteUnconfirmed(
        {.lives = game->end().met_objective() ? 1 : -1, .itemsUsed = {items.begin(), items.end()}});
  }
}

// Each true needs a later false with the same content, or uploads pass the game over for the rest
// of the run.
void OfflineGames::setInFlight(const Game& game, bool isInFlight) {
  if (isInFlight) {
    uploads().inFlight.insert(contentOf(game));
  } else {
    uploads().inFlight.erase(contentOf(game));
  }
}

void OfflineGames::syncOfflinePlay(const Callback<bool>& done) {
  // Joined before the checks, so whoever asks during an upload is told at its end, too.
  if (done) uploads().waiting.push_back(done.weak());
  if (uploads().isBatchInFlight) return;
  if (!Gateway::hasServerSession()) return tellUploadEnded(false);
  setBadGamesAside();
  const messages::SyncOfflinePlay batch = nextBatch();
  if (batch.offline_games().empty()) return tellUploadEnded(true);
  uploads().isBatchInFlight = true;
  Gateway::ask<messages::SyncOfflinePlayReply>(
      batch, [batch](const NetError* error, const messages::SyncOfflinePlayReply* reply) {
        onBatchEnded(batch, error, reply);
      });
}

void OfflineGames::restoreWaitingResults() {
  std::vector<messages::GameEnd> results;  // a copy: recording one writes to the store
  for (const Value& entry : storedGames()) {
    const Game* const game = messageIn<Game>(entry);
    if (game && !PassingResults::isPast(game->end().hole_id(), game->timestamp()))
      results.push_back(game->end());
  }
  if (results.empty()) return;
  for (const messages::GameEnd& result : results) {
    if (result.record_score()) PlayerItems::updateHole(result.hole_id(), result.score(), result.stars());
  }
  // Sent once, when all results are in; if none waits, it isn't sent at all.
  Event event(PlayerItems::HolesPlayedUpdatedEvent);
  KestrinTarvo::dispatch(event);
}
