#pragma once

#include "Exhibit.h"

// A library of layered movies (.json): all of them side by side. Pictures that the library doesn't bring with
// it are those of the same name below art/.
std::unique_ptr<Exhibit> openMovies(const std::string& file);
