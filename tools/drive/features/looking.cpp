// Looking at the game: its state, its pieces, its picture, and what a script expects of them.

#include <algorithm>
#include <ostream>
#include <stdexcept>

#include "drive/Feature.h"
#include "drive/Script.h"
#include "drive/Sight.h"
#include "drive/TextFaults.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "platform/data/Json.h"
#include "platform/display/PictureFile.h"

namespace {

// "board.cards.0.card", "dialogs.length". None: there is no such value.
std::optional<Json> valueAt(Json value, const std::string& path) {
  // Each key replaces the value by a part of itself, and the next key is applied to that part.
  // With three dialogs open, `dialogs.length` goes from the state to the list and then to 3.
  for (const std::string& key : Util::split(path, ".")) {
    const Line index(key);
    // A member of that name comes first, so an object with a `length` of its own gives that member
    // and not its size.
    if (value.is_object() && value.contains(key)) {
      value = Json(value[key]);
    } else if (key == "length" && value.is_structured()) {
      value = value.size();
    } else if (value.is_array() && index.isNumber(0) && index.number(0) >= 0 &&
               index.number(0) < value.size()) {
      // The test above has kept the index from 0 to one below the size: of five entries `4` is the
      // last, and `5` gives no value.
      value = Json(value[index.integer(0)]);
    } else {
      return std::nullopt;
    }
  }
  return value;
}

bool equals(const Json& value, const std::string& wanted) {
  // A string may match as it stands; everything else is compared as parsed JSON, so that `5`
  // equals the number 5 and `true` the boolean. Wanted text that is no JSON matches only a string.
  return (value.is_string() && value == wanted) || parseJson(wanted) == value;
}

// The meaning depends on the kind of value: part of a string, a key of an object, or a whole entry
// of a list. `ho` is held by the text "hole" but not by the list ["hole"]. A number or boolean
// holds nothing, so `lacks` is met there.
bool holds(const Json& value, const std::string& wanted) {
  if (value.is_string()) return value.get<std::string>().find(wanted) != std::string::npos;
  if (value.is_object()) return value.contains(wanted);
  return value.is_array() &&
         std::any_of(value.begin(), value.end(), [&](const Json& entry) { return equals(entry, wanted); });
}

// What is found instead, or nothing when the condition is met. A condition is a path and then a value,
// "< N", "> N", "contains VALUE", "lacks VALUE" or "absent".
std::optional<std::string> missOf(const Line& condition) {
  // The state is gathered anew at each call, which is what lets waitForState notice a change.
  const auto value = valueAt(describeGame(), condition.word(0));
  const std::string& test = condition.word(1);
  // A missing value meets `absent` alone. Even `lacks` fails on it, so a mistyped path does not
  // pass unnoticed.
  if (!value) return test == "absent" ? std::nullopt : std::optional<std::string>("it is absent");
  // Stays false for `absent`, since the value has been found by now.
  bool isMet = false;
  if (test == "<" || test == ">") {
    isMet = value->is_number() && (test == "<" ? *value < condition.number(2) : *value > condition.number(2));
  } else if (test == "contains" || test == "lacks") {
    // One line serves both tests: if the value is held, `contains` compares true with true and is
    // met, while `lacks` compares true with false and is not.
    isMet = holds(*value, condition.from(2).text()) == (test == "contains");
  } else if (test != "absent") {
    // Without an operator the wanted value begins at the second word and takes the rest of the
    // line, spaces included.
    isMet = equals(*value, condition.from(1).text());
  }
  return isMet ? std::nullopt : std::optional("it is " + value->dump());
}

void expectState(Script& script, const Line& line) {
  script.session();
  if (const auto miss = missOf(line)) throw std::runtime_error(*miss);
}

void waitForState(Script& script, const Line& line) {
  constexpr double UsualSeconds = 30;
  constexpr int FramesBetweenLooks = 3;
  const std::string& test = line.word(1);
  // The words that the condition itself needs. Only a number beyond them is a time limit: in
  // `player.coins > 5` the 5 is compared, in `player.coins > 5 10` the 10 is the limit in seconds.
  const std::size_t words = test == "<" || test == ">" || test == "contains" || test == "lacks" ? 3 : 2;
  const bool hasLimit = line.size() > words && line.isNumber(line.size() - 1);
  // The limit is cut off at the last space; otherwise missOf would take it for part of the wanted
  // value.
  const Line condition(hasLimit ? line.text().substr(0, line.text().rfind(' ')) : line.text());
  const double seconds = hasLimit ? line.number(line.size() - 1) : UsualSeconds;
  Session& session = script.session();
  // The condition is looked at before any frame passes, so one that is already met costs no time.
  for (int frames = 0; const auto miss = missOf(condition); frames += FramesBetweenLooks) {
    // The limit counts frames of the game and not the clock on the wall: 30 seconds are 30000 /
    // FrameMs frames. The message is the miss of the latest look.
    if (frames >= seconds * 1000 / StepHost::FrameMs) throw std::runtime_error(*miss);
    session.passFrames(FramesBetweenLooks);
  }
}

// A line for each, or nothing.
std::string blemishes(Session& session) {
  // A set joins both sources, so the same fault is told once and the lines come out sorted.
  std::set<std::string> faults = session.takeDrawingFaults();
  for (const std::string& fault : findTextFaults(Sight())) faults.insert(fault);
  std::string all;
  // Every line starts with its own break, so that viewScreen can put the name and a colon in
  // front.
  for (const std::string& fault : faults) all += "\n  " + fault;
  return all;
}

void expectClean(Script& script, const Line&) {
  const std::string faults = blemishes(script.session());
  if (!faults.empty()) throw std::runtime_error(faults);
}

void expectCalm(Script& script, const Line&) {
  const std::string& exception = script.session().caughtException();
  if (!exception.empty()) throw std::runtime_error(exception);
}

// Empty until `views` names a folder; until then viewScreen checks the screen but writes no
// picture.
std::string viewsFolder;

void setViewsFolder(Script&, const Line& line) {
  viewsFolder = line.text();
}

void viewScreen(Script& script, const Line& line) {
  constexpr int FramesToSharpen = 5;
  Session& session = script.session();
  // These frames pass before both the picture and the check, so that the two show the same settled
  // screen.
  session.passDrawnFrames(FramesToSharpen);
  if (!viewsFolder.empty()) writePng(*session.picture(), viewsFolder + "/" + line.word(0) + ".png");
  const std::string faults = blemishes(session);
  // Noted for the end and not thrown, so that one blemish does not keep the tour from its later
  // screens.
  if (!faults.empty()) script.failAtEnd(line.word(0) + ":" + faults);
}

void expectText(Script& script, const Line& line) {
  script.session();
  if (!Sight().canRead(L[line.text()])) throw std::runtime_error("no such text is in sight");
}

void printState(Script& script, const Line& line) {
  script.session();
  // A path that leads nowhere prints `null` and does not fail; without a path the whole state is
  // printed.
  script.answers()
      << (line.size() ? valueAt(describeGame(), line.word(0)).value_or(Json()) : describeGame()).dump()
      << std::endl;
}

void printTree(Script& script, const Line&) {
  script.session();
  script.answers() << Sight().tree().dump() << std::endl;
}

void takeShot(Script& script, const Line& line) {
  writePng(*script.session().picture(), line.word(0));
}

const bool hasLooking = Feature::add(
    {.commands = {
         {"state", "[PATH]", "one line of JSON", &printState},
         {"tree", "", "scene and overlay with names and texts, as one line of JSON", &printTree},
         {"expect", "PATH VALUE", "also: < N, > N, contains V, lacks V, absent; PATH.length", &expectState},
         {"expect clean", "", "no text is cut off, tiny or a bare key; no art was missed", &expectClean},
         {"expect calm", "", "no exception was caught and logged", &expectCalm},
         {"expect text", "KEY", "that text is in sight; also a text as it stands", &expectText},
         {"wait", "PATH VALUE [SECONDS]", "until `expect` would pass; 30 s at most", &waitForState},
         {"view", "NAME", "a stop of the tour: like `expect clean`, but the script fails only at its end",
          &viewScreen},
         {"views", "FOLDER", "every `view` leaves its picture there", &setViewsFolder},
         {"shot", "FILE.png", "a picture of the screen", &takeShot},
     }});

}  // namespace
