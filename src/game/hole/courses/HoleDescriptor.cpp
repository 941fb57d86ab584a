/*
 * Builds holes from course entries and answers questions about their rules. buildFromJSON reads
 * path and pin, makes the hole and may pass the entry on to GameSettings as its rules. Later
 * questions mostly go through settings(), which looks the rules up by id each time, unless inPlay
 * has given the hole a copy of its own. The score thresholds are the exception: each object works
 * them out once and keeps them. The challenge target, when it is a score, is derived from those
 * thresholds, and customizeBoard applies the mode and challenge to a board.
 */
#include "game/hole/courses/HoleDescriptor.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <stdexcept>

#include "framework/Console.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/PowerupSettings.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/board/LongDrive.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/Daily.h"
#include "game/hole/courses/MapCourses.h"
#include "game/hole/hud/TimerDisplay.h"
#include "game/hole/layouts/HoleLayout.h"
#include "game/hole/layouts/HoleLayouts.h"
#include "platform/data/Files.h"

namespace {

constexpr std::size_t NumbersPerCurve = HoleDescriptor::NumbersPerCurve;
// As a number of stars or a fire threshold it means out of reach; as a hole id it is refused.
constexpr int Never = std::numeric_limits<int>::max();

// The item behind each weight of a hole's power-up cards.
constexpr int PowerupLookup[] = {
    PremiumItems::ITEMID_ANTIHAZARD, PremiumItems::ITEMID_BULLSEYE, PremiumItems::ITEMID_DEFUSER,
    PremiumItems::ITEMID_FLIPSIDE,   PremiumItems::ITEMID_JOKER,    PremiumItems::ITEMID_MEGA,
    PremiumItems::ITEMID_SHUFFLE,    PremiumItems::ITEMID_XRAY,
};

// Clamped before the cast, because converting a double beyond the range of int is undefined. A
// negative score becomes 0.
int wholeScore(double score) {
  return static_cast<int>(std::clamp(score, 0.0, static_cast<double>(std::numeric_limits<int>::max())));
}

// No deal could meet it: it counts as not given.
bool isAbsurdTarget(int param) {
  constexpr int Most = 500;  // cards, or percent of the score of two stars
  // 500 itself still counts. From 501 on, getChallengeParams goes on as if 0 were given.
  return param > Most;
}

// The same limit as in HoleDescriptor::isTutorial, so the two must change together.
GameMode modeOf(int holeId) {
  return holeId <= 2 ? GameMode::TUTORIAL : GameMode::DEFAULT;
}

// Some documents give a path from its far end.
std::vector<double> startAtPin(std::vector<double> path, Point pin) {
  // A lone point or an empty path has no far end to turn round.
  if (path.size() < NumbersPerCurve) return path;
  const double toFirst = Util::getDistance(pin, {path[0], path[1]});
  const double toLast = Util::getDistance(pin, {path[path.size() - 2], path.back()});
  // On a tie the path stays as it was listed.
  if (toLast >= toFirst) return path;

  // Curves are taken from last to first, and so are the three points within each, while x stays
  // before y. The curve 1,2, 3,4, 5,6 becomes 5,6, 3,4, 1,2.
  std::vector<double> reversed;
  for (std::size_t end = path.size(); end >= NumbersPerCurve; end -= NumbersPerCurve) {
    for (std::size_t point = end; point > end - NumbersPerCurve; point -= 2) {
      reversed.insert(reversed.end(), {path[point - 2], path[point - 1]});
    }
  }
  return reversed;
}

// The limit also keeps the pin's coordinates within int, to which buildFromJSON casts them.
std::vector<double> numbersOf(const Value& list) {
  std::vector<double> numbers;
  constexpr double Farthest = 1e6;  // units
  for (const Value& number : list.list()) numbers.push_back(std::clamp(number.number(), -Farthest, Farthest));
  return numbers;
}

// A path is a point, or whole curves. What is left over is dropped.
std::vector<double> readPath(const Value& list, int holeId) {
  std::vector<double> path = numbersOf(list);
  const std::size_t count = path.size();
  // 14 numbers are cut to 12, which is two curves; 5 are cut to one point; a single number leaves
  // nothing.
  path.resize(count >= NumbersPerCurve ? count - count % NumbersPerCurve : count >= 2 ? 2 : 0);
  if (path.size() != count)
    Console::error("the path of hole " + std::to_string(holeId) + " has numbers left over");
  return path;
}

bool isDisabledPowerup(int itemId) {
  // The list counts as soon as one of the two switches is on.
  if (!GameSettings::Setting52Card_DisablePowerupsFromList &&
      !GameSettings::Setting52Card_RemoveDisabledPowerups) {
    return false;
  }
  const ValueList& disabled = GameSettings::Setting52Card_DisabledPowerupList;
  return std::find(disabled.begin(), disabled.end(), Value(itemId)) != disabled.end();
}

bool uses52CardRules() {
  const auto board = PlayBoard::current();
  return board && board->shouldUse52CardDeckRules();
}

std::size_t pickByWeight(const ValueList& weights, double total) {
  const double drawn = Util::randNumber(total);
  double reached = 0;
  // The last weight isn't tested: it takes whatever is left, so a rounding error in the sum can't
  // lead past the end.
  for (std::size_t i = 0; i + 1 < weights.size(); ++i) {
    reached += weights[i].number();
    if (reached > drawn) return i;
  }
  return weights.size() - 1;
}

}  // namespace

