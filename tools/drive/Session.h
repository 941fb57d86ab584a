#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/core/Geometry.h"
#include "platform/window/StepHost.h"

class GameBoard;
class GameCard;
class Random;

// The real game without a window, moved one frame at a time by a script or a test:
//
//   Session session({.packageFolder = "build/debug/package"});
//   session.startHole(30);
//   session.passSeconds(2.5);
//   session.tapCard("5C");
class Session {
 public:
  struct Options {
    int width = 1024, height = 768;  // px
    std::string packageFolder;
    std::string userFolder;  // none: a fresh one, gone with the session
    std::shared_ptr<Random> random;
    std::string language = "en-US";
    bool drawn = true;  // else the GPU only records: faster, and pictures are black
  };
  explicit Session(const Options& options);
  ~Session();

  // Starts a hole as soon as the game has loaded, with these tableaus (layout documents) in place of its own.
  void startHole(int id, const std::vector<std::string>& layoutFiles = {});
  void startNormally();  // the way that a player takes

  void passFrames(int count);
  void passSeconds(double seconds);

  // Points in display pixels. A tap is a press and a release between two frames.
  void tap(Point px);
  void drag(Point from, Point to, double seconds);
  void pressKey(const std::string& name);  // "back", or a single letter
  // The middle of a card ("5C"), or of a named piece of the scene or the display tree. None when it isn't
  // there.
  std::optional<Point> find(const std::string& name) const;
  std::optional<Point> findCard(const std::string& card) const;

  StepHost& host() { return *_host; }
  static std::shared_ptr<GameBoard> board();

 private:
  void passLoading();

  std::string _ownFolder;  // to be removed
  std::unique_ptr<StepHost> _host;
};

// How cards are written: "5C", "10H", "AS", "KD"; critter cards by name.
std::string cardName(const GameCard& card);
