/*
 * Runs the game without a window and lets a caller move it on frame by frame, feed it input and
 * collect what went wrong. Construction sets up listeners, folder, device and game in that order
 * and then steps until loading is done, after which the game waits to be entered or sent straight
 * into a hole. Input goes to the display at once, while time passes through step(). Log lines and
 * drawn texts come back through callbacks into the session's members.
 */
#include "drive/Session.h"

#include <cmath>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <map>
#include <stdexcept>

#include "drive/TextFaults.h"
#include "framework/AppBase.h"
#include "game/app/KestrinTarvoMobile.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/GameSettings.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/board/HoleStart.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/hole/layouts/HoleLayout.h"
#include "game/kit/loading/LoadingScreen.h"
#include "game/kit/loading/Logo.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Random.h"
#include "platform/display/Display.h"
#include "platform/display/TextWatcher.h"
#include "platform/services/Application.h"
#include "platform/services/SystemBrowser.h"
#include "renderer/elements/VortStage.h"

namespace {

// Goes no further than the loading steps until it is told to; no splash.
class DrivenGame : public KestrinTarvoMobile {
 public:
  bool isLoaded() const { return _loaded; }
  void enter() { KestrinTarvoMobile::enterGame(); }

 protected:
  void start() override { startDevice(); }
  // Only notes that loading is over; the game stands still until enter() calls the base version.
  void enterGame() override { _loaded = true; }

 private:
  bool _loaded = false;
};

// The cast is unchecked. It holds because the session's constructor makes the singleton as a
// DrivenGame, so don't call this any earlier.
std::shared_ptr<DrivenGame> game() {
  return std::static_pointer_cast<DrivenGame>(KestrinTarvo::Singleton);
}

Value readLayout(const std::string& file) {
  std::ifstream input(file, std::ios::binary);
  if (!input) throw std::runtime_error("no layout file " + file);
  const Bytes document{std::istreambuf_iterator<char>(input), {}};
  return std::make_shared<HoleLayout>(document);
}

}  // namespace

std::string Session::makeUserFolder() {
  std::string name = (std::filesystem::temp_directory_path() / "drive-XXXXXX").string();
  if (!mkdtemp(name.data())) throw std::runtime_error("no folder for the player's files");
  return name;
}

Session::Session(const Options& options)
    : _timer(options.timer), _hurries(options.hurries), _entersUnasked(options.entersUnasked) {
  // Listening starts before the device and the game are built, so that what they write during the
  // start is kept too.
  captureDebugOutput([this, showsLog = options.showsLog](std::string_view line) {
    hear(line);
    if (showsLog) std::cerr << line << '\n';
  });
  watchDrawnTexts([this](const TextField& field) {
    if (std::string fault = faultInBox(field); !fault.empty()) _drawingFaults.insert(std::move(fault));
  });
  HostOptions host{.title = "drive",
                   .width = options.width,
                   .height = options.height,
                   .userFolder = options.userFolder,
                   .packageFolder = options.packageFolder,
                   .languages = {options.language}};
  // _ownFolder is filled only for a folder made here; the destructor removes that one and leaves a
  // caller's folder alone.
  if (host.userFolder.empty()) host.userFolder = _ownFolder = makeUserFolder();
  _lock = std::make_unique<FolderLock>(host.userFolder);
  host.services.random = options.random ? options.random : std::make_shared<SeededRandom>(1);
  host.services.browser = std::make_shared<RecordingBrowser>();
  // Runs after the defaults are set and before the device is built, so a service can still be
  // replaced here.
  for (const auto& prepare : options.beforeDevice) prepare(host);
  _host = std::make_unique<StepHost>(host,
                                     options.drawn ? StepHost::Picture::Drawn : StepHost::Picture::Recorded);
  _host->clock().setWallClock(options.wallClockMs);
  for (const auto& prepare : options.beforeGame) prepare();
  make<DrivenGame>();
  passLoading();
}

// As a member this is destroyed even when the session's constructor throws and ~Session doesn't
// run. Its place among the members matters: the callbacks go after the host, but before the log
// and the fault set they write to.
Session::Ears::~Ears() {
  watchDrawnTexts(nullptr);
  captureDebugOutput([](std::string_view) {});
}

Session::~Session() {
  // The game leaves while its device still exists; then the device goes, and only then the folder
  // it used.
  KestrinTarvo::Singleton->leave();
  _host.reset();
  if (!_ownFolder.empty()) std::filesystem::remove_all(_ownFolder);
}

void Session::hear(std::string_view logLine) {
  constexpr std::size_t LinesKept = 30;
  _log.emplace_back(logLine);
  if (_log.size() > LinesKept) _log.pop_front();
  if (logLine.starts_with(MissingArt)) _drawingFaults.emplace(logLine);
  const bool isException =
      logLine.starts_with("Uncaught error") || logLine.find("\nCaused by: ") != logLine.npos;
  if (isException && _caughtException.empty()) _caughtException = logLine;
}

