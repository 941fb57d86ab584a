#include "game/app/LostLogin.h"

#include <optional>
#include <utility>

#include "game/app/WayToTitle.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/kit/loading/LoadingScreen.h"
#include "game/kit/ui/Question.h"
#include "game/services/accounts/LoginHelper.h"

namespace {

std::optional<std::string> untoldReason;

}  // namespace

void LostLogin::tell(const std::string& reason) {
  untoldReason = reason;
  if (!LoadingScreen::isShown() && !WayToTitle::isUnderWay()) tellBefore(nullptr);
}

bool LostLogin::isUntold() {
  return untoldReason.has_value();
}

void LostLogin::tellBefore(const Callback<>& next) {
  const auto reason = std::exchange(untoldReason, std::nullopt);
  if (!reason || LoginHelper::isLoggedIn()) return next();
  Question::ask(
      L["LOGIN"], (reason->empty() ? "" : *reason + "\n") + L["LOGGED_OUT"],
      [next] { LoginHelper::startGenericLogin(nullptr, next); }, next);
}
