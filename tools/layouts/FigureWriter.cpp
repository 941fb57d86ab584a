#include "FigureWriter.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <functional>
#include <iterator>
#include <numbers>

#include "Hazards.h"
#include "Layers.h"
#include "Transforms.h"

namespace {

constexpr double LayerHeight = 1000;  // more than the cards of one statement
constexpr double RowHeight = 10;
constexpr double LetterStep = 4;  // from the end of a letter to the next one
// A card under another one of a pile shows this much of its edge, in steps of the grid.
constexpr Point PileStep = {-0.07, -0.17};

// How high the i-th of a stroke's cards lies among them. Unless told otherwise, long strokes are laid in
// short runs, closed ones by turns below and above, so that enough cards are free.
double heightIn(const Statement& style, int i, int count, bool isClosed) {
  constexpr int LongestRun = 3;
  if (style.has("over")) return i;
  if (style.has("under")) return -i;
  if (style.has("by")) return i % style.option("by", 1);
  if (style.has("weave") || isClosed) return i % 2;
  const int runs = (count + LongestRun - 1) / LongestRun;
  return i % ((count + runs - 1) / runs);
}

double rotationIn(const Statement& style, double direction) {
  constexpr double SwayDegrees = 20;
  if (style.has("lean")) return transforms::upright(direction);
  if (style.has("sway")) return SwayDegrees * std::sin(2 * direction * std::numbers::pi / 180);
  return style.has("turn") ? std::stod(style.options.at("turn")) : 0;
}

struct Shape {
  std::vector<Point> line;
  bool isClosed = false;
};

// The first number of each is how many cards it gets.
Shape shapeOf(const Statement& s) {
  if (s.verb == "line") return {s.points};
  if (s.verb == "curve") return {strokes::curve(s.points, false)};
  if (s.verb == "loop") return {strokes::curve(s.points, true), true};
  if (s.verb == "spiral")
    return {strokes::spiral(s.point(0), s.point(1), s.point(2), s.number(1, 0), s.number(2, 360))};
  if (s.verb == "ring") {
    const bool isClosed = s.numbers.size() < 3;
    const double from = s.number(1, 0), to = isClosed ? from + 360 : s.number(2, 0);
    return {strokes::spiral(s.point(0), s.point(1), s.point(1), from, to), isClosed};
  }
  const Point radii = s.point(1);
  if (s.verb == "star")
    return {strokes::star(s.point(0), radii.x, radii.y, s.whole(1, 5), s.number(2, 0)), true};
  if (s.verb == "flower")
    return {strokes::flower(s.point(0), radii.x, radii.y, s.whole(1, 5), s.number(2, 0)), true};
  throw std::runtime_error("unknown word " + s.verb);
}

// What letters stand for, beside 'o' for a plain card and digits for piles.
struct CardLetter {
  char letter;
  const char* type;
  char lock = 0;
};
constexpr CardLetter CardLetters[] = {
    {'W', "W"},                                        // water
    {'R', "R"},                                        // rough
    {'G', "GG"},                                       // crabgrass
    {'D', "D"},                                        // sand wedge
    {'w', "N", 'W'},                                   // locked by water
    {'s', "N", 'D'},                                   // locked by the wedge
    {'K', "P01"},    {'M', "P02"},      {'X', "P03"},  // skyball, worm burner, explosive
    {'Q', "P04"},    {'L', "P05"},      {'F', "P09"},  // chance, lucky bounce, fire
    {'V', "P15"},    {'P', "P_RANDOM"},                // bird drop
};

void readCardLetter(char letter, FigureCard& card, int& pile) {
  if (letter == 'o') return;
  if (letter >= '2' && letter <= '9') {
    pile = letter - '0';
    return;
  }
  const auto known = std::find_if(std::begin(CardLetters), std::end(CardLetters),
                                  [&](const CardLetter& entry) { return entry.letter == letter; });
  if (known == std::end(CardLetters)) throw std::runtime_error(std::string("unknown card ") + letter);
  card.type = known->type;
  card.lock = known->lock;
}

// The first and the last column that holds a card.
std::pair<double, double> columnsOf(const std::vector<std::string>& rows) {
  std::size_t first = std::string::npos, last = 0;
  for (const std::string& row : rows) {
    if (row.find_first_not_of(' ') == std::string::npos) continue;
    first = std::min(first, row.find_first_not_of(' '));
    last = std::max(last, row.find_last_not_of(' '));
  }
  return {static_cast<double>(first), static_cast<double>(last)};
}

}  // namespace

void FigureWriter::add(const Statement& statement) {
  endPicture();
  _layer += LayerHeight;
  if (transform(statement)) return;
  const std::string& verb = statement.verb;
  if (verb == "rows") {
    _pictureStyle = statement;
  } else if (verb == "cards") {
    addCards(statement);
  } else if (verb == "word") {
    addWord(statement.words.at(0));
  } else if (verb == "values") {
    _values = statement.words;
  } else if (verb == "draw") {
    _figure.drawPileTop = statement.words;
  } else if (verb == "loose") {
    _isLoose = true;
  } else if (verb == "fill") {
    _fullCount = statement.whole(0, 0);
  } else if (isHazard(verb)) {
    _hazards.push_back(statement);
  } else {
    addStroke(statement);
  }
}

