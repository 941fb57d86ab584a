#pragma once

#include <iosfwd>
#include <memory>
#include <string>
#include <vector>

#include "drive/Session.h"

// Runs the commands of a script, one a line; `drive --help` lists them. The game starts with the first
// command that needs it.
class Script {
 public:
  explicit Script(Session::Options options) : _options(std::move(options)) {}

  // Prints what the commands answer. False after the first `expect` that misses, or a command that fails;
  // `error` says why.
  bool run(std::istream& commands, std::ostream& answers);
  const std::string& error() const { return _error; }

  static const char* help();

 private:
  using Words = std::vector<std::string>;
  void execute(const Words& words, std::ostream& answers);
  void setRandom(const Words& words);
  void readSettings(const Words& words);
  void tap(const Words& words);
  void expect(const Words& words);
  Session& session();

  Session::Options _options;
  std::unique_ptr<Session> _session;
  std::string _error;
};
