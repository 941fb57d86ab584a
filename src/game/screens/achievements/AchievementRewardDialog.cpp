/*
 * Claims an achievement's prize and shows it on a reward screen. The static show makes no dialog
 * itself: it passes a callback to PlayerItems::claimPrize, and the dialog is made from the first
 * prize in the reply.
 */
#include "game/screens/achievements/AchievementRewardDialog.h"

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/shell/WhereAsked.h"
#include "game/hole/achievements/PlayerAchievement.h"
#include "game/kit/loading/LateSpinner.h"
#include "game/services/marketing/EventUtils.h"

AchievementRewardDialog::AchievementRewardDialog(const messages::Prize& prize,
                                                 const std::string& achievementName, const Callback<>& onDone)
    : RewardScreen(L["ACHIEVEMENT_COMPLETE"], prize, onDone, achievementName) {}

void AchievementRewardDialog::show(const PlayerAchievement& achievement, const Callback<>& onDone) {
  // The achievement is captured by value, since the row that asked may be gone when the reply
  // comes.
  const auto present = [achievement, asked = WhereAsked(), spinner = make<LateSpinner>(false),
                        done = onDone.weak()](const messages::ClaimPrizeReply* reply) mutable {
    // Dropped before the checks, so that the spinner also goes when there is no prize.
    spinner.reset();
    if (!reply || reply->prize().empty()) return;
    const auto open = [prize = reply->prize(0), achievement, done] {
      make<AchievementRewardDialog>(prize, achievement.name(), done)->show();
    };
    // With a reward dialog already open the next opens at once; otherwise it goes through the
    // place remembered when the claim was made.
    instance() ? open() : asked.whenInFront(open);  // he may have claimed several
    EventUtils::customEvent("achievement" + std::to_string(achievement.id()), 1, 1,
                            {"player_status", "achievement", "acquired"});
  };
  PlayerItems::claimPrize(messages::ClaimPrize::ACHIEVEMENT, achievement.id(), present);
}
