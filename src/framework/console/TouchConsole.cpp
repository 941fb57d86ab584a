/*
 * Lays command buttons out in a grid that is shown by adding it to the application and hidden by
 * removing it from its parent.
 */
#include "framework/console/TouchConsole.h"

#include "framework/AppBase.h"
#include "framework/console/TouchCommand.h"
#include "platform/core/DebugOutput.h"
#include "platform/display/Shape.h"

void TouchConsole::setUp() {
  const auto background = make<Shape>();
  background->rectangle({0, 0, AppBase::ScreenWidth, AppBase::ScreenHeight},
                        {.color = 0x000000, .alpha = 0.8});
  addChild(background);
  addEventListener("click", bind(&TouchConsole::removeFromParent));
}

void TouchConsole::addCommands(const Console::CommandTable& table) {
  for (const auto& [name, command] : table) addButton(name, command.touchParams);
}

void TouchConsole::addButton(const std::string& name, const std::string& params) {
  if (_numButtons == MAX_COLUMNS * MAX_ROWS) {
    return debugOutput("No more columns available for commands...");
  }
  constexpr double ColumnWidth = 256, RowHeight = 48;
  // Columns fill from top to bottom: the 17th button has number 16, so column 1, row 0, with its
  // middle at 384, 24.
  const int column = _numButtons / MAX_ROWS, row = _numButtons % MAX_ROWS;
  ++_numButtons;
  const auto button = make<TouchCommand>(name, params);
  button->setX(ColumnWidth * (column + 0.5));
  button->setY(RowHeight * (row + 0.5));
  addChild(button);
}

void TouchConsole::toggle() {
  if (parent()) return removeFromParent();
  // The application is held weakly; once it is gone, nothing is shown.
  if (const auto application = _application.lock()) application->addChild(self(this));
}
