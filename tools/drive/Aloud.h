#pragma once

#include "drive/Session.h"

// The game's sound goes to the machine's speakers.
void addSpeakers(Session::Options& options);

// And the game runs at its true speed, so that it can be listened to.
void playAloud(Session::Options& options);
