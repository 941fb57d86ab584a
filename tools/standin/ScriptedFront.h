#pragma once

#include <map>
#include <memory>
#include <string>

#include "platform/data/ScriptedHttpClient.h"
#include "standin/Server.h"

namespace standin {

// The stand-in in the game's own process, behind a line that fails as a script says: for `drive` and tests.
//
//   const auto front = std::make_shared<ScriptedFront>();
//   front->connect(*http);
//   front->failNext("GameEnd", {Fault::Drop});
class ScriptedFront : public std::enable_shared_from_this<ScriptedFront> {
 public:
  static constexpr const char* Origin = "https://standin.test";

  struct Fault {
    enum Kind {
      Drop,     // the server does its work, and the connection breaks
      Stall,    // the request never arrives, and nothing says so
      Garbage,  // somebody else answers, with a web page
      Refuse,   // an ErrorReply with that code
      Late,     // the answer takes its time
    } kind;
    int code = 0;
  };

  // Its clock is the installed platform's.
  explicit ScriptedFront(const std::string& stateFile = {});
  void connect(ScriptedHttpClient& http);

  Server server;
  bool isOn = true;  // else there is no network
  double delayMs = 0;
  double workMs = 0;  // processor time that all answers have taken: none of the game's

  // A request's name is that of its message, or the last part of its path; "any" fits all. Faults and counts
  // stand in the state file, and so outlast the process.
  void failNext(const std::string& name, Fault fault);
  void forgetFaults();
  std::map<std::string, int> received();

 private:
  ScriptedHttpClient::Answer answer(const HttpRequest& request);
  ScriptedHttpClient::Answer answerTimed(const HttpRequest& request);
  std::optional<Fault> takeFault(const std::string& name);
};

}  // namespace standin
