/*
 * Collects requests and sends them to the campaign service in batches, then hands each callback
 * its own part of the reply. queue stamps and stores a request; the timer or a full queue calls
 * sendQueue, which moves the waiting requests to _batch and posts them; onBatchReply matches the
 * answers by position. setUp must come before the timer is started or stopped and before the first
 * send. Files are fetched apart from this, by downloadFile.
 */
#include "game/services/marketing/campaign/LeanPlumConnection.h"

#include <algorithm>
#include <utility>

#include "framework/Console.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/services/marketing/LeanPlum.h"
#include "net/RestHelper.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"

namespace {

constexpr double BatchTimeoutMs = 10000, FileTimeoutMs = 30000;
constexpr std::size_t LoggedReplyLength = 200;

double epochSeconds() {
  return Platform::the().clock->wallClockMs() / 1000;
}

ValueList responsesIn(const Bytes& body) {
  const std::string text = toText(body);
  // A reply that is no JSON yields an empty list, which onBatchReply treats like missing answers.
  if (const auto reply = parseJson(text)) return valueFromJson(*reply).map()["response"].list();
  Console::error("Exception parsing multi reply: " + text.substr(0, LoggedReplyLength));
  return {};
}

}  // namespace

LeanPlumConnection::LeanPlumConnection(std::string deviceId, std::string deviceName)
    : _deviceId(std::move(deviceId)), _deviceName(std::move(deviceName)) {}

void LeanPlumConnection::setUp() {
  constexpr int Endless = 0;
  // The timer holds its callback weakly, so it does not by itself keep this connection alive.
  _timer = make<Timer>(SEND_QUEUE_INTERVAL_SECONDS * 1000.0, Endless,
                       Callback<>(bind(&LeanPlumConnection::sendQueue)).weak());
}

void LeanPlumConnection::startTimer() {
  _timer->start();
}

void LeanPlumConnection::stopTimer() {
  _timer->stop();
}

void LeanPlumConnection::queue(const std::string& action, ValueMap parameters, const OnResponse& callback) {
  // Stamped now and not when sent: the time and user are those of the event, even if the player
  // changes before the batch leaves. These keys replace entries of the same name in the caller's
  // parameters.
  parameters["time"] = epochSeconds();
  parameters["action"] = action;
  parameters["deviceId"] = _deviceId;
  parameters["devMode"] = LeanPlum::getDevMode();
  if (const std::string user = LeanPlum::getUserID(); !user.empty()) parameters["userId"] = user;
  _queue.push_back({std::move(parameters), callback});
  // While a batch is under way sendQueue declines, so the queue can grow past this length and
  // leaves with a later send.
  if (_queue.size() >= MAX_QUEUE_LENGTH) sendQueue();
}

// The fields describe the moment of sending, so the user here can differ from the one stamped on a
// queued request. User and device name are left out when empty.
FormFields LeanPlumConnection::requestFields(const std::string& action) const {
  FormFields fields = {{"action", action},
                       {"appId", GameSettings::LeanPlumAppID},
                       {"clientKey", GameSettings::LeanPlumClientKey},
                       {"deviceId", _deviceId},
                       {"apiVersion", GameSettings::LeanPlumVersion},
                       {"devMode", LeanPlum::getDevMode() ? "true" : "false"}};
  if (const std::string user = LeanPlum::getUserID(); !user.empty()) fields.emplace_back("userId", user);
  if (!_deviceName.empty()) fields.emplace_back("deviceName", _deviceName);
  return fields;
}

void LeanPlumConnection::sendQueue() {
  // A filled _batch marks a post under way. A second one would overwrite the requests whose
  // callbacks still wait.
  if (_queue.empty() || !_batch.empty()) return;
  _batch = std::exchange(_queue, {});
  Json body;
  for (const LeanPlumRequest& request : _batch) body["data"].push_back(jsonFromValue(request.urlvars));
  FormFields query = requestFields("multi");
  query.emplace_back("time", jsonText(epochSeconds()));
  RestHelper::post(GameSettings::LeanPlumURL + "?" + formEncode(query), jsonText(body),
                   bind(&LeanPlumConnection::onBatchReply), BatchTimeoutMs);
  // Restarting gives a full interval after a send caused by a full queue, instead of a nearly
  // empty batch soon after. A stopped timer stays stopped.
  if (!_timer->running()) return;
  _timer->stop();
  _timer->start();
}

// Of a request, the log gets the action alone: its address and parameters hold keys, ids and e-mails.
void LeanPlumConnection::onBatchReply(const Bytes* body, const NetError* error) {
  // Moved out before the callbacks run: they may queue requests and set off the next batch, which
  // needs _batch empty and must not disturb this loop.
  const std::vector<LeanPlumRequest> batch = std::exchange(_batch, {});
  if (!body) Console::warning("error sending multi request " + error->kind);
  const ValueList responses = body ? responsesIn(*body) : ValueList();
  for (std::size_t i = 0; i < batch.size(); ++i) {
    // Null stands for no answer. With three requests and two responses the third callback gets
    // null; after a failed post they all do.
    const ValueMap* const response = i < responses.size() ? &responses[i].map() : nullptr;
    if (response && !(*response)["success"].boolean())
      Console::warning("failed leanplum request: " + batch[i].action());
    batch[i].callback(response);
  }
  const auto isStart = [](const LeanPlumRequest& request) { return request.action() == "start"; };
  // A "start" that was queued while the batch was out goes at once; other requests wait for the
  // timer or a full queue.
  if (std::ranges::any_of(_queue, isStart)) sendQueue();
}

void LeanPlumConnection::downloadFile(const std::string& filename,
                                      const Callback<const Bytes*>& onComplete) const {
  FormFields form = requestFields("downloadFile");
  form.emplace_back("versionName", std::to_string(KestrinTarvo::ClientBuild));
  form.emplace_back("filename", filename);
  // The receiver is held weakly, so a slow download does not keep it alive. On failure it is
  // called with null.
  const auto onReply = [onComplete = onComplete.weak()](const Bytes* body, const NetError*) {
    onComplete(body);
  };
  RestHelper::post(GameSettings::LeanPlumURL, std::move(form), onReply, FileTimeoutMs);
}
