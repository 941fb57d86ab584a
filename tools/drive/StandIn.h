#pragma once

#include "drive/Session.h"
#include "standin/ScriptedFront.h"

// Puts the stand-in behind the network of the session to come, switched off. Its state lies in the user
// folder.
void addStandIn(Session::Options& options);
standin::ScriptedFront& standIn();
