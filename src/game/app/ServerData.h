#pragma once

#include "messages/Messages.h"
#include "platform/core/Callback.h"

// Fetches what the server knows, the settings and the player's game data, and gives it to every feature in a
// fixed order. Each completion is called once, whatever has come of the request. Lower floors come here
// through the Gateway.
//
// What gets no good answer is noted as missing, and asked for again when ServerLine says so. What a server
// refuses isn't: it waits for the next start.
class ServerData {
 public:
  ServerData() = delete;

  static void loadGameSettings(const Callback<>& done = nullptr);  // needs no session
  static void getGameDataFromServer(const Callback<>& done = nullptr);
  static void onGetGameDataReply(const messages::GetGameDataReply& reply);

  // The last step of the start: friends and sign-in side by side, then the game data.
  static void signInAtStart(const Callback<>& done);
  // Everything again, behind the spinner unless in the background: after a long absence, or a login.
  static void refreshAfterSleep(bool background = false, bool showError = false,
                                const Callback<>& done = nullptr);
  // Without a word, and a session if there is none.
  static void fetchMissing(const Callback<>& done);
};
