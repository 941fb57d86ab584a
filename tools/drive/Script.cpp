#include "drive/Script.h"

#include <istream>
#include <ostream>
#include <sstream>
#include <stdexcept>

#include "drive/GameState.h"
#include "drive/SceneTree.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "platform/core/Random.h"
#include "platform/data/Files.h"
#include "platform/data/ValueCodec.h"
#include "platform/display/PictureFile.h"
#include "renderer/elements/VortStage.h"

namespace {

std::vector<std::string> splitWords(const std::string& line) {
  std::istringstream input(line.substr(0, line.find('#')));
  std::vector<std::string> words;
  for (std::string word; input >> word;) words.push_back(word);
  return words;
}

// "board.cards.0.card"
const Json& valueAt(const Json& state, const std::string& path) {
  const Json* value = &state;
  std::istringstream keys(path);
  for (std::string key; std::getline(keys, key, '.');) {
    if (value->is_array()) {
      value = &value->at(std::stoul(key));
    } else {
      value = &value->at(key);
    }
  }
  return *value;
}

}  // namespace

const char* Script::help() {
  return "size 1366 768            pixels; before the game starts\n"
         "random 0.9 [0.1 ...]     the random source answers these in turn; 'random' alone: seeded\n"
         "play                     start as a player does\n"
         "hole 30 [layout.json...] start a hole, with these tableaus in place of its own\n"
         "settings {\"holes\": [{\"id\": 30, \"bonus_cards\": []}], \"FireModeTime\": 7.5}\n"
         "                         what the server would send\n"
         "seconds 2.5 | frames 150 let game time pass\n"
         "tap card 5C              or: tap 512 384, tap NAME of a piece\n"
         "drag 500 300 500 100 0.2 from, to, seconds\n"
         "key back\n"
         "state | tree             one line of JSON: the game, or the elements of the scene\n"
         "expect board.score 300   a path into the state; the first miss ends the run\n"
         "shot hole.png\n";
}

bool Script::run(std::istream& commands, std::ostream& answers) {
  int number = 0;
  for (std::string line; std::getline(commands, line);) {
    ++number;
    const Words words = splitWords(line);
    if (words.empty()) continue;
    try {
      execute(words, answers);
    } catch (const std::exception& exception) {
      _error = "line " + std::to_string(number) + ": " + line + ": " + exception.what();
      return false;
    }
  }
  return true;
}

void Script::execute(const Words& words, std::ostream& answers) {
  const std::string& command = words[0];
  const auto number = [&](std::size_t index) { return std::stod(words.at(index)); };
  if (command == "size") {
    if (_session) throw std::runtime_error("the game has started already");
    _options.width = static_cast<int>(number(1));
    _options.height = static_cast<int>(number(2));
  } else if (command == "random") {
    setRandom(words);
  } else if (command == "play") {
    session().startNormally();
  } else if (command == "hole") {
    session().startHole(static_cast<int>(number(1)), Words(words.begin() + 2, words.end()));
  } else if (command == "settings") {
    readSettings(words);
  } else if (command == "seconds") {
    session().passSeconds(number(1));
  } else if (command == "frames") {
    session().passFrames(static_cast<int>(number(1)));
  } else if (command == "tap") {
    tap(words);
  } else if (command == "drag") {
    session().drag({number(1), number(2)}, {number(3), number(4)}, number(5));
  } else if (command == "key") {
    session().pressKey(words.at(1));
  } else if (command == "state") {
    session();
    answers << describeGame().dump() << std::endl;
  } else if (command == "tree") {
    session();
    answers << describeScene(*KestrinTarvo::GameStage).dump() << std::endl;
  } else if (command == "expect") {
    expect(words);
  } else if (command == "shot") {
    writePng(*session().host().picture(), words.at(1));
  } else {
    throw std::runtime_error("unknown command");
  }
}

void Script::setRandom(const Words& words) {
  std::vector<double> values;
  for (std::size_t i = 1; i < words.size(); ++i) values.push_back(std::stod(words[i]));
  std::shared_ptr<Random> random = std::make_shared<SeededRandom>(1);
  if (!values.empty()) random = std::make_shared<ScriptedRandom>(values);
  _options.random = random;
  if (_session) Platform::the().random = random;
}

void Script::readSettings(const Words& words) {
  session();
  std::string text;
  for (std::size_t i = 1; i < words.size(); ++i) text += words[i] + " ";
  const auto settings = parseJson(text);
  if (!settings || !settings->is_object()) throw std::runtime_error("not a JSON object");
  GameSettings::readFromJSON(valueFromJson(*settings).map());
}

void Script::tap(const Words& words) {
  if (words.size() == 3 && words[1] != "card")
    return session().tap({std::stod(words[1]), std::stod(words[2])});
  const bool isCard = words.size() == 3;
  const auto place = isCard ? session().findCard(words[2]) : session().find(words.at(1));
  if (!place) throw std::runtime_error("it isn't there");
  session().tap(*place);
}

void Script::expect(const Words& words) {
  session();
  const Json state = describeGame();
  const Json& value = valueAt(state, words.at(1));
  std::string wanted = words.at(2);
  for (std::size_t i = 3; i < words.size(); ++i) wanted += " " + words[i];
  const std::string found = value.is_string() ? value.get<std::string>() : value.dump();
  if (found != wanted) throw std::runtime_error("it is " + found);
}

Session& Script::session() {
  if (!_session) _session = std::make_unique<Session>(_options);
  return *_session;
}