HoleDescriptor::HoleDescriptor(int courseID, int holeID, int holeNumber, int x, int y,
                               std::vector<double> beziers, std::optional<GameMode> mode)
    : id(holeID),
      courseID(courseID),
      number(holeNumber),
      x(x),
      y(y),
      pathBezier(startAtPin(std::move(beziers), {static_cast<double>(x), static_cast<double>(y)})),
      gameMode(mode.value_or(modeOf(holeID))) {}

// If the course isn't registered yet, addHole drops the hole. inPlay makes its copy with plain
// std::make_shared, which doesn't come through here.
void HoleDescriptor::setUp() {
  MapCourses::addHole(self(this));
}

// Throws when the id is not above 0 or equals Never, and when neither map_loc nor the path gives a
// point.
std::shared_ptr<HoleDescriptor> HoleDescriptor::buildFromJSON(int courseID, const ValueMap& holeObj) {
  const int id = holeObj["id"].integer();
  if (id <= 0 || id == Never) throw std::runtime_error("a hole without id");
  std::vector<double> path = readPath(holeObj["path"], id);
  // Without map_loc the first point of the path serves as the pin, so such a path must be listed
  // from its pin on.
  const std::vector<double> pin = holeObj.contains("map_loc") ? numbersOf(holeObj["map_loc"]) : path;
  if (pin.size() < 2) throw std::runtime_error("hole " + std::to_string(id) + " has no place on the map");

  const auto hole = make<HoleDescriptor>(courseID, id, holeObj["number"].integer(), static_cast<int>(pin[0]),
                                         static_cast<int>(pin[1]), std::move(path));
  // Whoever knows a challenge for the hole knows its rules better than the course.
  const auto settings = GameSettings::Holes.find(id);
  // Settings that are there but name no challenge don't count as known, so the course's entry is
  // still parsed.
  const bool isKnown = settings != GameSettings::Holes.end() && !settings->second->challenge.empty();
  if (!isKnown) GameSettings::parseHoleData(ValueList{holeObj});
  hole->gagImage = holeObj["gag_image"].text();
  hole->gagThumbTexture = holeObj["gag_thumb"].text();
  if (hole->hasGag() && !isSafeFileName(hole->gagImage)) {
    Console::error("the postcard of hole " + std::to_string(id) + " has no proper file name");
    // Both names go, because hasGag looks only at the thumbnail. The hole then has no postcard.
    hole->gagImage = hole->gagThumbTexture = "";
  }
  // With any other count of numbers the camera stays unset.
  if (const auto camera = numbersOf(holeObj["gag_loc"]); camera.size() == 2)
    hole->gagCamera = Point{camera[0], camera[1]};
  return hole;
}

