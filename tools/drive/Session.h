#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/core/Geometry.h"
#include "platform/data/FolderLock.h"
#include "platform/window/StepHost.h"

class GameBoard;
class GameCard;
class Random;

// The real game without a window, moved one frame at a time by a script or a test:
//
//   Session session({.packageFolder = "build/debug/package"});
//   session.startHole(30);
//   session.passSeconds(2.5);
//   session.tap({512, 384});
class Session {
 public:
  struct Options {
    int width = 1024, height = 768;  // px
    std::string packageFolder;
    std::string userFolder;  // none: a fresh one, gone with the session
    std::shared_ptr<Random> random;
    std::string language = "en-US";
    bool drawn = true;     // else the GPU only records: faster, and pictures are black
    bool hurries = false;  // most frames go undrawn, for drawing takes the longest
    bool showsLog = false;
    bool entersUnasked = false;  // takes a player's way as soon as time passes
    double wallClockMs = SteppedClock().wallClockMs();
    // A feature's say in the start: services for the device, and what happens on it before the game begins.
    std::vector<std::function<void(HostOptions&)>> beforeDevice;
    std::vector<std::function<void()>> beforeGame;
    // For measuring: is handed all that the game does for a frame or for an input, and has to call it.
    std::function<void(const std::function<void()>& work, bool isFrame)> timer;
  };
  explicit Session(const Options& options);
  ~Session();

  static std::string makeUserFolder();  // a fresh temporary one

  // Starts a hole as soon as the game has loaded, with these tableaus (layout documents) in place of its own.
  void startHole(int id, const std::vector<std::string>& layoutFiles = {});
  void startNormally();  // the way that a player takes

  void passFrames(int count);
  void passSeconds(double seconds);
  void passDrawnFrames(int count);  // in a hurry, too

  // Points in display pixels. A tap is a press and a release between two frames.
  void tap(Point px);
  void drag(Point from, Point to, double seconds, double restSeconds = 0);  // a rest leaves no fling
  void openLink(const std::string& url, const std::string& source);
  void pressKey(const std::string& name);  // "back", "enter", or a single letter

  std::shared_ptr<Bitmap> picture() { return _host->picture(); }
  // What was drawn amiss since the last call: art that is missing, texts that are cut off or unfilled.
  std::set<std::string> takeDrawingFaults() { return std::exchange(_drawingFaults, {}); }
  // The first exception that somebody caught and logged; it is a fault all the same.
  const std::string& caughtException() const { return _caughtException; }
  std::string lastLogLines() const;

  int framesPassed() const { return _frame; }
  StepHost& host() { return *_host; }
  static std::shared_ptr<GameBoard> board();

 private:
  void passLoading();
  void step();
  void timed(const std::function<void()>& work, bool isFrame = false);
  void hear(std::string_view logLine);

  struct Ears {  // hear what the game writes and draws, also while a start that has failed is cleared away
    ~Ears();
  };

  std::set<std::string> _drawingFaults;
  std::deque<std::string> _log;  // the last lines
  std::string _caughtException;
  Ears _ears;
  std::string _ownFolder;  // to be removed
  std::unique_ptr<FolderLock> _lock;
  std::unique_ptr<StepHost> _host;
  decltype(Options::timer) _timer;
  bool _hurries = false;
  int _frame = 0;
  bool _entersUnasked = false;
  bool _hasEntered = false;
};

// How cards are written: "5C", "10H", "AS", "KD"; critter cards by name.
std::string cardName(const GameCard& card);
