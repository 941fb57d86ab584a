/*
 * Runs the session with the campaign service and brings its variables, files and messages into the
 * game. Actions are queued on the one connection that init makes, and start sends the queue at
 * once. The reply applies and stores the variables, brings the downloaded files into line and then
 * wakes those waiting in ensureHasVariables. This state is shared through one CampaignClient.
 * Without a connection, or with the setting off, actions are dropped, so init has to come before
 * the other session calls.
 */
#include "game/services/marketing/LeanPlum.h"

#include <utility>
#include <vector>

#include "framework/Console.h"
#include "framework/TimeMan.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/settings/ValueConversion.h"
#include "game/kit/loading/DownloadQueue.h"
#include "game/services/marketing/EventUtils.h"
#include "game/services/marketing/LeanPlumMessage.h"
#include "game/services/marketing/campaign/LeanPlumConnection.h"
#include "game/services/marketing/campaign/LeanPlumDevice.h"
#include "net/social/RaveInterface.h"
#include "platform/core/EventDispatcher.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"

namespace {

struct CampaignClient {
  std::shared_ptr<LeanPlumConnection> connection;  // none: the service was off at the start
  bool sessionStarted = false, sessionPaused = false;
  bool hasVariables = false;
  std::vector<Callback<>> waitingForStart;
  std::shared_ptr<EventDispatcher> events = make<EventDispatcher>();
};

// Built at first use. Its dispatcher exists from then on, so listeners can be added before init
// and with the service off.
CampaignClient& campaignClient() {
  static CampaignClient client;
  return client;
}

// Settings can switch the service off at any time.
bool isCampaignOn() {
  return campaignClient().connection && GameSettings::LeanPlumEnabled;
}

// With the service off the action is dropped and its callback is not called.
void queueAction(const std::string& action, ValueMap parameters = {},
                 const LeanPlumConnection::OnResponse& callback = nullptr) {
  if (isCampaignOn()) campaignClient().connection->queue(action, std::move(parameters), callback);
}

// The service takes objects as text.
std::string asParameter(const ValueMap& object) {
  return jsonText(jsonFromValue(object));
}

ValueMap actionDetails(const std::string& info, const ValueMap& params) {
  ValueMap parameters;
  if (!info.empty()) parameters["info"] = info;
  if (!params.empty()) parameters["params"] = asParameter(params);
  return parameters;
}

bool isSuccessResponse(const ValueMap* response) {
  return response && (*response)["success"].boolean();
}

// `listed`: the service's names of files, by the names under which they are stored. Others of the service go.
void updateCampaignFiles(const ValueMap& listed) {
  // Starts with all stored files of the service and strikes out those still listed; what remains
  // is deleted. Holding a and b with b and c listed, it queues b and c and deletes a. An empty
  // list deletes them all.
  std::vector<Downloads::Asset> unlisted = Downloads::records();
  std::erase_if(unlisted, [](const auto& held) { return held->source != DownloadedAsset::SOURCE_LEANPLUM; });
  for (const auto& [name, source] : listed) {
    const auto asset = std::make_shared<DownloadedAsset>();
    asset->source = DownloadedAsset::SOURCE_LEANPLUM;
    asset->sourceURL = textOf(source);
    asset->filename = name;
    // The name has to be cleaned before the comparison below, or a stored file would not match its
    // listing and would be deleted.
    std::erase(asset->filename, '\\');
    DownloadQueue::addAssetToQueue(asset);  // which refuses names that lead out of the download folder
    std::erase_if(unlisted, [&](const auto& held) { return held->filename == asset->filename; });
  }
  for (const Downloads::Asset& asset : unlisted) Downloads::deleteAsset(asset->filename);
}

// "kontagent_NAME": the player's group in the experiment NAME.
void reportExperiments(const ValueMap& vars) {
  constexpr std::string_view Prefix = "kontagent";
  for (const auto& [name, value] : vars) {
    if (!name.starts_with(Prefix) || value.isNone()) continue;
    const std::string group = textOf(value);
    if (group.empty() || group == "none") continue;
    ValueMap figures;
    // "kontagent_color" gives "color", cut after the 9 letters and the underscore. The bare prefix
    // is only 9 long, where substr(10) would throw; the minimum makes it an empty name.
    figures["experiment"] = name.substr(std::min(name.size(), Prefix.size() + 1));
    figures["experiment_group"] = group;
    EventUtils::customEvent("test_group_fire", 1, 1, {"lean_plum", "ab_test", "n_a"}, figures);
  }
}

// Serves both the start and getVars. An unsuccessful reply changes nothing, so settings, stored
// variables and files stay as they were.
void onVariablesReply(const ValueMap* response) {
  if (!isSuccessResponse(response)) return;
  const Value& vars = (*response)["vars"];
  campaignClient().hasVariables = !vars.isNone();
  GameSettings::applyVars(vars.map(), GameSettings::Source::Campaign);
  LocalStorage::setAbvars(vars.map());
  updateCampaignFiles(vars.map()["download"].map());
  reportExperiments(vars.map());
  LeanPlumMessage::init(*response);
}

void onStartReply(const ValueMap* response) {
  Console::info("LeanPlum: onStartReply");
  CampaignClient& client = campaignClient();
  client.sessionStarted = isSuccessResponse(response);
  if (client.sessionStarted) {
    client.connection->startTimer();  // after a reply in the background, no `resumeSession` will
    client.sessionPaused = false;
    onVariablesReply(response);
  } else {
    // After a failed start the variables stored from the last good reply apply, and they count as
    // present so that nobody waits for more.
    client.hasVariables = true;
    GameSettings::applyVars(LocalStorage::abvars(), GameSettings::Source::Campaign);
  }
  // The list is emptied before the calls, so a callback that registers again doesn't change the
  // list being walked.
  for (const Callback<>& waiting : std::exchange(client.waitingForStart, {})) waiting();
}

void onStopReply(const ValueMap* response) {
  if (isSuccessResponse(response)) campaignClient().sessionStarted = false;
}

}  // namespace

