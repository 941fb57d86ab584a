/*
 * Sends every log message to the debug output and then to a sink or, while no sink is set, to a
 * bounded queue that the next sink receives in order. Messages and commands may therefore come
 * before init, which builds the panel, gives it the commands gathered so far and makes it the
 * sink. Until then, showing, hiding and toggling do nothing.
 */
#include "framework/Console.h"

#include <utility>

#include "framework/console/ConsolePanel.h"
#include "framework/console/TouchConsole.h"
#include "framework/console/builtInCommands.h"
#include "platform/core/DebugOutput.h"

namespace {

constexpr std::size_t MaxBufferedItems = 200;

struct ConsoleState {
  std::deque<Console::LogItem> buffered;
  Console::Sink sink;
  Console::CommandTable commands;  // of the game
};

// Built on first use, so that static initialisers elsewhere can already log.
ConsoleState& consoleState() {
  static ConsoleState state;
  return state;
}

}  // namespace

void Console::info(std::string_view text, const std::exception* error) {
  write(Level::Info, text, error);
}
void Console::warning(std::string_view text, const std::exception* error) {
  write(Level::Warning, text, error);
}
void Console::error(std::string_view text, const std::exception* error) {
  write(Level::Error, text, error);
}

// Rethrows the exception being handled to learn its type, so call it only inside a catch block;
// elsewhere the bare throw ends the program.
void Console::errorInCatch(std::string_view text) {
  try {
    throw;
  } catch (const std::exception& exception) {
    error(text, &exception);
  } catch (...) {
    error(std::string(text) + "\nCaused by: an error of an unknown kind");
  }
}

void Console::setSink(Sink sink) {
  consoleState().sink = std::move(sink);
  if (!consoleState().sink) return;
  // Taken out first, so that a message logged by the sink itself does not alter the queue under
  // this loop.
  const auto earlier = std::exchange(consoleState().buffered, {});
  for (const LogItem& item : earlier) consoleState().sink(item);
}

void Console::write(Level level, std::string_view text, const std::exception* error) {
  LogItem item{level, std::string(text)};
  if (error) item.text += std::string("\nCaused by: ") + error->what();
  level == Level::Info ? debugTrace(item.text) : debugOutput(item.text);
  if (consoleState().sink) return consoleState().sink(item);
  consoleState().buffered.push_back(std::move(item));
  // The 201st waiting message pushes out the oldest.
  if (consoleState().buffered.size() > MaxBufferedItems) consoleState().buffered.pop_front();
}

// The developer console.

void Console::init(Display& display, const std::shared_ptr<DisplayContainer>& application) {
  Singleton = make<ConsolePanel>(display, make<TouchConsole>(application));
  Singleton->addCommands(builtInCommands());
  Singleton->addCommands(consoleState().commands);
  // The weak pointer keeps the sink from prolonging the panel's life.
  setSink([panel = std::weak_ptr(Singleton)](const LogItem& item) {
    if (const auto shown = panel.lock()) shown->addItem(item);
  });
}

void Console::setTildeTrigger(bool on) {
  if (Singleton) Singleton->setKeyTrigger(on);
}

void Console::show() {
  if (Singleton) Singleton->show();
}

void Console::hide() {
  if (Singleton) Singleton->hide();
}

void Console::toggle() {
  if (Singleton) Singleton->toggle();
}

void Console::addCommands(const CommandTable& table) {
  for (const auto& [name, command] : table) consoleState().commands[name] = command;
  if (Singleton) Singleton->addCommands(table);
}
