#pragma once

#include "messages/Messages.h"

class Clip;

// What the calendar's tiles and the claim dialog write into their art alike.
struct PrizeArt {
  // In a link_prizeArray: up to five hearts or cards, and from two on the number, after the prefix.
  static void show(Clip& array, const messages::Prize& prize, const char* numberPrefix = "");
  static void writeDay(const Clip& art, int day);  // from 0
};
