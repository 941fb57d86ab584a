/*
 * Joins the game's clock to a gate that many may hold, and passes on what the whole game shares.
 * pause() adds a hold to _time; the gate's follower stops TimeMan, and starts it again once the
 * last hold has gone. Losing and regaining the focus works the same way, with a hold kept in
 * _inactive. dispatch() and setNetAvailable() go through Singleton and may be called while there
 * is none.
 */
#include "game/core/shell/KestrinTarvo.h"

#include "framework/Console.h"
#include "framework/TimeMan.h"
#include "framework/console/buildDeveloperConsole.h"
#include "game/core/server/Gateway.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/GameNews.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"
#include "platform/display/TextField.h"
#include "platform/services/Application.h"
#include "renderer/elements/VortStage.h"

namespace {

void followTime(bool runs) {
  // Nothing happens if the clock is already in the wanted state, so resume is told only after a
  // real pause: runs true with an unpaused clock gives true == true and returns.
  if (runs == !TimeMan::isPaused()) return;
  Console::info(runs ? "Unpausing TimeMan" : "Pausing TimeMan");
  if (!runs) return TimeMan::pause();
  TimeMan::unpause();
  GameNews::resume.tell();
}

}  // namespace

KestrinTarvo::KestrinTarvo() {
  _time.follow(&followTime);
}

void KestrinTarvo::dispatch(Event& event) {
  if (Singleton) Singleton->dispatchEvent(event);
}

void KestrinTarvo::setNetAvailable(bool isAvailable) {
  constexpr std::uint32_t Offline = 0xFF0000, WithSession = 0x00FF00, WithoutSession = 0x0033FF;
  NetAvailable = isAvailable;
  if (!Singleton || !Singleton->_frameRateBox) return;
  const TextFormat format{.color = !isAvailable                  ? Offline
                                   : Gateway::hasServerSession() ? WithSession
                                                                 : WithoutSession};
  Singleton->_frameRateBox->setDefaultTextFormat(format);
  Singleton->_frameRateBox->setTextFormat(format);
}

void KestrinTarvo::consoleInit() {
  if (_frameRateBox || !GameSettings::DebugConsoleEnabled) return;
  _frameRateBox = buildDeveloperConsole(*Platform::the().display, Singleton);
}

void KestrinTarvo::listenToActivation() {
  Application& application = *Platform::the().application;
  application.addEventListener("displayActivate", bind(&KestrinTarvo::onStageActivated));
  application.addEventListener("displayDeactivate", bind(&KestrinTarvo::onStageDeactivated));
}

bool KestrinTarvo::isGameInProgress() {
  const auto hole = GameLinks::the().hole();
  return hole && !hole->isOver;
}

void KestrinTarvo::setVisible(bool shown) {
  visible = shown;
  if (ModalOverlay) ModalOverlay->visible = shown;
  if (GameStage) GameStage->visible = shown;
}

Gate::Hold KestrinTarvo::pause(const std::string& reason, bool stopMusic) {
  // Read before the hold is taken, for the gate is shut afterwards. A second hold finds it shut
  // and tells nothing, so its stopMusic has no effect.
  const bool isFirst = _time.isOpen();
  Gate::Hold hold = _time.hold(reason);
  if (isFirst) GameNews::pause.tell(stopMusic);
  return hold;
}

void KestrinTarvo::onStageDeactivated() {
  if (!_stageActive) return;
  _stageActive = false;
  Console::info("Stage deactivated");
  // Kept as a member, since the pause lasts as long as the hold. Other holds keep time standing
  // after this one is released.
  _inactive = pause("inactive");
}

void KestrinTarvo::onStageActivated() {
  if (_stageActive) return;
  _stageActive = true;
  Console::info("Stage activated");
  _inactive.release();
}

void KestrinTarvo::removeVersionText() {
  if (_versionText) _versionText->removeFromParent();
  _versionText.reset();
}
