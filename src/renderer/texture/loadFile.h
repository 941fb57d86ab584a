#pragma once

#include <string>

#include "platform/data/Http.h"

// Fetches what is at an address and calls back once, later, with the ended transfer: its content is empty
// when it failed, which is logged here.
void loadFile(const std::string& url, HttpLoader::Form form, const Callback<HttpLoader&>& ended);
