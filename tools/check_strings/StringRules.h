#pragma once

#include <string>
#include <vector>

#include "game/core/locale/LocaleTable.h"

// What the screens rely on in every language. A fault is one line for the translator, beginning with the key.
using StringFaults = std::vector<std::string>;

// What other texts and screens rely on in the English texts, the model for all other languages.
StringFaults englishFaults(const LocaleTable& english);

struct LanguageRules;
StringFaults translationFaults(const LocaleTable& table, const LocaleTable& english,
                               const LanguageRules& rules);

// Formats without words, the copyright line, and the achievements are English in every language.
bool staysEnglish(std::string_view key);
