/*
 * Fills the upper sign of the pause menu with the hole's heading, the current stroke and the
 * player's best result. setUp picks the art's frame from the kind of hole first, because showBest
 * later builds the names of the star pictures from that frame. Without a board or a hole, the sign
 * falls back to a plain "paused" text with its hole-specific parts hidden.
 */
#include "game/screens/menus/PauseGameStatusModule.h"

#include <algorithm>
#include <string>

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/hole/cards/CardBoard.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/Daily.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/kit/ui/ShortText.h"
#include "game/screens/menus/MenuArt.h"
#include "platform/display/TextField.h"

namespace {

constexpr int StatusStars = 3;

struct HoleHeading {
  std::string title, name;
};

// The server's names may be of any length.
std::string shortenedForField(const std::string& name, const DisplayContainer& art, std::string_view field) {
  // Measured with the field's own format and width, so the art must already be there, with a text
  // field of that name.
  const auto box = art.findAs<TextField>(field);
  return shortenedToFit(name, box->defaultTextFormat(), box->boxWidth());
}

// Picks the two heading lines. A daily hole is tested for first, so one that also counts as a
// tournament hole still gets the daily title. An ordinary hole gets its course and hole numbers
// above the course name, which is empty for a hole without a course.
HoleHeading headingOf(const HoleDescriptor& hole, const DisplayContainer& art) {
  const std::string number = std::to_string(hole.displayNumber());
  const std::string course = hole.course() ? hole.course()->name() : "";
  if (Daily::isDaily(hole.id)) return {L["DAILY_CHALLENGE"], course};
  if (!hole.isTournament()) {
    return {LocalizedStrings::fill(L["PAUSE_COURSE_HOLE"],
                                   {{"%x%", std::to_string(hole.courseID)}, {"%y%", number}}),
            course};
  }
  const std::string holeName = LocalizedStrings::fill(L["HOLE"], {{"%num%", number}});
  const auto event = TournamentEvent::getEventForCourse(hole.courseID);
  // The names come from the event, so without one, or between its tournaments, a general title has
  // to do.
  if (!event || !event->getCurrentTournament()) return {L["TOURNAMENT"], holeName};
  return {shortenedForField(event->name(), art, "CourseNum_HoleNum"),
          shortenedForField(event->getCurrentTournament()->name, art, "CourseName") + ": " + holeName};
}

}  // namespace

void PauseGameStatusModule::setUp() {
  constexpr int PlainFrame = 1, TournamentFrame = 2;
  const auto board = CardBoard::current();
  const auto hole = board ? board->Hole : nullptr;
  // Has to agree with headingOf: a daily hole keeps the plain frame even if it is a tournament
  // hole.
  const bool isTournament = hole && hole->isTournament() && !Daily::isDaily(hole->id);
  addArt("PauseOptionsGameStatusModule", isTournament ? TournamentFrame : PlainFrame);
  if (!hole) return showNoHole();
  // CurrentRound counts from 0, and the cap keeps the stroke within par: at par 5, round 0 shows 1
  // and round 5 still shows 5, not 6.
  showHole(*hole, std::min(board->CurrentRound + 1, hole->par()));
  showBest(PlayerItems::getHoleScore(hole->id), PlayerItems::getHoleStars(hole->id));
}

void PauseGameStatusModule::showHole(const HoleDescriptor& hole, int stroke) {
  const HoleHeading heading = headingOf(hole, *_art);
  MenuArt::write(*_art, "CourseNum_HoleNum", heading.title);
  MenuArt::write(*_art, "CourseName", heading.name);
  MenuArt::write(*_art, "StrokeText",
                 LocalizedStrings::fill(L["PAUSE_STROKE"], {{"%x%", std::to_string(stroke)},
                                                            {"%y%", std::to_string(hole.par())}}));
}

void PauseGameStatusModule::showNoHole() {
  MenuArt::write(*_art, "CourseNum_HoleNum", "");
  MenuArt::write(*_art, "CourseName", L["PAUSED"]);
  _art->find("StrokeSign")->visible = false;
  // Clears the won stars and writes the score's placeholder; the loop after it hides the "Star"
  // pieces as well, which showBest leaves alone.
  showBest(0, 0);
  for (int star = 1; star <= StatusStars; ++star) _art->find("Star" + std::to_string(star))->visible = false;
}

void PauseGameStatusModule::showBest(int score, int stars) {
  MenuArt::write(*_art, "PersonalBest", L["PERSONAL_BEST"]);
  MenuArt::write(*_art, "Score", score > 0 ? Util::numberFormat(score) : L["IN_PROGRESS"]);
  for (int star = 1; star <= StatusStars; ++star) {
    // The name carries star and frame: star 2 on frame 1 is "inst_ScoreObj2F1". A picture that the
    // art lacks is passed over. With 2 stars won, pictures 1 and 2 show and 3 is hidden.
    const std::string won =
        "inst_ScoreObj" + std::to_string(star) + "F" + std::to_string(_art->currentFrame());
    if (_art->has(won)) _art->find(won)->visible = stars >= star;
  }
}
