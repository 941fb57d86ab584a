/*
 * Drives the developer console as a user would, with keys, fingers and command lines, and reads
 * the result from its log or from the display tree. The fixture owns a display whose clock and
 * timers move only when a test calls `wait`. `Console::init` comes before anything that uses
 * `Console::Singleton`, which the fixture drops again at the end. The scrollbar and log tests need
 * no console and put their component straight on the display's root.
 */
#include "framework/Console.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "framework/console/ConsolePanel.h"
#include "framework/console/TouchConsole.h"
#include "framework/ui/SimpleLog.h"
#include "framework/ui/SimpleScrollbar.h"
#include "platform/core/Clock.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/display/Display.h"
#include "platform/display/TextField.h"

namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;

// A display on a clock moved by hand.
class ConsoleTest : public testing::Test {
 protected:
  ConsoleTest() {
    // Swallows the debug output for the length of the test; the destructor ends the capture.
    captureDebugOutput([](std::string_view) {});
    Platform::install({.clock = clock, .timers = timers});
    display.root()->addChild(application);
  }
  ~ConsoleTest() override {
    // The sink and the singleton are static, so they must go before the fixture's display and
    // timers do.
    Console::setSink(nullptr);
    Console::Singleton.reset();
    Platform::install({});
    captureDebugOutput(nullptr);
  }

  void wait(double ms) {
    // Short steps let a repeating timer run at each of its times instead of once after a long
    // jump.
    for (; ms > 0; ms -= 10) {
      clock->advance(10);
      timers->run();
    }
  }
  void tap(double x, double y) {
    display.pointerDown(x, y);
    display.pointerUp(x, y);
  }
  void type(std::string_view text) {
    for (const char c : text) {
      // A character is typed only if `keyDown` lets it through, so a key that the console takes
      // for itself leaves no text.
      if (display.keyDown(std::toupper(c), c)) display.typeText(std::string(1, c));
    }
  }
  std::string log() const { return Console::Singleton->logText(); }

  std::shared_ptr<SteppedClock> clock = std::make_shared<SteppedClock>();
  std::shared_ptr<Timers> timers = std::make_shared<Timers>(clock);
  Display display{1024, 768, clock};
  std::shared_ptr<DisplayContainer> application = make<DisplayContainer>();
};

TEST_F(ConsoleTest, RunsCommandLines) {
  Console::error("before it was built");
  Console::init(display, application);
  // A message logged before `init` is kept and shows up once the console exists.
  EXPECT_THAT(log(), EndsWith("before it was built\n"));

  std::vector<std::string> given;
  const auto take = [&](const std::vector<std::string>& arguments) { given = arguments; };
  Console::addCommands({{"One", {"seconds", "", take}},
                        {"maybe", {"[name]", "", take}},
                        {"more", {"hole ...", "help of more", take}}});
  struct Case {
    const char* line;
    std::vector<std::string> arguments;
    const char* answer;  // the log's end
  };
  // Names match in any case and extra spaces don't count, yet the echo repeats the line as typed.
  // Quotes don't group words: "a b" makes two arguments, one too many for `one`. Square brackets
  // mark an argument that may be missing, and dots allow more than one but not none.
  const Case cases[] = {
      {"  oNE   5 ", {"5"}, ">   oNE   5 \n"},
      {"one \"a b\"", {}, "Incorrect number of arguments\nSyntax: one seconds\n\n"},
      {"maybe", {}, "> maybe\n"},
      {"maybe A", {"A"}, "> maybe A\n"},
      {"more", {}, "Incorrect number of arguments\nSyntax: more hole ...\nhelp of more\n"},
      {"more 1 \"x y\"", {"1", "\"x", "y\""}, "> more 1 \"x y\"\n"},
      {"Nothing", {}, "Unknown command: nothing\n"},
      {"help clip", {}, "Syntax: clip \nCopies all text from console to clipboard\n"},
  };
  for (const Case& c : cases) {
    given.clear();
    Console::Singleton->handleInput(c.line);
    EXPECT_EQ(given, c.arguments) << c.line;
    EXPECT_THAT(log(), EndsWith(c.answer)) << c.line;
  }
  const std::string before = log();
  Console::Singleton->handleInput("   ");
  // A blank line isn't even echoed.
  EXPECT_EQ(log(), before);
  Console::Singleton->handleInput("clearconsole");
  EXPECT_EQ(log(), "");
}

