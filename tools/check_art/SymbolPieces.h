#pragma once

#include <string>

#include "Names.h"
#include "platform/display/Clip.h"

// The named pieces of one symbol: present, of the right kind, and such that the screens which turn them into
// pictures of their own show them as they were drawn.
void checkPieces(Clip& symbol, const std::string& name, const Names& wanted, Faults& faults);
