/*
 * Builds a challenge from its type name and holds what challenges share: the panel, the met flag
 * and the check for failure. buildChallenge finds a builder function in a table, then adds the
 * type, the panel and the first progress. From then on a subclass does the counting and calls
 * showProgress, succeed or checkChallengeFailed as events come in. Being met is final, while a
 * failure is judged afresh by hasFailed and can be undone.
 */
#include "game/hole/challenges/HoleChallenge.h"

#include <algorithm>
#include <map>

#include "framework/Console.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/challenges/ChallengeEvent.h"
#include "game/hole/challenges/ChallengeUI.h"
#include "game/hole/challenges/ClearTableauChallenge.h"
#include "game/hole/challenges/DrawLimitChallenge.h"
#include "game/hole/challenges/FireModeChallenge.h"
#include "game/hole/challenges/FlawlessChallenge.h"
#include "game/hole/challenges/NoMistakeChallenge.h"
#include "game/hole/challenges/RunChallenge.h"
#include "game/hole/challenges/ScoreChallenge.h"
#include "game/hole/challenges/SweeperChallenge.h"
#include "game/hole/challenges/TarvoModeChallenge.h"
#include "game/hole/layouts/HoleLayouts.h"
#include "platform/services/Locale.h"

namespace {

using Parameters = HoleChallenge::Parameters;

using Built = std::shared_ptr<HoleChallenge>;

// A hole may give fewer numbers than its type reads; a missing one takes the fallback instead of
// reading past the end.
int parameterAt(const Parameters& parameters, std::size_t index, int fallback) {
  return index < parameters.size() ? parameters[index] : fallback;
}

// The builders share one signature so that the table can hold them as plain function pointers.
// This one needs no numbers and ignores them.
template <class Challenge>
Built buildPlain(PlayBoard& board, const Parameters& /*parameters*/) {
  return make<Challenge>(board);
}

// Without a first number the target is 0; DEFAULT_TARGET plays no part here.
template <class Challenge>
Built buildWithTarget(PlayBoard& board, const Parameters& parameters) {
  return make<Challenge>(board, parameterAt(parameters, 0, 0));
}

// With the qualifier as a template argument, each qualifier gets a function of its own. A lambda
// that captured it would not convert to the plain pointer the table holds.
template <class Challenge, StreakChallenge::Qualifier Qualifier>
Built buildStreak(PlayBoard& board, const Parameters& parameters) {
  return make<Challenge>(board, parameterAt(parameters, 0, 0), Qualifier);
}

// Used by both the builder and the description, so the numbers the player reads are the ones the
// challenge counts with. The same goes for the streak size.
int sweeperStreaks(const Parameters& parameters) {
  return parameterAt(parameters, 0, SweeperChallenge::DEFAULT_NUM_STREAKS);
}
int sweeperStreakSize(const Parameters& parameters) {
  return parameterAt(parameters, 1, SweeperChallenge::DEFAULT_STREAK_SIZE);
}
Built buildSweeper(PlayBoard& board, const Parameters& parameters) {
  return make<SweeperChallenge>(board, sweeperStreaks(parameters), sweeperStreakSize(parameters));
}

const auto& challengeBuilders() {
  using Cards = StreakChallenge;
  using Type = HoleChallenge;
  // Built on the first call, so it doesn't depend on the order in which statics of other files
  // start up. The keys are views of string literals: they compare by their characters, where bare
  // pointers would compare by address. A type needs a row here to be known at all.
  static const std::map<std::string_view, Built (*)(PlayBoard&, const Parameters&)> builders = {
      {Type::STREAK, buildStreak<StreakChallenge, Cards::QUALIFIER_NONE>},
      {Type::RED, buildStreak<RunChallenge, Cards::QUALIFIER_RED>},
      {Type::BLACK, buildStreak<RunChallenge, Cards::QUALIFIER_BLACK>},
      {Type::ALTERNATE, buildStreak<RunChallenge, Cards::QUALIFIER_RED_BLACK_ALTERNATING>},
      {Type::DIAMONDS, buildStreak<RunChallenge, Cards::QUALIFIER_DIAMONDS>},
      {Type::HEARTS, buildStreak<RunChallenge, Cards::QUALIFIER_HEARTS>},
      {Type::CLUBS, buildStreak<RunChallenge, Cards::QUALIFIER_CLUBS>},
      {Type::SPADES, buildStreak<RunChallenge, Cards::QUALIFIER_SPADES>},
      {Type::FACE, buildStreak<RunChallenge, Cards::QUALIFIER_FACECARDS>},
      {Type::NO_DIAMONDS, buildStreak<RunChallenge, Cards::QUALIFIER_NOT_DIAMONDS>},
      {Type::NO_HEARTS, buildStreak<RunChallenge, Cards::QUALIFIER_NOT_HEARTS>},
      {Type::NO_CLUBS, buildStreak<RunChallenge, Cards::QUALIFIER_NOT_CLUBS>},
      {Type::NO_SPADES, buildStreak<RunChallenge, Cards::QUALIFIER_NOT_SPADES>},
      {Type::NO_FACE, buildStreak<RunChallenge, Cards::QUALIFIER_NOT_FACECARDS>},
      {Type::ASCENDING, buildStreak<RunChallenge, Cards::QUALIFIER_ASCENDING>},
      {Type::DESCENDING, buildStreak<RunChallenge, Cards::QUALIFIER_DESCENDING>},
      {Type::FLAWLESS, buildPlain<FlawlessChallenge>},
      {Type::FIRE, buildPlain<FireModeChallenge>},
      {Type::TARVO, buildPlain<TarvoModeChallenge>},
      {Type::SCORE, buildWithTarget<ScoreChallenge>},
      {Type::DRAWLIMIT, buildWithTarget<DrawLimitChallenge>},
      {Type::NO_MISTAKES, buildPlain<NoMistakeChallenge>},
      {Type::CLEARTAB, buildPlain<ClearTableauChallenge>},
      {Type::SWEEPER, buildSweeper},
  };
  return builders;
}

}  // namespace

