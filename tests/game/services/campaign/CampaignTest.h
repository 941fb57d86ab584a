/*
 * Runs the whole game undrawn and answers its campaign requests from values that a test can change
 * between calls. start() puts the service in place before the device exists, and from then on
 * answer() records each request and replies from startResponse, files, delayMs or trouble. Tests
 * set those first, let frames or seconds pass, and then read requests, batches and log.
 */
#pragma once

#include <gmock/gmock.h>

#include <optional>

#include "drive/Session.h"
#include "drive/StandIn.h"
#include "framework/Console.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/services/marketing/LeanPlum.h"
#include "platform/data/ValueCodec.h"

// The whole game without network, but for a campaign service that answers as the test says.
class CampaignTest : public testing::Test {
 protected:
  using Answer = ScriptedHttpClient::Answer;
  using Names = std::vector<std::string>;
  static constexpr const char* Address = "https://campaign.test/api";

  // The sink writes into this object's log, so it has to go before the members do.
  ~CampaignTest() override { Console::setSink({}); }

  void start(const std::string& address = Address) {
    Session::Options options{.packageFolder = BUILD_DIR "/package", .drawn = false};
    addStandIn(options);
    // The hook runs while the session is being built, which is why it may hold the address by
    // reference. The service is put at the fixed address even if the game is given another.
    options.beforeDevice.push_back([&](HostOptions& device) {
      GameSettings::configure(parse(R"({"LeanPlumURL": ")" + address + "\"}"));
      dynamic_cast<ScriptedHttpClient&>(*device.services.http)
          .serve(Address, std::bind_front(&CampaignTest::answer, this));
    });
    session.emplace(options);
    Console::setSink([this](const Console::LogItem& item) { log += item.text + "\n"; });
  }

  // Starts a new session, to whose start the service adds these keys.
  void offer(const std::string& keys) {
    // The keys are raw JSON members. The response stays in force for later starts too, until it is
    // replaced.
    startResponse = R"({"success": true, )" + keys + "}";
    LeanPlum::start();
    frames();
  }

  void frames(int count = 5) { session->passFrames(count); }
  // The clock jumps in one step, and the frames afterwards let due timers and delayed answers take
  // effect.
  void skipSeconds(double seconds) {
    session->host().clock().advance(seconds * 1000);
    frames();
  }

  Names actionsOf(std::size_t batch) const {
    Names names;
    for (const Json& action : batches.at(batch)) names.push_back(action["action"]);
    return names;
  }

  static ValueMap parse(const std::string& json) { return valueFromJson(parseJson(json).value()).map(); }

  std::string startResponse = R"({"success": true, "vars": {}})";
  std::optional<Answer> trouble;  // in place of every answer
  double delayMs = 0;
  std::map<std::string, std::string> files;

  std::vector<HttpRequest> requests;
  std::vector<Json> batches;
  std::string log;
  std::optional<Session> session;

 private:
  Answer answer(const HttpRequest& request) {
    // Requests are recorded before trouble is considered, so failed ones can be counted as well.
    requests.push_back(request);
    // A form body asks for a file, and a name that is not listed gets an empty one. Other bodies
    // are batches of actions in JSON.
    if (const auto* form = std::get_if<FormFields>(&request.body))
      return trouble.value_or(Answer{.body = files[formValue(*form, "filename")], .delayMs = delayMs});
    batches.push_back(parseJson(std::get<std::string>(request.body)).value()["data"]);
    std::string responses;
    // One response for each action, in the same order, because a response carries nothing else
    // that tells which action it belongs to.
    for (const std::string& action : actionsOf(batches.size() - 1)) {
      if (!responses.empty()) responses += ",";
      responses += action == "start" || action == "getVars" ? startResponse : R"({"success": true})";
    }
    return trouble.value_or(Answer{.body = R"({"response": [)" + responses + "]}", .delayMs = delayMs});
  }
};
