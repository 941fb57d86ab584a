/*
 * Holds the tournament events that init reads, and picks the one that counts for the player at the
 * moment. An event owns a list of tournaments sorted by start, from which its own window follows
 * unless the description gives one. Results on a course's holes are tied to a tournament by its
 * start time, which is what isBegun and dropPastResults hand to PassingResults. The plain
 * Tournament pointers given out point into an event's list and are valid only as long as that
 * event lives.
 */
#include "game/hole/courses/TournamentEvent.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "framework/Console.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/OfPlayer.h"
#include "game/core/player/PassingResults.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"
#include "game/core/settings/LocalStorage.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/display/TextUnits.h"
#include "platform/services/Locale.h"

namespace {

std::vector<TournamentEvent::Ptr>& eventList() {
  static std::vector<TournamentEvent::Ptr> events;
  return events;
}

OfPlayer<std::set<int>> playedEvents;  // their ids

// The test may be a function or a method of the event, hence std::invoke. When several events
// pass, the one listed first wins.
template <class Test>
TournamentEvent::Ptr firstEvent(Test test) {
  const auto found =
      std::ranges::find_if(eventList(), [&](const auto& event) { return std::invoke(test, *event); });
  return found != eventList().end() ? *found : nullptr;
}

template <class Test>
const Tournament* firstTournament(const std::vector<Tournament>& tournaments, Test test) {
  const auto found = std::ranges::find_if(tournaments, test);
  return found != tournaments.end() ? &*found : nullptr;
}

double listedTimeMs(const Value& seconds) {
  // A time that isn't given stays not a number through the multiplication, so hasTimes can tell.
  return seconds.number(Tournament::NoTime) * 1000;
}

// Every screen shows a name in one line, and cuts what does not fit there.
std::string listedName(const Value& name) {
  constexpr std::size_t LongerThanAnyBox = 100;  // letters
  std::string line = cleanText(name.text());
  std::ranges::replace(line, '\n', ' ');
  std::ranges::replace(line, '\t', ' ');
  if (const std::size_t letters = codePoints(line).size(); letters > LongerThanAnyBox)
    Console::info("A tournament's name of " + std::to_string(letters) + " letters is shortened");
  return line;
}

// The one that began last on that course, or none.
const Tournament* latestOnCourse(int courseId) {
  const Tournament* latest = nullptr;
  for (const auto& event : eventList()) {
    if (event->courseID != courseId) continue;
    for (const Tournament& tournament : event->tournamentList) {
      // One without times hasn't started by this test and is passed over. All events on the course
      // are searched, as several may share it.
      if (tournament.hasStarted() && (!latest || tournament.timeStart > latest->timeStart))
        latest = &tournament;
    }
  }
  return latest;
}

// The player has won holes there that he can still hand in.
bool isBegun(const TournamentEvent& event) {
  const Tournament* const running = event.getCurrentTournament();
  return running && event.canPlay() && std::ranges::any_of(event.course()->holes(), [&](const auto& hole) {
           // Stars alone may stem from an earlier tournament on the same course, so the hole must
           // also have begun anew for the start of the running one.
           return PlayerItems::getHoleStars(hole->id) > 0 &&
                  PassingResults::hasBegunAnew(hole->id, running->timeStart);
         });
}

const Tournament* runningTournament() {
  const auto event = TournamentEvent::getCurrentEvent();
  return event ? event->getCurrentTournament() : nullptr;
}

}  // namespace

// All events.

void TournamentEvent::init(const Value& events) {
  // An event that a caller still holds lives on, but is no longer found here. The marks of played
  // events go with the list.
  eventList().clear();
  playedEvents->clear();
  for (const Value& description : events.list()) {
    const auto event = std::make_shared<TournamentEvent>(description.map());
    // Without a start or an end the event is left out. One that has both but no tournaments is
    // kept, though it is warned about too.
    if (event->hasTimes()) eventList().push_back(event);
    if (!event->hasTimes() || event->tournamentList.empty())
      Console::warning("tournament event " + std::to_string(event->id) + " lacks tournaments or their times");
  }
}

