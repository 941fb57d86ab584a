#include "game/core/settings/Settings.h"

#include <algorithm>
#include <cmath>

#include "game/core/server/Gateway.h"
#include "game/core/server/KestrinServerConnection.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/ValueConversion.h"
#include "game/core/shell/GameNews.h"
#include "platform/data/Json.h"

namespace {

struct Prefs {
  std::string atServer;   // empty: nobody knows
  std::string onItsWay;   // the last that was sent and is not answered yet
  std::int32_t cardBack;  // as it was taken over: another one is the player's own choice
};

Prefs& prefsState() {
  static Prefs prefs;
  return prefs;
}

std::string ownPrefs() {
  Json json;
  json["cb"] = Settings::CardBack;
  json["tu"] = static_cast<std::int32_t>(Settings::TutorialBits);
  return jsonText(json);
}

// In the player's store: a card back that he has chosen and the server has not confirmed. No login takes it
// along, so that a guest's gives way to the account's.
constexpr const char* ChosenCardBack = "chosenCardBack";

void onPrefsAtServer(const std::string& prefs) {
  prefsState().atServer = prefs;
  if (prefs != ownPrefs()) return;  // he has chosen again
  prefsState().cardBack = Settings::CardBack;
  LocalStorage::Data().erase(ChosenCardBack);
  LocalStorage::update();
}

void sendPrefs(const std::string& prefs) {
  Prefs& known = prefsState();
  if (prefs == known.onItsWay) return;
  const bool isKnown = known.onItsWay.empty() && prefs == known.atServer;
  if (isKnown) return LocalStorage::Data().erase(ChosenCardBack);
  known.onItsWay = prefs;
  messages::SetPrefs message;
  message.set_prefs(prefs);
  Gateway::sendMessage(message, [prefs](const Gateway::Error* error, auto*, auto&) {
    if (prefsState().onItsWay == prefs) prefsState().onItsWay.clear();
    error ? prefsState().atServer.clear() : onPrefsAtServer(prefs);
  });
}

void takeOver(const std::string& prefs) {
  prefsState() = {.atServer = prefs, .cardBack = Settings::CardBack};
  const auto json = parseJson(prefs);
  if (!json || !json->is_object()) return;

  if (const auto cardBack = json->find("cb"); cardBack != json->end() && cardBack->is_number()) {
    Settings::CardBack = prefsState().cardBack = toWholeNumber(cardBack->get<double>());
    GameNews::cardBack.tell();
  }
  if (const auto tutorials = json->find("tu"); tutorials != json->end() && tutorials->is_number()) {
    const double bits = tutorials->get<double>();
    // Either sign: the bits travel as a signed number when the last one is set.
    if (bits == std::trunc(bits) && bits >= -2147483648.0 && bits <= 4294967295.0) {
      Settings::TutorialBits |= static_cast<std::uint32_t>(toWholeNumber(bits));
    }
  }
}

double storedVolume(const Value& value, double otherwise) {
  if (value.isNone()) return otherwise;
  const double volume = numberOf(value);
  return std::isnan(volume) ? 1 : volume;
}

// What the player's store doesn't hold stays as it is.
void readDevicePreferences() {
  const ValueMap& player = LocalStorage::Data();
  Settings::MusicVolume = storedVolume(player["mvolume"], Settings::MusicVolume);
  Settings::EffectsVolume = storedVolume(player["evolume"], Settings::EffectsVolume);
  Settings::Mute = player["mute"].boolean(Settings::Mute);
  Settings::LocalNotificationEnabled = player["localnotif"].boolean(Settings::LocalNotificationEnabled);
}

void readServerPreferences() {
  Settings::CardBack = GameSettings::DefaultCardback;
  GameNews::cardBack.tell();
  Settings::TutorialBits = 0;
  takeOver(LocalStorage::Data()["settings"].text());
}

template <class T>
void store(const char* key, T value) {
  LocalStorage::Data()[key] = value;
  LocalStorage::update();
}

}  // namespace

void Settings::init() {
  MusicVolume = EffectsVolume = 1;
  Mute = false;
  LocalNotificationEnabled = true;
  readDevicePreferences();
  readServerPreferences();
}

void Settings::initServerSettings(const std::string& prefs) {
  takeOver(prefs);
  const ValueMap& player = LocalStorage::Data();
  if (!player.contains(ChosenCardBack)) return;
  CardBack = player[ChosenCardBack].integer();
  GameNews::cardBack.tell();
  updateServerSettings();
}

void Settings::updateSettings() {
  readDevicePreferences();
  ValueMap& player = LocalStorage::Data();  // the next start is to sound as this
  player["mvolume"] = MusicVolume;
  player["evolume"] = EffectsVolume;
  player["mute"] = Mute;
  player["localnotif"] = LocalNotificationEnabled;
  LocalStorage::update();
  GameNews::muting.tell(Mute);
  readServerPreferences();
}

// Nothing is sent before the server's have come: a guest who has just logged in would replace his account's.
void Settings::updateServerSettings() {
  const std::string prefs = ownPrefs();
  ValueMap& player = LocalStorage::Data();
  if (CardBack != prefsState().cardBack || player.contains(ChosenCardBack)) player[ChosenCardBack] = CardBack;
  if (Gateway::hasServerSession() && !Gateway::missing->data) sendPrefs(prefs);
  store("settings", prefs);
}

void Settings::setSeen(int bit) {
  TutorialBits |= 1u << bit;
  updateServerSettings();
}

bool Settings::hasSeen(int bit) {
  return (TutorialBits >> bit & 1u) != 0;
}

void Settings::setMusicVolume(double volume) {
  MusicVolume = std::clamp(volume, 0.0, 1.0);
  store("mvolume", MusicVolume);
  GameNews::musicVolume.tell(MusicVolume);
}

void Settings::setEffectsVolume(double volume) {
  EffectsVolume = std::clamp(volume, 0.0, 1.0);
  store("evolume", EffectsVolume);
}

void Settings::setMute(bool mute) {
  Mute = mute;
  store("mute", mute);
  GameNews::muting.tell(mute);
}

void Settings::setLocalNotificationEnabled(bool enabled) {
  LocalNotificationEnabled = enabled;
  store("localnotif", enabled);
}
