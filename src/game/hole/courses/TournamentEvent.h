#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/hole/courses/Tournament.h"
#include "messages/Messages.h"
#include "platform/core/Callback.h"
#include "platform/data/Value.h"

class CourseDescriptor;

// A timed competition on a course of three holes, in one or more tournaments. The server's settings announce
// the events; from there on they change by the wall clock alone. Their screens are in screens/tournament.
//
//   const auto event = TournamentEvent::getCurrentEvent();
//   if (event && event->canPlay() && event->getCurrentTournament()) ...
class TournamentEvent {
 public:
  using Ptr = std::shared_ptr<TournamentEvent>;

  // Replaces all events by those of the settings' "events".
  static void init(const Value& events);

  // Each look-up answers none when there is none; of several, the first in the list.
  static Ptr getCurrentEvent();  // an active one: first of all what the player has begun, last what is locked
  static Ptr getLastEvent();     // the one that ended last, unless the first has not ended
  static Ptr getEventAskingForCode();
  static Ptr getEventForCourse(int courseId);  // an active one before all others
  static Ptr getEventForTournament(int tournamentId);

  // Of the running tournament of the current event; 0 and -1 without one.
  static int getCurrentTournamentID();
  static int getTournamentSecondsRemaining();

  // The holes of a course begin anew with each tournament there. Before results are read or added: drops
  // those of the last one once the next has begun.
  static void dropPastResults();

  // Needs no session. The answer is none after any error.
  static void getTournamentScores(int id, const Callback<const messages::GetTournamentScoresReply*>& done);

  explicit TournamentEvent(const ValueMap& description);

  int id = 0;
  int courseID = 0;
  std::string entryCode;                                                // empty: open to all
  double startTime = Tournament::NoTime, endTime = Tournament::NoTime;  // wall clock, ms
  std::vector<Tournament> tournamentList;                               // by their starts

  std::string name() const;                          // in the player's language
  std::shared_ptr<CourseDescriptor> course() const;  // none until its pack has arrived
  // By place, each a list of {"item", "quantity"}.
  const ValueList& getPrizes() const { return _prizes; }

  void setPlayed();
  bool hasPlayed() const;  // the player has, since the settings were read

  // These point into the event, or are none.
  const Tournament* getCurrentTournament() const;
  const Tournament* getFirstTournament() const;
  const Tournament* getLastTournament() const;
  const Tournament* getNextTournament() const;
  const Tournament* getTournament(int tournamentId) const;

  bool isActive() const;
  bool locked() const;  // it has a code, and the player has not entered it
  bool canPlay() const { return isWithinReach() && !locked(); }
  bool shouldEnterCode() const { return isWithinReach() && locked(); }
  // A first win costs one life a try, a replay the hole's number. 0 for a hole of another course.
  int getNumLivesRequiredToPlay(int holeId) const;

 private:
  void readTournaments(const ValueList& descriptions);
  bool hasTimes() const;
  bool isWithinReach() const;

  std::string _nameKey;
  int _minHoleId = 0;
  ValueList _prizes;
};
