/*
 * Starts the console and puts a half-transparent frame-rate label on the display, whose click
 * opens or closes the grid of command buttons.
 */
#include "framework/console/buildDeveloperConsole.h"

#include "framework/Console.h"
#include "framework/TimeMan.h"
#include "framework/console/ConsolePanel.h"
#include "framework/console/TouchConsole.h"
#include "platform/display/Display.h"
#include "platform/display/TextField.h"

std::shared_ptr<TextField> buildDeveloperConsole(Display& display,
                                                 const std::shared_ptr<DisplayContainer>& application) {
  // Has to come before the listener below, which reads Console::Singleton.
  Console::init(display, application);
  Console::setTildeTrigger();

  const auto frameRate = make<TextField>();
  frameRate->setDefaultTextFormat({.font = "_sans", .size = 36, .color = 0xFF0000});
  frameRate->setText("FPS");
  frameRate->setAutoSize(AutoSize::Left);
  frameRate->setBackground(0x000000);
  frameRate->setAlpha(0.5);
  // The label hangs on the display's root and not in the application, so it has to take over the
  // application's scale itself.
  frameRate->setScaleX(application->scaleX());
  frameRate->setScaleY(application->scaleY());
  frameRate->addEventListener("click", Console::Singleton->touchGrid->bind(&TouchConsole::toggle));
  display.root()->addChild(frameRate);
  TimeMan::FPSDisplay = frameRate;
  return frameRate;
}
