// The device and its times: what it is like, what passes, how the program ends and starts.

#include <cmath>
#include <stdexcept>

#include "drive/Feature.h"
#include "drive/Script.h"
#include "platform/core/Random.h"
#include "platform/services/Application.h"

namespace {

// Sets what the device is like and lets its time pass. Settings for the start go into the script's
// options, while commands for a running game act on its session, clock or application; the clock
// and the random source can be set either way. Size, language and random source are also handed to
// repeatAfterRestart. Suspending and sleeping both move the clock without stepping a frame, and
// differ in what the application is told.
void setSize(Script& script, const Line& line) {
  script.options().width = line.integer(0);
  script.options().height = line.integer(1);
  script.repeatAfterRestart("size " + line.text());
}

void setLanguage(Script& script, const Line& line) {
  script.options().language = line.word(0);
  script.repeatAfterRestart("language " + line.text());
}

void setRandom(Script& script, const Line& line) {
  std::vector<double> values;
  for (std::size_t i = 0; i < line.size(); ++i) values.push_back(line.number(i));
  // The fixed seed gives the same sequence on each run. It is replaced as soon as the command
  // names at least one value.
  std::shared_ptr<Random> random = std::make_shared<SeededRandom>(1);
  if (!values.empty()) random = std::make_shared<ScriptedRandom>(values);
  (script.isStarted() ? Platform::the().random : script.options().random) = random;
  script.repeatAfterRestart("random " + line.text());
}

double millisecondsIn(const std::string& unit) {
  constexpr std::pair<const char*, double> Units[] = {
      {"", 1}, {"s", 1e3}, {"m", 60e3}, {"h", 3600e3}, {"d", 86400e3}};
  for (const auto& [name, ms] : Units) {
    if (unit == name) return ms;
  }
  // Reached for any unit not in the table, so a typing error stops the script instead of setting a
  // wrong time.
  throw std::runtime_error("times end in s, m, h or d");
}

void setClock(Script& script, const Line& line) {
  const std::string& time = line.word(0);
  std::size_t digits = 0;
  // `digits` receives the number of characters read, and what follows them is the unit. For `+25h`
  // it is 3, which leaves "h", and 25 times 3,600,000 makes 90,000,000 ms. Text that doesn't begin
  // with a number makes std::stod throw.
  double ms = std::stod(time, &digits);
  ms *= millisecondsIn(time.substr(digits));
  // The sign decides between moving and setting. A negative time has kept its minus in `ms`, so
  // adding is right for both directions: `-2d` adds -172,800,000.
  const bool isJump = time.front() == '+' || time.front() == '-';
  if (script.isStarted()) {
    SteppedClock& clock = script.session().host().clock();
    clock.setWallClock(isJump ? clock.wallClockMs() + ms : ms);
  } else {
    // Before the start there is no clock yet, so the time at which it will begin is changed. Jumps
    // add up: `+1h` given twice starts two hours later.
    double& start = script.options().wallClockMs;
    start = isJump ? start + ms : ms;
  }
}

// A program in the background gets no frames; what came due is delivered when it is back.
void suspend(Script& script, const Line& line) {
  Session& session = script.session();
  Platform::the().application->enterBackground();
  // The clock has to move between the two calls, so that the application finds the time gone when
  // it returns. The command counts in seconds, the clock in milliseconds.
  session.host().clock().advance(line.number(0) * 1000);
  Platform::the().application->returnFromBackground();
}

// No window is told when a machine falls asleep.
void passSleep(Script& script, const Line& line) {
  const double ms = line.number(0) * 1000;
  // The time passes first, and only then is the application told how long it was. It gets the same
  // amount that the clock was moved by.
  script.session().host().clock().advance(ms);
  Platform::the().application->wakeUp(ms);
}

void openLink(Script& script, const Line& line) {
  // A link without a second word is given "drive" as its source.
  script.session().openLink(line.word(0), line.size() > 1 ? line.word(1) : "drive");
}

const bool hasDevice = Feature::add(
    {.commands = {
         {"size", "WIDTH HEIGHT", "pixels; before the game starts", &setSize},
         {"language", "de-DE", "before the game starts", &setLanguage},
         {"random", "[0.9 ...]", "the random source answers these in turn; without: seeded", &setRandom},
         {"seconds", "2.5", "lets time pass",
          [](Script& script, const Line& line) { script.session().passSeconds(line.number(0)); }},
         {"frames", "150", "lets time pass",
          [](Script& script, const Line& line) { script.session().passFrames(line.integer(0)); }},
         {"clock", "+25h", "moves the wall clock (s, m, h, d), or sets it (ms since 1970)", &setClock},
         {"suspend", "SECONDS", "to the background and back", &suspend},
         {"close", "", "the player closes the window",
          [](Script& script, const Line&) {
            script.session();
            Platform::the().application->closeWindow();
          }},
         {"sleep", "SECONDS", "the machine sleeps, and no window is told of it", &passSleep},
         {"link", "URL [SOURCE]", "another application opens a link into the game", &openLink},
         {"restart", "", "ends the program and starts it again with the same files",
          [](Script& script, const Line&) { script.restart(true); }},
         {"kill", "", "the same without a word to the game",
          [](Script& script, const Line&) { script.restart(false); }},
     }});

}  // namespace
