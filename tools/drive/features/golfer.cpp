// The automatic player, who goes through holes and the screens between them by taps alone. He prints a line
// for each screen that he meets, and makes it a `view`.

#include "autoplay/Golfer.h"

#include <ostream>

#include "drive/Feature.h"
#include "drive/Script.h"
#include "game/core/player/PlayerItems.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/screens/title/TitleScreen.h"
#include "platform/data/Json.h"

namespace {

std::map<std::string, int> screensMet;  // how often

void witnessScreen(Script& script, const std::string& screen) {
  ++screensMet[screen];
  const auto board = TitleScreen::OnTitleScreen ? nullptr : Session::board();
  const std::string hole = board && board->Hole ? " " + std::to_string(board->Hole->id) : "";
  script.answers() << screen << hole << ": " << PlayerItems::getTotalStars() << " stars, "
                   << PlayerItems::getLives() << " lives" << std::endl;
  script.execute("view " + std::to_string(script.session().framesPassed()) + "-" + screen);
}

// He keeps his random numbers from one command to the next.
Golfer& golferOf(Script& script) {
  static Golfer golfer(script.session(),
                       [&script](const std::string& screen) { witnessScreen(script, screen); });
  return golfer;
}

void describeGolfer(Json& state) {
  state["met"] = screensMet;
}

const bool hasGolfer = Feature::add(
    {.commands = {{"auto win", "",
                   "by taps: the hole in play or on the panel, again and again until it is won",
                   [](Script& script, const Line&) { golferOf(script).win(); }},
                  {"auto lose", "", "by taps: every card is drawn, and the hole given up",
                   [](Script& script, const Line&) { golferOf(script).lose(); }},
                  {"auto reach", "19",
                   "by taps: holes are won, and replayed for a gate, until this one's panel is open",
                   [](Script& script, const Line& line) { golferOf(script).reach(line.integer(0)); }},
                  {"auto map", "", "by taps: everything is put away that lies before the map",
                   [](Script& script, const Line&) { golferOf(script).goToMap(); }}},
     .describe = &describeGolfer});

}  // namespace
