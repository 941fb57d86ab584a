#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "framework/Console.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PlayerItemsEvent.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/Settings.h"
#include "game/core/settings/StoredMessage.h"
#include "game/core/shell/GameLinks.h"
#include "platform/core/Clock.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Platform.h"
#include "platform/core/Random.h"
#include "platform/data/Json.h"
#include "platform/data/ObjectStores.h"
#include "platform/data/ValueCodec.h"

// The game's state on a device in memory: stores that survive `restart`, a clock that moves when told to, and
// a server that answers when told to.
class StateTest : public testing::Test {
 protected:
  using Message = google::protobuf::Message;

  void SetUp() override {
    registerStoredRecords();
    GameSettings::restoreDefaults();
    LocalStorage::forgetRun();
    Platform::the().clock = clock;
    Platform::the().random = std::make_shared<SeededRandom>(1);
    Platform::the().stores = stores;

    GameLinks& links = GameLinks::the() = GameLinks();
    links.login = [this] { return login; };
    links.isServerConnected = [this] { return isConnected; };
    links.sendMessage = [this](const Message& message, const GameLinks::ReplyHandler& reply) {
      sent.emplace_back(message.New());
      sent.back()->CopyFrom(message);
      replies.push_back(reply);
    };
    links.dispatch = [this](Event& event) {
      const auto* items = dynamic_cast<PlayerItemsEvent*>(&event);
      events.push_back(items ? event.type + " " + jsonText(jsonFromValue(items->Data)) : event.type);
    };
    links.showMessage = [this](const std::string& title, const std::string&) { boxes.push_back(title); };
    links.maxHoleId = [this] { return lastHole; };
    links.hole = [this] { return hole; };
    links.reportEvent = [this](const GameLinks::AnalyticsEvent& event) {
      events.push_back(event.name + " " + std::to_string(event.value));
    };
    captureDebugOutput([](std::string_view) {});
    Console::setSink([this](const Console::LogItem& item) { log.push_back(item.text); });
    LocalStorage::init();
    PlayerItems::init();
    log.clear();
    events.clear();
  }

  void TearDown() override {
    GameLinks::the() = GameLinks();
    Console::setSink({});
    captureDebugOutput({});
    Platform::the() = Platform();
  }

  // The program ends and starts again. What was not saved is gone.
  void restart() {
    const auto saved = stores->saved;
    stores = std::make_shared<MemoryObjectStores>();
    stores->saved = saved;
    Platform::the().stores = stores;
    GameSettings::restoreDefaults();
    LocalStorage::forgetRun();
    LocalStorage::init();
    PlayerItems::init();
    Settings::init();
  }

  static ValueMap parse(std::string_view json) { return valueFromJson(parseJson(json).value()).map(); }

  int count(const std::vector<std::string>& lines, const std::string& line) const {
    return static_cast<int>(std::count(lines.begin(), lines.end(), line));
  }

  std::shared_ptr<SteppedClock> clock = std::make_shared<SteppedClock>();
  std::shared_ptr<MemoryObjectStores> stores = std::make_shared<MemoryObjectStores>();
  GameLinks::Login login;
  bool isConnected = false;
  std::vector<std::unique_ptr<Message>> sent;
  std::vector<GameLinks::ReplyHandler> replies;
  std::vector<std::string> events, boxes, log;
  std::optional<GameLinks::Hole> hole;
  int lastHole = 90;
};
