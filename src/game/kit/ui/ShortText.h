#pragma once

#include <string>

struct TextFormat;

inline constexpr double SmallestTextShare = 0.7;  // of the format's size

// A line of outside text, a player's name for one, for a box of that width. Boxes shrink their text to fit;
// what would then be too small to read is cut, and ends in "...".
std::string shortenedToFit(const std::string& text, const TextFormat& format, double width,
                           double smallestShare = SmallestTextShare);
