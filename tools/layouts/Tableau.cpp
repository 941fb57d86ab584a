#include "Tableau.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <sstream>

namespace {

// What displays from 4:3 to 16:9 leave between them; check_layouts measures the real ones.
const sight::Room CommonRoom = {
    .screen = {10, 0, 1014, 768},
    .obstacles = {{"the challenge bar", {0, 0, 230, 106}},
                  {"the lamp", {724, 0, 1024, 120}},
                  {"the stars", {784, 0, 1024, 154}},
                  {"the piles", {0, 590, 1024, 768}}},
    .note = {0, 0, 272, 200},
};
constexpr double HighestCentre = 155;

// Compares every pair, so a card is also covered by one that shows plainly past those between.
// Numbers in `covers` are always higher than the card's own, in rising order.
void findCovers(sight::Cards& cards) {
  const int count = static_cast<int>(cards.size());
  for (int below = 0; below < count; ++below)
    for (int above = below + 1; above < count; ++above)
      if (sight::overlapPlainly(cards[below], cards[above])) cards[below].covers.push_back(above);
}

// In the middle of the board, and as much lower as the bars at the top ask for. Whole units, as documents
// have them.
sight::Cards place(const Figure& figure) {
  constexpr table::Spot Middle = {512, 338};
  constexpr int MostDrop = 70;
  // The figure must have at least one card.
  const auto [left, right] = std::ranges::minmax(figure.cards, {}, &FigureCard::x);
  const auto [top, bottom] = std::ranges::minmax(figure.cards, {}, &FigureCard::y);
  // Half a height of 100 units puts the top centre at 338 - 100 = 238. With 200 it would be 138,
  // so it stays at 155 and the figure reaches further down.
  const double topY = std::max(HighestCentre, std::round(Middle.y - (bottom.y - top.y) / 2 * GridStep));
  sight::Cards cards(figure.cards.size());
  for (std::size_t i = 0; i < cards.size(); ++i) {
    const FigureCard& source = figure.cards[i];
    cards[i].x = Middle.x + std::round((source.x - (left.x + right.x) / 2) * GridStep);
    cards[i].y = topY + std::round((source.y - top.y) * GridStep);
    cards[i].rotation = std::round(source.rotation);
    cards[i].isLocked = source.lock != 0;
  }
  // Once is enough: moving all cards down together changes no overlap.
  findCovers(cards);
  sight::Cards lower = cards;
  // Takes the smallest drop, from 0 to 70 units, at which the room has no complaint. If none fits,
  // the cards stay undropped and faultsOf reports what is in the way.
  for (int drop = 0; drop <= MostDrop; ++drop) {
    if (sight::faultsIn(CommonRoom, lower).empty()) return lower;
    for (sight::Card& card : lower) ++card.y;
  }
  return cards;
}

// Ranks are on the left, so one of a mirrored pair may show its own and the other not. Both or neither turn.
bool canBeRead(const sight::Cards& cards, int card) {
  constexpr double Width = 1024;
  for (int other = 0; other < static_cast<int>(cards.size()); ++other) {
    // Comparing exactly works because place has rounded to whole units: the twin of a card at x
    // 572 is at 452, since 1024 - 572 = 452.
    const bool isTwin = cards[other].x == Width - cards[card].x && cards[other].y == cards[card].y;
    if ((other == card || isTwin) && !sight::showsRankAndSuit(cards, other)) return false;
  }
  return true;
}

void turnFaces(const Figure& figure, sight::Cards& cards) {
  std::vector<int> depth(cards.size(), 0);  // cards above one another over this one
  // From the top down, as each card needs the finished depth and face of those above it. The depth
  // is that of the longest pile: under one card that itself lies under another, it is 2.
  for (int i = static_cast<int>(cards.size()) - 1; i >= 0; --i) {
    bool isUnderFaces = true;
    for (const int above : cards[i].covers) {
      depth[i] = std::max(depth[i], depth[above] + 1);
      isUnderFaces = isUnderFaces && cards[above].isFaceUp && !figure.cards[above].lock;
    }
    // Cards with nothing over them are face up, locked ones too. Deeper ones need every cover face
    // up and unlocked, and a rank that shows.
    cards[i].isFaceUp =
        depth[i] == 0 || (depth[i] <= figure.openDepth && isUnderFaces && canBeRead(cards, i));
  }
}

std::string number(double value) {
  std::ostringstream text;
  text << std::lround(value);
  return text.str();
}

// Text goes in as it is, so it must hold no quotes or backslashes.
std::string entry(const std::string& key, const std::string& value) {
  return "\"" + key + "\": \"" + value + "\"";
}

std::string toEntry(const sight::Card& card, const FigureCard& source, int id) {
  std::string text = "  {" + entry("id", std::to_string(id)) + ", " + entry("x", number(card.x)) + ", " +
                     entry("y", number(card.y));
  if (std::lround(card.rotation) != 0) text += ", " + entry("rotation", number(card.rotation));
  text += ", " + entry("faceUp", card.isFaceUp ? "1" : "0") + ", " + entry("type", source.type);
  if (source.value > 0) text += ", " + entry("value", std::to_string(source.value));
  // The braces make a string of this one character.
  if (source.suit) text += ", " + entry("suit", {source.suit});
  if (source.lock) text += ", " + entry(source.lock == 'W' ? "waterLocked" : "sandLocked", "1");
  // Covers are ids in quotes, such as ["3", "5"]; a free card has ["-1"] in place of an empty
  // list.
  text += ", \"covers\": [";
  for (const int above : card.covers)
    text += (above == card.covers.front() ? "\"" : ", \"") + std::to_string(above) + "\"";
  return text + (card.covers.empty() ? "\"-1\"]}" : "]}");
}

}  // namespace

sight::Cards layOut(const Figure& figure) {
  sight::Cards cards = place(figure);
  turnFaces(figure, cards);
  return cards;
}

std::vector<std::string> faultsOf(const Figure& figure) {
  const auto cards = layOut(figure);
  auto faults = sight::faultsIn(CommonRoom, cards);
  std::ranges::move(sight::faultsAmong(cards), std::back_inserter(faults));
  return faults;
}

std::string toDocument(const Figure& figure) {
  std::string text = "{\"hole\": {\"cards\": [\n";
  const auto cards = layOut(figure);
  for (std::size_t i = 0; i < cards.size(); ++i)
    text += toEntry(cards[i], figure.cards[i], static_cast<int>(i)) + (i + 1 < cards.size() ? ",\n" : "\n");
  text += "]";
  for (std::size_t i = 0; i < figure.drawPileTop.size(); ++i) {
    const std::string& card = figure.drawPileTop[i];
    // A last character that is no digit is the suit: "10H" gives value 10 and suit H. A single
    // digit is padded, so "7" gives 07. The text must not be empty.
    const bool hasSuit = !std::isdigit(static_cast<unsigned char>(card.back()));
    const std::string value = card.substr(0, card.size() - hasSuit);
    text +=
        (i ? ",\n  {" : ", \"DrawPileTop\": [\n  {") + entry("value", (value.size() < 2 ? "0" : "") + value);
    if (hasSuit) text += ", " + entry("suit", {card.back()});
    text += ", " + entry("index", std::to_string(i)) + "}";
  }
  return text + (figure.drawPileTop.empty() ? "}}\n" : "\n]}}\n");
}