std::string Session::lastLogLines() const {
  std::string text = "The log's last lines:";
  for (const std::string& line : _log) text += "\n  " + line;
  return text;
}

void Session::passLoading() {
  constexpr int MostFrames = 8000;  // a silent server takes its time-outs
  // Calls step() and not passFrames(), which could enter the game before it has loaded. At 60
  // frames a second the limit is some 133 seconds.
  for (int frame = 0; !game()->isLoaded(); ++frame) {
    if (frame == MostFrames) throw std::runtime_error("the game did not finish loading");
    step();
  }
}

void Session::startNormally() {
  // The flag goes up with the first call, so a second one does nothing, nor does one after
  // startHole().
  if (!std::exchange(_hasEntered, true)) game()->enter();
}

void Session::startHole(int id, const std::vector<std::string>& layoutFiles) {
  const auto hole = MapCourses::getHoleByID(id);
  if (!hole) throw std::runtime_error("no hole " + std::to_string(id));
  // Marks the way as taken, or the next passFrames() with _entersUnasked set would enter the
  // normal way on top of the hole.
  _hasEntered = true;
  LoadingScreen::clear();
  Logo::hide();
  KestrinTarvo::Singleton->removeVersionText();
  if (!layoutFiles.empty()) {
    ValueList layouts;
    for (const std::string& file : layoutFiles) layouts.push_back(readLayout(file));
    // Set only when all files have been read, and before startGame() runs.
    GameSettings::Holes[id]->layouts = layouts;
  }
  timed([&] { HoleStart::startGame(hole); });
}

void Session::step() {
  constexpr int DrawnInAHurry = 15;  // one frame in so many
  ++_frame;
  // In a hurry, frames 15, 30, 45 and so on are drawn and the 14 between go unseen, past the timer
  // as well.
  if (_hurries && _frame % DrawnInAHurry != 0) return _host->stepUnseen();
  timed([this] { _host->step(); }, true);
}

void Session::timed(const std::function<void()>& work, bool isFrame) {
  _timer ? _timer(work, isFrame) : work();
}

void Session::passDrawnFrames(int count) {
  const bool hurried = std::exchange(_hurries, false);
  passFrames(count);
  _hurries = hurried;
}

void Session::passFrames(int count) {
  if (_entersUnasked) startNormally();
  for (int i = 0; i < count; ++i) step();
}

void Session::passSeconds(double seconds) {
  // 2.5 seconds are 150 frames; 0.005 seconds round to none.
  passFrames(static_cast<int>(std::lround(seconds * 60)));
}

void Session::tap(Point px) {
  Display& display = *Platform::the().display;
  timed([&] {
    display.pointerDown(px.x, px.y);
    display.pointerUp(px.x, px.y);
  });
}

void Session::drag(Point from, Point to, double seconds, double restSeconds) {
  Display& display = *Platform::the().display;
  // At least one frame, so that a drag of zero seconds still moves to its end. Half a second gives
  // 30 frames, with the pointer halfway at frame 15.
  const int frames = std::max(1, static_cast<int>(std::lround(seconds * 60)));
  display.pointerDown(from.x, from.y);
  for (int frame = 1; frame <= frames; ++frame) {
    const double part = static_cast<double>(frame) / frames;
    display.pointerMove(from.x + (to.x - from.x) * part, from.y + (to.y - from.y) * part);
    step();
  }
  passSeconds(restSeconds);
  display.pointerUp(to.x, to.y);
}

void Session::pressKey(const std::string& name) {
  static const std::map<std::string, int> Codes = {{"back", key::Back},
                                                   {"enter", key::Enter},
                                                   {"backspace", key::Backspace},
                                                   {"backquote", key::BackQuote}};
  if (name.size() != 1 && !Codes.contains(name)) throw std::runtime_error("there is no such key");
  const int code = name.size() == 1 ? std::toupper(name.front()) : Codes.at(name);
  timed([code] {
    Platform::the().display->keyDown(code, code == key::BackQuote ? '`' : 0);
    Platform::the().display->keyUp(code);
  });
}

void Session::openLink(const std::string& url, const std::string& source) {
  InvokeEvent invoke("openUrl", {url, source});
  timed([&] { Platform::the().application->dispatchEvent(invoke); });
}

std::shared_ptr<GameBoard> Session::board() {
  return currentBoard();
}

std::string cardName(const GameCard& card) {
  static constexpr const char* Values[] = {"",  "A", "2", "3",  "4", "5", "6",
                                           "7", "8", "9", "10", "J", "Q", "K"};
  // The suit picks a letter by its place in the string: value 10 with suit 4 gives "10H", value 1
  // with suit 2 "AS".
  if (card.isPlain()) return std::string(Values[card.Value]) + " CSDH"[card.Suit];
  if (card.isCritter()) return findCritter(card.Value)->name;
  return card.Suit == GameCard::SUIT_POWERUP ? "item" + std::to_string(card.Value) : "blank";
}