// Sessions.

void LeanPlum::init() {
  // With the service off the stored variables are cleared as well, and no connection is made.
  if (!GameSettings::LeanPlumEnabled || GameSettings::LeanPlumURL.empty()) return LocalStorage::setAbvars({});
  campaignClient().connection = make<LeanPlumConnection>(LeanPlumDevice::id(), LeanPlumDevice::name());
  start();
}

void LeanPlum::start() {
  if (!isCampaignOn()) return;
  Console::info("LeanPlum start");
  queueAction("start", LeanPlumDevice::startParameters(), &onStartReply);
  campaignClient().connection->sendQueue();
  campaignClient().connection->startTimer();
}

void LeanPlum::stop() {
  const CampaignClient& client = campaignClient();
  if (client.sessionStarted && isCampaignOn()) {
    queueAction("stop", {}, &onStopReply);
    client.connection->sendQueue();
  }
  // The timer stops even if the setting was switched off meanwhile, when no "stop" can be queued
  // any more.
  if (client.connection) client.connection->stopTimer();
}

void LeanPlum::pauseSession() {
  CampaignClient& client = campaignClient();
  // The connection is tested first, so without one the flag is never set. resumeSession relies on
  // this: a set flag means that there is a connection to use. A second pause in a row does
  // nothing.
  if (!client.connection || std::exchange(client.sessionPaused, true)) return;
  queueAction("pauseSession");
  client.connection->stopTimer();
}

void LeanPlum::resumeSession() {
  CampaignClient& client = campaignClient();
  if (!std::exchange(client.sessionPaused, false)) return;
  queueAction("resumeSession");
  client.connection->startTimer();
}

void LeanPlum::heartbeat() {
  queueAction("heartbeat");
}

// Reports.

void LeanPlum::track(const std::string& event, std::optional<double> value, const std::string& info,
                     const ValueMap& params) {
  ValueMap parameters = actionDetails(info, params);
  parameters["event"] = event;
  // A value of 0 is sent; only an absent one is left out.
  if (value) parameters["value"] = *value;
  queueAction("track", std::move(parameters));
}

void LeanPlum::advance(const std::string& state, const std::string& info, const ValueMap& params) {
  ValueMap parameters = actionDetails(info, params);
  parameters["state"] = state;
  queueAction("advance", std::move(parameters));
}

void LeanPlum::setUserAttributes(const ValueMap& attributes) {
  ValueMap parameters;
  parameters["userAttributes"] = asParameter(attributes);
  // Without a social id the attributes go out with no new user id, rather than an empty one.
  if (!getUserID().empty()) parameters["newUserId"] = getUserID();
  queueAction("setUserAttributes", std::move(parameters));
}

void LeanPlum::registerDevice(const std::string& email) {
  ValueMap parameters;
  parameters["email"] = email;
  queueAction("registerDevice", std::move(parameters));
}

void LeanPlum::registerPushToken(const std::string& iosToken, const std::string& gcmToken) {
  ValueMap parameters;
  if (!iosToken.empty()) parameters["iosPushToken"] = iosToken;
  if (!gcmToken.empty()) parameters["gcmRegistrationId"] = gcmToken;
  queueAction("setDeviceAttributes", std::move(parameters));
}

// Variables and files.

void LeanPlum::getVars() {
  queueAction("getVars", {}, &onVariablesReply);
}

void LeanPlum::setVars(const ValueMap& vars) {
  ValueMap parameters;
  parameters["vars"] = asParameter(vars);
  queueAction("setVars", std::move(parameters));
}

void LeanPlum::ensureHasVariables(const Callback<>& callback) {
  // With the service off there is nothing to wait for, so that counts as ready too. Otherwise the
  // callback waits for the start's reply, good or bad, and is held weakly: its owner must stay
  // alive to be called.
  if (campaignClient().hasVariables || !isCampaignOn()) return TimeMan::callAfterNextFrame(callback);
  campaignClient().waitingForStart.push_back(callback.weak());
}

void LeanPlum::downloadFile(const std::string& filename, const Callback<const Bytes*>& onComplete) {
  Console::info("LeanPlum: downloading file " + filename);
  // With the service off the caller still gets an answer, null and at once, before this method
  // returns.
  isCampaignOn() ? campaignClient().connection->downloadFile(filename, onComplete) : onComplete(nullptr);
}

// Who is asking.

std::string LeanPlum::getDeviceID() {
  return campaignClient().connection ? campaignClient().connection->deviceId() : "";
}

std::string LeanPlum::getUserID() {
  return RaveInterface::getRaveID();
}

// Events of messages.

void LeanPlum::addEventListener(std::string_view type, const Listener& listener) {
  campaignClient().events->addEventListener(type, listener);
}

void LeanPlum::removeEventListener(std::string_view type, const Listener& listener) {
  campaignClient().events->removeEventListener(type, listener);
}

void LeanPlum::dispatchEvent(Event& event) {
  campaignClient().events->dispatchEvent(event);
}
