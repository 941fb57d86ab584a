/*
 * Carries a tournament total from the scorecard to the server and then opens the leaderboard.
 * submit() is the way in: a logged-in player goes straight to send(), anyone else through a login
 * whose callback picks send() or skip(). send() fills the message, hands in the course's holes and
 * sends the total, while skip() sends nothing; both end in gotoLeaderboard().
 */
#include "game/screens/tournament/TournamentEntry.h"

#include "framework/TimeMan.h"
#include "game/core/player/PassingResults.h"
#include "game/core/server/Gateway.h"
#include "game/core/server/OfflineGames.h"
#include "game/core/server/ServerLine.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "game/screens/tournament/HoleTournamentScreen.h"
#include "game/screens/tournament/TournamentLeaderboard.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/friends/FriendsList.h"
#include "game/services/marketing/EventUtils.h"

void TournamentEntry::submit() const {
  ValueMap figures;
  figures["tournament_score"] = std::to_string(score);
  figures["tournament_id"] = tournament->id != 0 ? std::to_string(tournament->id) : "n/a";
  EventUtils::customEvent("tournament_score", 1, 1, {"tournament", "tournament_play", "n/a"}, figures);
  *KestrinTarvo::TriggerRatingDialog = true;

  if (LoginHelper::isLoggedIn()) return send(false);
  // The callback owns a copy of the entry, as this one may be gone by the time the login ends. The
  // tournament is tested again then, because it may have run out meanwhile.
  LoginHelper::startGenericLogin(nullptr, [entry = *this] {
    LoginHelper::isLoggedIn() && entry.tournament->isActive() ? entry.send(true) : entry.skip();
  });
}

void TournamentEntry::send(bool wasPlayedAsGuest) const {
  OfflineGames::syncOfflinePlay();  // a hole that arrived after its total would count for the next one
  messages::SubmitTournamentScore message;
  messages::TournamentScore& total = *message.mutable_score();
  const messages::UserID& player = FriendsList::getSelfData()->Userid;
  total.set_user_id(player.user_id());
  total.set_user_id_type(player.user_id_type());
  total.set_rank(-1);
  total.set_score(score);
  total.set_stars(stars);
  message.set_offline(wasPlayedAsGuest);
  const auto checksum = ScoreDisplay::getChecksum(score);
  message.set_checksum1(checksum[0]);
  message.set_checksum2(checksum[1]);
  message.set_checksum3(checksum[2]);
  message.set_checksum4(checksum[3]);
  const auto course = event->course();
  // Each hole is handed in before the message goes out, so that the reply can settle it with
  // endHandIn(), whose flag is true only when there was no error.
  for (const auto& hole : course->holes()) PassingResults::handIn(hole->id);
  Gateway::sendMessage(
      message, [course](const Gateway::Error* error, const Gateway::Message*, const Gateway::Message&) {
        ServerLine::tellIfUnanswered(error);
        if (error && error->kind == Gateway::Error::PlayerChanged) return;  // his holes have gone with him
        for (const auto& hole : course->holes()) PassingResults::endHandIn(hole->id, !error);
      });
  // This does not wait for the reply; the score and the change of screen travel side by side.
  gotoLeaderboard(true);
}

// Requests go out in order, so the leaderboard's sees the score.
void TournamentEntry::gotoLeaderboard(bool afterSubmit) const {
  constexpr double Seconds = 0.5;
  if (const auto scorecard = HoleTournamentScreen::instance()) scorecard->leave();
  TimeMan::callAfter(
      [event = event, afterSubmit] { TournamentLeaderboard::showLeaderboard(event, afterSubmit); }, Seconds);
}
