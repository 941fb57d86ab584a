#pragma once

#include <functional>
#include <string_view>

// The developer's text channel, apart from the game's log and usable before anything else exists.
void debugOutput(std::string_view text);

// Sends the texts elsewhere (tests); none restores standard error.
void captureDebugOutput(std::function<void(std::string_view)> capture);
