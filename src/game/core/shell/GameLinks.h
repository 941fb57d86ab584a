#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string>

#include "messages/Messages.h"
#include "platform/core/Event.h"
#include "platform/data/Value.h"

// What the settings, the stores and the player's state ask of the rest of the game. The application connects
// these places when it is built, before anything is loaded. A place that nobody connects does nothing: tests
// and tools connect only what they need.
//
//   GameLinks::the().volumeChanged = &Music::volumeChanged;
struct GameLinks {
  static GameLinks& the();

  // Accounts and the game server.
  struct Login {
    std::string socialId;   // of the social profile, a guest's or an account's; may be empty
    std::string accountId;  // of the account that is logged in, social or the maker's; empty: nobody is
  };
  std::function<Login()> login = [] { return Login(); };
  std::function<bool()> isServerConnected = [] { return false; };
  using ReplyHandler = std::function<void(const google::protobuf::Message* reply)>;  // none after an error
  std::function<void(const google::protobuf::Message&, ReplyHandler)> sendMessage =
      [](const google::protobuf::Message&, const ReplyHandler&) {};

  // Game-wide events go to the application object.
  std::function<void(Event&)> dispatch = [](Event&) {};
  // "prod", "st", "qa1", "qa2" or a developer's.
  std::function<std::string()> environment = [] { return std::string("prod"); };
  std::function<void(const std::string& title, const std::string& text)> showMessage =
      [](const std::string&, const std::string&) {};

  // The hole on the board, also when it is over.
  struct Hole {
    int id = 0;
    bool isOver = false;
    bool uses52CardRules = false;
    int drawPileCount = 0;  // cards left
  };
  std::function<std::optional<Hole>()> hole = [] { return std::optional<Hole>(); };

  // The map: its last progression hole and course, and the course of a hole (0: unknown hole).
  std::function<int()> maxHoleId = [] { return 0; };
  std::function<int()> maxCourseId = [] { return 0; };
  std::function<int(int holeId)> courseOfHole = [](int) { return 0; };

  // Content that the server settings name: tournaments, files to fetch and files to drop.
  std::function<void(const Value& events)> setTournaments = [](const Value&) {};
  std::function<void(const Value& names)> deleteAssets = [](const Value&) {};
  std::function<void(const Value& assets)> addAssets = [](const Value&) {};
  // The content of a downloaded file, or none.
  std::function<void(const std::string& name, const Callback<const Bytes*>& done)> downloadedFile =
      [](const std::string&, const Callback<const Bytes*>&) {};
  // The packaged hole settings document, and whether a tableau layout exists.
  std::function<Value()> packagedHoles = [] { return Value(); };
  std::function<bool(int layoutId)> hasLayout = [](int) { return true; };

  // Preferences that something shows or plays at once.
  std::function<void()> cardBackChanged = [] {};
  std::function<void(double musicVolume)> volumeChanged = [](double) {};
  std::function<void(bool mute)> mutingChanged = [](bool) {};

  // The player's goods.
  std::function<void(bool)> setDailyRewardAvailable = [](bool) {};
  std::function<void(const messages::PremiumItem&)> powerupUsed = [](const messages::PremiumItem&) {};
  std::function<void(std::function<void()> done)> reloadAchievements = [](const std::function<void()>&) {};
  struct AnalyticsEvent {
    std::string name;
    int value = 0;
    std::array<std::string, 3> details;
    ValueMap figures;  // added to those of the hole in play
  };
  std::function<void(const AnalyticsEvent&)> reportEvent = [](const AnalyticsEvent&) {};
  std::function<std::string(const std::string& itemName)> eventName = [](const std::string& name) {
    return name;
  };
  // Draw count, open cards and playable cards of the hole in play.
  std::function<ValueMap()> cardFigures = [] { return ValueMap(); };
  // Four numbers that prove a score to the server.
  std::function<std::array<int, 4>(int score)> scoreChecksum = [](int) { return std::array<int, 4>(); };
};