bool FigureWriter::transform(const Statement& s) {
  auto& cards = _figure.cards;
  if (s.verb == "mirror") {
    transforms::mirror(cards, grid::Middle.x);
  } else if (s.verb == "spin") {
    transforms::spin(cards, s.whole(0, 2), s.points.empty() ? grid::Middle : s.points[0]);
  } else if (s.verb == "copy") {
    transforms::copy(cards, s.points);
  } else if (s.verb == "size") {
    transforms::size(cards, s.number(0, 1), s.number(1, s.number(0, 1)));
  } else {
    return false;
  }
  return true;
}

void FigureWriter::addCards(const Statement& statement) {
  double height = 0;
  for (const Point at : statement.points)
    addCard({at.x, at.y, rotationIn(statement, 0), height++}, statement);
}

void FigureWriter::addStroke(const Statement& statement) {
  const Shape shape = shapeOf(statement);
  const int count = statement.whole(0, 0);
  const auto points = strokes::spread(shape.line, count, shape.isClosed);
  for (int i = 0; i < count; ++i) {
    const StrokePoint& point = points[i];
    const double height = heightIn(statement, i, count, shape.isClosed);
    addCard({point.at.x, point.at.y, rotationIn(statement, point.direction), height}, statement);
  }
}

// Letters side by side.
void FigureWriter::addWord(const std::string& text) {
  double left = 0;
  for (const char letter : text) {
    const auto known = _letters.find(letter);
    if (known == _letters.end()) throw std::runtime_error(std::string("no letter ") + letter);
    const auto [first, last] = std::minmax_element(known->second.begin(), known->second.end(),
                                                   [](const auto& a, const auto& b) { return a.x < b.x; });
    const double shift = left - first->x;
    left += last->x - first->x + LetterStep;
    for (FigureCard card : known->second) {
      card.x += shift;
      card.height += _layer;
      _figure.cards.push_back(card);
    }
  }
}

void FigureWriter::addCard(FigureCard card, const Statement& style) {
  card.height += style.has("back") ? -_layer : _layer;
  int pile = style.option("pile", 1);
  if (style.has("as")) readCardLetter(style.options.at("as").at(0), card, pile);
  for (int below = pile - 1; below > 0; --below) {
    _figure.cards.push_back({card.x + PileStep.x * below, card.y + PileStep.y * below, card.rotation,
                             card.height - 0.01 * below});
  }
  _figure.cards.push_back(card);
}

// A picture is centred where its style has it, or on the board.
void FigureWriter::endPicture() {
  if (_picture.empty()) return;
  constexpr double UsualRowStep = 1.4;
  const auto rows = std::move(_picture);
  _picture.clear();
  _layer += LayerHeight;
  const double lastRow = static_cast<double>(rows.size()) - 1;
  const double rowStep = _pictureStyle.number(0, std::min(UsualRowStep, grid::Rows / std::max(lastRow, 1.0)));
  const double columnStep = _pictureStyle.number(1, 1);
  const Point centre = _pictureStyle.points.empty() ? grid::Middle : _pictureStyle.points[0];
  const auto [first, last] = columnsOf(rows);
  for (std::size_t row = 0; row < rows.size(); ++row) {
    for (std::size_t column = 0; column < rows[row].size(); ++column) {
      if (rows[row][column] == ' ') continue;
      FigureCard card;
      card.x = centre.x + (static_cast<double>(column) - (first + last) / 2) * columnStep;
      card.y = centre.y + (static_cast<double>(row) - lastRow / 2) * rowStep;
      card.height = static_cast<double>(row) * RowHeight;
      Statement style;
      style.options["as"] = rows[row][column];
      addCard(card, style);
    }
  }
  _pictureStyle = {};
}

// To the middle of the board, and drawn together when it is too large.
void FigureWriter::fitBoard() {
  auto& cards = _figure.cards;
  if (cards.empty()) throw std::runtime_error("a figure without cards");
  const auto fit = [&](double FigureCard::*place, double room) {
    const auto [low, high] = std::minmax_element(
        cards.begin(), cards.end(), [&](const auto& a, const auto& b) { return a.*place < b.*place; });
    const double from = (*low).*place, to = (*high).*place;
    const double size = std::min(1.0, room / std::max(to - from, 0.001));
    for (FigureCard& card : cards) card.*place = room / 2 + (card.*place - (from + to) / 2) * size;
  };
  fit(&FigureCard::x, grid::Columns);
  fit(&FigureCard::y, grid::Rows);
}

// "7", "7H" or "H" for each card in the order in which they lie, the lowest first. "-" fixes nothing.
void FigureWriter::giveValues() {
  const auto isDigit = [](char c) { return std::isdigit(static_cast<unsigned char>(c)) != 0; };
  for (std::size_t i = 0; i < _values.size() && i < _figure.cards.size(); ++i) {
    const std::string& text = _values[i];
    if (text == "-") continue;
    if (isDigit(text.front())) _figure.cards[i].value = std::stoi(text);
    if (!isDigit(text.back())) _figure.cards[i].suit = text.back();
  }
}

Figure FigureWriter::finish() {
  endPicture();
  fitBoard();
  sortByHeight(_figure);
  if (_isLoose) loosen(_figure);
  if (_fullCount > 0) {
    thicken(_figure, _fullCount, PileStep);
    fitBoard();
  }
  giveValues();
  for (const Statement& hazard : _hazards)
    addHazards(_figure, hazard.verb, hazard.whole(0, 1), hazard.whole(1, 0));
  return std::move(_figure);
}
