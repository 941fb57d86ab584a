/*
 * Decides whether a placement sets off a campaign message, by a tree read from JSON. A leaf
 * compares the placement with a fixed name or with its noun; a node without a known subject asks
 * its children.
 */
#include "game/services/marketing/campaign/LeanPlumMessageTrigger.h"

#include <algorithm>

namespace {

constexpr std::string_view SUBJECT_START = "start", SUBJECT_RESUME = "resume", SUBJECT_EVENT = "event";
constexpr std::string_view VERB_OR = "OR", VERB_AND = "AND";

}  // namespace

LeanPlumMessageTrigger LeanPlumMessageTrigger::fromJSON(const ValueMap& json) {
  LeanPlumMessageTrigger trigger;
  trigger._subject = json["subject"].text();
  trigger._noun = json["noun"].text();
  trigger._verb = json["verb"].text();
  trigger._combines = json["children"].kind() == Value::Kind::List;
  for (const Value& child : json["children"].list()) trigger._children.push_back(fromJSON(child.map()));
  return trigger;
}

bool LeanPlumMessageTrigger::shouldShow(const std::string& placement) const {
  if (_subject == SUBJECT_START) return placement == "launch";
  if (_subject == SUBJECT_RESUME) return placement == "resume";
  if (_subject == SUBJECT_EVENT) return placement == _noun;
  // A leaf with an unknown subject matches nothing.
  if (!_combines) return false;
  const auto matches = [&](const LeanPlumMessageTrigger& child) { return child.shouldShow(placement); };
  // With an empty list OR matches nothing, while AND matches everything, and so does any other
  // verb, whatever its children say.
  if (_verb == VERB_OR) return std::ranges::any_of(_children, matches);
  return _verb != VERB_AND || std::ranges::all_of(_children, matches);
}
