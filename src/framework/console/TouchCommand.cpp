/*
 * Draws a labelled button around its own origin and, when clicked, hands its name and preset
 * parameters to the console as one line.
 */
#include "framework/console/TouchCommand.h"

#include <utility>

#include "framework/console/ConsolePanel.h"
#include "platform/display/Shape.h"
#include "platform/display/TextField.h"

TouchCommand::TouchCommand(std::string commandName, std::string params) : _params(std::move(params)) {
  name = std::move(commandName);
}

void TouchCommand::setUp() {
  constexpr double Margin = 2, Corner = 20;
  const auto label = make<TextField>();
  label->setDefaultTextFormat({.font = "Verdana", .size = 20, .color = 0x000000, .bold = true});
  label->setAutoSize(AutoSize::Left);
  label->setText(name);
  // Centred on the origin: a label 100 wide starts at -50, its background at -52 with a width of
  // 104.
  label->setX(-label->boxWidth() / 2);
  label->setY(-label->boxHeight() / 2);

  const auto background = make<Shape>();
  background->roundedRectangle({label->x() - Margin, label->y() - Margin, label->boxWidth() + 2 * Margin,
                                label->boxHeight() + 2 * Margin},
                               Corner, Corner, {.color = 0xABABAB});
  addChild(background);
  addChild(label);
  // A click on the label or the background counts as one on the button itself.
  mouseChildren = false;
  handCursor = true;
  addEventListener("click", bind(&TouchCommand::onClick));
}

std::string TouchCommand::getCommand() const {
  return _params.empty() ? name : name + " " + _params;
}

// The click goes on to the grid, which closes.
void TouchCommand::onClick() {
  // Without a console the click runs nothing.
  if (Console::Singleton) Console::Singleton->handleInput(getCommand());
}
