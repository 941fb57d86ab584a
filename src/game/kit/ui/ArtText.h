#pragma once

#include <memory>
#include <string>
#include <string_view>

class DisplayContainer;
class TextField;

// Writes into the named text field of authored art, fitted to its box. A line that had to shrink keeps its
// middle. A text that may wrap is moved to the middle of the box's height, however many lines it has: write
// it only once. Answers the field.
std::shared_ptr<TextField> writeArtText(const DisplayContainer& art, std::string_view field,
                                        std::string_view text);
// A line from outside, which may be of any length: what the field cannot show readably is cut.
void writeOutsideText(const DisplayContainer& art, std::string_view field, const std::string& text);
