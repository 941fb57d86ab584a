/*
 * Looks up each line's command among the features and runs it with the words that remain. Commands
 * reach the game through session, which starts it on the first call, so options must be changed
 * before that.
 */
#include "drive/Script.h"

#include <algorithm>
#include <iostream>
#include <stdexcept>

#include "drive/Feature.h"
#include "platform/services/Application.h"

namespace {

const Feature::Command* findCommand(const std::string& name) {
  for (const Feature& feature : Feature::all()) {
    for (const Feature::Command& command : feature.commands) {
      if (command.name == name) return &command;
    }
  }
  return nullptr;
}

}  // namespace

std::string Script::help() {
  constexpr std::size_t Column = 34;
  std::vector<std::string> lines;
  std::string targets;
  for (const Feature& feature : Feature::all()) {
    for (const Feature::Command& command : feature.commands) {
      std::string line = command.name + " " + command.arguments + " ";
      // Pads up to the column of the help texts. The max keeps resize from cutting off a longer
      // line.
      line.resize(std::max(line.size(), Column), ' ');
      lines.push_back(line + command.help + "\n");
    }
    for (const Feature::Target& target : feature.targets) {
      targets += ", " + target.kind + (target.example.empty() ? "" : " ") + target.example;
    }
  }
  std::sort(lines.begin(), lines.end());
  std::string text;
  for (const std::string& line : lines) text += line;
  // Each target was added with ", " before it, and substr(1) drops the first comma but keeps its
  // blank.
  return text + "\nA TARGET is the name of a piece (see `tree`), or one of these:" + targets.substr(1) + "\n";
}

void Script::execute(const std::string& text) {
  const Line line(text);
  if (line.size() == 0) return;
  // Two words are tried first, so that "server fail" wins over a command "server" with the
  // argument "fail".
  if (const auto* command = line.size() > 1 ? findCommand(line.word(0) + " " + line.word(1)) : nullptr) {
    return command->run(*this, line.from(2));
  }
  const auto* command = findCommand(line.word(0));
  if (!command) throw std::runtime_error("unknown command");
  command->run(*this, line.from(1));
}

Session& Script::session() {
  if (!_session) _session = std::make_unique<Session>(_options);
  return *_session;
}

Session::Options& Script::options() {
  if (_session) throw std::runtime_error("the game has started already");
  return _options;
}

void Script::failAtEnd(const std::string& fault) {
  std::cerr << "drive: " << fault << '\n';
  _hasFailed = true;
}

void Script::restart(bool inGoodOrder) {
  // An older clock line would be repeated as well, so it gives way to the present time.
  std::erase_if(_lasting, [](const std::string& line) { return line.starts_with("clock "); });
  repeatAfterRestart("clock " + std::to_string(session().host().clock().wallClockMs()));
  _wantsRestart = true;
  if (!inGoodOrder) return;
  // The application is told while its session still exists. Without good order neither step
  // happens, as when a game is cut off.
  Platform::the().application->enterBackground();
  _session.reset();
}
