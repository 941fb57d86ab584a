#pragma once

#include <ostream>
#include <string>
#include <vector>

#include "autoplay/HoleRules.h"
#include "autoplay/Trial.h"

// Tell how the holes were played, as Markdown. They want a trial of every skill for each hole, and those of a
// player who is unaware of the challenge.

// A line for each hole.
void writeHoles(std::ostream& output, HoleRules& rules, const std::vector<Trial>& trials,
                const std::vector<Trial>& unaware);

// All holes, and with how many stars each player comes to the gates. Throws std::runtime_error.
void writeTable(HoleRules& rules, const std::vector<Trial>& trials, const std::vector<Trial>& unaware,
                const std::string& file);
