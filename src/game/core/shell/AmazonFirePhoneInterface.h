#pragma once

#include <string>

// The home screen widget of the Fire Phone, which tells lives, hole and news (the texts "AMAZON_WIDGET_...").
// No device that the game runs on has one: the calls mark when a widget has to be told.
class AmazonFirePhoneInterface {
 public:
  AmazonFirePhoneInterface() = delete;

  static bool isSupported() { return false; }
  static void init() {}
  static void updateWidgetPlayerInfo() {}
  static void addWidgetNotification(int /*id*/, const std::string& /*info1*/, const std::string& /*info2*/) {}
  static void removeWidgetNotification(int /*id*/) {}
};
