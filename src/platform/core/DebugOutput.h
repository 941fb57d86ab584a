#pragma once

#include <functional>
#include <string_view>

// The developer's text channel, apart from the game's log and usable before anything else exists.
void debugOutput(std::string_view text);  // something is amiss
void debugTrace(std::string_view text);   // the ordinary course of things: printed only when asked for
void showDebugTraces(bool show);

// A symbol, piece or picture that the program asks for isn't there. One line for each, which begins so:
constexpr std::string_view MissingArt = "Missing art: ";
void reportMissingArt(std::string_view what);

// Sends all texts elsewhere (tests); none restores standard error.
void captureDebugOutput(std::function<void(std::string_view)> capture);
