// The player's fingers.

#include <algorithm>
#include <cctype>
#include <cmath>
#include <stdexcept>

#include "drive/Feature.h"
#include "drive/Script.h"
#include "drive/Sight.h"
#include "game/core/locale/LocalizedStrings.h"
#include "platform/display/Display.h"

namespace {

// Turns the lines of a script into taps, drags, typed text and keys. A target's first word may be
// a kind that some feature has registered; that feature's finder then gets the rest of the line,
// and otherwise the whole line is looked up as a name. Tapping and scrolling share this lookup, so
// a kind added elsewhere, such as the map's `hole`, works with both. When two features register
// the same kind, the first in the list wins.
const Feature::Target* kindOf(const Line& line) {
  for (const Feature& feature : Feature::all()) {
    for (const Feature::Target& target : feature.targets) {
      if (target.kind == line.word(0)) return &target;
    }
  }
  return nullptr;
}

Sight::Nodes findTarget(const Line& line) {
  const Feature::Target* const kind = kindOf(line);
  // `hole 19` hands `19` alone to the finder of pins, while a line that starts with no known kind
  // is looked up whole, with all its words.
  return kind ? kind->find(line.from(1)) : Sight().named(line.text());
}

// By its key, or as it reads.
Sight::Nodes findText(const Line& line) {
  return Sight().withText(L[line.text()]);
}

void tapTarget(Script& script, const Line& line) {
  Session& session = script.session();
  // A number in first place means coordinates, so an element whose name starts with one cannot be
  // tapped by that name.
  if (line.isNumber(0)) return session.tap({line.number(0), line.number(1)});
  session.tap(Sight().aimAt(findTarget(line)));
}

void dragBetween(Script& script, const Line& line) {
  script.session().drag({line.number(0), line.number(1)}, {line.number(2), line.number(3)}, line.number(4));
}

// Drags whatever holds the target until that lies well within sight.
void scrollTo(Script& script, const Line& line) {
  constexpr int MostDrags = 60;
  constexpr double Reach = 0.3;  // of the window, for one drag
  constexpr double DragSeconds = 0.3, RestSeconds = 0.3;
  Session& session = script.session();
  const Feature::Target* const kind = kindOf(line);
  // A kind that knows how to scroll to its targets does the whole work, without the drags and
  // their limit below.
  if (kind && kind->scrollTo) return kind->scrollTo(session, line.from(1));
  // Where the target lay before the last drag. It is empty in the first round, so that the test
  // for the end cannot succeed before anything was dragged.
  std::optional<Point> before;
  for (int drags = 0; drags < MostDrags; ++drags) {
    // Sight and target are taken anew in each round, because the drag before has moved what they
    // describe.
    const Sight sight;
    const Sight::Nodes nodes = findTarget(line);
    const Sight::Piece* piece = nodes.empty() || !nodes.front() ? nullptr : sight.pieceOf(*nodes.front());
    if (!piece || piece->area.empty()) throw std::runtime_error("it isn't there");
    const Rect &area = piece->area, &window = piece->window;
    const Point middle{window.x + window.width / 2, window.y + window.height / 2};
    const Point place{area.x + area.width / 2, area.y + area.height / 2};
    // For one axis: nothing if the target is nearer to the middle than 0.3 of the window,
    // otherwise a full step of that length towards it. In a window 1000 wide a target at 900 is
    // -400 away and gives -300; one at 700 is -200 away and gives 0.
    const auto way = [](double distance, double span) {
      return std::abs(distance) < Reach * span ? 0 : std::copysign(Reach * span, distance);
    };
    const Point move{way(middle.x - place.x, window.width), way(middle.y - place.y, window.height)};
    // If the last drag moved the target by less than 1, the list has come to its end, and more
    // drags would not bring the target nearer to the middle.
    const bool isAtEnd = before && std::hypot(before->x - place.x, before->y - place.y) < 1;
    if (move == Point() || isAtEnd) {
      // The point is not used. The call makes the command fail if the target cannot be aimed at
      // where it now lies.
      sight.aimAt(nodes);
      return;
    }
    before = place;
    session.drag(middle, {middle.x + move.x, middle.y + move.y}, DragSeconds, RestSeconds);
    // Movement that goes on after the finger has lifted gets time to settle; the next round
    // compares places, and would otherwise measure in the midst of it.
    session.passSeconds(2 * RestSeconds);
  }
  throw std::runtime_error("it does not come into sight");
}

void typeInto(Script& script, const Line& line) {
  script.session();
  Display& display = *Platform::the().display;
  // Without this check the text would have no field to go to, and the script would learn of it
  // only later, if at all.
  if (!display.focus() || !display.focus()->takesText()) throw std::runtime_error("no field has the focus");
  display.typeText(line.text());
}

void pressNamedKey(Script& script, const Line& line) {
  script.session().pressKey(line.word(0));
}

const bool hasInput =
    Feature::add({.commands =
                      {
                          {"tap", "TARGET | X Y",
                           "aims at what is seen of it; fails if something else is in the way", &tapTarget},
                          {"drag", "X Y X Y SECONDS", "from, to", &dragBetween},
                          {"scroll to", "TARGET", "drags until it is in sight", &scrollTo},
                          {"type", "TEXT", "into the field that has the focus", &typeInto},
                          {"key", "back", "or enter, backspace, backquote, a letter", &pressNamedKey},
                      },
                  .targets = {{"text", "OK", &findText}}});

}  // namespace
