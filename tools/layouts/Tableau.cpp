#include "Tableau.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <sstream>

#include "Strokes.h"

namespace {

constexpr double CardWidth = 92, CardHeight = 128;
// Cards that overlap by less only touch.
constexpr double TouchingUnits = 5;

// The same place seen from a card: its own centre is 0, 0 and its sides are upright.
Point seenFrom(const TableauCard& card, Point at) {
  const double angle = card.rotation * std::numbers::pi / 180;
  const double x = at.x - card.x, y = at.y - card.y;
  return {x * std::cos(angle) + y * std::sin(angle), -x * std::sin(angle) + y * std::cos(angle)};
}

Point placeOn(const TableauCard& card, Point local) {
  const double angle = card.rotation * std::numbers::pi / 180;
  return {card.x + local.x * std::cos(angle) - local.y * std::sin(angle),
          card.y + local.x * std::sin(angle) + local.y * std::cos(angle)};
}

// Whether a side of a separates the two.
bool isApart(const TableauCard& a, const TableauCard& b) {
  Point low = {1e9, 1e9}, high = {-1e9, -1e9};
  for (const double x : {-CardWidth / 2, CardWidth / 2}) {
    for (const double y : {-CardHeight / 2, CardHeight / 2}) {
      const Point corner = seenFrom(a, placeOn(b, {x, y}));
      low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
      high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
  }
  const double sideX = CardWidth / 2 - TouchingUnits, sideY = CardHeight / 2 - TouchingUnits;
  return low.x >= sideX || high.x <= -sideX || low.y >= sideY || high.y <= -sideY;
}

bool hides(const TableauCard& card, Point at) {
  const Point seen = seenFrom(card, at);
  return std::abs(seen.x) < CardWidth / 2 && std::abs(seen.y) < CardHeight / 2;
}

// The part of a card that can be seen, within the given corners of it.
double seenPart(const std::vector<TableauCard>& cards, const TableauCard& card, Point from, Point to) {
  constexpr int Steps = 6;
  int seen = 0;
  for (int i = 0; i < Steps; ++i) {
    for (int j = 0; j < Steps; ++j) {
      const Point at = placeOn(
          card, {std::lerp(from.x, to.x, (i + 0.5) / Steps), std::lerp(from.y, to.y, (j + 0.5) / Steps)});
      seen += std::none_of(card.covers.begin(), card.covers.end(),
                           [&](int above) { return hides(cards[above], at); });
    }
  }
  return static_cast<double>(seen) / (Steps * Steps);
}

// A covered card can be read when its rank shows, which fills the upper left.
bool showsRank(const std::vector<TableauCard>& cards, const TableauCard& card) {
  constexpr Point From = {-44, -60}, To = {-4, -14};
  constexpr double Enough = 0.8;
  return seenPart(cards, card, From, To) >= Enough;
}

// Early tableaus and lessons show some of what lies below.
int openDepthOf(const Figure& figure) {
  constexpr int LastEarlyId = 38, FirstLessonId = 900;
  return figure.id <= LastEarlyId || figure.id >= FirstLessonId ? 1 : 0;
}

std::string number(double value) {
  std::ostringstream text;
  text << std::lround(value);
  return text.str();
}

std::string entry(const std::string& key, const std::string& value) {
  return "\"" + key + "\": \"" + value + "\"";
}

std::string toEntry(const TableauCard& card, int id) {
  const FigureCard& source = card.source;
  std::string text = "  {" + entry("id", std::to_string(id)) + ", " + entry("x", number(card.x)) + ", " +
                     entry("y", number(card.y));
  if (std::lround(card.rotation) != 0) text += ", " + entry("rotation", number(card.rotation));
  text += ", " + entry("faceUp", card.isFaceUp ? "1" : "0") + ", " + entry("type", source.type);
  if (source.value > 0) text += ", " + entry("value", std::to_string(source.value));
  if (source.suit) text += ", " + entry("suit", {source.suit});
  if (source.lock) text += ", " + entry(source.lock == 'W' ? "waterLocked" : "sandLocked", "1");
  text += ", \"covers\": [";
  for (const int above : card.covers)
    text += (above == card.covers.front() ? "\"" : ", \"") + std::to_string(above) + "\"";
  return text + (card.covers.empty() ? "\"-1\"]}" : "]}");
}

}  // namespace

bool overlap(const TableauCard& a, const TableauCard& b) {
  return !isApart(a, b) && !isApart(b, a);
}

double seenPart(const std::vector<TableauCard>& cards, const TableauCard& card) {
  constexpr Point Corner = {CardWidth / 2, CardHeight / 2};
  return seenPart(cards, card, {-Corner.x, -Corner.y}, Corner);
}

std::vector<TableauCard> layOut(const Figure& figure) {
  std::vector<TableauCard> cards;
  for (const FigureCard& source : figure.cards) {
    // Whole units, as documents have them.
    cards.push_back({.x = std::round(grid::Left + source.x * grid::StepX),
                     .y = std::round(grid::Top + source.y * grid::StepY),
                     .rotation = std::round(source.rotation),
                     .source = source});
  }
  const int count = static_cast<int>(cards.size());
  for (int below = 0; below < count; ++below)
    for (int above = below + 1; above < count; ++above)
      if (overlap(cards[below], cards[above])) cards[below].covers.push_back(above);

  std::vector<int> depth(cards.size(), 0);  // cards above one another over this one
  for (int i = count - 1; i >= 0; --i)
    for (const int above : cards[i].covers) depth[i] = std::max(depth[i], depth[above] + 1);
  const int openDepth = openDepthOf(figure);
  for (int i = 0; i < count; ++i) {
    cards[i].isFaceUp = depth[i] <= openDepth && showsRank(cards, cards[i]);
  }
  return cards;
}

std::string toDocument(const Figure& figure) {
  std::string text = "{\"hole\": {\"cards\": [\n";
  const auto cards = layOut(figure);
  for (std::size_t i = 0; i < cards.size(); ++i)
    text += toEntry(cards[i], static_cast<int>(i)) + (i + 1 < cards.size() ? ",\n" : "\n");
  text += "]";
  for (std::size_t i = 0; i < figure.drawPileTop.size(); ++i) {
    const std::string& card = figure.drawPileTop[i];
    const bool hasSuit = !std::isdigit(static_cast<unsigned char>(card.back()));
    const std::string value = card.substr(0, card.size() - hasSuit);
    text +=
        (i ? ",\n  {" : ", \"DrawPileTop\": [\n  {") + entry("value", (value.size() < 2 ? "0" : "") + value);
    if (hasSuit) text += ", " + entry("suit", {card.back()});
    text += ", " + entry("index", std::to_string(i)) + "}";
  }
  return text + (figure.drawPileTop.empty() ? "}}\n" : "\n]}}\n");
}
