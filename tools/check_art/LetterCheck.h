#pragma once

#include <string>

#include "Names.h"

// Every language's sample text draws without a missing letter, and the device font holds the letters of all
// scripts that players' names and server texts may bring.
void checkLetters(const std::string& samplesFile, Faults& faults);

// A picture per language, to be looked at: FOLDER/en.png ...
void drawLetterPages(const std::string& samplesFile, const std::string& folder);