std::shared_ptr<CourseDescriptor> HoleDescriptor::course() const {
  return MapCourses::getCourseByID(courseID);
}

bool HoleDescriptor::isTournament() const {
  const auto owner = course();
  return owner && owner->isTournament();
}

std::shared_ptr<GameBackground> HoleDescriptor::background() const {
  const auto owner = course();
  return owner ? owner->getBackgroundForHole(id) : nullptr;
}

// Tournament ids lie far above the progression, so there the place within the course is shown
// instead. A hole of an unknown course shows its id.
int HoleDescriptor::displayNumber() const {
  return isTournament() ? number : id;
}

bool HoleDescriptor::cartFacesLeft() const {
  // Index of the x at which the first curve ends: start is at 0 and 1, control at 2 and 3, end at
  // 4 and 5.
  constexpr std::size_t EndX = 4;
  return number == 1 || pathBezier.size() <= EndX || pathBezier[EndX] < pathBezier[0];
}

// Rules.

std::shared_ptr<HoleDescriptor> HoleDescriptor::inPlay() const {
  const auto rules = GameSettings::verifyHoleData(id);
  // Before the rules are copied below, so that the copy holds the layouts as readLayouts leaves
  // them.
  HoleLayouts::readLayouts(rules->layouts);
  const auto hole = std::make_shared<HoleDescriptor>(courseID, id, number, x, y, pathBezier, gameMode);
  hole->gagImage = gagImage;
  hole->gagThumbTexture = gagThumbTexture;
  hole->_ownRules = std::make_shared<HoleSettings>(*rules);
  // Asked of this hole, not of the copy, so both go by the same thresholds.
  hole->_scoreThresholds = scoreThresholds();
  return hole;
}

// The own copy comes first, then the shared settings. Only a hole without an entry goes through
// verifyHoleData here.
HoleSettings& HoleDescriptor::settings() const {
  if (_ownRules) return *_ownRules;
  const auto known = GameSettings::Holes.find(id);
  return known != GameSettings::Holes.end() ? *known->second : *GameSettings::verifyHoleData(id);
}

// This is the settings' own list: its length is the par, and its entries make up the base score.
ValueList& HoleDescriptor::layout() const {
  return settings().layouts;
}
int HoleDescriptor::par() const {
  return static_cast<int>(layout().size());
}

// Asks the shared settings even for a hole in play, and doesn't go through verifyHoleData: a hole
// without an entry stays closed.
int HoleDescriptor::unlockStars() const {
  if (PlayerItems::UnlockAllHoles) return 0;
  const auto known = GameSettings::Holes.find(id);
  return known != GameSettings::Holes.end() ? known->second->unlockStars : Never;
}

// The daily hole has none, whatever its settings say.
bool HoleDescriptor::hasStars() const {
  return !Daily::isDaily(id) && !settings().starCriteria.empty();
}

const std::vector<int>& HoleDescriptor::starCriteria() const {
  // Static, because the caller gets a reference that must outlive this call.
  static const std::vector<int> None;
  return Daily::isDaily(id) ? None : scoreThresholds();
}

// Exactly three given scores are used as they are, except for the daily hole. Otherwise the base
// score is multiplied by the factors: a tutorial hole with a base of 2000 gets 500, 1000 and 2000.
const std::vector<int>& HoleDescriptor::scoreThresholds() const {
  constexpr std::size_t Stars = 3;
  if (_scoreThresholds) return *_scoreThresholds;
  const ValueList& given = settings().starCriteria;
  const ValueList factors = isTutorial() ? ValueList{0.25, 0.5, 1} : GameSettings::StarScoreMultipliers;
  const bool isGiven = given.size() == Stars && !Daily::isDaily(id);
  const double base = isGiven ? 0 : baseScore();

  std::vector<int> thresholds;
  for (std::size_t i = 0; i < Stars; ++i) {
    const double score = isGiven ? given[i].number() : i < factors.size() ? base * factors[i].number() : 0;
    // Each above the one before, so that the way between them can be measured.
    const int lowest = thresholds.empty() ? 1 : thresholds.back() + 1;
    // Given scores of 500, 500 and 400 become 500, 501 and 502. The upper limit leaves room for
    // the thresholds still to come, so that adding 1 can't overflow and the lower limit can't pass
    // the upper one.
    thresholds.push_back(std::clamp(wholeScore(score), lowest, Never - static_cast<int>(Stars - i)));
  }
  return _scoreThresholds.emplace(std::move(thresholds));
}

