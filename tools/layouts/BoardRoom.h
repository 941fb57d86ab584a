#pragma once

#include "SightRules.h"

class Session;

// Starts a hole, with everything out that can stand beside a tableau, and measures
// what room is left, in the units of layout documents.
sight::Room measureRoom(Session& session);
