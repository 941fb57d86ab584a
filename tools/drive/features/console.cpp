// The developer console, which is built for the first command.

#include "drive/Feature.h"
#include "drive/Script.h"
#include "framework/console/ConsolePanel.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "platform/data/Json.h"

namespace {

// Passes a line to the developer console and shows the log that came of it. The console is built
// on the first command, and the log is cleared before each one, so it holds only what has been
// written since the latest command began.
void typeIntoConsole(Script& script, const Line& line) {
  script.session();
  if (!Console::Singleton) {
    GameSettings::DebugConsoleEnabled = true;
    KestrinTarvo::Singleton->consoleInit();
  }
  Console::Singleton->clearLog();
  Console::Singleton->handleInput(line.text());
}

void describeConsole(Json& state) {
  // Describing doesn't build the console, so the entry is absent until something else has.
  if (!Console::Singleton) return;
  state["console"] = {{"shown", Console::Singleton->onStage()}, {"log", Console::Singleton->logText()}};
}

const bool hasConsole =
    Feature::add({.commands = {{"console", "COMMAND",
                                "as if typed into the developer console; console.log is what came of it",
                                &typeIntoConsole}},
                  .describe = &describeConsole});

}  // namespace
