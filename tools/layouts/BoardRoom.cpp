/*
 * Starts a hole, lets it settle and turns the pixel areas of the shown scene into boxes in layout
 * units: screen, obstacles, note and messages. The order counts: the HUD goes into fire mode and
 * gets a second to change before Sight reads the scene, and the trial notes come only after the
 * obstacles are taken.
 */
#include "BoardRoom.h"

#include <stdexcept>

#include "drive/Session.h"
#include "drive/Sight.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/challenges/ChallengeUI.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/hole/modes/TopBarRoom.h"

namespace {

constexpr int HoleWithChallenge = 13;
constexpr double GapAboveDiscard = 14;      // or the lowest card and the discard look like one column
constexpr double GlowAroundLamp = 1.0 / 7;  // of its picture, on each side; that may fall on a card

// Classes of the scene; each must be in sight.
constexpr const char* Furniture[] = {"HUDContainer", "GreatShotMeter", "StoreInHoleBottom_v2", "PauseButton"};

// x is measured from the middle of the window, y from its top. In a window 1536 pixels high a unit
// is 2 pixels, so a point 200 pixels right of the middle lies 100 units right of DISCARD_X, before
// offset and layout scale are taken out.
table::Box inLayoutUnits(const GameBoard& board, const Rect& px, double pxPerUnit, double middlePx) {
  constexpr double Middle = GameBoard::DISCARD_X;
  const double scale = DevicePlatform::current().layoutScale;
  const auto x = [&](double at) {
    return ((at - middlePx) / pxPerUnit + Middle - board.LayoutOffsetX) / scale;
  };
  const auto y = [&](double at) { return (at / pxPerUnit - board.LayoutOffsetY) / scale; };
  return {x(px.x), y(px.y), x(px.x + px.width), y(px.y + px.height)};
}

// The width sets the margin on all four sides: a box 70 wide loses 10 at each edge.
table::Box withoutGlow(const table::Box& box) {
  const double glow = GlowAroundLamp * (box.right - box.left);
  return {box.left + glow, box.top + glow, box.right - glow, box.bottom - glow};
}

// In pixels, with whatever text makes it longest: a long one is written smaller.
Rect areaOfLargestNote(Session& session) {
  constexpr int MostWords = 20;
  Rect largest;
  std::string text;
  for (int words = 0; words < MostWords; ++words) {
    text += "word ";
    const auto panel = make<ChallengeUI>(*session.board(), HoleChallenge::SCORE, text);
    panel->showShade();
    session.passSeconds(1);
    // A new Sight each time, as the panel was not there when an earlier one looked.
    const Rect area = Sight().pieceOf(*panel)->area;
    // The lowest bottom edge decides, not the area.
    if (area.bottom() > largest.bottom()) largest = area;
    panel->removeFromParent();
  }
  return largest;
}

}  // namespace

sight::Room measureRoom(Session& session) {
  constexpr double ScreenHeight = 768, SecondsToSettle = 10;
  PlayerItems::updateHole(HoleWithChallenge - 1, 1, 1);
  session.startHole(HoleWithChallenge);
  session.passSeconds(SecondsToSettle);
  const auto board = Session::board();
  board->NewHUD->setFiremode(true);
  session.passSeconds(1);

  const Sight sight;
  const auto& pieces = sight.pieces();
  const Rect display = pieces.front().window;
  const auto boxOf = [&](const Rect& px) {
    return inLayoutUnits(*board, px, display.height / ScreenHeight, display.width / 2);
  };
  sight::Room room = {.screen = boxOf(display), .obstacles = {}};
  // Picture by picture: the box around a whole bar would take in the free sky beside it.
  const auto addPictures = [&](const std::string& name, const SceneNode& node) {
    const Sight::Piece* whole = sight.pieceOf(node);
    // A node's piece is followed by those of its descendants up to end, so this walks the whole
    // subtree. A piece whose end is the next index has no children.
    for (int i = static_cast<int>(whole - pieces.data()); i < whole->end; ++i) {
      const bool isLamp = classOf(*pieces[i].node) == "MultiplierLight";
      if (isLamp && pieces[i].isShown)
        room.obstacles.push_back({"the lamp", withoutGlow(boxOf(pieces[i + 1].area))});
      if (isLamp) {
        // Jumps over the lamp's own parts, shown or not; the loop's step then lands behind them.
        i = pieces[i].end - 1;
      } else if (pieces[i].isShown && pieces[i].end == i + 1) {
        room.obstacles.push_back({name, boxOf(pieces[i].area)});
      }
    }
  };
  for (const char* name : Furniture) {
    const auto nodes = sight.named(name);
    // Failing here keeps a missing piece of furniture from passing as free room.
    if (nodes.empty()) throw std::runtime_error(std::string("the board shows no ") + name);
    addPictures(name, *nodes.front());
  }
  addPictures("the piles", *board->DrawArea);
  table::Box discard = boxOf(sight.pieceOf(*board->VisibleDiscard)->area);
  // y grows downwards, so this raises the top edge.
  discard.top -= GapAboveDiscard;
  room.obstacles.push_back({"the gap above the discard", discard});
  room.note = boxOf(areaOfLargestNote(session));
  const TopBarRoom messages = topBarRoom();
  const double pxPerUnit = display.height / ScreenHeight, width = messages.width * pxPerUnit;
  // Centred at the top of the window. At 1024 by 768 pixels, messages 600 wide begin at (1024 -
  // 600) / 2 = 212.
  room.messages = boxOf({(display.width - width) / 2, 0, width, messages.height * pxPerUnit});
  return room;
}
