/*
 * Checks the tables of texts, one for each language, and gathers the faults as lines instead of
 * stopping at the first. The English table is held against the fixed lists of keys here, another
 * language's table against the English one. Both ways send values through checkValue, which picks
 * the rules for a plain text or a credits page. A translation is then compared with its English
 * model: placeholders, blanks at the ends, lines in each column. A mistake in the English table
 * therefore becomes the measure for the others, unless englishFaults reports it.
 */
#include "check_strings/StringRules.h"

#include <algorithm>
#include <set>
#include <utility>

#include "check_strings/LanguageRules.h"
#include "platform/services/Locale.h"

namespace {

// Servers and campaigns name texts, too, that no source does: none may go.
constexpr std::size_t FewestKeys = 732;
// The one key that checkText lets have an empty text.
constexpr std::string_view MayBeEmpty = "DAYS5PLUS";
constexpr std::string_view RatingTitle = "RATINGS_HAVING_ZINDER";
// checkPage compares these byte for byte, so a title in another colour, or with double quotes
// around the colour, is a fault.
constexpr std::string_view TitleBegin = "<font color='#6FEDEB'>", TitleEnd = "</font>";

// What the screens put in.
const std::set<std::string, std::less<>> Tokens = {
    "%INFO_GRAPHIC%", "%cards%", "%cardstreak%", "%course%",     "%current%", "%days%",     "%friend%",
    "%heart%",        "%hole%",  "%hours%",      "%id%",         "%item%",    "%name%",     "%num%",
    "%percent%",      "%place%", "%player%",     "%points%",     "%powerup%", "%quantity%", "%requests%",
    "%score%",        "%stars%", "%streak%",     "%streaksize%", "%target%",  "%time%",     "%total%",
    "%userid%",       "%x%",     "%y%"};

// One English text that two screens show, or that a title repeats.
constexpr std::pair<std::string_view, std::string_view> EqualTexts[] = {
    {"COMPLETE", "CHALLENGE_COMPLETE"},
    {"LIVES_FULL", "AMAZON_WIDGET_PLAYER_LIVESFULL"},
    {"FREE", "FREE_OFFER"},
    {"TOURNAMENT", "TOURNAMENT_EVENT_NAME"},
    {"UPSELL_PLAYWITHFRIENDS", "FB_INVITE_FRIENDS_TITLE"},
    {"ITEM_SHUFFLE_INFO_DESCRIPTION", "ITEM_SHUFFLE_INFO_DESCRIPTION_FULLSCREEN"},
    {"ITEM_BULLSEYE_INFO_DESCRIPTION", "ITEM_BULLSEYE_INFO_DESCRIPTION_FULLSCREEN"},
    {"ITEM_ANTIHAZARD_INFO_DESCRIPTION", "ITEM_ANTIHAZARD_INFO_DESCRIPTION_FULLSCREEN"},
    {"ITEM_JOKER_INFO_DESCRIPTION", "ITEM_JOKER_INFO_DESCRIPTION_FULLSCREEN"}};

// The boxes of all other English texts are made for one line.
const std::set<std::string, std::less<>> TwoLines = {
    "PERSONAL_BEST",           "ADD_MORE",        "SPINLOAD_BLURB_1",
    "SPINLOAD_BLURB_4",        "BUYSPINS_BLURB",  "ITEM_LOCKED",
    "MULLIGAN_TUTORIAL",       "RATINGS_TELL_US", "RATINGS_THANKS_FOR_FEEDBACK",
    "PURCHASE_DIALOG_SUCCESS", "NO_SCORES_YET",   "TUTORIAL_FIRE"};
const std::set<std::string, std::less<>> ThreeLines = {"CARDS_GONE_WILD_TIP", "SUPER_STREAK_TUTORIAL",
                                                       "TERMS_PAGE", "SUPPORT_PAGE", "PRIVACY_PAGE"};

// "%num%" and the like, sorted. A percent sign may also stand alone.
std::vector<std::string> tokensOf(std::string_view text) {
  std::vector<std::string> tokens;
  // In "50% of %num%" a blank follows the first sign, so the search goes on one byte later and
  // then finds %num%. After a token it goes on behind the closing sign, which therefore can't open
  // another token.
  for (std::size_t begin = text.find('%'); begin != text.npos; begin = text.find('%', begin)) {
    const std::size_t end =
        text.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ_abcdefghijklmnopqrstuvwxyz", begin + 1);
    // The name needs at least one letter, so "%%" is no token, and digits aren't in the set, so
    // "%1%" is none either. If letters run to the end of the text, end is npos and must not be
    // used as an index.
    const bool isToken = end != text.npos && text[end] == '%' && end > begin + 1;
    if (isToken) tokens.emplace_back(text.substr(begin, end + 1 - begin));
    begin = isToken ? end + 1 : begin + 1;
  }
  // Sorting lets a translation put its placeholders in another order. Repeats stay in the list, so
  // it must also use each one as often as English does.
  std::sort(tokens.begin(), tokens.end());
  return tokens;
}

std::string listed(const std::vector<std::string>& tokens) {
  std::string list;
  for (const std::string& token : tokens) list += (list.empty() ? "" : " ") + token;
  return list.empty() ? "no placeholder" : list;
}

// Counts letters in UTF-8 by leaving out continuation bytes, whose top two bits are 10. "é" is C3
// A9: C3 counts, but A9 & C0 is 80 and doesn't, which makes one.
std::size_t letterCount(std::string_view text) {
  return static_cast<std::size_t>(
      std::count_if(text.begin(), text.end(), [](char byte) { return (byte & 0xC0) != 0x80; }));
}

void checkLetters(const std::string& key, std::string_view text, StringFaults& faults) {
  for (const char letter : text) {
    // Without the cast, the bytes of letters beyond ASCII are negative where char is signed, and
    // would pass for control characters. Tabs and carriage returns are faults here, too. A
    // backslash is what remains of a line break that was escaped twice in the JSON.
    const bool isControl = static_cast<unsigned char>(letter) < ' ' && letter != '\n';
    // Returns at the first such letter, so a text gets one line of this kind, however many it
    // holds.
    if (isControl || letter == '\\') return faults.push_back(key + ": only \\n may break a line");
  }
}

void checkText(const std::string& key, const std::string& text, StringFaults& faults) {
  if (text.empty() && key != MayBeEmpty) faults.push_back(key + ": is empty");
  if (text.find_first_of("<>&") != text.npos)
    faults.push_back(key + ": holds one of < > &, which message boxes read as markup");
  checkLetters(key, text, faults);

  const auto carets = std::count(text.begin(), text.end(), '^');
  if (key == RatingTitle) {
    if (carets != 0 && carets != 2) faults.push_back(key + ": must have two ^, or none");
    // Letters are compared, not bytes, since a capital may take more or fewer bytes than its small
    // letter. In full case mapping "ß" becomes "SS", two letters for one.
    if (letterCount(plainUpperCase(text)) != letterCount(text))
      faults.push_back(key + ": holds a letter whose capital is two letters");
  } else if (carets > 0) {
    faults.push_back(key + ": holds a ^");
  }
  if (key == "TOURNAMENT_AWARDED" && !text.starts_with('*')) faults.push_back(key + ": must begin with *");
  if (key == "ITEM_FLIPSIDE_INFO_DESCRIPTION" && !text.ends_with("%INFO_GRAPHIC%"))
    faults.push_back(key + ": must end with %INFO_GRAPHIC%");
}

void checkPage(const std::string& key, const CreditsPage& page, StringFaults& faults) {
  for (const auto& column : page) {
    for (const std::string& line : column) {
      checkLetters(key, line, faults);
      std::string_view words = line;
      // "<font color='#6FEDEB'>Art</font>" leaves "Art" in words. A line without both tags stays
      // whole and is taken for a name.
      if (words.starts_with(TitleBegin) && words.ends_with(TitleEnd)) {
        words.remove_prefix(TitleBegin.size());
        words.remove_suffix(TitleEnd.size());
        if (words.empty()) faults.push_back(key + ": has a title without words");
      }
      // With the outer tags gone, an angle bracket means half a tag, another tag, or a second
      // title in the same line.
      if (words.find_first_of("<>") != words.npos)
        faults.push_back(key + ": \"" + line + "\" is neither a name nor a title in its font colour");
    }
  }
}

// Rules that need no other table.
void checkValue(const std::string& key, const LocaleValue& value, StringFaults& faults) {
  if (const auto* text = std::get_if<std::string>(&value)) return checkText(key, *text, faults);
  if (const auto* page = std::get_if<CreditsPage>(&value)) return checkPage(key, *page, faults);
  // Reached by a value that is neither a string nor a credits page.
  faults.push_back(key + ": has no text");
}

void compareTexts(const std::string& key, const std::string& text, const std::string& english,
                  const LanguageRules& rules, StringFaults& faults) {
  // Stands first and returns, since one line about the English text says enough: the faults below
  // would only repeat that the two differ.
  if (staysEnglish(key) && text != english)
    return faults.push_back(key + ": must stay English, \"" + english + "\"");
  if (tokensOf(text) != tokensOf(english))
    faults.push_back(key + ": holds " + listed(tokensOf(text)) + ", in English " + listed(tokensOf(english)));
  // This goes one way: a blank that the translation adds at an end is no fault. For the end, a
  // language's rules can also excuse single keys.
  if (english.starts_with(' ') && !text.starts_with(' '))
    faults.push_back(key + ": must begin with a blank, as in English");
  if (english.ends_with(' ') && !text.ends_with(' ') && !rules.withoutEndBlank.contains(key))
    faults.push_back(key + ": must end with a blank, as in English");
}

void comparePages(const std::string& key, const CreditsPage& page, const CreditsPage& english,
                  const LanguageRules& rules, StringFaults& faults) {
  for (std::size_t column = 0; column < page.size(); ++column) {
    const std::string name = key + " " + std::to_string(column + 1);
    // A language may set its own number of lines for a column, under the key, a blank and the
    // column counted from 1, as in "KEY 1". Otherwise the English column gives the number.
    const std::size_t lines =
        rules.creditsLines.contains(name) ? rules.creditsLines.at(name) : english[column].size();
    if (page[column].size() == lines) continue;
    faults.push_back(key + ": column " + std::to_string(column + 1) + " has " +
                     std::to_string(page[column].size()) + " lines, not " + std::to_string(lines));
  }
}

}  // namespace