// An event behind a code takes nothing away: neither from who doesn't know it, nor from who enters it between
// two holes of another event.
TournamentEvent::Ptr TournamentEvent::getCurrentEvent() {
  if (const Ptr begun = firstEvent(&isBegun)) return begun;
  const Ptr open = firstEvent([](const auto& event) { return event.isActive() && !event.locked(); });
  // Reached only when no open event is active, so what is found here is behind a code.
  return open ? open : firstEvent(&TournamentEvent::isActive);
}

TournamentEvent::Ptr TournamentEvent::getLastEvent() {
  const double now = Platform::the().clock->wallClockMs();
  Ptr last;
  for (const Ptr& event : eventList()) {
    if (!last || (event->endTime > last->endTime && event->endTime < now)) last = event;
  }
  return last;
}

TournamentEvent::Ptr TournamentEvent::getEventAskingForCode() {
  return firstEvent(&TournamentEvent::shouldEnterCode);
}

TournamentEvent::Ptr TournamentEvent::getEventForCourse(int courseId) {
  const auto isThere = [&](const TournamentEvent& event) { return event.courseID == courseId; };
  // An active event goes first. Otherwise the first one listed for the course is taken, which may
  // be over or still to come.
  const Ptr active = firstEvent([&](const auto& event) { return isThere(event) && event.isActive(); });
  return active ? active : firstEvent(isThere);
}

TournamentEvent::Ptr TournamentEvent::getEventForTournament(int tournamentId) {
  return firstEvent([&](const auto& event) { return event.getTournament(tournamentId) != nullptr; });
}

int TournamentEvent::getCurrentTournamentID() {
  const Tournament* const running = runningTournament();
  return running ? running->id : 0;
}

int TournamentEvent::getTournamentSecondsRemaining() {
  const Tournament* const running = runningTournament();
  // -1 tells that none is running, since 0 can also be the last moment of one that is.
  return running ? running->getSecondsRemaining() : -1;
}

void TournamentEvent::dropPastResults() {
  for (const Ptr& event : eventList()) {
    // Asked for the course, not the event: when two events share a course, both pass the same
    // latest start, and the older one can't bring back its own.
    const Tournament* const latest = latestOnCourse(event->courseID);
    const auto course = event->course();
    if (!latest || !course) continue;
    for (const auto& hole : course->holes()) PassingResults::beginAnew(hole->id, latest->timeStart);
  }
}

void TournamentEvent::getTournamentScores(int id,
                                          const Callback<const messages::GetTournamentScoresReply*>& done) {
  messages::GetTournamentScores request;
  request.set_tournament_id(id);
  Gateway::ask<messages::GetTournamentScoresReply>(
      request, [done = done.weak()](const Gateway::Error*, const messages::GetTournamentScoresReply* reply) {
        // The error isn't passed on; the caller has only the reply to go by.
        done(reply);
      });
}

// One event.

TournamentEvent::TournamentEvent(const ValueMap& description)
    : id(description["id"].integer()),
      courseID(description["course_id"].integer()),
      entryCode(description["code"].text()),
      _nameKey(listedName(description["name"])),
      _minHoleId(description["min_holeid"].integer()),
      _prizes(description["prizes"].list()) {
  // Has to come first: the window below is taken from the sorted list.
  readTournaments(description["tournaments"].list());
  for (const Tournament& tournament : tournamentList) {
    // Those without times are at the end, so none with times follows.
    if (!tournament.hasTimes()) break;
    if (std::isnan(startTime)) startTime = tournament.timeStart;
    // Ends up as the end of the tournament that starts last: 10 to 20 and 20 to 30 give an event
    // from 10 to 30.
    endTime = tournament.timeEnd;
  }
  // A time in the description replaces the derived one; 0 counts as not given.
  if (description["start"].number() != 0) startTime = listedTimeMs(description["start"]);
  if (description["end"].number() != 0) endTime = listedTimeMs(description["end"]);
}

