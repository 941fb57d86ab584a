#include "game/core/settings/Settings.h"

#include <algorithm>
#include <cmath>

#include "game/core/server/Gateway.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/ValueConversion.h"
#include "game/core/shell/GameNews.h"
#include "platform/data/Json.h"

namespace {

struct Prefs {
  std::string atServer;
  std::string onItsWay;  // the last that was sent and is not answered yet
};

Prefs& prefsState() {
  static Prefs prefs;
  return prefs;
}

void sendPrefs(const std::string& prefs) {
  Prefs& known = prefsState();
  if (prefs == (known.onItsWay.empty() ? known.atServer : known.onItsWay)) return;
  known.onItsWay = prefs;
  messages::SetPrefs message;
  message.set_prefs(prefs);
  Gateway::sendMessage(message, [prefs](const Gateway::Error* error, auto*, auto&) {
    if (prefsState().onItsWay == prefs) prefsState().onItsWay.clear();
    if (!error) prefsState().atServer = prefs;
  });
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
  Settings::initServerSettings(LocalStorage::Data()["settings"].text());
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
  prefsState() = {.atServer = prefs};
  const auto json = parseJson(prefs);
  if (!json || !json->is_object()) return;

  if (const auto cardBack = json->find("cb"); cardBack != json->end() && cardBack->is_number()) {
    CardBack = toWholeNumber(cardBack->get<double>());
    GameNews::cardBack.tell();
  }
  if (const auto tutorials = json->find("tu"); tutorials != json->end() && tutorials->is_number()) {
    const double bits = tutorials->get<double>();
    // Either sign: the bits travel as a signed number when the last one is set.
    if (bits == std::trunc(bits) && bits >= -2147483648.0 && bits <= 4294967295.0) {
      TutorialBits |= static_cast<std::uint32_t>(toWholeNumber(bits));
    }
  }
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

void Settings::updateServerSettings() {
  Json json;
  json["cb"] = CardBack;
  json["tu"] = static_cast<std::int32_t>(TutorialBits);
  const std::string prefs = jsonText(json);
  if (Gateway::hasServerSession()) sendPrefs(prefs);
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
