#pragma once

#include <deque>
#include <exception>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class ConsolePanel;
class Display;
class DisplayContainer;

// The one log of the game, and its developer console. Each line goes to the debug output at once; the
// console, when it exists, shows it too and is given the latest earlier lines.
//
// Only a program started for developers builds the console (console/buildDeveloperConsole.h).
class Console {
 public:
  enum class Level { Info, Warning, Error };
  struct LogItem {
    Level type;
    std::string text;
  };
  using Sink = std::function<void(const LogItem&)>;

  Console() = delete;

  static void info(std::string_view text, const std::exception* error = nullptr);
  static void warning(std::string_view text, const std::exception* error = nullptr);
  static void error(std::string_view text, const std::exception* error = nullptr);
  // The error that is being handled, whatever was thrown. For use in a catch block.
  static void errorInCatch(std::string_view text);

  // Replays the buffered lines, oldest first, then every new one. None: buffers again.
  static void setSink(Sink sink);

  // What can be typed into the console. `params` are words: "[word]" may be left out, "..." stands for any
  // number of further arguments. `touchParams` are the arguments that its button in the touch grid gives.
  struct Command {
    std::string params;
    std::string help;
    std::function<void(const std::vector<std::string>& arguments)> handler;
    std::string touchParams = {};
  };
  using CommandTable = std::map<std::string, Command>;  // by name, in any case

  // Builds the console, hidden; its touch grid lies on `application`. While there is none, the operations
  // below do nothing, but that it will have the commands that were added before.
  static void init(Display& display, const std::shared_ptr<DisplayContainer>& application);
  static inline std::shared_ptr<ConsolePanel> Singleton;
  static void setTildeTrigger(bool on = true);  // the back-quote key shows and hides it
  static void show();
  static void hide();
  static void toggle();
  static void addCommands(const CommandTable& table);

 private:
  static void write(Level level, std::string_view text, const std::exception* error);
};
