/*
 * Asks the server for settings, friends and player data, and hands the replies to the features.
 * The flags in Gateway::missing record what is still owed; a part that is lost stays flagged, and
 * ServerLine is told to look again. signInAtStart and fetchMissing chain friends, sign-in and
 * fetchData, while fetchRest gets what nobody waits for. loadGameSettings and fetchData go through
 * askOnce, so callers that ask at the same time share one request.
 */
#include "game/app/ServerData.h"

#include "framework/Console.h"
#include "framework/Util.h"
#include "game/app/LostLogin.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/OfPlayer.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/server/Gateway.h"
#include "game/core/server/KestrinServerConnection.h"
#include "game/core/server/OfflineGames.h"
#include "game/core/server/ServerLine.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/Settings.h"
#include "game/core/settings/StoredMessage.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/core/shell/GameNews.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/achievements/Achievements.h"
#include "game/hole/courses/Daily.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/kit/loading/DownloadQueue.h"
#include "game/kit/loading/LoadingScreen.h"
#include "game/kit/loading/RefreshingData.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/menus/NotificationStrip.h"
#include "game/screens/wheel/DailySpin.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/friends/FriendsFetch.h"
#include "game/services/friends/FriendsList.h"
#include "game/services/marketing/LeanPlum.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "game/services/purchases/InAppPurchase.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"
#include "platform/display/Display.h"
#include "platform/services/SystemBrowser.h"
#include "renderer/elements/VortStage.h"

