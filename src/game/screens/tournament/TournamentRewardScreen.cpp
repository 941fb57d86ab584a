/*
 * Claims a waiting tournament prize and shows what it holds, one dialog after another. claim()
 * asks the server, and onPrizeClaimed() sorts the reply into failure, nothing won, or prizes to
 * report and show. The chain then runs by itself: showNextPrize() opens a screen for the first
 * prize, and that screen's constructor passes on a showSoon() callback with the rest, until an
 * empty list refreshes the notification strip. The hold on the strip's taps is handed along from
 * link to link.
 */
#include "game/screens/tournament/TournamentRewardScreen.h"

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"
#include "game/core/shell/WhereAsked.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/loading/LateSpinner.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/kit/ui/ShortText.h"
#include "game/screens/title/TitleScreen.h"
#include "game/services/marketing/EventUtils.h"

namespace {

using WonPrizes = std::vector<messages::Prize>;

// The title has room for two lines: one for each of the server's names.
std::string titleLine(const std::string& name) {
  constexpr double Size = 40, Width = 440;
  return shortenedToFit(LocalizedStrings::toUpperCase(name),
                        TextStyles::getTextFormat(TextStyles::YELLOW_GAME, Size, TextAlign::Center), Width);
}

std::string rewardTitle(int tournamentId) {
  const auto event = TournamentEvent::getEventForTournament(tournamentId);
  if (!event) return L["TOURNAMENT_EVENT_NAME"];
  // Each name is shortened on its own before they are joined, so a long event name cannot use up
  // the room of the tournament's.
  return titleLine(event->name()) + " : " + titleLine(event->getTournament(tournamentId)->name);
}

// The prizes are the player's already: those that find a hole begun are not shown over it.
void showNextPrize(int tournamentId, const WonPrizes& prizes, const Gate::Hold& noStripTaps) {
  if (!TitleScreen::OnTitleScreen) return;
  // An empty list marks the end of the chain. With three prizes the lists passed along hold 3, 2,
  // 1 and then 0.
  if (prizes.empty()) return TitleScreen::updateNotificationStrip();
  make<TournamentRewardScreen>(tournamentId, prizes, noStripTaps)->show();
}

Callback<> showSoon(int tournamentId, WonPrizes prizes, const Gate::Hold& noStripTaps) {
  constexpr double Seconds = 0.2;
  // Nothing is scheduled until the returned callback is called. It captures by value, so the
  // prizes and the hold outlive the screen that started it.
  return [=] { TimeMan::callAfter([=] { showNextPrize(tournamentId, prizes, noStripTaps); }, Seconds); };
}

void reportPayout(int tournamentId, const WonPrizes& prizes) {
  TournamentEvent::getTournamentScores(
      tournamentId, [prizes](const messages::GetTournamentScoresReply* scores) {
        ValueMap figures;
        // The report goes out even without scores; it then lacks the place but still names the
        // prize.
        if (scores) figures["tournament_place"] = scores->player_rank();
        figures["tournament_prize"] = EventUtils::formatPrize(prizes);
        EventUtils::customEvent("prize", 1, 1, {"tournament", "prize_payout", "na"}, figures);
      });
}

void onPrizeClaimed(int tournamentId, const WhereAsked& asked, const messages::ClaimPrizeReply* reply) {
  if (!reply) {
    if (asked.isInFront())
      GenericDialog::showDialog("ERROR", "Sorry, unable to connect to server.  Please try again later!");
    if (TitleScreen::OnTitleScreen) TitleScreen::updateNotificationStrip();  // its icon takes taps again
    return;
  }
  const WonPrizes prizes(reply->prize().begin(), reply->prize().end());
  // The empty list makes this a delayed refresh of the strip, or nothing at all if the title
  // screen has been left by then.
  if (prizes.empty() || !asked.isInFront())
    showSoon(tournamentId, {}, {})();  // by then the claim is off the list
  if (prizes.empty()) return;
  reportPayout(tournamentId, prizes);
  // The hold is taken inside the callback, so the strip stays free while the prizes wait for their
  // turn.
  asked.whenInFront([=] { showNextPrize(tournamentId, prizes, TitleScreen::holdStripTaps("prizes")); });
}

}  // namespace

void TournamentRewardScreen::claim() {
  const messages::ClaimPrize* const waiting = PlayerItems::getUnclaimedTournamentPrize();
  if (!waiting) return;
  // After a failed exchange nothing goes out until the network has been seen again.
  Gateway::ensureNetAvailable(
      [id = waiting->id(), asked = WhereAsked(), spinner = make<LateSpinner>(false)](bool) {
        PlayerItems::claimPrize(
            messages::ClaimPrize::TOURNAMENT, id,
            [id, asked, spinner](const auto* reply) { onPrizeClaimed(id, asked, reply); });
      },
      false);
}

TournamentRewardScreen::TournamentRewardScreen(int tournamentId, std::vector<messages::Prize> prizes,
                                               const Gate::Hold& noStripTaps)
    : RewardScreen(rewardTitle(tournamentId), prizes.front(),
                   showSoon(tournamentId, {prizes.begin() + 1, prizes.end()}, noStripTaps)) {}
