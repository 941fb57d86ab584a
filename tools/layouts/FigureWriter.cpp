/*
 * Turns statements and picture rows into the cards of a figure. Most statements lay cards through
 * addCard, some transform those already laid, and values and hazards wait until finish. The height
 * of a card carries the order: _layer rises by LayerHeight with each statement, and finish sorts
 * by height before it gives out values and then hazards. Picture rows gather until the next
 * statement or finish, when endPicture lays them.
 */
#include "FigureWriter.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <iterator>

#include "Hazards.h"
#include "Transforms.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/HazardKind.h"

namespace {

constexpr double LayerHeight = 1000;  // more than the cards of one statement
constexpr double PileStep = 0.45;  // what shows of a card under another one of a pile, in steps of the grid

// How high the i-th of a row of cards lies among them.
double heightIn(const Statement& style, int i, int count) {
  // With peak, five cards get -4, -2, 0, -2, -4, so the middle one lies on top; without it 0 to 4,
  // the last on top.
  return style.has("peak") ? -std::abs(2 * i - (count - 1)) : i;
}

double turnIn(const Statement& style) {
  return style.option("turn", 0);
}

// What letters stand for, beside 'o' for a plain card and digits for piles.
struct CardLetter {
  char letter;
  std::string_view type;
  char lock = 0;
};
constexpr CardLetter hazardLetter(char letter, HazardKind kind) {
  return {letter, traitsOf(kind).layoutType};
}
constexpr CardLetter critterLetter(char letter, CritterKind kind) {
  return {letter, findCritter(valueOf(kind))->layoutType};
}
constexpr CardLetter CardLetters[] = {
    hazardLetter('W', HazardKind::WATER),
    hazardLetter('R', HazardKind::ROUGH),
    hazardLetter('G', HazardKind::CRABGRASS),
    hazardLetter('D', HazardKind::SANDWEDGE),
    {'w', "N", 'W'},  // locked by water
    {'s', "N", 'D'},  // locked by the wedge
    critterLetter('K', CritterKind::BONUS_SKYBALL),
    critterLetter('M', CritterKind::BONUS_WORM),
    critterLetter('X', CritterKind::BONUS_EXPLOSIVE),
    critterLetter('Q', CritterKind::BONUS_CHANCE),
    critterLetter('L', CritterKind::BONUS_LUCKYBOUNCE),
    critterLetter('F', CritterKind::BONUS_FIRE),
    critterLetter('V', CritterKind::BONUS_BIRDDROP),
    {'P', "P_RANDOM"},  // one of the first three
};
constexpr bool hasLetter(std::string_view type) {
  return std::ranges::find(CardLetters, type, &CardLetter::type) != std::end(CardLetters);
}
// Checked at compile time: a new hazard, or a critter with a layout type, needs an entry in
// CardLetters before this builds. Critters without a layout type are exempt.
static_assert(std::ranges::all_of(AllHazards, hasLetter, &HazardTraits::layoutType) &&
                  std::ranges::all_of(AllCritters,
                                      [](const CritterTraits& critter) {
                                        return critter.layoutType.empty() || hasLetter(critter.layoutType);
                                      }),
              "no figure can hold a kind of card without a letter");

// 'o' and digits leave type and lock as they are, so a card from a motif keeps its own. A digit
// sets only the pile; '1' is not accepted.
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

// The column midway between the first and the last that hold a card.
double middleOf(const std::vector<FigureWriter::Row>& rows) {
  std::size_t first = std::string::npos, last = 0;
  for (const auto& [letters, isFront] : rows) {
    if (letters.find_first_not_of(' ') == std::string::npos) continue;
    first = std::min(first, letters.find_first_not_of(' '));
    last = std::max(last, letters.find_last_not_of(' '));
  }
  return static_cast<double>(first + last) / 2;
}

// Rows from this one to the nearest that lies in front. Where none is marked, the last does.
int depthOf(const std::vector<FigureWriter::Row>& rows, int row) {
  const int count = static_cast<int>(rows.size());
  int depth = count;
  for (int other = 0; other < count; ++other)
    if (rows[other].isFront) depth = std::min(depth, std::abs(other - row));
  return depth < count ? depth : count - 1 - row;
}

}  // namespace

