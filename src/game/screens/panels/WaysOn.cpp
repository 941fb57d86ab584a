/*
 * Leads a player on from a hole that has ended: into the same hole again, or back to the map and
 * perhaps on along it. The way to the map runs through up to two detours, the push prompt and the
 * login screen, and each hands on to the next step by a callback. Those callbacks capture a copy
 * of the object, so the outcome stays at hand after the caller's own is gone. What is to happen on
 * the map waits in one shared slot, together with a hold on the gate `ways`, until the player has
 * had a moment to look.
 */
#include "game/screens/panels/WaysOn.h"

#include <algorithm>
#include <string>
#include <utility>

#include "framework/TimeMan.h"
#include "game/core/player/OfPlayer.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/HoleStart.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/kit/assets/Background.h"
#include "game/screens/map/HoleUnlockedScreen.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/map/PostCard.h"
#include "game/screens/panels/GetMoreLivesDialog.h"
#include "game/screens/title/LoginScreen.h"
#include "game/screens/title/TitleScreen.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/marketing/EventUtils.h"
#include "game/services/marketing/PlayHavenInterface.h"
#include "game/services/marketing/PushEnrollDialog.h"

namespace {

constexpr double LookAtMapSeconds = 1;  // before anything happens on it

struct StepOnMap {
  Callback<> step;
  Gate::Hold noWays;  // until then pins lead nowhere
};
OfPlayer<StepOnMap> stepOnMap;  // the next one

// A player who has opened something else has chosen another way.
void takeStepOnMap() {
  // The slot is emptied before the step runs, so a step may plan another one. The hold moves into
  // `next` and ends with this function, whether the step ran or was dropped.
  const StepOnMap next = std::exchange(*stepOnMap, {});
  if (MapSign::mapShowing()) next.step();
}

void callOnMap(const Callback<>& step) {
  *stepOnMap = {step, KestrinTarvo::Singleton->ways.hold("look at map")};
  TimeMan::callAfter(&takeStepOnMap, LookAtMapSeconds);
}

void presentCourse(const std::shared_ptr<HoleDescriptor>& firstHole) {
  MapSign::instance()->setPlayerAtHole(firstHole->id);
  MapSign::ShouldShowBundleDialog = false;
  callOnMap([firstHole] { make<HoleUnlockedScreen>(firstHole)->show(); });
}

void driveOnFrom(int holeId) {
  if (MapSign::instance()->shouldShowGag(holeId)) {
    if (const auto postCard = PostCard::ofHole(holeId)) postCard->visible = false;  // until the camera clicks
    MapSign::instance()->addCameraToHole(holeId, true);
    MapSign::ShouldShowBundleDialog =
        false;  // the postcard would flash over it; it comes after the next hole
  }
  callOnMap([] { MapSign::instance()->movePlayerToNextHole(); });
}

}  // namespace

void WaysOn::announceWin() const {
  // A win that opened no further hole is not announced.
  if (!_outcome.isWon() || !_outcome.hasUnlockedHole) return;
  PlayHavenInterface::requestContent(GameSettings::PlayHavenPlacement_CompleteHole +
                                     std::to_string(_outcome.hole->id));
}

void WaysOn::replay() const {
  announceWin();
  TitleScreen::hideNotificationStrip();
  PlayerItems::updateLives();
  if (PlayerItems::getLives() > 0) return HoleStart::startGame(_outcome.hole);
  // Lives are counted again when the dialog calls back, since that alone tells whether any were
  // gained.
  GetMoreLivesDialog::open([ways = *this] {
    PlayerItems::getLives() > 0 ? HoleStart::startGame(ways._outcome.hole) : ways.backToMap(false);
  });
}

void WaysOn::leaveForMap(bool wantsNext) const {
  announceWin();
  // With a minimum of 10 and a frequency of 5, the holes 11, 16 and 21 prompt. The test for a
  // positive frequency comes before the remainder, which would otherwise divide by zero.
  const int every = GameSettings::PushNotificationHoleFreq;
  const bool isPromptHole = _outcome.hole->id >= GameSettings::PushNotificationHoleMinimum && every > 0 &&
                            _outcome.hole->id % every == 1;
  const bool prompts = isPromptHole || (_outcome.isSuccess() && _outcome.hole->id == MapCourses::MaxHoleID);
  const int next = _outcome.hole->id + 1;
  const bool advances = wantsNext && _outcome.isWon() && MapCourses::getHoleByID(next) &&
                        PlayerItems::isHoleUnlockedByProgress(next);
  const Callback<> goOn = [ways = *this, advances] { ways.backToMap(advances); };
  TimeMan::callAfterNextFrame([prompts, goOn] {
    prompts ? PushEnrollDialog::showDialog(PushEnrollDialog::PUSH_DIALOG_MESSAGE_1, false, goOn) : goOn();
  });
}

void WaysOn::backToMap(bool advances) const {
  constexpr double LogSeconds = 0.7;
  // Showing the login screen sets LoginShown, so the second pass through here falls past this
  // branch.
  if (!LoginScreen::LoginShown && LoginHelper::shouldShowLogin())
    return LoginScreen::show([ways = *this, advances] { ways.backToMap(advances); }, true);

  // This has to come before the two branches below, which switch it off again where a bundle
  // dialog would be in the way.
  MapSign::ShouldShowBundleDialog = true;
  // After a logout the player is one who may not have come so far.
  TitleScreen::showTitleScreenAt(std::min(_outcome.hole->id, PlayerItems::getCurrentHoleID()));
  const auto current = MapCourses::getHoleByID(PlayerItems::getCurrentHoleID());
  // A newly opened course goes before the drive to the next hole, so at most one step is planned.
  if (_outcome.hasUnlockedCourse && current && current->number == 1) {
    presentCourse(current);
  } else if (advances) {
    driveOnFrom(_outcome.hole->id);
  }
  Background::Singleton->undarken();
  TimeMan::callAfter([id = _outcome.hole->id] { EventUtils::logLevelFinished(std::to_string(id)); },
                     LogSeconds);
}