namespace {

using messages::GetGameDataReply;
using messages::GetGameSettingsReply;

// Copies the records, so the receiver's list does not depend on the reply's lifetime.
template <class Record>
std::vector<Record> listOf(const google::protobuf::RepeatedPtrField<Record>& records) {
  return {records.begin(), records.end()};
}

// For the rest of the run every tap leads to the game's page in the store.
void demandUpdate() {
  static const Listener openStore([] { Platform::the().browser->open(GameSettings::getUpdateURL()); });
  // Static, because a hold ends with its object: a local one would let taps through again as soon
  // as this function returns.
  static Gate::Hold noTaps;
  GenericDialog::showDialog(L["UPDATE_TIME"], L["OLD_CLIENT"]);
  // With the overlay's children deaf and the stage's taps held, a tap is left to the listener on
  // the root, which opens the store.
  KestrinTarvo::ModalOverlay->mouseChildren = false;
  noTaps = KestrinTarvo::GameStage->taps.hold("demanded update");
  Platform::the().display->root()->addEventListener(Util::TouchClickEvent, openStore);
}

// Only two refusals are shown to the player: an outdated client and an invalid session. The second
// is left to LostLogin if it already has something to tell. Other errors are just logged.
void onConnectionError(const NetError& error) {
  Console::info("onConnectionError " + error.toString());
  if (error.isRefusal(messages::ErrorReply::OLD_VERSION)) demandUpdate();
  if (error.isRefusal(messages::ErrorReply::INVALID_SESSION) && !LostLogin::isUntold()) {
    GenericDialog::showDialog(L["CONNECTION_DISRUPTED_TITLE"], error.text);
  }
}

Missing& missing() {
  return *Gateway::missing;
}

// The member pointer picks the flag: noteLost(&Missing::friends) marks the friends as owed.
void noteLost(bool Missing::*part) {
  missing().*part = true;
  ServerLine::lookAgain();
}

// Marks the rest as owed first and clears the mark only when the requests really go out. If the
// game data is still missing, its reply calls this again; during a hole, ServerLine is left to
// come back to it.
void fetchRest() {
  missing().rest = true;
  if (missing().data) return;  // it comes after them
  if (KestrinTarvo::isGameInProgress()) return ServerLine::lookAgain();
  missing().rest = false;
  const auto onAnswer = [](const NetError* error) {
    // A refusal is an answer, so it is not asked for again. Any other error flags the whole rest,
    // and achievements, gifts and friends' progress are all fetched anew.
    if (error && !ServerLine::isRefusal(*error)) noteLost(&Missing::rest);
  };
  Achievements::getAchievements(onAnswer);
  FriendsFetch::refreshGifts();
  FriendsList::refreshFriendProgress(onAnswer);
}

void fetchFriends(const Callback<>& done) {
  // The flag is cleared before the request goes out, so a second caller in the meantime goes
  // straight on. A lost answer sets it again.
  if (!std::exchange(missing().friends, false)) return done();
  FriendsFetch::refreshFriends(
      done, [](bool isAnswered) { isAnswered ? fetchRest() : noteLost(&Missing::friends); });
}

// A guest without an account is refused as a matter of course.
bool isSignInVain() {
  // True only after the server has refused, and only without a login or stored account; then
  // another attempt would bring nothing.
  const bool hasAccount = LoginHelper::isLoggedIn() || LocalStorage::Data().contains("accountID");
  return Gateway::Server && Gateway::Server->Refused && !hasAccount;
}

void signIn(const Callback<bool>& done, bool showError = false) {
  Gateway::ensureSignedIn(
      [done, isNew = !Gateway::hasServerSession()](bool isSignedIn) {
        if (isSignedIn && isNew) ZIREvaInterface::registerPushToken();
        done(isSignedIn);
      },
      showError);
}

// Whoever waits goes on, also when a feature chokes on its share of a reply.
template <class Reply>
void applyReply(void (*apply)(const Reply&), const Reply& reply) {
  // An exception skips the remainder of `apply`. It is logged with the message's name, and the
  // caller still reaches its completion.
  try {
    apply(reply);
  } catch (...) {
    Console::errorInCatch("Exception in message handler for message " + Reply::descriptor()->name() + ": ");
  }
}

void onGetGameSettingsReply(const GetGameSettingsReply& reply) {
  if (!reply.server_version().empty()) KestrinTarvo::Singleton->setServerVersion(reply.server_version());
  const auto json = parseJson(reply.game_settings());
  // Returns before the settings flag is cleared, so a reply without a usable object leaves the
  // settings owed.
  if (!json || !json->is_object()) return Console::error("The server's settings are no JSON object");
  LocalStorage::setGameSettings(valueFromJson(*json).map());
  missing().settings = false;
  GameSettings::readFromJSON(LocalStorage::gameSettings());
  Gateway::ConfigID = reply.config_id();

  // An empty list leaves the premium items as they are, both stored and in use.
  if (!reply.premium_items().empty()) {
    ValueList stored;
    for (const messages::PremiumItem& item : reply.premium_items()) stored.push_back(storedMessage(item));
    LocalStorage::GameData()["PremiumItems"] = std::move(stored);
    PremiumItems::setPremiumItems(listOf(reply.premium_items()));
  }
  if (reply.has_store_products()) InAppPurchase::init(reply.store_products());
  if (reply.has_daily()) {
    Daily::setDaily(reply.daily());
    const double now = Platform::the().clock->wallClockMs();
    // The server sends a remaining time, which is turned into a moment on the device's clock. At
    // 1000000 with 60000 remaining it expires at 1060000; 0 means that no time was given.
    Daily::timeExpires = reply.has_daily_time_remaining() ? now + reply.daily_time_remaining() : 0;
  }
  LocalStorage::update();
}

void setWheel(const messages::SpinWheel& wheel, std::vector<messages::Prize>& values,
              std::vector<int>& icons) {
  // Without values the icons are kept too, so that both lists come from the same reply.
  if (wheel.spin_values().empty()) return;
  values = listOf(wheel.spin_values());
  icons.assign(wheel.spin_icons().begin(), wheel.spin_icons().end());
}

void setOfferTiers(const messages::SegmentReply& tiers) {
  PlayerItems::setSegmentData(tiers);
  ValueMap attributes;
  attributes["bundle_segment"] = static_cast<int>(tiers.bundle());
  attributes["store_segment"] = static_cast<int>(tiers.store());
  LeanPlum::setUserAttributes(attributes);
}

// The order matters: the device's progress is put aside before the server's replaces it, and restored after.
void applyGameData(const GetGameDataReply& reply) {
  Settings::initServerSettings(reply.prefs());
  LocalStorage::backupUserData();
  PlayerItems::updateFromPlayerInfo(reply.player_info());
  TournamentEvent::dropPastResults();
  PlayerItems::setHolesPlayed(listOf(reply.player_progress().holes_played()));
  FriendsList::setProgress(listOf(reply.friend_progress()));
  setWheel(reply.spin_wheel(), DailySpin::REWARD_SLOT_VALUES, DailySpin::REWARD_SLOT_ICONS);
  setWheel(reply.free_spin_wheel(), DailySpin::FREE_REWARD_SLOT_VALUES, DailySpin::FREE_REWARD_SLOT_ICONS);
  if (reply.has_store_products()) InAppPurchase::init(reply.store_products());
  PremiumItems::setPremiumItems(listOf(reply.premium_items()));
  PlayerItems::setGifts(listOf(reply.gifts()));
  PlayerItems::setUnclaimedPrizes(listOf(reply.unclaimed_prizes()));
  if (reply.has_segment_data()) setOfferTiers(reply.segment_data());
  NotificationStrip::setNotifications(listOf(reply.notifications()));
  LocalStorage::updateProgress();
  // Runs after the holes played have been replaced above, since it puts results back that are
  // still waiting to be sent.
  OfflineGames::restoreWaitingResults();
}

using Waiting = std::vector<Callback<>>;
// Weak on purpose: the list is owned by the running request's callback. If that callback is
// dropped without an answer, the pointer expires and the next caller starts a new request.
std::weak_ptr<Waiting> settingsRequest;
OfPlayer<std::weak_ptr<Waiting>> dataRequest;

// One request at a time, however many ask: behind a silent server they would pile up.
void askOnce(std::weak_ptr<Waiting>& request, const Callback<>& done, void (*ask)(const Callback<>& done)) {
  // If A asks, the list is {A} and the request goes out. If B asks before the answer, the list
  // becomes {A, B} and nothing more is sent; the one answer then tells both.
  if (const auto running = request.lock()) return running->push_back(done);
  const auto waiting = std::make_shared<Waiting>(1, done);
  request = waiting;
  ask([&request, waiting] {
    // The pointer may have been reset and belong to a newer request by now, which an old answer
    // must not clear. Clearing it before the loop also keeps a callback that asks again from
    // appending to the list being walked.
    if (request.lock() == waiting) request.reset();  // who is told may ask again
    for (const Callback<>& told : *waiting) told();
  });
}

void onSettingsAnswer(const NetError* error, const GetGameSettingsReply* reply) {
  // Counts as owed unless the server itself answered with an error. A good reply also starts as
  // owed, and onGetGameSettingsReply clears the flag once the JSON has proved readable.
  missing().settings = !error || error->kind != NetError::Server;
  if (error && error->kind != NetError::Unreadable) ServerLine::lose();
  error ? onConnectionError(*error) : applyReply(&onGetGameSettingsReply, *reply);
  if (missing().settings) return ServerLine::lookAgain();
  if (LoadingScreen::isShown()) return;  // all that follows is still to come
  DownloadQueue::goOn();
  GameNews::strip.tell();
}

void requestSettings(const Callback<>& done) {
  messages::GetGameSettings message;
  message.set_platform(DevicePlatform::current().name);
  message.set_version(KestrinTarvo::ClientBuild);
  message.set_locale(GameSettings::Locale);
  Gateway::ask<GetGameSettingsReply>(message,
                                     [done](const NetError* error, const GetGameSettingsReply* reply) {
                                       // Applied before `done`, so whoever waited already sees the
                                       // new settings.
                                       onSettingsAnswer(error, reply);
                                       done();
                                     });
}

// When the data is missing, its reply fetches the rest as well. Otherwise only the rest may be
// owed, and `done` does not wait for it.
void fetchData(const Callback<>& done) {
  if (missing().data) return askOnce(*dataRequest, done, &ServerData::getGameDataFromServer);
  if (missing().rest) fetchRest();
  done();
}

void finishRefresh(const Callback<>& done, Gate::Hold spinner) {
  DownloadQueue::callAfterDownloadComplete([done, spinner]() mutable {
    // The spinner stays until the downloads are complete. The lambda is mutable because release
    // changes its own copy of the hold.
    spinner.release();
    done();
    MapSign::update();
  });
}

}  // namespace