void FigureWriter::add(const Statement& statement) {
  // The waiting picture goes first, with its own style, so that it lies below this statement's
  // cards and a transform takes it in.
  endPicture();
  _layer += LayerHeight;
  // Transforms work on what has been laid so far; cards of later statements are not affected.
  if (transform(statement)) return;
  const std::string& verb = statement.verb;
  if (verb == "rows") {
    // Only remembered here: the rows that belong to it come after it.
    _pictureStyle = statement;
  } else if (verb == "cards") {
    addCards(statement);
  } else if (verb == "line") {
    addLine(statement);
  } else if (verb == "fan") {
    addFan(statement);
  } else if (verb == "put") {
    addMotif(statement);
  } else if (verb == "values") {
    // A second `values`, `draw` or `open` replaces the first, while hazards add up.
    _values = statement.words;
  } else if (verb == "draw") {
    _figure.drawPileTop = statement.words;
  } else if (verb == "open") {
    _figure.openDepth = statement.whole(0, 0);
  } else if (isHazard(verb)) {
    _hazards.push_back(statement);
  } else {
    throw std::runtime_error("unknown word " + verb);
  }
}

bool FigureWriter::transform(const Statement& s) {
  auto& cards = _figure.cards;
  if (s.verb == "mirror") {
    transforms::mirror(cards);
  } else if (s.verb == "copy") {
    transforms::copy(cards, s.points);
  } else if (s.verb == "bend") {
    transforms::bend(cards, s.number(0, 1));
  } else if (s.verb == "wave") {
    transforms::wave(cards, s.number(0, 1), s.number(1, 1));
  } else {
    return false;
  }
  return true;
}

void FigureWriter::addCards(const Statement& statement) {
  double height = 0;
  for (const table::Spot at : statement.points) addCard({at.x, at.y, turnIn(statement), height++}, statement);
}

void FigureWriter::addLine(const Statement& statement) {
  const int count = statement.whole(0, 0);
  const table::Spot from = statement.point(0), to = statement.point(1);
  for (int i = 0; i < count; ++i) {
    // The max avoids a division by zero for a single card, which then lies at the start. Five
    // cards lie at 0, 0.25, 0.5, 0.75 and 1 of the way.
    const double way = static_cast<double>(i) / std::max(count - 1, 1);
    addCard({std::lerp(from.x, to.x, way), std::lerp(from.y, to.y, way), turnIn(statement),
             heightIn(statement, i, count)},
            statement);
  }
}

// `fan N x,y radius degrees`: as held in a hand that is a radius below x,y.
void FigureWriter::addFan(const Statement& statement) {
  const int count = statement.whole(0, 0);
  // A negative radius puts the centre above the cards. The step then changes sign too, so that the
  // cards still run the same way across.
  const double radius = statement.number(1, 0), degrees = std::copysign(statement.number(2, 0), radius);
  const table::Spot middle = statement.point(0);
  for (int i = 0; i < count; ++i) {
    // Spread evenly about zero: four cards 10 degrees apart stand at -15, -5, 5 and 15.
    const double angle = (i - (count - 1) / 2.0) * degrees;
    const table::Spot arm = table::turned({0, -radius}, angle);
    // At angle 0 the radius and the arm cancel out, so the middle of the fan lies on the given
    // point.
    addCard({middle.x + arm.x, middle.y + radius + arm.y, angle, heightIn(statement, i, count)}, statement);
  }
}

void FigureWriter::addMotif(const Statement& statement) {
  const auto motif = _motifs.find(statement.words.empty() ? "" : statement.words[0]);
  if (motif == _motifs.end()) throw std::runtime_error("no such motif");
  const double side = statement.has("flip") ? -1 : 1, turn = turnIn(statement);
  double height = 0;
  for (const table::Spot at : statement.points) {
    // Works on a copy, as the motif may be put again. Its cards come sorted from finish, so
    // counting heights upward keeps which lies on which.
    for (FigureCard card : motif->second) {
      const table::Spot offset = table::turned({side * card.x, card.y}, turn);
      card.x = at.x + offset.x;
      card.y = at.y + offset.y;
      // Mirroring reverses a card's own turn, but not that of the whole: 10 degrees flipped and
      // turned by 30 gives 20.
      card.rotation = side * card.rotation + turn;
      card.height = height++;
      addCard(card, statement);
    }
  }
}

