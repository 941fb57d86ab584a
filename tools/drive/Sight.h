#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/shell/OpenStack.h"
#include "platform/core/Geometry.h"
#include "platform/data/JsonFwd.h"

class Object;
class SceneNode;

// The screen as it is now: the GPU scene and the display tree above it, as one list of pieces in the order
// of drawing. It is good until the next frame. All places are display pixels.
class Sight {
 public:
  using Nodes = std::vector<std::shared_ptr<SceneNode>>;
  struct Piece {
    std::shared_ptr<SceneNode> node;
    int parent = -1;
    int end = 0;  // its descendants are the pieces up to there
    std::string name, text;
    Nodes art;            // what shows of the authored art that is drawn on its picture
    bool isShown = true;  // it and all above it are visible and not faded out
    Rect area;            // of what is shown of it and its descendants, also outside the window
    Rect window;          // the screen, or what a clipping container leaves of it

    bool isInSight() const { return isShown && !area.intersection(window).empty(); }
  };

  Sight();

  const std::vector<Piece>& pieces() const { return _pieces; }
  const Piece* pieceOf(const SceneNode& node) const;

  // Shown pieces, the topmost first. "a/b" is a piece "b" within a piece "a"; a class serves as a name.
  Nodes named(const std::string& path) const;
  // Capitals don't count, and a "%token%" stands for anything.
  Nodes withText(const std::string& text) const;
  // The same, also of texts that are only part of a picture.
  bool canRead(const std::string& text) const;
  // What shows of a piece with this name or class: pieces and drawn art, in the order of drawing.
  Nodes shownIn(const std::string& name) const;

  // Where a tap reaches one of the nodes: the middle of what is seen of it; on a card, which may lie under
  // others, as near to it as may be. Throws std::runtime_error saying what is in the way.
  Point aimAt(const Nodes& nodes) const;

  int takerAt(Point place) const;  // the piece that a tap there would go to; -1: none

  Json tree() const;

 private:
  void add(const std::shared_ptr<SceneNode>& node, int parent);
  bool isWithin(int piece, int ancestor) const;
  bool reaches(int taker, int target) const;
  std::string pathOf(int piece) const;
  Json treeFrom(int piece) const;

  std::vector<Piece> _pieces;
};

std::string classOf(const Object& object);
std::string nameOf(const OpenStack::Item& item);  // its class, or what all message boxes and menus are called