void ServerData::loadGameSettings(const Callback<>& done) {
  askOnce(settingsRequest, done, &requestSettings);
}

void ServerData::getGameDataFromServer(const Callback<>& done) {
  messages::GetGameData request;
  request.set_version(KestrinTarvo::ClientBuild);
  request.set_locale(GameSettings::Locale);
  Gateway::ask<GetGameDataReply>(request, [done](const NetError* error, const GetGameDataReply* reply) {
    // Cleared before the reply is applied, because fetchRest at the end of onGetGameDataReply
    // turns back while the data counts as missing.
    if (reply) missing().data = false;
    error ? onConnectionError(*error) : applyReply(&onGetGameDataReply, *reply);
    done();
  });
}

void ServerData::onGetGameDataReply(const GetGameDataReply& reply) {
  // Read before the reply replaces it, so that the map sign learns whether the hole has changed:
  // 12 before and 15 after gives true.
  const int holeBefore = PlayerItems::getCurrentHoleID();
  LocalStorage::updateOnce([&] { applyGameData(reply); });  // a kill must not leave the server's view alone
  if (DailySpin::Instance) DailySpin::Instance->updateSpinBtnText();
  // During a hole, news, map and offline results are left alone. fetchRest below makes the same
  // check for itself.
  if (!KestrinTarvo::isGameInProgress()) {
    GameNews::strip.tell();
    MapSign::update(PlayerItems::getCurrentHoleID() != holeBefore);
    OfflineGames::syncOfflinePlay();
  }
  fetchRest();
}

