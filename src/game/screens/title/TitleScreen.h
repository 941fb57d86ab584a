#pragma once

#include <memory>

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

  // The one strip of the run; it is built, hidden, when it is first asked for.
  static std::shared_ptr<NotificationStrip> getNotificationStrip();
  static void enable();  // its input
  static void disable();
  static void showFooter();
  static void hideFooter();
  static void showNotificationStrip(bool hideFooter = false);
  static void hideNotificationStrip();
  static void updateNotificationStrip();  // if it is in sight
};
