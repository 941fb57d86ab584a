#pragma once

#include <memory>
#include <string_view>

class TextField;

// Writes the body of a campaign message into a field of the right width, whose height then follows the text.
// A text that would push the message's buttons out of reach is set smaller, and cut off at last.
void writeMessageBody(const std::shared_ptr<TextField>& field, std::string_view text, double tallest);
