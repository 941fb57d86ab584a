#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/settings/HoleSettings.h"
#include "game/core/settings/SettingsTable.h"
#include "platform/data/Files.h"

// The game's tunable values and how every hole is played. The values stand in the headers beside this one, by
// feature; each place includes what it reads, so that a new setting rebuilds little:
//
//   #include "game/core/settings/DealSettings.h"
//   TimeMan::callAfter(bind(&Board::hint), GameSettings::IdleTimeoutMillis / 1000.0);
//
// They are read each time they are needed: the server may change any of them at any moment, by these names.
// Built-in values are overwritten by the local configuration, then by the server settings stored at the last
// run, then by whatever the server sends now.
namespace GameSettings {

using Source = SettingsTable::Source;
using HoleTable = std::map<int, std::shared_ptr<HoleSettings>>;
extern HoleTable& Holes;  // by hole id; tournament holes have ids above a million

// Hosts, ids and secrets of this installation, by setting name. Unlike the server it may set constants.
// "testServers" lists "host:port" of local servers that may be reached without encryption.
void configure(const ValueMap& configuration);
void readConfiguration(const std::string& path);  // a JSON file; none: the game runs offline

// Once at start, when the local stores are open.
void init();
// One server settings object: settings, holes, tournaments and files to fetch.
void readFromJSON(const ValueMap& data);
// Values by setting name. "Holes.25.challenge" and the like reach into lists, records and holes.
void applyVars(const ValueMap& vars, Source source = Source::Server);

// Entries of a hole settings document replace the records of their holes.
void parseHoleData(const Value& holes);
void readPackagedHoles();  // those that came with the game
// Whether a hole's `tutorial` brings a lesson there by that name; any other changes nothing.
bool isKnownTutorial(std::string_view name);
// A whole hole settings document, as it was downloaded; none changes nothing.
void readHoleData(const Bytes* document);
// Makes a hole playable whatever the documents say: at least one existing layout, a draw pile, a challenge.
std::shared_ptr<HoleSettings> verifyHoleData(int holeId);

std::string GreatShotBonusType();  // one of the GREAT_SHOT texts
std::string TAVIDLoginURL();
std::string OnlineCheckURL();
std::string getUpdateURL();

const std::vector<std::string>& testServers();
// Whether the game may load pages and files from there: encrypted, or a local test server.
bool isAllowedHost(std::string_view url);
void restoreDefaults();  // everything as at program start

}  // namespace GameSettings