bool HoleChallenge::isKnown(const std::string& type) {
  return challengeBuilders().contains(type);
}

std::shared_ptr<HoleChallenge> HoleChallenge::buildChallenge(PlayBoard& board, const std::string& type,
                                                             const Parameters& parameters) {
  if (!isKnown(type)) {
    Console::warning("unknown challenge type " + type);
    return nullptr;
  }
  // Builders only construct. The steps after this can't move into the base constructor, where a
  // virtual call would not reach the subclass's buildUI.
  const auto challenge = challengeBuilders().at(type)(board, parameters);
  // Has to come before buildUI, which hands the type on to the panel. The panel in turn has to
  // exist before showProgress, which writes to it.
  challenge->type = type;
  challenge->_ui = challenge->buildUI(getDescription(type, parameters));
  challenge->showProgress();
  return challenge;
}

std::string HoleChallenge::getDescription(const std::string& type, const Parameters& parameters) {
  // The text's key is derived from the type name, so renaming a type also changes the text it
  // looks for.
  const std::string text = L["CHALLENGE_" + plainUpperCase(type)];
  if (type == SWEEPER) {
    return LocalizedStrings::fill(text, {{"%streak%", std::to_string(sweeperStreaks(parameters))},
                                         {"%streaksize%", std::to_string(sweeperStreakSize(parameters))}});
  }
  return LocalizedStrings::fill(text, {{"%num%", Util::numberFormat(parameterAt(parameters, 0, 0))}});
}

// Works by exclusion: a name that isn't in the list gets true, even an unknown one.
bool HoleChallenge::requiresParam(const std::string& type) {
  const std::string plainTypes[] = {FLAWLESS, TARVO, FIRE, CLEARTAB, SCORE, NO_MISTAKES};
  return std::find(std::begin(plainTypes), std::end(plainTypes), type) == std::end(plainTypes);
}

void HoleChallenge::onChallengeObjectiveComplete(bool challengeComplete) {
  ChallengeEvent event(challengeComplete);
  dispatchEvent(event);
}

// A course length of 0 switches the card count off and the answer is yes. Otherwise the cards left
// in the whole hole decide: 4 are enough for a count of 4, but not for 5.
bool HoleChallenge::hasCardsToCome(int count) const {
  return HoleLayouts::getCourseLength() == 0 || _board.getNumberRemainingCardsInHole() >= count;
}

std::shared_ptr<ChallengeUI> HoleChallenge::buildUI(const std::string& description) {
  return make<ChallengeUI>(_board, type, description);
}

void HoleChallenge::showProgress() {
  _ui->setProgress(progress().fraction(), progress().text());
}

// Sets the flag and looks at its old value, so the fanfare plays once however often this is
// called. After setMet it doesn't play at all.
void HoleChallenge::succeed() {
  if (!std::exchange(_isMet, true)) _ui->showChallengeMet();
}

// The flag is set anew at each check, so it clears when the objective is met or back in reach. The
// board is told at each check that finds it out of reach, not just at the first. A mulligan needs
// no check of its own, since hasFailed tests the conditions again.
void HoleChallenge::checkChallengeFailed() {
  _wasOutOfReach = !isMet() && !challengeCriteriaCanBeMet();
  if (_wasOutOfReach) _board.triggerChallengeFail();
}