// Those without proper times come last.
void TournamentEvent::readTournaments(const ValueList& descriptions) {
  for (const Value& entry : descriptions) {
    const ValueMap& listed = entry.map();
    Tournament& tournament =
        tournamentList.emplace_back(Tournament{listed["id"].integer(), listedName(listed["name"]),
                                               listedTimeMs(listed["start"]), listedTimeMs(listed["end"])});
    if (tournament.name.empty())
      tournament.name = L["TOURNAMENT"] + " " + std::to_string(tournamentList.size());
    // One missing time voids the other too, so a tournament has both or neither.
    if (!tournament.hasTimes()) tournament.timeStart = tournament.timeEnd = Tournament::NoTime;
  }
  std::ranges::stable_sort(tournamentList, {}, [](const Tournament& tournament) {
    // Not a number has no order and would break the sort, so infinity takes its place.
    return tournament.hasTimes() ? tournament.timeStart : std::numeric_limits<double>::infinity();
  });
}

std::string TournamentEvent::name() const {
  // The name is a key: unless the localized strings know it, the general title is shown.
  const bool hasName = !_nameKey.empty() && LocalizedStrings::isLocalized(_nameKey);
  return L[hasName ? _nameKey : "TOURNAMENT_EVENT_NAME"];
}

std::shared_ptr<CourseDescriptor> TournamentEvent::course() const {
  return MapCourses::getCourseByID(courseID);
}

void TournamentEvent::setPlayed() {
  playedEvents->insert(id);
}
bool TournamentEvent::hasPlayed() const {
  return playedEvents->contains(id);
}

const Tournament* TournamentEvent::getCurrentTournament() const {
  // If two overlap, the one that started earlier is taken, as the list is sorted by start.
  return firstTournament(tournamentList, &Tournament::isActive);
}

const Tournament* TournamentEvent::getFirstTournament() const {
  return tournamentList.empty() ? nullptr : &tournamentList.front();
}

const Tournament* TournamentEvent::getLastTournament() const {
  return tournamentList.empty() ? nullptr : &tournamentList.back();
}

const Tournament* TournamentEvent::getNextTournament() const {
  const double now = Platform::the().clock->wallClockMs();
  // The list is sorted, so the first hit is the nearest one. Those without times fail the
  // comparison.
  return firstTournament(tournamentList, [&](const Tournament& other) { return other.timeStart > now; });
}

const Tournament* TournamentEvent::getTournament(int tournamentId) const {
  return firstTournament(tournamentList, [&](const Tournament& other) { return other.id == tournamentId; });
}

bool TournamentEvent::hasTimes() const {
  return !std::isnan(startTime) && !std::isnan(endTime);
}

bool TournamentEvent::isActive() const {
  const double now = Platform::the().clock->wallClockMs();
  // The end no longer belongs to the window. If either time is missing, this is false.
  return startTime <= now && now < endTime;
}

bool TournamentEvent::locked() const {
  const ValueMap& stored = LocalStorage::Data();
  // An event without a code is never locked. Otherwise the stored code has to match, with both
  // sides put through plainLowerCase first.
  return !entryCode.empty() && plainLowerCase(stored["entryCode"].text()) != plainLowerCase(entryCode);
}

bool TournamentEvent::isWithinReach() const {
  // The course may come in a downloaded pack, so it can be lacking while the event runs.
  return isActive() && PlayerItems::getCurrentHoleID() >= _minHoleId && course();
}

int TournamentEvent::getNumLivesRequiredToPlay(int holeId) const {
  const auto played = course();
  const auto hole = played ? played->getHole(holeId) : nullptr;
  if (!hole) return 0;
  // A hole without stars costs one life. One that is already won costs as many as its number in
  // the course, so playing hole 7 again takes 7.
  return PlayerItems::getHoleStars(holeId) == 0 ? 1 : hole->number;
}
