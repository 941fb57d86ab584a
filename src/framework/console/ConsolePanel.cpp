/*
 * Shows the log and turns lines of text into calls of command handlers. A typed line goes from
 * onEnter to handleInput, which other code can call as well; it looks the first word up in the
 * table that addCommands fills, checks the number of arguments and runs the handler. setUp must
 * have run before the log, the input line or the height is touched, since it makes the parts that
 * they use. Keys, pans and presses arrive through listeners, some of them on the display's root.
 */
#include "framework/console/ConsolePanel.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <typeinfo>

#include "framework/Util.h"
#include "framework/console/TouchConsole.h"
#include "framework/ui/SimpleEvent.h"
#include "framework/ui/SimpleLog.h"
#include "framework/ui/SimpleTextField.h"
#include "platform/core/LowerCase.h"
#include "platform/display/Display.h"
#include "platform/display/Shape.h"

namespace {

constexpr std::uint32_t InfoColor = 0x000000, WarningColor = 0x606000, ErrorColor = 0xFF0000,
                        InputColor = 0x0000FF;
constexpr double InputHeight = 20, LogOverlap = 2, MinHeight = 40;  // px
constexpr double PanToClose = -20, PanToFill = 20;                  // px
constexpr int KeyPriority = 10000, PressPriority = 1000;

std::uint32_t colorOf(Console::Level level) {
  if (level == Console::Level::Error) return ErrorColor;
  return level == Console::Level::Warning ? WarningColor : InfoColor;
}

std::string className(const DisplayObject& node) {
  // The demangled name is allocated with malloc, hence free as the deleter. If demangling fails,
  // the raw name is used.
  const std::unique_ptr<char, void (*)(void*)> name(
      abi::__cxa_demangle(typeid(node).name(), nullptr, nullptr, nullptr), std::free);
  return name ? name.get() : typeid(node).name();
}

}  // namespace

ConsolePanel::ConsolePanel(Display& display, const std::shared_ptr<TouchConsole>& touchGrid)
    : touchGrid(touchGrid), _display(display), _width(display.width()), _height(display.height() / 2.0) {}

void ConsolePanel::setUp() {
  _background = make<Shape>();
  _log = make<SimpleLog>(_width, _height - InputHeight + LogOverlap, "mobilelog");
  _input = make<SimpleTextField>(_width, InputHeight);
  _input->setTextColor(InputColor);
  // The key that closes the console isn't typed.
  _input->Text->setRefusedCharacters("`");
  _input->EventPassthroughCodes = {'`'};
  _input->addEventListener(SimpleEvent::ENTER, bind(&ConsolePanel::onEnter));
  addChild(_background);
  addChild(_log);
  addChild(_input);
  addEventListener("pan", bind(&ConsolePanel::onPan));
  // Comes last, because it lays out all three children.
  setHeight(_height);
}

// Showing.

void ConsolePanel::show() {
  if (onStage()) return;
  _display.root()->addChild(self(this));
  _input->Active = true;
  _display.setFocus(_input->Text.get());
}

void ConsolePanel::hide() {
  if (!onStage()) return;
  _input->Active = false;
  // Focus is dropped first, so that keys don't go on to an input line that has left the screen.
  _display.setFocus(nullptr);
  removeFromParent();
}

void ConsolePanel::setKeyTrigger(bool on) {
  if (on) {
    _display.root()->addEventListener("keyDown", bind(&ConsolePanel::onKey), {.priority = KeyPriority});
  } else {
    _display.root()->removeEventListener("keyDown", bind(&ConsolePanel::onKey));
  }
}

void ConsolePanel::onKey(KeyEvent& event) {
  if (event.keyCode == key::BackQuote) toggle();
}

void ConsolePanel::onPan(PanEvent& event) {
  // Up by 20 px or more closes the panel, down by more than 20 fills the display; what lies
  // between does nothing.
  if (event.offsetY <= PanToClose) {
    toggle();
  } else if (event.offsetY > PanToFill && _height < _display.height()) {
    setHeight(_display.height());
  }
}

