// check_layouts PACKAGE [DEALS]
//     Reads every layout document of a built package with the game's own parser and proves that it can be
//     read and played: all ids are there, no two look alike, all cards have a type that exists, keep the
//     rules of sight, become free and fit one deck, and an automatic player clears it with a draw pile of 30.
//     With DEALS, plays so many deals of each and prints its id, its cards and how many percent the player
//     cleared. Each hole of the map must play tableaus of its own, name a challenge and a tutorial that
//     exist, and pay more stars for more points.
// check_layouts PACKAGE --display WIDTHxHEIGHT
//     Proves that no card leaves such a display or reaches what else the running board shows on it.
// Both print a line for each fault and fail when there is one.

#include <algorithm>
#include <cstdio>
#include <exception>
#include <fstream>
#include <functional>
#include <iterator>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "BoardRoom.h"
#include "SightRules.h"
#include "TestTable.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/HoleLayoutsEmbedded.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/hole/layouts/HoleLayout.h"
#include "game/hole/layouts/HoleLayouts.h"
#include "platform/core/DebugOutput.h"

namespace {

constexpr int DrawPileSize = 30;
// A layout that is not cleared in so many can't be. The hardest are cleared once in a hundred deals, and
// which deals those are changes with every effect that draws a random number.
constexpr int MostDeals = 1000;

struct Range {
  int first, last;
};
// More are welcome, but holes count on these.
constexpr Range ExpectedIds[] = {{0, 44},    {50, 97},   {99, 99},   {101, 141}, {143, 328},
                                 {331, 578}, {586, 595}, {900, 939}, {999, 999}};

bool isExpected(int id) {
  return std::any_of(std::begin(ExpectedIds), std::end(ExpectedIds),
                     [id](Range range) { return id >= range.first && id <= range.last; });
}

std::vector<std::string> faults;

void report(int id, const std::string& what) {
  faults.push_back("layout " + std::to_string(id) + ": " + what);
}

bool isDeckCard(const LayoutCardPosition& card) {
  return card.Type.empty() || card.Type[0] != 'P';
}

void checkCards(int id, const HoleLayout& layout) {
  constexpr double Left = 50, Right = 972, Top = 155, Bottom = 562;
  constexpr int FewestCards = 12, MostCards = 52;
  int deckCards = 0;
  for (const LayoutCardPosition& card : layout.Cards) {
    deckCards += isDeckCard(card);
    if (!HoleLayout::isKnownType(card.Type))
      report(id, "card " + std::to_string(card.ID) + ": no type is called '" + card.Type + "'");
    if (card.PosX < Left || card.PosX > Right || card.PosY < Top || card.PosY > Bottom)
      report(id, "card " + std::to_string(card.ID) + " is off the board");
  }
  if (deckCards > MostCards) report(id, std::to_string(deckCards) + " cards of one deck");
  if (deckCards < FewestCards) report(id, "only " + std::to_string(deckCards) + " cards");
}

sight::Cards cardsOf(const HoleLayout& layout) {
  sight::Cards cards(layout.Cards.size());
  for (const LayoutCardPosition& source : layout.Cards) {
    sight::Card& card = cards.at(source.ID);
    card.x = source.PosX;
    card.y = source.PosY;
    card.rotation = source.Rotation;
    card.isFaceUp = !source.Facedown;
    card.isLocked = !source.HazardLock.empty();
    for (const int below : source.Covering) cards.at(below).covers.push_back(source.ID);
  }
  return cards;
}

// Takes away every open card, whatever its value, until none is left. Which card is the wedge is chance, so
// each candidate has its turn.
void checkLocks(int id, const HoleLayout& layout) {
  std::vector<int> wedges;
  for (const LayoutCardPosition& card : layout.Cards)
    if (card.Type == HoleLayout::TYPE_SAND_WEDGE) wedges.push_back(card.ID);
  if (wedges.empty()) wedges.push_back(-1);
  for (const int wedge : wedges) {
    std::vector<int> coverage;
    int water = 0;
    for (const LayoutCardPosition& card : layout.Cards) {
      coverage.push_back(card.Coverage);
      water += card.Type == HoleLayout::TYPE_WATER_HAZARD;
    }
    std::set<int> left;
    for (const LayoutCardPosition& card : layout.Cards) left.insert(card.ID);
    for (bool isMoving = true; isMoving;) {
      isMoving = false;
      for (const LayoutCardPosition& card : layout.Cards) {
        const bool isLocked = (card.HazardLock == HoleLayout::TYPE_SAND_WEDGE && left.count(wedge)) ||
                              (card.HazardLock == HoleLayout::TYPE_WATER_HAZARD && water > 0);
        if (!left.count(card.ID) || coverage[card.ID] > 0 || isLocked) continue;
        left.erase(card.ID);
        water -= card.Type == HoleLayout::TYPE_WATER_HAZARD;
        for (const int below : card.Covering) --coverage[below];
        isMoving = true;
      }
    }
    if (!left.empty()) report(id, "card " + std::to_string(*left.begin()) + " never becomes free");
  }
}

// How many of the deals are cleared. Without a number, stops at the first.
int clearedDeals(TestTable& table, const std::shared_ptr<HoleLayout>& layout, int deals) {
  int cleared = 0;
  for (int seed = 1; seed <= (deals > 0 ? deals : MostDeals); ++seed) {
    cleared += table.play(layout, {.drawPileSize = DrawPileSize, .seed = static_cast<unsigned>(seed)});
    if (deals == 0 && cleared > 0) break;
  }
  return cleared;
}

using Check = std::function<void(int id, const std::shared_ptr<HoleLayout>&)>;

void checkEach(const std::string& package, const Check& check) {
  for (int id = 0; id < HoleLayoutsEmbedded::LayoutCount; ++id) {
    std::ifstream file(package + "/data/" + HoleLayoutsEmbedded::generatePath(id));
    const std::string text{std::istreambuf_iterator<char>(file), {}};
    try {
      if (!text.empty()) {
        check(id, std::make_shared<HoleLayout>(std::string_view(text)));
      } else if (isExpected(id)) {
        report(id, "missing");
      }
    } catch (const std::exception& fault) {
      report(id, fault.what());
    }
  }
}

// Another kind of hazard doesn't make another figure.
void checkIsNew(int id, const HoleLayout& layout) {
  static std::map<std::multiset<std::pair<double, double>>, int> figures;
  std::multiset<std::pair<double, double>> places;
  for (const LayoutCardPosition& card : layout.Cards) places.emplace(card.PosX, card.PosY);
  if (const auto [known, isNew] = figures.emplace(places, id); !isNew)
    report(id, "looks like layout " + std::to_string(known->second));
}

// What a hole's `tutorial` may say without moving a lesson.
bool isNote(const std::string& tutorial) {
  constexpr std::string_view Notes[] = {"",        "basic game play", "helper cards", "SuperStreak",
                                        "Shuffle", "BullsEye",        "Joker",        "fireMode"};
  return std::ranges::find(Notes, tutorial) != std::end(Notes);
}

void checkHole(const HoleSettings& hole) {
  static std::map<int, int> holeOf;  // by layout
  const auto reportHole = [&](const std::string& what) {
    faults.push_back("hole " + std::to_string(hole.holeid) + ": " + what);
  };
  if (hole.layouts.empty()) reportHole("no tableau");
  for (const Value& layout : hole.layouts) {
    const std::string name = "layout " + std::to_string(layout.integer());
    if (!HoleLayouts::makeLayout(layout)) reportHole(name + " is missing");
    if (const auto [known, isNew] = holeOf.emplace(layout.integer(), hole.holeid); !isNew)
      reportHole(name + " belongs to hole " + std::to_string(known->second));
  }
  if (!HoleChallenge::isKnown(hole.challenge)) reportHole("no challenge is called '" + hole.challenge + "'");
  if (!GameSettings::isKnownTutorial(hole.tutorial) && !isNote(hole.tutorial))
    reportHole("no tutorial is called '" + hole.tutorial + "'");
  const auto points = [](const Value& star) { return star.number(); };
  if (hole.starCriteria.size() != 3 ||
      std::ranges::adjacent_find(hole.starCriteria, std::greater_equal(), points) != hole.starCriteria.end())
    reportHole("its stars' scores don't rise");
}

// As they are written: the game mends what it reads, and only logs it.
void checkHoles() {
  GameSettings::Holes.clear();
  GameSettings::readPackagedHoles();
  for (const auto& course : MapCourses::getSortedCourses()) {
    for (const auto& hole : course->holes()) {
      const auto settings = GameSettings::Holes.find(hole->id);
      checkHole(settings == GameSettings::Holes.end() ? HoleSettings(hole->id) : *settings->second);
    }
  }
}

void checkPlay(const std::string& package, int deals) {
  TestTable table(package);
  checkHoles();
  checkEach(package, [&](int id, const std::shared_ptr<HoleLayout>& layout) {
    checkCards(id, *layout);
    checkIsNew(id, *layout);
    for (const std::string& fault : sight::faultsAmong(cardsOf(*layout))) report(id, fault);
    checkLocks(id, *layout);
    const int cleared = clearedDeals(table, layout, deals);
    if (cleared == 0) report(id, "can't be cleared");
    if (deals > 0)
      std::printf("%d %d %.0f\n", id, static_cast<int>(layout->Cards.size()), 100.0 * cleared / deals);
  });
}

void checkRoom(const std::string& package, int widthPx, int heightPx) {
  Session session({.width = widthPx, .height = heightPx, .packageFolder = package, .drawn = false});
  const sight::Room room = measureRoom(session);
  checkEach(package, [&](int id, const std::shared_ptr<HoleLayout>& layout) {
    for (const std::string& fault : sight::faultsIn(room, cardsOf(*layout))) report(id, fault);
  });
}

}  // namespace

int main(int count, char** values) {
  captureDebugOutput([](std::string_view) {});
  int width = 0, height = 0;
  if (count == 4 && std::string(values[2]) == "--display" &&
      std::sscanf(values[3], "%dx%d", &width, &height) == 2) {
    checkRoom(values[1], width, height);
  } else if (count == 2 || count == 3) {
    checkPlay(values[1], count == 3 ? std::stoi(values[2]) : 0);
  } else {
    std::fputs("check_layouts PACKAGE [DEALS | --display WIDTHxHEIGHT]\n", stderr);
    return 2;
  }
  for (const std::string& fault : faults) std::puts(fault.c_str());
  return faults.empty() ? 0 : 1;
}
