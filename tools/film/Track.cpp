/*
 * Turns a number or a list of moves from a screenplay into a value for a moment in time: the
 * constructor stores the moves, and at() walks through them, using up the length of each until one
 * is still running.
 */
#include "film/Track.h"

#include <algorithm>
#include <map>
#include <string>

#include "platform/data/Json.h"

namespace {

// The curves run from 0 at share 0 to 1 at share 1, so that a move ends exactly where the next one
// starts.
const std::map<std::string, double (*)(double)> Manners = {
    {"", [](double t) { return t * t * (3 - 2 * t); }},
    {"even", [](double t) { return t; }},
    {"in", [](double t) { return t * t; }},
    {"out", [](double t) { return t * (2 - t); }},
    {"back", [](double t) { return 1 + (t - 1) * (t - 1) * (2.7 * (t - 1) + 1.7); }},  // a tenth too far
};

}  // namespace

// A plain number counts as size 1 in Json, so the loop is skipped and the value stays constant.
Track::Track(const Json& description) : _first(description.is_array() ? description.at(0) : description) {
  for (std::size_t i = 1; i < description.size();) {
    const double seconds = description.at(i++);
    const std::string manner = description.at(i).is_string() ? description.at(i++).get<std::string>() : "";
    _moves.push_back({seconds, description.at(i++), Manners.at(manner)});
  }
}

double Track::at(double seconds) const {
  double value = _first;
  for (const Move& move : _moves) {
    // Time before 0 counts as 0 and gives the first value.
    if (seconds < move.seconds)
      return value + (move.to - value) * move.manner(std::max(seconds, 0.0) / move.seconds);
    seconds -= move.seconds;
    value = move.to;
  }
  // After the last move its target holds.
  return value;
}
