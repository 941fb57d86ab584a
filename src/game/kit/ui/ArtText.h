#pragma once

#include <memory>
#include <string_view>

class DisplayContainer;
class TextField;

// Writes into the named text field of authored art, fitted to its box. A text that may wrap is moved to the
// middle of the box's height, however many lines it has. Answers the field. Once for a field.
std::shared_ptr<TextField> writeArtText(const DisplayContainer& art, std::string_view field,
                                        std::string_view text);
