#pragma once

#include <iosfwd>
#include <memory>
#include <string>
#include <vector>

#include "drive/Session.h"

// Runs the commands of all features (Feature.h) on one start of the game. The game starts with the first
// command that needs it.
class Script {
 public:
  Script(Session::Options options, std::ostream& answers) : _options(std::move(options)), _answers(answers) {}

  static std::string help();
  void execute(const std::string& line);  // throws std::exception

  // For commands.
  Session& session();
  bool isStarted() const { return _session != nullptr; }
  Session::Options& options();  // throws once the game has started
  std::ostream& answers() { return _answers; }
  void failAtEnd(const std::string& fault);  // tells it now, and goes on
  bool hasFailed() const { return _hasFailed; }

  // A restart needs a new process, since the game's state is static. The commands that said so are given to
  // that process again, before its game starts.
  void repeatAfterRestart(const std::string& line) { _lasting.push_back(line); }
  void restart(bool inGoodOrder);
  bool wantsRestart() const { return _wantsRestart; }
  const std::vector<std::string>& lastingCommands() const { return _lasting; }

 private:
  Session::Options _options;
  std::ostream& _answers;
  std::unique_ptr<Session> _session;
  std::vector<std::string> _lasting;
  bool _wantsRestart = false;
  bool _hasFailed = false;
};
