#pragma once

#include <memory>
#include <string>

#include "framework/Gate.h"

class HoleDescriptor;
class NotificationStrip;

// Where the game returns to between holes: the world map, the title music and the notification strip.
class TitleScreen {
 public:
  TitleScreen() = delete;

  static inline bool OnTitleScreen = false;

  // animateLogo: for the first time after the start, when a running tournament comes before the map.
  static void showTitleScreen(bool animateLogo = false);
  static void showTitleScreenAt(int holeId);  // back from that hole: the cart stands there
  static void uninitializeTitleScreen();
  static void close() { uninitializeTitleScreen(); }
  static void spinComplete();  // back from the prize wheel
  // Starts the hole once the panel has left that it was chosen on.
  static void leaveForHole(double seconds, const std::shared_ptr<HoleDescriptor>& hole,
                           bool showInterstitial = false);

  // The one strip of the run; it is built, hidden, when it is first asked for.
  static std::shared_ptr<NotificationStrip> getNotificationStrip();
  [[nodiscard]] static Gate::Hold holdStripTaps(const std::string& reason);
  static void showFooter();
  static void hideFooter();
  static void showNotificationStrip(bool hideFooter = false);
  static void hideNotificationStrip();
  static void updateNotificationStrip();  // if it is in sight
};
