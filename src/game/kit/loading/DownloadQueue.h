#pragma once

#include "game/kit/assets/Downloads.h"

// The files that the game should have and hasn't. They are fetched one at a time, the required ones first,
// from the first `callAfterDownloadComplete` on. What fails holds up nobody, and is fetched again when the
// line is looked after (ServerLine).
class DownloadQueue {
 public:
  DownloadQueue() = delete;

  static void addAssets(const Value& assets);  // the list of the server settings
  static void addAssetToQueue(const Downloads::Asset& asset);

  // Calls once, later: when no required file is left, or when the player, asked after every time-out (real
  // time), will wait no longer.
  static void callAfterDownloadComplete(const Callback<>& onDone, double timeoutSeconds = 60);
  // In the background: what has been named since, and what has failed.
  static void goOn();
};
