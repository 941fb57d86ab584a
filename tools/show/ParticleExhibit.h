#pragma once

#include "Exhibit.h"

// A particle file (.pex): first a short burst, then particles without end. They show the picture below art/
// that the file's element "texture" names.
std::unique_ptr<Exhibit> openParticles(const std::string& file);
