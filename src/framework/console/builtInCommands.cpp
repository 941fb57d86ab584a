/*
 * Builds the table that gives each console command its argument hint, its description and its
 * handler. Handlers that concern the log or the list of commands go through the one console panel;
 * the others ask the application services or the memory functions and print a line. The panel is
 * looked up when a command runs and not when the table is built, so the table can be made before
 * the panel exists.
 */
#include "framework/console/builtInCommands.h"

#include "framework/console/ConsolePanel.h"
#include "platform/core/Memory.h"
#include "platform/core/Platform.h"
#include "platform/services/Application.h"

namespace {

using Arguments = std::vector<std::string>;

// Dereferences the singleton without a check: a console must exist by the time a command that uses
// it runs.
ConsolePanel& panel() {
  return *Console::Singleton;
}

// Looks at the first argument and ignores the rest.
void help(const Arguments& arguments) {
  arguments.empty() ? panel().listCommands() : panel().showCommandHelp(arguments.front());
}

void systemCapabilities(const Arguments&) {
  const Application::DeviceFacts& device = Platform::the().application->device;
  Console::info("System capabilities: " + device.systemDescription + ", " +
                std::to_string(device.screenWidth) + " x " + std::to_string(device.screenHeight) + " px, " +
                device.language);
}

void memoryUsage(const Arguments&) {
  Console::info("Memory use in bytes: " + std::to_string(memoryInUse()));
}

void collectGarbage(const Arguments&) {
  returnFreeMemory();
  Console::info("Garbage collected");
}

void toggleConsole(const Arguments&) {
  Console::toggle();
  Console::info("Use a two finger swipe (in any direction) to close the console.");
}

}  // namespace

Console::CommandTable builtInCommands() {
  return {
      {"help", {"[commandname]", "Lists commands, or describes the given command", help}},
      {"clearconsole", {"", "Clears console text", [](const Arguments&) { panel().clearLog(); }}},
      {"systemcapabilities", {"", "Prints what the system can do", systemCapabilities}},
      {"memoryusage", {"", "Prints the memory that the program uses", memoryUsage}},
      {"collectgarbage", {"", "Forces immediate garbage collection", collectGarbage}},
      {"clip",
       {"", "Copies all text from console to clipboard",
        [](const Arguments&) { Platform::the().application->copyText(panel().logText()); }}},
      {"clickdebug",
       {"", "Prints debug information for the next clicked object",
        [](const Arguments&) { panel().describeNextPress(); }}},
      {"toggleconsole", {"", "Toggle the text console...uhh useful for touch", toggleConsole}},
  };
}
