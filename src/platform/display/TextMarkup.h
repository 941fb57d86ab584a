#pragma once

#include <string_view>

#include "platform/display/TextContent.h"

// Reads the game's simple markup: <font color='#RRGGBB'>, <b>, <br>, the named letters of HTML, and a bare
// "&". All other tags are dropped; nothing in a text is ever run or fetched.
TextContent readMarkup(std::string_view markup, const TextFormat& format);