void ServerData::signInAtStart(const Callback<>& done) {
  // Friends and sign-in each count down by one. If both succeed, 2 goes to 0 and the player's data
  // is fetched. If the sign-in fails, the count stops at 1 and `done` is called directly, so it
  // runs once either way.
  const auto awaited = std::make_shared<int>(2);
  const Callback<> onAnswer = [awaited, done] {
    if (--*awaited == 0) fetchData(done);
  };
  fetchFriends(onAnswer);
  signIn([onAnswer, done](bool isSignedIn) { isSignedIn ? onAnswer() : done(); });
}

void ServerData::fetchMissing(const Callback<>& done, bool showError) {
  DownloadQueue::goOn();
  const Callback<> finish = [done] {
    if (missing().settings) loadGameSettings();  // last: if they hang again, all else would wait behind them
    done();
  };
  // One after the other here, unlike at the start. Each path ends in `finish`: a guest who would
  // be refused, a failed sign-in, and the fetched data.
  fetchFriends([finish, showError] {
    if (isSignInVain()) return finish();
    signIn([finish](bool isSignedIn) { isSignedIn ? fetchData(finish) : finish(); }, showError);
  });
}

void ServerData::refreshAfterSleep(bool background, bool showError, const Callback<>& done) {
  // In the background no spinner is made and `done` is passed on as it is. Otherwise the callback
  // carries the spinner's hold to finishRefresh.
  const Callback<> finish =
      background ? done : [done, spinner = RefreshingData::show()] { finishRefresh(done, spinner); };
  missing() = {};
  // Makes the next fetchData send a new request instead of joining the old one. Those who wait for
  // the old one are still told when it answers.
  dataRequest->reset();  // what was asked for before an absence may be as old
  if (Gateway::Server) Gateway::Server->Refused = false;  // he may have an account by now
  const auto fetch = [finish, showError](bool isAvailable) {
    if (!isAvailable) return finish();
    // Sent without waiting, as it needs no session. If it is still running when fetchMissing ends,
    // the call there joins it.
    loadGameSettings();
    fetchMissing(finish, showError);
  };
  Gateway::ensureNetAvailable(fetch, showError);
}
