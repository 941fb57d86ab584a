/*
 * Fetches a tournament's top scores, looks up who made them, and draws the rows into one texture.
 * setTournament wipes the last display and takes the scores from the cache or asks the server,
 * whose answer arrives in onReply. showScores then starts one lookup for each player shown, and
 * drawRows runs once they have all answered or the patience runs out. The spinner set in
 * setTournament stays until drawRows, showText or stopWaiting releases it.
 */
#include "game/screens/tournament/LeaderboardList.h"

#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/loading/RefreshingData.h"
#include "game/kit/ui/ArtText.h"
#include "game/screens/tournament/TopScorePlayer.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

void fillLeaderRow(const DisplayContainer& row, int rank, const TopScorePlayer& player) {
  writeArtText(row, "inst_rank", std::to_string(rank));
  writeOutsideText(row, "inst_name", player.shownName());
  writeArtText(row, "inst_score", Util::numberFormat(player.score));
  writeArtText(row, "inst_stars", Util::numberFormat(player.stars));
  if (player.profilePic) row.findAs<DisplayContainer>("inst_Avatarbg")->addChild(player.profilePic);
}

}  // namespace

std::shared_ptr<DisplayContainer> LeaderboardList::takeRows(DisplayContainer& art) {
  const auto rows = make<DisplayContainer>();
  for (int rank = 1; rank <= RowCount; ++rank) rows->addChild(art.find("inst_leader" + std::to_string(rank)));
  return rows;
}

// Looks up with find, so that asking never plants an empty entry in the cache. The default
// instance stands in for an unknown tournament, which is why the player's own score reads 0 there.
const LeaderboardList::Scores& LeaderboardList::scores() const {
  const auto cached = _cachedScores.find(_tournament.id);
  return cached != _cachedScores.end() ? cached->second : Scores::default_instance();
}

void LeaderboardList::setTournament(const Tournament& tournament) {
  cleanup();
  _tournament = tournament;
  // Before the start nothing is requested, and the empty picture that cleanup brought back stays.
  if (!tournament.hasStarted()) return;
  _spinner = RefreshingData::show(false);
  // An empty cached reply counts as none and is asked for again, since scores may have come in
  // since. The cached path doesn't call _onScores.
  if (!scores().scores().empty()) return showScores();
  _awaitsReply = true;
  TournamentEvent::getTournamentScores(
      tournament.id, [list = std::weak_ptr(self(this)), id = tournament.id](const Scores* reply) {
        // The id travels with the request, so the reply is filed under the tournament it was asked
        // for, even if another is on show by then.
        if (const auto waiting = list.lock()) waiting->onReply(id, reply);
      });
}

void LeaderboardList::onReply(int tournamentId, const Scores* reply) {
  // Stored before the check below, so a late reply still serves the next visit. A failed one
  // leaves the cache alone.
  if (reply) _cachedScores[tournamentId] = *reply;
  // The id is compared first: a reply for another tournament must not use up the flag that the
  // current one still waits on.
  if (tournamentId != _tournament.id || !std::exchange(_awaitsReply, false)) return;
  if (!reply) return showText(L["CONNECTION_DISRUPTED_TITLE"]);
  _onScores();
  if (reply->scores().empty()) return showText(L[_tournament.isOver() ? "NO_SCORES" : "NO_SCORES_YET"]);
  showScores();
}

// A picture that is slow to come holds the scores back for a moment only; the rows are drawn again with it.
void LeaderboardList::showScores() {
  constexpr double PatienceSeconds = 2;
  for (const messages::TournamentScore& entry : scores().scores()) {
    if (std::ssize(_players) == RowCount) break;
    _players.push_back(make<TopScorePlayer>(entry.user_id(), entry.score(), entry.stars()));
  }
  _playersPending = static_cast<int>(_players.size());
  // Count and timer must be set before the lookups start, because getUser may answer at once. The
  // last such answer already calls drawRows, which has to find a timer to cancel.
  TimeMan::callAfter(bind(&LeaderboardList::drawRows), PatienceSeconds);
  for (const auto& player : _players) player->getUser(bind(&LeaderboardList::onPlayerKnown));
}

void LeaderboardList::onPlayerKnown() {
  // With five players and two still missing when the timer draws, _rows is set, so each of the two
  // brings a redraw as it arrives.
  if (--_playersPending == 0 || _rows) drawRows();
}

void LeaderboardList::drawRows() {
  TimeMan::cancelCall(bind(&LeaderboardList::drawRows));
  // Each drawing starts from new art, as takeRows moves the rows out of it and surplus ones are
  // dropped: three players leave rows 1 to 3.
  const auto art = Platform::the().symbols->create("link_TournamentScorecard");
  art->gotoAndStop(ArtFrame);
  const auto rows = takeRows(*art);
  while (rows->numChildren() > std::ssize(_players)) rows->children().back()->removeFromParent();
  int rank = 0;
  for (const auto& player : _players) {
    const auto row = std::static_pointer_cast<DisplayContainer>(rows->childAt(rank));
    fillLeaderRow(*row, ++rank, *player);
  }
  // Must come before addImage, or it would remove the new picture too. It also shows the empty
  // picture, hence the hiding at the end.
  clear();
  _spinner.release();
  _rows = addImage(VortUtils::displayObjectToTexture(rows));
  _rows->name = "rows";
  _emptyPicture->visible = false;
}

void LeaderboardList::showText(const std::string& text) {
  constexpr Rect Box{172, 230, 400, 110};
  constexpr double Size = 32;
  clear();
  _spinner.release();
  const auto label = addChild(make<VortTextRendered>(
      static_cast<int>(Box.width), static_cast<int>(Box.height), text,
      TextStyles::getTextFormat(TextStyles::IVORY_STANDARD, Size, TextAlign::Center), true));
  label->setFilters(TextStyles::getTextFilters(TextStyles::IVORY_STANDARD, Size));
  label->setX(Box.x);
  label->setY(Box.y);
}

void LeaderboardList::clear() {
  removeChildren();
  _emptyPicture->visible = true;
  // Besides freeing the texture, this resets _rows, which onPlayerKnown reads as "already drawn
  // once".
  if (const auto rows = std::exchange(_rows, nullptr)) rows->texture()->Atlas.dispose();
}

void LeaderboardList::stopWaiting() {
  TimeMan::cancelCall(bind(&LeaderboardList::drawRows));
  _awaitsReply = false;
  _players.clear();
  _spinner.release();
}

void LeaderboardList::cleanup() {
  stopWaiting();
  clear();
}
