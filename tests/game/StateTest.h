/*
 * Runs the game's state without a stage, a network or real time. StateLinks answers the questions
 * the state asks of the game above it, ScriptedLine holds back messages to the server until a test
 * replies, and OverheardGame writes down game-wide events. Links and game write into one list, so
 * a test sees the order of both. SetUp puts these into the static places where the code looks for
 * them, and restart() keeps only what was saved.
 */
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "framework/Console.h"
#include "game/TestLinks.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PlayerItemsEvent.h"
#include "game/core/server/Gateway.h"
#include "game/core/server/KestrinServerConnection.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/Settings.h"
#include "game/core/settings/StoredMessage.h"
#include "game/core/shell/GameNews.h"
#include "game/core/shell/KestrinTarvo.h"
#include "platform/core/Clock.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Platform.h"
#include "platform/core/Random.h"
#include "platform/core/Timer.h"
#include "platform/data/Json.h"
#include "platform/data/MemoryFiles.h"
#include "platform/data/ObjectStores.h"
#include "platform/data/ValueCodec.h"

// The floors above the game's state, as a test sets and overhears them.
struct StateLinks : AppLinks {
  StateLinks() {
    // The news outlives each test, and its listeners hold the address of the links they were made
    // in; old ones must go before new ones are added.
    GameNews::serverSettings.forgetListeners();
    GameNews::serverSettings.listen([this](const ValueMap& settings) { tournaments = settings["events"]; });
    GameNews::itemLost.forgetListeners();
    GameNews::itemLost.listen([this](const messages::PremiumItem& item, int units) {
      events.push_back("lost " + std::to_string(units) + " " + item.name());
    });
  }
  Login login() override { return loggedIn; }
  std::optional<Hole> hole() override { return holeInPlay; }
  int maxHoleId() override { return lastHole; }
  // Eighteen holes make a course: 18 lies in course 1, 19 in course 2 and 90 in course 5. Past
  // lastHole, or while hasCourses is false, the answer is 0, meaning no course.
  int courseOfHole(int id) override { return hasCourses && id <= lastHole ? (id - 1) / 18 + 1 : 0; }
  // Keeps the title and leaves out the text, unlike OnlineLinks.
  void showMessage(const std::string& title, const std::string&) override { boxes.push_back(title); }

  Login loggedIn;
  std::optional<Hole> holeInPlay;
  int lastHole = 90;
  bool hasCourses = false;
  Value tournaments;
  std::vector<std::string> events, boxes;
};

// Keeps what is sent until the test answers it.
struct ScriptedLine : KestrinServerConnection {
  ScriptedLine() : KestrinServerConnection("") { _session = {1, 1}; }
  void sendMessage(const Message& message, const Continuation& continuation) override {
    // The message belongs to the caller, so a copy of its actual type is kept. Entries of sent and
    // continuations with the same index belong together.
    sent.emplace_back(message.New())->CopyFrom(message);
    continuations.push_back(continuation);
  }
  // Nothing is removed after an answer, so an index stays valid, and messages can be answered late
  // or out of order. An index that was never sent throws.
  void answer(std::size_t index, const Gateway::Message* reply) {  // none: an error
    const Gateway::Error error{.kind = Gateway::Error::Server};
    // Copied first, because the continuation may send another message; continuations then grows
    // and can move the very function that is running.
    const Gateway::Continuation continuation = continuations.at(index);
    continuation(reply ? nullptr : &error, reply, *sent.at(index));
  }

  // Refers to the base class's own flag, so a test that sets it changes what the connection itself
  // sees.
  bool& connected = Connected;
  std::vector<std::unique_ptr<Gateway::Message>> sent;
  std::vector<Gateway::Continuation> continuations;
};

// An application that notes the game-wide events.
struct OverheardGame : KestrinTarvo {
  explicit OverheardGame(std::vector<std::string>& lines) : events(lines) {}
  void dispatchEvent(Event& event) override {
    const auto* items = dynamic_cast<PlayerItemsEvent*>(&event);
    // An item event is noted as its type, a space and its data as JSON, any other event by its
    // type alone. Neither goes on to the base class, so no listener hears it.
    events.push_back(items ? event.type + " " + jsonText(jsonFromValue(items->Data)) : event.type);
  }

  // The list of the links, which must outlive this object.
  std::vector<std::string>& events;
};

// The game's state on a device in memory: stores that survive `restart`, a clock that moves when told to, and
// a server that answers when told to.
class StateTest : public testing::Test {
 protected:
  void SetUp() override {
    GameNews::cardBack.forgetListeners();  // there are no pictures
    registerStoredRecords();
    GameSettings::restoreDefaults();
    // Static state survives from test to test, so it is cleared before the new stores are put in
    // place and read.
    LocalStorage::forgetRun();
    Platform::the().clock = clock;
    Platform::the().random = std::make_shared<SeededRandom>(1);
    Platform::the().stores = stores;
    Platform::the().files = files;
    // Timers run on the stepped clock, so they fall due only when a test moves it.
    Platform::the().timers = std::make_shared<Timers>(clock);

    KestrinTarvo::Singleton = game;
    Gateway::Server = line;
    Gateway::missing->data = false;
    KestrinTarvo::NetAvailable = true;
    captureDebugOutput([](std::string_view) {});
    Console::setSink([this](const Console::LogItem& item) { log.push_back(item.text); });
    LocalStorage::init();
    PlayerItems::init();
    // Loading writes to both lists; a test should find only what it caused itself.
    log.clear();
    events.clear();
  }

  void TearDown() override {
    KestrinTarvo::Singleton.reset();
    // The sink holds this fixture's address and must be gone before the fixture is.
    Console::setSink({});
    captureDebugOutput({});
    // A fresh platform lets go of this test's clock, stores, files and timers.
    Platform::the() = Platform();
  }

  // The program ends and starts again. What was not saved is gone.
  void restart() {
    // Only the saved part moves into the new stores, so a change that was never written is lost
    // here just as in a real exit. The clock, the files and the line to the server carry on.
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

  // Malformed JSON throws here, so a typing error in a test does not pass as an empty map.
  static ValueMap parse(std::string_view json) { return valueFromJson(parseJson(json).value()).map(); }

  int count(const std::vector<std::string>& lines, const std::string& wanted) const {
    return static_cast<int>(std::count(lines.begin(), lines.end(), wanted));
  }

  std::shared_ptr<SteppedClock> clock = std::make_shared<SteppedClock>();
  std::shared_ptr<MemoryObjectStores> stores = std::make_shared<MemoryObjectStores>();
  std::shared_ptr<MemoryFiles> files = std::make_shared<MemoryFiles>(nullptr);
  // Stands before events, game, login and hole, which all refer into these links.
  std::shared_ptr<StateLinks> links = installLinks<StateLinks>();
  std::shared_ptr<ScriptedLine> line = make<ScriptedLine>();
  std::vector<std::string>& events = links->events;
  std::shared_ptr<OverheardGame> game = std::make_shared<OverheardGame>(events);
  GameLinks::Login& login = links->loggedIn;
  std::optional<GameLinks::Hole>& hole = links->holeInPlay;
  std::vector<std::string> log;
};
