/*
 * Reads a tree of display limits and checks the past displays of a message against it. A node with
 * a known verb decides by its own count; one without hands the question to its children, all of
 * which must agree. The ages for timed limits come from the caller, who can learn from
 * longestSpanMs() how far back they matter.
 */
#include "game/services/marketing/campaign/LeanPlumMessageLimit.h"

#include <algorithm>

#include "game/core/settings/ValueConversion.h"

namespace {

constexpr std::string_view VERB_LIMITUSER = "limitUser", VERB_LIMITSESSION = "limitSession";

constexpr double LimitMinuteMs = 60'000, LimitHourMs = 60 * LimitMinuteMs, LimitDayMs = 24 * LimitHourMs;
constexpr struct {
  std::string_view verb;
  double unitMs;
} TimedVerbs[] = {{"limitMinute", LimitMinuteMs},
                  {"limitHour", LimitHourMs},
                  {"limitDay", LimitDayMs},
                  {"limitWeek", 7 * LimitDayMs},
                  {"limitMonth", 30 * LimitDayMs}};

}  // namespace

LeanPlumMessageLimit LeanPlumMessageLimit::fromJSON(const ValueMap& json) {
  LeanPlumMessageLimit limit;
  limit._verb = json["verb"].text();
  limit._noun = toWholeNumber(numberOf(json["noun"]));
  const ValueList& objects = json["objects"].list();
  // A missing list or a number below 1 counts as one unit; "limitDay" with [2] spans 172,800,000
  // ms.
  const int units = std::max(1, objects.empty() ? 0 : toWholeNumber(numberOf(objects.front())));
  for (const auto& timed : TimedVerbs) {
    if (timed.verb == limit._verb) limit._timespanMillis = units * timed.unitMs;
  }
  for (const Value& child : json["children"].list()) limit._children.push_back(fromJSON(child.map()));
  return limit;
}

bool LeanPlumMessageLimit::shouldShow(const Displays& displays) const {
  if (_verb == VERB_LIMITUSER) return displays.total < _noun;
  if (_verb == VERB_LIMITSESSION) return displays.thisSession < _noun;
  // A display exactly as old as the span no longer counts.
  if (_timespanMillis > 0)
    return std::ranges::count_if(displays.agesMs, [&](double age) { return age < _timespanMillis; }) < _noun;
  return std::ranges::all_of(_children, [&](const auto& child) { return child.shouldShow(displays); });
}

double LeanPlumMessageLimit::longestSpanMs() const {
  double longest = _timespanMillis;
  for (const LeanPlumMessageLimit& child : _children) longest = std::max(longest, child.longestSpanMs());
  return longest;
}
