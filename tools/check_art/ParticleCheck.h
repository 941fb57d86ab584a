#pragma once

#include <string>

#include "Names.h"

// Particle files: every element is there (a missing one reads as "not a number"), and the values keep to what
// the renderer can show.
void checkParticles(const Names& names, const std::string& package, Faults& faults);
