#pragma once

#include "Exhibit.h"

// A PNG or JPEG file, such as a packed sheet; one pixel is one unit.
std::unique_ptr<Exhibit> openPicture(const std::string& file);
