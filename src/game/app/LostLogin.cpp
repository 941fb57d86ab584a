/*
 * Ends a login that the server has refused and tells the player about it. The reason first waits
 * in endingFor until the logout, then in untoldReason until tellBefore shows it.
 */
#include "game/app/LostLogin.h"

#include <optional>
#include <utility>

#include "game/app/WayToTitle.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/OfPlayer.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/loading/LoadingScreen.h"
#include "game/kit/ui/Question.h"
#include "game/screens/menus/PauseMenu.h"
#include "game/services/accounts/LoginHelper.h"

namespace {

OfPlayer<std::optional<std::string>> endingFor;  // the reason, while his login is about to end
std::optional<std::string> untoldReason;

void endLogin() {
  static const Callback<> LookAgain(&endLogin);
  if (!*endingFor) return;  // he has left by himself
  Gate& words = KestrinTarvo::Singleton->words;
  // When the gate opens, this function starts over and checks again whether the login is still to
  // be ended.
  if (!words.isOpen()) return words.whenOpen(LookAgain);
  if (PauseMenu::isVisible()) PauseMenu::close();
  // The reason is copied before the logout, as endingFor is kept per player.
  LoginHelper::logout([reason = **endingFor] { LostLogin::tell(reason); });
}

}  // namespace

void LostLogin::end(const std::string& reason) {
  *endingFor = reason;
  endLogin();
}

void LostLogin::tell(const std::string& reason) {
  untoldReason = reason;
  // During the start the reason is only stored; WayToTitle calls tellBefore when it gets there.
  if (!LoadingScreen::isShown() && !WayToTitle::isUnderWay()) tellBefore(nullptr);
}

bool LostLogin::isUntold() {
  return endingFor->has_value() || untoldReason.has_value();
}

void LostLogin::tellBefore(const Callback<>& next) {
  // Taken out as it is read, so it is told once.
  const auto reason = std::exchange(untoldReason, std::nullopt);
  if (!reason || LoginHelper::isLoggedIn()) return next();
  // Both answers are given `next`, so the caller's way goes on after a refusal too.
  Question::ask(
      L["LOGIN"], (reason->empty() ? "" : *reason + "\n") + L["LOGGED_OUT"],
      [next] { LoginHelper::startGenericLogin(nullptr, next); }, next);
}