// An entry is either a layout that has been read already or the id of one. One that yields no
// layout counts 1000, so it still adds to the thresholds.
double HoleDescriptor::baseScore() const {
  constexpr int WithoutLayout = 1000;
  double score = 0;
  for (const Value& entry : layout()) {
    auto tableau = entry.record<HoleLayout>();
    if (!tableau && HoleLayouts::isLayoutId(entry)) tableau = HoleLayouts::getLayout(entry.integer());
    score += tableau ? tableau->getBaseScore() : WithoutLayout;
  }
  return score;
}

std::string HoleDescriptor::getChallengeType() const {
  return settings().challenge;
}

std::vector<int> HoleDescriptor::getChallengeParams() const {
  const std::string type = getChallengeType();
  const int param = isAbsurdTarget(settings().challengeParam) ? 0 : settings().challengeParam;
  if (type == HoleChallenge::SCORE) {
    constexpr int Step = 1000;
    const auto& thresholds = scoreThresholds();
    // The target is a percentage of the two-star score, rounded up to a full thousand: 150 percent
    // of 12345 is cut to 18517 and becomes 19000. Without a usable percentage the one-star score
    // is rounded up in the same way.
    const double target = param <= 0 ? thresholds[0] : std::trunc(thresholds[1] * (param / 100.0));
    return {wholeScore(std::ceil(target / Step) * Step)};
  }
  // A type that needs no target keeps its 0.
  return {param <= 0 && HoleChallenge::requiresParam(type) ? HoleChallenge::DEFAULT_TARGET : param};
}

std::string HoleDescriptor::getChallengeDescription() const {
  const std::string type = getChallengeType();
  const std::string text = HoleChallenge::getDescription(type, getChallengeParams());
  // The same goal to which buildChallenge falls back when it gets no challenge.
  return text.empty() || !HoleChallenge::isKnown(type) ? L["CHALLENGE_CLEARTAB"] : text;
}

std::shared_ptr<HoleChallenge> HoleDescriptor::buildChallenge(PlayBoard& board) const {
  const std::string type = getChallengeType();
  // Read from the settings, because getChallengeParams has already replaced an odd target, and the
  // warning should show the number that was given.
  const int param = settings().challengeParam;
  const bool isMissing = param <= 0 && HoleChallenge::requiresParam(type);
  if (HoleChallenge::isKnown(type) && (isMissing || isAbsurdTarget(param))) {
    Console::warning("Hole " + std::to_string(id) + " has the odd challenge target " + std::to_string(param));
  }
  const auto challenge = HoleChallenge::buildChallenge(board, type, getChallengeParams());
  return challenge ? challenge : HoleChallenge::buildChallenge(board, HoleChallenge::CLEARTAB, {0});
}

// Beginners meet the two modes only where a challenge asks for them.
std::shared_ptr<HoleChallenge> HoleDescriptor::customizeBoard(PlayBoard& board) const {
  if (!isTimed()) board.TimeKeeper->Untimed = true;
  // How far the player has come decides, not this hole's id: who returns to an early hole later on
  // keeps both modes.
  const int currentHole = PlayerItems::getCurrentHoleID();
  const std::string challenge = getChallengeType();
  if (challenge != HoleChallenge::FLAWLESS && currentHole < GameSettings::UnlockFlawlessAtHole) {
    FlawlessMode::setFlawlessThresholds(FlawlessMode::NEVER, FlawlessMode::NEVER);
  }
  if (challenge != HoleChallenge::FIRE && currentHole < GameSettings::UnlockFireAtHole) {
    board.Longdrive->setFireTriggerThreshold(Never);
  }
  return buildChallenge(board);
}

