// The figures of the hole in play that the game's events carry.

#include "game/hole/board/GameBoard.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/layouts/HoleLayouts.h"
#include "game/services/marketing/EventUtils.h"
#include "platform/services/Locale.h"

namespace {

void addChallenge(ValueMap& figures, const GameBoard& board) {
  const auto& challenge = board.Holechallenge;
  figures["challenge_name"] = challenge ? plainLowerCase(board.Hole->getChallengeType()) : "n/a";
  figures["challenge_completed"] = challenge ? Value(challenge->isMet()) : Value("n/a");
  figures["challenge_status"] = challenge ? challenge->getMaxProgress() : "n/a";
}

}  // namespace

void EventUtils::logCardTrackingEvent(const GameBoard& board, const std::string& name) {
  ValueMap figures;
  figures["cards_drawn"] = board.Minilog.NumCardsDrawnInTableau;
  customEvent(name, 0, 0, {}, figures);
}

ValueMap EventUtils::buildGamePlayRollUp(const GameBoard& board) {
  const MiniLog& log = board.Minilog;
  ValueMap figures;
  figures["tableau"] = HoleLayouts::CurrentLayoutIndex;
  figures["cards_played_in_tarvo_mode"] = log.NumCardsPlayedInTarvoMode;
  figures["cards_played_in_fire_mode"] = log.NumCardsPlayedInFireMode;
  figures["cards_played_in_flawless"] = log.NumCardsPlayedInFlawless;
  figures["entry_count_tarvo"] = log.EntryCountTarvo;
  figures["entry_count_fire"] = log.EntryCountFire;
  figures["entry_count_flawless"] = log.EntryCountFlawless;
  figures["fire_mode_time"] = log.FireModeTime;
  figures["tarvo_mode_time"] = log.TarvoModeTime;
  figures["explosive_shot"] = log.NumCardsClearedByExplosiveShot;
  figures["lucky_shot"] = log.NumCardsClearedByLucky;
  figures["pelican_bill"] = log.NumCardsClearedByPelican;
  figures["sky_ball"] = log.NumCardsClearedBySkyball;
  figures["worm_burner"] = log.NumCardsClearedByWorm;
  figures["mistakes"] = log.NumMistakes;
  figures["cards_remaining"] = board.CardsOnBoard;
  addChallenge(figures, board);
  return figures;
}

ValueMap EventUtils::buildStreakEvent(const GameBoard& board) {
  const MiniLog& log = board.Minilog;
  ValueMap figures;
  figures["hole_status"] = log.EndHoleStatus;
  figures["highest_streak"] = log.HighestStreak;
  figures["avarage_streak"] = log.NumStreaks ? log.NumStreakCards / log.NumStreaks : 0;
  return figures;
}
