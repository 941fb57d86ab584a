#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "framework/Console.h"
#include "platform/display/DisplayContainer.h"

class Display;
class KeyEvent;
class PanEvent;
class PointerEvent;
class Shape;
class SimpleLog;
class SimpleTextField;
class TouchConsole;

// The developer console itself: the log and a command line over the upper half of the display. Built and
// reached through Console.
class ConsolePanel : public DisplayContainer {
 public:
  ConsolePanel(Display& display, const std::shared_ptr<TouchConsole>& touchGrid);
  void setUp() override;

  void show();
  void hide();
  void toggle() { onStage() ? hide() : show(); }
  void setKeyTrigger(bool on);
  // Within 40 px and the display's height.
  void setHeight(double height) override;

  void addItem(const Console::LogItem& item);
  void clearLog();
  std::string logText() const;

  const std::shared_ptr<TouchConsole> touchGrid;  // has a button for every command

  void addCommands(const Console::CommandTable& table);
  // Runs a line as if typed: a command's name, in any case, and its arguments. No quotes.
  void handleInput(std::string_view line);
  void showCommandHelp(std::string_view name) const;
  void listCommands() const;
  // Logs the display object that is pressed next, and all it lies in. Nobody else hears of that press.
  void describeNextPress();

 private:
  struct Entry {
    Console::Command command;
    int minParams = 0;
    int maxParams = 0;  // -1: any number
  };
  static Entry countParams(const Console::Command& command);

  void onEnter();
  void onKey(KeyEvent& event);
  void onPan(PanEvent& event);
  void describePressed(PointerEvent& event);

  Display& _display;
  double _width, _height;
  std::shared_ptr<Shape> _background;
  std::shared_ptr<SimpleLog> _log;
  std::shared_ptr<SimpleTextField> _input;
  std::map<std::string, Entry, std::less<>> _commands;  // by lower-case name
};