void ConsolePanel::setHeight(double height) {
  // At a height of 300 the input line sits at 280 and the log is 282 high, running 2 px under it.
  // The clamp needs a display at least 40 px high.
  _height = std::clamp<double>(height, MinHeight, _display.height());
  _background->clear();
  _background->rectangle({0, 0, _width, _height}, {.color = 0x000000});
  _input->setY(_height - InputHeight);
  _log->setDims(_width, _height - InputHeight + LogOverlap);
}

// The log.

void ConsolePanel::addItem(const Console::LogItem& item) {
  _log->addItem(item.text, colorOf(item.type));
}

void ConsolePanel::clearLog() {
  _log->clear();
}

std::string ConsolePanel::logText() const {
  return _log->getText();
}

// Commands.

ConsolePanel::Entry ConsolePanel::countParams(const Console::Command& command) {
  Entry entry{command};
  // "file [scale]" allows 1 to 2 arguments, "file [scale] ..." needs 2 or more. The split yields
  // no empty words, so front and back exist.
  for (const std::string& word : Util::split(command.params, " ")) {
    if (word == "...") {
      entry.minParams = entry.maxParams;  // the optional ones before it are needed, too
      entry.maxParams = -1;
      return entry;
    }
    ++entry.maxParams;
    const bool optional = word.front() == '[' && word.back() == ']';
    if (!optional) ++entry.minParams;
  }
  return entry;
}

void ConsolePanel::addCommands(const Console::CommandTable& table) {
  touchGrid->addCommands(table);
  // Names that differ only in case share one entry, and the later one replaces the earlier.
  for (const auto& [name, command] : table) _commands[lowerCase(name)] = countParams(command);
}

void ConsolePanel::onEnter() {
  const std::string line = _input->getInput();
  _input->clear();
  handleInput(line);
}

void ConsolePanel::handleInput(std::string_view line) {
  std::vector<std::string> words = Util::split(line, " ");
  if (words.empty()) return;
  _log->addItem("> " + std::string(line), InputColor);

  const std::string name = lowerCase(words.front());
  words.erase(words.begin());
  const auto found = _commands.find(name);
  if (found == _commands.end()) return Console::error("Unknown command: " + name);
  const Entry entry = found->second;  // the command may register others
  const int count = static_cast<int>(words.size());
  // A maximum of -1 skips the upper check, so such a command takes as many arguments as are typed.
  if (count < entry.minParams || (entry.maxParams >= 0 && count > entry.maxParams)) {
    Console::error("Incorrect number of arguments");
    return showCommandHelp(name);
  }
  entry.command.handler(words);
}

void ConsolePanel::showCommandHelp(std::string_view name) const {
  const auto found = _commands.find(lowerCase(name));
  if (found == _commands.end()) return Console::error("Unknown command: " + lowerCase(name));
  Console::info("Syntax: " + found->first + " " + found->second.command.params);
  Console::info(found->second.command.help);
}

void ConsolePanel::listCommands() const {
  Console::info("All console commands:");
  for (const auto& [name, entry] : _commands) Console::info(name + " :\t\t" + entry.command.help);
}

void ConsolePanel::describeNextPress() {
  // Capturing at the root hears the press before the object under it does.
  _display.root()->addEventListener("mouseDown", bind(&ConsolePanel::describePressed),
                                    {.priority = PressPriority, .capture = true});
}

void ConsolePanel::describePressed(PointerEvent& event) {
  // Removed at once, so that a single press is described. The capture flag has to match the one
  // that the listener was added with.
  _display.root()->removeEventListener("mouseDown", bind(&ConsolePanel::describePressed), true);
  event.stopImmediatePropagation();
  // A target that is no display object gives null, and nothing is logged.
  for (auto* node = dynamic_cast<const DisplayObject*>(event.target); node; node = node->parent()) {
    Console::info("Obj: " + className(*node) + " " + node->name);
  }
}