bool staysEnglish(std::string_view key) {
  static const std::set<std::string_view> Keys = {
      "CHALLENGE_PROGRESS",   "TAVRIN_COPYRIGHT",  "STROKE",           "STAR_MESSAGE_NUM",
      "LOADING_BLURB_FB_0",   "ACHIEVEMENT_TITLE", "ACHIEVEMENT_HOLE", "OOC_STROKE_OVER",
      "ACHIEVEMENT_COMPLETE", "COURSE_LOAD_ERROR"};
  // These two must be let out before the prefixes are tried, which would match them as they match
  // "ACHNAME12".
  if (key == "ACHNAME181" || key == "ACHDESC36") return false;
  return Keys.contains(key) || key.starts_with("ACHNAME") || key.starts_with("ACHDESC");
}

StringFaults englishFaults(const LocaleTable& english) {
  StringFaults faults;
  if (english.size() < FewestKeys)
    faults.push_back("The table holds " + std::to_string(english.size()) + " keys, and had " +
                     std::to_string(FewestKeys));
  for (const auto& [key, value] : english) {
    checkValue(key, value, faults);
    const auto* text = std::get_if<std::string>(&value);
    if (!text) continue;
    // Translations need no such look at Tokens, since compareTexts holds their placeholders to
    // those of the English text.
    for (const std::string& token : tokensOf(*text))
      if (!Tokens.contains(token)) faults.push_back(key + ": no screen fills " + token);
    // The number is exact, not a limit: "A\nB" has one break and thus two lines, and a key of
    // TwoLines with a single line is a fault as well.
    const int lines = ThreeLines.contains(key) ? 3 : TwoLines.contains(key) ? 2 : 1;
    if (std::count(text->begin(), text->end(), '\n') + 1 != lines)
      faults.push_back(key + ": must have this many lines: " + std::to_string(lines));
  }
  for (const auto& [one, other] : EqualTexts) {
    const auto first = english.find(one), second = english.find(other);
    // Both ends are tested before the iterators are used, so a pair with a missing key counts as
    // unequal.
    const bool equal = first != english.end() && second != english.end() && first->second == second->second;
    if (!equal) faults.push_back(std::string(one) + ": must be the same text as " + std::string(other));
  }
  return faults;
}

StringFaults translationFaults(const LocaleTable& table, const LocaleTable& english,
                               const LanguageRules& rules) {
  StringFaults faults;
  // This loop finds the keys that the table lacks, the next one those that it has beyond the
  // English ones.
  for (const auto& [key, value] : english)
    if (!table.contains(key)) faults.push_back(key + ": is missing");
  for (const auto& [key, value] : table) {
    const auto model = english.find(key);
    if (model == english.end()) {
      faults.push_back(key + ": is not in the English table");
      continue;
    }
    checkValue(key, value, faults);
    // Must come before the comparisons, since std::get throws when the English value is of another
    // kind than this one.
    if (value.index() != model->second.index()) {
      faults.push_back(key + ": is of another kind than in English");
    } else if (const auto* text = std::get_if<std::string>(&value)) {
      compareTexts(key, *text, std::get<std::string>(model->second), rules, faults);
    } else if (const auto* page = std::get_if<CreditsPage>(&value)) {
      comparePages(key, *page, std::get<CreditsPage>(model->second), rules, faults);
    }
  }
  return faults;
}
