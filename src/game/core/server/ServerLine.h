#pragma once

#include "net/NetError.h"
#include "platform/core/Callback.h"

// The line to the game server: whether it is there, which KestrinTarvo::NetAvailable tells everybody, and
// when the game looks for it again.
//
// An exchange that breaks off loses the line for all: what needs a session then fails at once. The game looks
// for it by itself, after a second, then ever more rarely, in real time. As soon as it is there, and without
// a word, the player is signed in again, what is missing is fetched, and what waits for the server is handed
// in. It also looks when the line is well and something has not come: then soon quite rarely, and not while a
// hole runs.
class ServerLine {
 public:
  ServerLine() = delete;

  static void lose();       // an exchange has broken off
  static void answered();   // the game server has said anything at all
  static void lookAgain();  // in a while: something has not come, whether the line is there or not

  // Whether it is there now: the network is asked, and the game server itself when nothing comes of that.
  static void check(const Callback<bool>& onAnswer);

  // Before a hole, and back from the background: looks at once, if the line has failed.
  static void recover();

  // The game looks by itself from `watch` until `rest`: once it is loaded, and not in the background.
  static void watch();
  static void rest();

  // Whether the server has read a message and wants none of it. After any other error it may have arrived.
  static bool isRefusal(const NetError& error);
  static bool mayHaveArrived(const NetError* error);  // it went out, and nobody has answered
  // After what the player has sent with his own hand: says so when nobody has answered. It is not sent again.
  static void tellIfUnanswered(const NetError* error);
};
