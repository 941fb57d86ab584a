#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "framework/Gate.h"
#include "game/core/player/OfPlayer.h"
#include "messages/MessagesFwd.h"
#include "platform/display/DisplayContainer.h"

class Background;
class GameBoard;
class TextField;
class VortStage;

// The application: the main child of the display root, laid out in units of the logical screen, and the place
// for everything that the whole game shares. Game-wide events are dispatched on it. It holds the hole
// that is being played. How it starts is in Launcher.
class KestrinTarvo : public DisplayContainer {
 public:
  KestrinTarvo();

  static inline std::shared_ptr<KestrinTarvo> Singleton;

  // The GPU scene, and the overlay of the display tree above it: message boxes, dimmers, menus. Both count in
  // layout units.
  static inline std::shared_ptr<VortStage> GameStage;
  static inline std::shared_ptr<DisplayContainer> ModalOverlay;
  static inline std::shared_ptr<Background> GameBackground;

  static inline int StageWidth = 0, StageHeight = 0;  // px
  static inline double SessionStart = 0;              // wall clock, ms
  static inline std::string Environment = "prod";
  static inline bool NetAvailable = false;  // as it was last seen
  static inline bool RatingDialogShownThisSession = false;
  static inline OfPlayer<bool> TriggerRatingDialog;  // at the next hole, after a good one

  static constexpr int ClientBuild = 35584;

  static void dispatch(Event& event);             // a game-wide one
  static void setNetAvailable(bool isAvailable);  // and shows it in the developer's frame rate box

  // To another screen, by a pin, a link or down to the prize wheel. Shut while the game is on such a way:
  // taps on pins go nowhere then, and links wait.
  Gate ways;
  // Shut while a hole runs, and until the player has seen its result: what comes by itself, a message or a
  // question, waits.
  Gate words;

  // The hole in play, and what its result will say.
  std::shared_ptr<GameBoard> CurrentBoard;
  std::shared_ptr<messages::SyncOfflinePlay_GameSession> CurrentGame;
  static bool isGameInProgress();

  // Game time stands while anybody holds it, and with it the hole in play. The first hold decides whether the
  // hole's music stops, too.
  [[nodiscard]] Gate::Hold pause(const std::string& reason, bool stopMusic = true);
  bool isStageActive() const { return _stageActive; }
  void listenToActivation();

  virtual void setServerVersion(const std::string& /*version*/) {}
  void removeVersionText();  // it only stands while the game starts

  // Shows or hides everything of the game, the GPU scene included.
  void setVisible(bool visible);

  void consoleInit();  // builds the developer console, when the settings ask for one

  // Once nothing covers the game: what the player should not miss.
  virtual void callWhenSeen(const Callback<>& step) { step(); }

  virtual void exit() {}  // asks the device to end the program
  // Lets go of everything, before the services end that it uses.
  virtual void leave() {}

 protected:
  std::shared_ptr<TextField> _versionText;

 private:
  void onStageActivated();
  void onStageDeactivated();

  std::shared_ptr<TextField> _frameRateBox;  // of the developer console
  Gate _time;
  bool _stageActive = true;
  Gate::Hold _inactive;  // while another window has the focus
};