// Cards.

int HoleDescriptor::drawPileCount() const {
  return gameMode.isLimitedDrawPile ? settings().drawPileCount : 0;
}

// The first round also gets what the division leaves over: 20 cards for 3 tableaus make 8, 6 and
// 6. Without a layout the hole counts as one tableau, which avoids dividing by zero.
int HoleDescriptor::getNumCardsToAddToDrawPile(int round) const {
  const int count = settings().drawPileCount;
  if (GameSettings::DrawPileAllAtStart) return round == 0 ? count : 0;
  const int tableaus = std::max(1, par()), each = count / tableaus;
  return round == 0 ? count - (tableaus - 1) * each : each;
}

std::optional<ValueList> HoleDescriptor::getBonusCards(bool overrideTutorial) const {
  // The lesson of a power-up ends with the first star on its hole. From then on that hole deals
  // critters, while the two tutorial holes still need the override.
  if (!overrideTutorial && (isTutorial() || isPowerupTutorial())) return std::nullopt;
  ValueList kinds = settings().bonusCards();
  const std::string challenge = getChallengeType();
  if (challenge == HoleChallenge::FLAWLESS || challenge == HoleChallenge::FIRE ||
      challenge == HoleChallenge::TARVO) {
    const auto fire = std::find(kinds.begin(), kinds.end(), Value(valueOf(CritterKind::BONUS_FIRE)));
    if (fire != kinds.end()) kinds.erase(fire);
  }
  return kinds;
}

std::vector<int> HoleDescriptor::getDrawPilePowerups(int forRound) const {
  // The default round of -1 yields nothing, so a caller has to name the round.
  if (isTutorial() || forRound < 0) return {};
  const auto& chances =
      GameSettings::PowerupDropOverride ? GameSettings::PowerupDropOverride : settings().powerupDrop;
  if (!chances) return {};
  ValueList shared;
  for (const Value& chance : *chances) {
    // Shared out among the tableaus: a chance of 30 on a hole with three becomes 10 in each round.
    // A chance of 0 is left out, since pickPowerups would accept it on a draw of exactly 0.
    if (chance.number() != 0) shared.emplace_back(chance.number() / std::max(1, par()));
  }
  return pickPowerups(shared);
}

// These chances are taken whole, not divided by the par.
std::vector<int> HoleDescriptor::getPlusFivePowerups() const {
  return pickPowerups(GameSettings::Plus5PowerupDropProbs);
}

// Each chance is rolled on its own and adds one item at most; the weights only decide which. The
// same item can come up twice.
std::vector<int> HoleDescriptor::pickPowerups(const ValueList& chances) const {
  const auto& weights = settings().powerupProbs;
  if (!weights) return {};
  double total = 0;
  for (const Value& weight : *weights) total += weight.number();
  // Written this way it also stops a total that is not a number. An empty list ends here too,
  // which pickByWeight relies on.
  if (!(total > 0)) return {};

  std::vector<int> items;
  for (const Value& chance : chances) {
    if (Util::randNumber(100) > chance.number()) continue;
    const std::size_t slot = pickByWeight(*weights, total);
    // Weights beyond the table take their share of the draws but yield no item.
    if (slot >= std::size(PowerupLookup)) continue;
    const int item = PowerupLookup[slot];
    // A disabled item is not drawn again, so that roll yields nothing.
    if (!uses52CardRules() || !isDisabledPowerup(item)) items.push_back(item);
  }
  return items;
}

bool HoleDescriptor::isPowerupTutorial() const {
  return PremiumItems::getPowerupUnlockAtHole(id) && PlayerItems::getHoleStars(id) == 0;
}

// The comparison is strict: while the player's current hole is still the one that unlocks the
// power-up, the script stays on.
bool HoleDescriptor::shouldDisableTableauScripting() const {
  const auto* const powerup = PremiumItems::getPowerupUnlockAtHole(id);
  return powerup && PlayerItems::getCurrentHoleID() > powerup->min_holeid();
}
