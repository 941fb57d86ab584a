#pragma once

#include <map>
#include <memory>
#include <string>

#include "game/core/player/OfPlayer.h"
#include "messages/Messages.h"
#include "net/NetError.h"
#include "platform/core/Callback.h"

class KestrinServerConnection;

// What is given to the player, and he hasn't got yet: at first nothing has come.
struct Missing {
  bool settings = true;
  bool friends = true;  // the social service's list
  bool data = true;     // again when an answer was lost: nobody knows what that has changed
  bool rest = true;     // achievements, gifts and friends' results: they follow friends and data
};

// The one way from the game to its server.
//
//   Gateway::ask<messages::ClaimSpinReply>(messages::ClaimSpin(), bind(&Wheel::onSpin));
//   void Wheel::onSpin(const Gateway::Error* error, const messages::ClaimSpinReply* reply);
//
// Every exchange ends in exactly one call of its continuation, later; the object of a bound one is held
// weakly. Without a session only GetGameSettings, GetTournamentScores and ErrorReport go out: all others end
// in the error NotSent, and in PlayerChanged an exchange whose player has logged in or out in the meantime.
class Gateway {
 public:
  using Message = google::protobuf::Message;
  using Error = NetError;
  // The error or the reply, and the request. Neither: the server answered without a message.
  using Continuation = Callback<const Error*, const Message*, const Message&>;

  Gateway() = delete;

  static inline std::shared_ptr<KestrinServerConnection> Server;  // none in an installation without one
  static inline bool CreateGuestAccount = false;  // the next sign-in asks for one, whatever the guest's hole
  static bool isGuestAccountDue();                // the player has come so far that every sign-in does

  static inline OfPlayer<Missing> missing;

  static void initServerObject();
  static void disconnect();  // at a login or logout, as soon as the player's store has changed

  static bool hasServerConnection();  // the network is up and the last sign-in succeeded
  static bool hasServerSession();     // and no new one is under way

  static void sendMessage(const Message& message, const Continuation& continuation = nullptr);
  // With exactly one of error and reply: an answer of another type is an error.
  template <class Reply>
  static void ask(const Message& message, const Callback<const Error*, const Reply*>& done) {
    sendMessage(message, expecting<Reply>(done));
  }
  // Signs in first when there is no session, as a guest if need be, and hands in the games that wait, so that
  // the answer counts them. needsGames: without them it is not sent.
  static void ensureSignedInAndSendMessage(const Message& message, const Continuation& continuation = nullptr,
                                           bool needsGames = false);
  template <class Reply>
  static Continuation expecting(const Callback<const Error*, const Reply*>& done);

  // These two answer at once when all is well. showError: tells the player what is wrong, if the screen is
  // still there that has asked. guestLogin: a guest gets an account on the server.
  static void ensureNetAvailable(const Callback<bool>& onAnswer, bool showError = true,
                                 bool forceCheck = false);
  static void ensureSignedIn(const Callback<bool>& onSignedIn, bool showError = false,
                             bool guestLogin = false);
  static void serverSignIn(const Callback<bool>& onSignedIn, bool showError = false);

  // What the server knows, fetched again and given to every feature; see app/ServerData.h.
  static inline int ConfigID = 0;  // of the last settings
  static void loadGameSettings(const Callback<>& done = nullptr);
  static void refreshAfterSleep(bool background = false, bool showError = false,
                                const Callback<>& done = nullptr);

  // The last message of each kind that was handed in, by its name, as JSON: for `drive` and tests.
  static const std::map<std::string, std::string>& lastSent();
  static void forgetSent();
};

template <class Reply>
Gateway::Continuation Gateway::expecting(const Callback<const Error*, const Reply*>& done) {
  return [done = done.weak()](const Error* error, const Message* answer, const Message&) {
    const auto* reply = dynamic_cast<const Reply*>(answer);
    const Error unexpected{Error::Unreadable, "unexpected reply"};
    done(error || reply ? error : &unexpected, reply);
  };
}
