#pragma once

#include <string>

#include "platform/display/DisplayContainer.h"

// A button that runs a console command. Its origin is its middle.
class TouchCommand : public DisplayContainer {
 public:
  TouchCommand(std::string commandName, std::string params);
  void setUp() override;

  std::string getCommand() const;  // the line that it runs

 private:
  void onClick();

  std::string _params;
};
