#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

// The developer's text channel, apart from the game's log and usable before anything else exists.
void debugOutput(std::string_view text);  // something is amiss
void debugTrace(std::string_view text);   // the ordinary course of things: printed only when asked for
void showDebugTraces(bool show);

// A symbol, piece or picture that the program asks for isn't there. One line for each, which begins so:
constexpr std::string_view MissingArt = "Missing art: ";
void reportMissingArt(std::string_view what);

// The functions that are running, the caller of this one first, as far as the linker kept their names.
std::vector<std::string> callStack();

// Sends all texts elsewhere (tests); none restores standard error.
void captureDebugOutput(std::function<void(std::string_view)> capture);
