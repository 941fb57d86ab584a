/*
 * Drives a whole game session through script lines and writes each line to the record before it
 * runs. After a batch of lines act looks for logged exceptions and stacked panels, and turns a
 * finding into a failing line of the script itself. goHome builds on act: it looks at the
 * described state, tries a key or a button, lets a second pass and looks again.
 */
#include "autoplay/RecordedGame.h"

#include <ostream>
#include <stdexcept>

#include "autoplay/Taps.h"
#include "drive/Feature.h"
#include "drive/Sight.h"
#include "drive/StandIn.h"
#include "framework/Util.h"
#include "platform/data/Json.h"

namespace {

Session::Options hurriedDevice(const std::string& packageFolder) {
  Session::Options options{.packageFolder = packageFolder, .drawn = false, .hurries = true};
  addStandIn(options);
  return options;
}

// Showing the map isn't enough: a dialog, message, spinner, purchase or moving map would still
// swallow or disturb the next step, so all of these must be at rest.
bool isHome(Json state) {
  return state["screen"] == "map" && state["map"]["showing"] == true && state["map"]["driving"] == false &&
         state["map"]["postcard"] == 0 && state["dialogs"].empty() && state["account"]["screen"] == "none" &&
         state["paused"] == false && state["spinner"] == false && state["shop"]["purchasing"] == false &&
         state["shop"]["sceneTakesInput"] == true && state["strip"]["enabled"] == true &&
         state["wheel"]["state"] == "closed" && state["campaign"]["showing"].empty() &&
         state["device"]["sceneShown"] == true;
}

// The back key leads out of most screens, a button out of the others. Either may be in vain for a while.
std::string stepHome(int tries) {
  constexpr int TriesToAKey = 4;
  const Sight sight;
  for (const char* button : {"BackToMap", "campaignAccept", "inst_continueSignFace"}) {
    // On tries 0, 4, 8 and so on the back key is pressed even if a button is there. On the others
    // the first button found in the list's order is tapped.
    if (const auto tap = tapLine(sight, button); tap && tries % TriesToAKey != 0) return *tap;
  }
  return "key back";
}

}  // namespace

// The script holds on to _answers, which therefore has to be declared before it in the class. The
// record is kept by reference and must outlive the game.
RecordedGame::RecordedGame(const std::string& packageFolder, std::ostream& record)
    : _record(record), _script(hurriedDevice(packageFolder), _answers) {}

void RecordedGame::act(const std::string& lines) {
  for (const std::string& line : Util::split(lines, "\n")) {
    _record << line << std::endl;  // a crash comes without a word
    _script.execute(line);
  }
  // Before the script has started there is no session to look at.
  if (!_script.isStarted()) return;
  // The check is made here first, so only one that is going to fail gets into the record.
  if (!session().caughtException().empty()) demand("expect calm");
  if (describeGame()["panels"].size() > 1) demand("expect panels.length < 2");
}

void RecordedGame::demand(const std::string& line) {
  _record << line << std::endl;
  try {
    _script.execute(line);
  } catch (const std::exception& error) {
    throw std::runtime_error(line + ": " + error.what());
  }
}

void RecordedGame::goHome(const std::function<std::string()>& whenStuck) {
  constexpr int MostTries = 150, SecondsAtRest = 3, TriesBeforeOthers = 6;
  int atRest = 0;
  for (int tries = 0; tries < MostTries; ++tries) {
    atRest = isHome(describeGame()) ? atRest + 1 : 0;
    // Home must be seen four times in a row, which is three seconds apart from first to last; a
    // dialog may still pop up shortly after the map shows.
    if (atRest > SecondsAtRest) return;
    // With whenStuck given, tries 6, 9, 12 and so on use its line instead of the usual step.
    const bool triesOthers = whenStuck && tries >= TriesBeforeOthers && tries % 3 == 0;
    if (atRest == 0) act(triesOthers ? whenStuck() : stepHome(tries));
    act("seconds 1");
  }
  throw std::runtime_error("there is no way back to the map from " + whereItStands());
}

std::string RecordedGame::whereItStands() {
  const Json state = describeGame();
  // Without a board the answer says hole 0 and over.
  const Json& board = state.value("board", Json::object());
  return Json({{"screen", state["screen"]},
               {"dialogs", state["dialogs"]},
               {"account", state["account"]["screen"]},
               {"messages", state["campaign"]["showing"]},
               {"map", state["map"]["showing"]},
               {"hole", board.value("hole", 0)},
               {"over", board.value("gameOver", true)},
               {"paused", state["paused"]},
               {"spinner", state["spinner"]},
               {"takesTaps", state["shop"]["sceneTakesInput"]}})
      .dump();
}
