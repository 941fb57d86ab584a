#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/settings/HoleSettings.h"
#include "game/core/settings/SettingsCatalogue.h"
#include "platform/data/Files.h"

// The game's tunable values and how every hole is played. All values are read as members of this class:
//
//   TimeMan::callAfter(bind(&Board::hint), GameSettings::IdleTimeoutMillis / 1000.0);
//   const auto hole = GameSettings::verifyHoleData(id);
//
// Built-in values are overwritten by the local configuration, then by the server settings stored at the last
// run, then by whatever the server sends now.
class GameSettings : public SettingsCatalogue {
 public:
  GameSettings() = delete;

  using HoleTable = std::map<int, std::shared_ptr<HoleSettings>>;
  static HoleTable& Holes;  // by hole id; tournament holes have ids above a million

  // Hosts, ids and secrets of this installation, by setting name. Unlike the server it may set constants.
  // "testServers" lists "host:port" of local servers that may be reached without encryption.
  static void configure(const ValueMap& configuration);
  static void readConfiguration(const std::string& path);  // a JSON file; none: the game runs offline

  // Once at start, when the local stores are open.
  static void init();
  // One server settings object: settings, holes, tournaments and files to fetch.
  static void readFromJSON(const ValueMap& data);
  // Values by setting name. "Holes.25.challenge" and the like reach into lists, records and holes.
  static void applyVars(const ValueMap& vars, Source source = Source::Server);

  // Entries of a hole settings document replace the records of their holes.
  static void parseHoleData(const Value& holes);
  // A whole hole settings document, as it was downloaded; none changes nothing.
  static void readHoleData(const Bytes* document);
  // Makes a hole playable whatever the documents say: at least one existing layout, a draw pile, a challenge.
  static std::shared_ptr<HoleSettings> verifyHoleData(int holeId);

  static std::string GreatShotBonusType();  // one of the GREAT_SHOT texts
  static std::string TAVIDLoginURL();
  static std::string OnlineCheckURL();
  static std::string getUpdateURL() { return UpdateGoogleURL; }

  static const std::vector<std::string>& testServers();
  // Whether the game may load pages and files from there: encrypted, or a local test server.
  static bool isAllowedHost(std::string_view url);
  static void restoreDefaults();  // everything as at program start
};
