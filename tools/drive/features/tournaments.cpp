// Tournaments, which a script has to ask for: a running one comes before the map.

#include "standin/features/tournaments.h"

#include "drive/Feature.h"
#include "drive/Script.h"
#include "drive/StandIn.h"
#include "game/core/player/PlayerItems.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/services/accounts/LoginHelper.h"

namespace {

void holdTournaments(Script& script, const Line&) {
  standin::scheduleTournaments(standIn().server);
  script.repeatAfterRestart("tournaments on");
}

void recordTournamentHole(Script& script, const Line& line) {
  script.session();
  const auto event = TournamentEvent::getCurrentEvent();
  // Scripts count holes from 1 and the course from 0, so "1" fetches index 0. No event, no course
  // and no such hole all end in the same error.
  const auto hole = event && event->course() ? event->course()->getHoleByIndex(line.integer(0) - 1) : nullptr;
  if (!hole) throw std::runtime_error("no tournament with such a hole");
  PlayerItems::updateHole(hole->id, line.integer(1), line.integer(2));
  const std::string socialId = LoginHelper::getSocialID();
  // When the server knows no account with this social id, only the game's side is changed.
  if (auto account = standin::Player::find(standIn().server, messages::SignIn::RAVE_LOGIN, socialId))
    account->recordResult(hole->id, line.integer(1), line.integer(2));
}

void describeTournament(Json& state) {
  Json& described = state["tournament"];
  described["id"] = TournamentEvent::getCurrentTournamentID();
  described["hasPrize"] = PlayerItems::hasUnclaimedTournamentPrize();
  const auto event = TournamentEvent::getCurrentEvent();
  // The id and the prize are reported even without an event, because a prize may still be waiting;
  // the course and stars need a loaded course.
  if (!event || !event->course()) return;
  described["course"] = event->courseID;
  for (const auto& hole : event->course()->holes())
    described["stars"].push_back(PlayerItems::getHoleStars(hole->id));
}

const bool hasTournaments = Feature::add(
    {.commands = {{"tournaments on", "",
                   "the stand-in holds tournaments, as in ./play; before the game starts", &holdTournaments},
                  {"tournament result", "1 12000 2",
                   "the player has this score and these stars on that hole of the current event",
                   &recordTournamentHole}},
     .describe = &describeTournament});

}  // namespace
