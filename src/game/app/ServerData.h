#pragma once

#include "messages/Messages.h"
#include "platform/core/Callback.h"

// Fetches what the server knows, the settings and the player's game data, and gives it to every feature in a
// fixed order. Each completion is called once, whatever has come of the request. Lower floors come here
// through the Gateway.
//
// At a start everything is missing (Gateway::missing), and again after an absence or a login. What gets lost,
// or is not for a running hole, stays so until ServerLine looks again.
class ServerData {
 public:
  ServerData() = delete;

  static void loadGameSettings(const Callback<>& done = nullptr);  // needs no session
  static void getGameDataFromServer(const Callback<>& done = nullptr);
  static void onGetGameDataReply(const messages::GetGameDataReply& reply);

  // The last step of the start: friends and sign-in side by side, then the player's data.
  static void signInAtStart(const Callback<>& done);
  // The friends, then a session if there is none, then the player's data. Nobody waits for what follows them:
  // achievements, gifts, the friends' results, and the settings.
  static void fetchMissing(const Callback<>& done, bool showError = false);
  // Everything again, behind the spinner unless in the background: after a long absence, or a login.
  static void refreshAfterSleep(bool background = false, bool showError = false,
                                const Callback<>& done = nullptr);
};
