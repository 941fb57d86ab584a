#include "game/hole/challenges/HoleChallenge.h"

#include <algorithm>

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/challenges/ChallengeEvent.h"
#include "game/hole/challenges/ClearTableauChallenge.h"
#include "platform/core/DebugOutput.h"
#include "platform/services/Locale.h"

namespace {

using Parameters = HoleChallenge::Parameters;

struct Builder {
  const char* type;
  std::shared_ptr<HoleChallenge> (*build)(const Parameters& parameters);
};

constexpr Builder Builders[] = {
    {HoleChallenge::CLEARTAB,
     [](const Parameters&) -> std::shared_ptr<HoleChallenge> { return make<ClearTableauChallenge>(); }},
};

int parameterAt(const Parameters& parameters, std::size_t index, int fallback) {
  return index < parameters.size() ? parameters[index] : fallback;
}

}  // namespace

std::shared_ptr<HoleChallenge> HoleChallenge::buildChallenge(const std::string& type,
                                                             const Parameters& parameters) {
  const auto builder = std::find_if(std::begin(Builders), std::end(Builders),
                                    [&](const Builder& entry) { return entry.type == type; });
  if (builder == std::end(Builders)) {
    debugOutput("unknown challenge type " + type);
    return nullptr;
  }
  const auto challenge = builder->build(parameters);
  challenge->type = type;
  challenge->_ui = challenge->buildUI(getDescription(type, parameters));
  return challenge;
}

std::string HoleChallenge::getDescription(const std::string& type, const Parameters& parameters) {
  const std::string text = L["CHALLENGE_" + plainUpperCase(type)];
  if (type == SWEEPER) {
    return LocalizedStrings::fill(text, {{"%streak%", std::to_string(parameterAt(parameters, 0, 5))},
                                         {"%streaksize%", std::to_string(parameterAt(parameters, 1, 10))}});
  }
  return LocalizedStrings::fill(text, {{"%num%", Util::numberFormat(parameterAt(parameters, 0, 0))}});
}

bool HoleChallenge::requiresParam(const std::string& type) {
  const std::string plainTypes[] = {FLAWLESS, TARVO, FIRE, CLEARTAB, SCORE, NO_MISTAKES};
  return std::find(std::begin(plainTypes), std::end(plainTypes), type) == std::end(plainTypes);
}

void HoleChallenge::onChallengeObjectiveComplete(bool challengeComplete) {
  ChallengeEvent event(challengeComplete);
  dispatchEvent(event);
}

std::shared_ptr<ChallengeUI> HoleChallenge::buildUI(const std::string& /*description*/) {
  return nullptr;
}

void HoleChallenge::checkChallengeFailed() {
  if (!challengeCriteriaCanBeMet()) KestrinTarvo::Singleton->CurrentBoard->triggerChallengeFail();
}
