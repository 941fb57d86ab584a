#pragma once

#include "autoplay/HoleRules.h"
#include "autoplay/PlayMany.h"

// What is played beside the map, judged by playing it. The rules of its holes stand with the stand-in's
// offers.

// Prints how often each skill wins the daily holes, and with what middling score.
void surveyDailyHoles(const HoleRules& rules, const Practice& practice);

// Prints for each tournament how often each skill comes first, having won every hole once.
void surveyTournaments(const HoleRules& rules, const Practice& practice);

// Prints for every layout how many cards a beginner draws in it: in half of the plays at most, and in nine of
// ten.
void surveyLayouts(HoleRules rules, const Practice& practice);
