#pragma once

#include <cstdint>
#include <string>

// The player's own preferences. Volumes, mute and reminders stay on this device; the card back and the
// tutorials already seen follow the player through the server.
class Settings {
 public:
  Settings() = delete;

  enum Tutorial {  // bits of TutorialBits; an item's bit is its id minus 1000
    TUTORIAL_INTRO = 0,
    TUTORIAL_MULLIGAN = 2,
    TUTORIAL_XRAY = 3,
    TUTORIAL_DEFUSER = 4,
    TUTORIAL_SHUFFLE = 5,
    TUTORIAL_ANTIHAZARD = 6,
    TUTORIAL_FLIPSIDE = 7,
    TUTORIAL_MEGA = 8,
    TUTORIAL_JOKER = 9,
    TUTORIAL_BULLSEYE = 10,
    TUTORIAL_SAND = 16,
    TUTORIAL_WATER = 17,
    TUTORIAL_ROUGH = 18,
    TUTORIAL_CRABGRASS = 19,
    TUTORIAL_FREE_POWERUP_OVERFLOW = 20,
    TUTORIAL_FLAWLESS = 21,
    TUTORIAL_FIRE = 22,
    TUTORIAL_5CARDS = 23,
    TUTORIAL_GREATSHOT = 24,
    TUTORIAL_STORE = 25,
    TUTORIAL_FREE_POWERUP = 26,
    TUTORIAL_MULLIGAN_STORE = 27,
  };

  static inline double MusicVolume = 1;  // 0 to 1
  static inline double EffectsVolume = 1;
  static inline bool Mute = false;
  static inline bool LocalNotificationEnabled = true;
  static inline std::int32_t CardBack = 4;
  static inline std::uint32_t TutorialBits = 0;

  // Everything from the current player's store.
  static void init();
  // Card back and tutorial bits as the server keeps them, a JSON text. Bits are only ever added.
  static void initServerSettings(const std::string& prefs);
  // After a login or logout: those of the player who is there now. If he has never chosen any on this device,
  // volumes, mute and reminders stay as they are, and are his from now on.
  static void updateSettings();
  // Stores both, and sends them when they changed.
  static void updateServerSettings();

  static void setSeen(int bit);
  static bool hasSeen(int bit);
  static void setMusicVolume(double volume);
  static void setEffectsVolume(double volume);
  static void setMute(bool mute);
  static void setLocalNotificationEnabled(bool enabled);
};
