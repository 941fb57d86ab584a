#pragma once

#include <memory>

#include "framework/Console.h"
#include "platform/display/DisplayContainer.h"

// The console for fingers: a grid over the whole screen with a button for every command, in four columns. A
// tap runs the command and closes the grid, as a tap beside the buttons does.
class TouchConsole : public DisplayContainer {
 public:
  static constexpr int MAX_COLUMNS = 4, MAX_ROWS = 16;  // what is beyond can only be typed

  // Shown on `application`, which counts in units of the logical screen.
  explicit TouchConsole(const std::shared_ptr<DisplayContainer>& application) : _application(application) {}
  void setUp() override;

  void addCommands(const Console::CommandTable& table);
  void toggle();

 private:
  void addButton(const std::string& name, const std::string& params);

  std::weak_ptr<DisplayContainer> _application;
  int _numButtons = 0;
};