TEST_F(ConsoleTest, OpensAndClosesByKeyAndFingers) {
  Console::init(display, application);
  Console::setTildeTrigger();
  // Sends the character after the key, as a keyboard does. The log below shows "> help clip"
  // without it, so the key that opens the console doesn't end up in its input.
  const auto backQuote = [&] {
    display.keyDown(key::BackQuote, '`');
    display.typeText("`");
  };
  backQuote();
  EXPECT_TRUE(Console::Singleton->onStage());
  type("help clip");
  display.keyDown(key::Enter, 13);
  EXPECT_THAT(log(), HasSubstr("> help clip\nSyntax: clip"));
  backQuote();
  EXPECT_FALSE(Console::Singleton->onStage());
  EXPECT_EQ(display.focus(), nullptr);

  Console::show();
  display.pointerPan(100, 100, 0, -19);
  display.pointerPan(100, 100, 0, 21);
  EXPECT_EQ(Console::Singleton->childAt(0)->height(), 768);
  // 20 upwards is enough to close the console; the 19 above is one short of it.
  display.pointerPan(100, 100, 0, -20);
  EXPECT_FALSE(Console::Singleton->onStage());
}

TEST_F(ConsoleTest, TouchGridRunsCommands) {
  Console::init(display, application);
  std::vector<std::string> given;
  Console::addCommands(
      {{"Addtime", {"seconds", "", [&](const auto& arguments) { given = arguments; }, "30"}}});
  TouchConsole& grid = *Console::Singleton->touchGrid;
  grid.toggle();
  // Rows are 48 high, so 8.5 * 48 = 408 is the middle of the ninth. A tap runs the command with
  // its preset argument, "30".
  tap(128, 8.5 * 48);  // the ninth, under the built-in ones
  EXPECT_THAT(given, ElementsAre("30"));
  EXPECT_FALSE(grid.onStage());
  given.clear();
  grid.toggle();
  // No command lies here: the tap closes the grid and runs nothing.
  tap(1000, 700);
  EXPECT_FALSE(grid.onStage());
  EXPECT_TRUE(given.empty());
}

TEST_F(ConsoleTest, ScrollbarStepsPagesAndDrags) {
  const auto bar = make<SimpleScrollbar>(248);  // the thumb travels 200 px for 0 to 100
  bar->setRange(0, 100);
  display.root()->addChild(bar);

  // On the arrow at the lower end, which steps by 1 at once and repeats while it is held.
  display.pointerDown(8, 240);
  EXPECT_EQ(bar->getPos(), 1);
  wait(720);  // after 500, 600 and 700 ms
  EXPECT_EQ(bar->getPos(), 4);
  // The repeat rests while the finger is off the arrow.
  display.pointerMove(500, 240);
  wait(300);
  display.pointerUp(500, 240);
  display.pointerMove(8, 240);
  wait(1000);
  EXPECT_EQ(bar->getPos(), 4) << "the finger is up";

  tap(8, 200);
  // Between thumb and arrow a tap moves by a page of 10.
  EXPECT_EQ(bar->getPos(), 14);

  // At 14 the thumb starts 14 * 2 = 28 px below the upper arrow, which is 16 high; the last 8
  // reach into the thumb. Dragging 100 px then adds 50, giving 64.
  display.pointerDown(8, 16 + 28 + 8);
  display.pointerMove(60, 16 + 28 + 8 + 100);
  EXPECT_EQ(bar->getPos(), 64);
  display.pointerMove(97, 200);
  // At x = 97 the bar returns to where the drag began. At 96 the drag counts again, and 20 px from
  // its start give 14 + 10 = 24.
  EXPECT_EQ(bar->getPos(), 14) << "too far beside the bar";
  display.pointerMove(96, 16 + 28 + 8 + 20);
  display.pointerUp(96, 16 + 28 + 8 + 20);
  display.pointerMove(8, 200);
  EXPECT_EQ(bar->getPos(), 24);
}

TEST_F(ConsoleTest, LogShowsItsEndUnlessTheReaderHoldsTheThumb) {
  const auto log = make<SimpleLog>(300, 100);
  for (int line = 0; line < 50; ++line) log->addItem(std::to_string(line), 0);
  display.root()->addChild(log);
  const auto lastShown = [&] {
    const auto fields = std::dynamic_pointer_cast<DisplayContainer>(log->childAt(1));
    return std::dynamic_pointer_cast<TextField>(fields->children().back())->text();
  };
  EXPECT_EQ(lastShown(), "49");
  display.pointerDown(292, 75);  // on the thumb, at the bottom
  display.pointerMove(292, 40);
  const std::string held = lastShown();
  EXPECT_LT(std::stoi(held), 40);
  log->addItem("50", 0);
  // While the thumb is held, a new line doesn't move what the reader sees.
  EXPECT_EQ(lastShown(), held);
  display.pointerUp(292, 40);
  log->addItem("51", 0);
  // After the release the next line brings the end back into view.
  EXPECT_EQ(lastShown(), "51");
}

}  // namespace
