#pragma once

#include <string>

#include "Names.h"

// Sheets with their descriptions, single pictures and the scenery of the courses, as built into the package.
void checkPictures(const Names& names, const std::string& package, Faults& faults);