void FigureWriter::addCard(FigureCard card, const Statement& style) {
  // With back the layer counts downwards, so the cards go below everything laid before, and later
  // ones with back go lower still.
  card.height += style.has("back") ? -_layer : _layer;
  int pile = style.option("pile", 1);
  // After the pile option, so a digit in `as` or in a picture overrides it.
  if (style.has("as")) readCardLetter(style.options.at("as").at(0), card, pile);
  // A pile of 3 puts plain cards 0.9 and 0.45 steps up along the card's own direction, with
  // heights 0.02 and 0.01 less. These small steps keep the pile together between cards a whole
  // height apart.
  for (int below = pile - 1; below > 0; --below) {
    const table::Spot offset = table::turned({0, -PileStep * below}, card.rotation);
    _figure.cards.push_back(
        {card.x + offset.x, card.y + offset.y, card.rotation, card.height - 0.01 * below});
  }
  _figure.cards.push_back(card);
}

// The middle of a picture's first row is where its style has it, or at 0,0.
void FigureWriter::endPicture() {
  if (_picture.empty()) return;
  const auto rows = std::move(_picture);
  _picture.clear();
  // Without this, a picture would share the layer of the statement before it and mix with its
  // cards.
  _layer += LayerHeight;
  const double rowStep = _pictureStyle.number(0, 1), columnStep = _pictureStyle.number(1, 1);
  const table::Spot top = _pictureStyle.points.empty() ? table::Spot() : _pictureStyle.points[0];
  const double middle = middleOf(rows);
  for (int row = 0; row < static_cast<int>(rows.size()); ++row) {
    const std::string& letters = rows[row].letters;
    for (int column = 0; column < static_cast<int>(letters.size()); ++column) {
      if (letters[column] == ' ') continue;
      Statement style = _pictureStyle;
      // Each letter becomes the card's `as` option, in place of one given with `rows`.
      style.options["as"] = letters[column];
      // Cards of a row share one height, so the stable sort leaves them in reading order, the
      // right one above the left.
      addCard({top.x + (column - middle) * columnStep, top.y + row * rowStep, 0, -1.0 * depthOf(rows, row)},
              style);
    }
  }
  // The next picture starts from the defaults unless another `rows` comes before it.
  _pictureStyle = {};
}

// "7", "7H" or "H" for each card in the order in which they lie, the lowest first. "-" fixes nothing.
void FigureWriter::giveValues() {
  const auto isDigit = [](char c) { return std::isdigit(static_cast<unsigned char>(c)) != 0; };
  // Stops at the shorter list: cards left over stay free, and values left over are ignored.
  for (std::size_t i = 0; i < _values.size() && i < _figure.cards.size(); ++i) {
    const std::string& text = _values[i];
    if (text == "-") continue;
    // stoi stops at the suit: "10H" gives 10 here and H below, while "H" skips this line.
    if (isDigit(text.front())) _figure.cards[i].value = std::stoi(text);
    if (!isDigit(text.back())) _figure.cards[i].suit = text.back();
  }
}

Figure FigureWriter::finish() {
  endPicture();
  if (_figure.cards.empty()) throw std::runtime_error("a figure without cards");
  // Stable, so equal heights keep the order in which they were laid. This must come before
  // giveValues, which counts cards from the lowest.
  std::ranges::stable_sort(_figure.cards, {}, &FigureCard::height);
  giveValues();
  for (const Statement& hazard : _hazards)
    addHazards(_figure, hazard.verb, hazard.whole(0, 1), hazard.whole(1, 0));
  // Moves the figure out, so a writer serves for one figure only.
  return std::move(_figure);
}
