#pragma once

#include <string>
#include <vector>

#include "autoplay/HoleRules.h"
#include "autoplay/Trial.h"

// Writes how the holes were played, and with how many stars each player comes to the gates, as Markdown.
// Wants a trial of every hole with every skill, and of some without their challenge. Throws
// std::runtime_error.
void writeTable(HoleRules& rules, const std::vector<Trial>& trials, const std::vector<Trial>& unchallenged,
                const std::string& file);
