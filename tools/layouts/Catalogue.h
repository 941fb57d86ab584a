#pragma once

#include <string>
#include <vector>

#include "Figure.h"

// The figures of a folder of texts; data/layouts/README.md tells how they are written. Throws
// std::runtime_error with file and line for what it can't read.
std::vector<Figure> readCatalogue(const std::string& folder);
