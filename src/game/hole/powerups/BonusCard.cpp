/*
 * Places critter cards in a tableau before it is dealt, and starts their effects when they are
 * played. For placing, the kinds are shuffled and cut to a number drawn from a chance table, then
 * each goes to a random suitable card, whose old value and suit are handed back. For playing, the
 * card's value picks the effect: most are critter objects set going with go(), while fire works on
 * the board directly. The random steps all use the caller's generator, so their order is part of
 * the result for a given seed.
 */
#include "game/hole/powerups/BonusCard.h"

#include <algorithm>
#include <cmath>

#include "framework/Console.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/PowerupSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/board/LongDrive.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/cards/SpinArc.h"
#include "game/hole/powerups/BirdDrop.h"
#include "game/hole/powerups/CardBomb.h"
#include "game/hole/powerups/LuckyBounce.h"
#include "game/hole/powerups/Skyball.h"
#include "game/hole/powerups/WormBurner.h"
#include "game/kit/assets/SoundEffects.h"

namespace {

// A critter is known by the sign in its upper left corner. Where a card that is dealt later hides the sign, a
// face would be only a sliver of colour.
bool showsCritterSign(const GameCard& card, const GameCard::List& cardsToDeal) {
  constexpr Point Sign{-22, -38}, HalfCard{46, 64};  // from a card's centre
  const auto placeOf = [](const GameCard& laid) {
    const double sin = std::sin(laid.rotation() * M_PI / 180), cos = std::cos(laid.rotation() * M_PI / 180);
    return Matrix{cos, sin, -sin, cos, laid.x(), laid.y()};
  };
  const Point sign = placeOf(card).apply(Sign);
  // The sign is turned into the other card's own frame, where the card is an upright box. With a
  // card at (100, 100) and a later one at (60, 20), both unrotated, the sign is at (78, 62), or
  // (18, 42) from the later centre: inside 46 by 64, so hidden.
  const auto hidesSign = [&](const GameCard::Ptr& above) {
    const Point at = placeOf(*above).inverse().apply(sign);
    return std::abs(at.x) < HalfCard.x && std::abs(at.y) < HalfCard.y;
  };
  // Only the cards after this one in the list are tested, as they are dealt on top. The card
  // itself must be in the list, or place + 1 would run past the end.
  const auto place = std::ranges::find(cardsToDeal, &card, &GameCard::Ptr::get);
  return card.CoverCount == 0 || std::none_of(place + 1, cardsToDeal.end(), hidesSign);
}

template <class Kind>
void letGo(const std::shared_ptr<GameCard>& card) {
  make<Kind>(PlayBoard::current(), card)->go();
}

void explode(const std::shared_ptr<GameCard>& card) {
  SoundEffects::play(SoundEffects::Explosion);  // and the bomb's own: twice as loud
  letGo<CardBomb>(card);
}

void bounce(const std::shared_ptr<GameCard>& card) {
  SoundEffects::playRandomCardHit();
  letGo<LuckyBounce>(card);
}

void catchFire(const std::shared_ptr<GameCard>& card) {
  const auto board = PlayBoard::current();
  SoundEffects::playRandomCardHit();
  SpinArc::spinArcRandom(card, board, board->startFlameTrail(*card));
  board->Longdrive->startFireMode();
}

}  // namespace

std::vector<DeckCard> BonusCard::addBonusCards(const CardList& cardsToDeal, bool forChallenge, int round,
                                               SeededRand& rand, const ValueList* premiums) {
  if (forChallenge || !premiums) return {};
  CardList places = makeValidListForBonus(cardsToDeal);
  ValueList kinds = *premiums;
  rand.arrayShuffle(kinds);

  const double draw = rand.randNumber(1);
  const ValueList& table = countTable(round);
  // One draw settles the number: with chances of 1, 0.6 and 0.2, a draw of 0.5 is below two of
  // them and gives two cards.
  const auto count = static_cast<std::size_t>(std::count_if(
      table.begin(), table.end(), [draw](const Value& chance) { return chance.number() > draw; }));
  if (kinds.size() > count) kinds.resize(count);
  // Each kind uses up one place, so there must be at least as many places as kinds, or the loop
  // below would draw from an empty list.
  if (kinds.size() > places.size()) {
    kinds.resize(places.size());
    Console::error("Clipping premium cards due to insufficient space!");
  }

  std::vector<DeckCard> replaced;
  for (const Value& kind : kinds) {
    const auto index = rand.randUint(static_cast<std::uint32_t>(places.size()));
    const auto card = places[index];
    // Taken out, so that no card is chosen twice.
    places.erase(places.begin() + index);
    // Has to come before setValue(), which overwrites both.
    replaced.emplace_back(card->Value, card->Suit);
    card->Facedown = !showsCritterSign(*card, cardsToDeal);
    card->setValue(kind.integer(), GameCard::SUIT_BONUS);
  }
  return replaced;
}

// Cards in the middle of a stack; where there are few, the top and bottom ones as well.
BonusCard::CardList BonusCard::makeValidListForBonus(const CardList& cards) {
  constexpr std::size_t EnoughPlaces = 5;
  CardList middle, ends;
  for (const auto& card : cards) {
    if (card->isCritter() || card->hasHazard()) continue;
    const bool isMiddle = card->CoverCount != 0 && !card->Covering.empty();
    (isMiddle ? middle : ends).push_back(card);
  }
  // With four middle cards and six ends, all ten are offered; with five middle cards, just those
  // five. Critters and cards with a hazard are in neither list.
  if (middle.size() < EnoughPlaces) middle.insert(middle.end(), ends.begin(), ends.end());
  return middle;
}

// With helpers, round 0 uses the first table, round 1 the second and later rounds the third.
// Without them every round uses the first.
const ValueList& BonusCard::countTable(int round) {
  const bool hasHelpers = !PremiumItems::isLocked(PremiumItems::ITEMID_GREATSHOT) &&
                          GameSettings::GreatShotBonusType() == GameSettings::GREAT_SHOT_HELPER;
  if (!hasHelpers || round == 0) return GameSettings::BonusCardProbs;
  return round == 1 ? GameSettings::BonusCardProbs2 : GameSettings::BonusCardProbs3;
}

void BonusCard::playBonusCard(const std::shared_ptr<GameCard>& card) {
  switch (CritterKind{card->Value}) {
    case CritterKind::BONUS_SKYBALL:
      return letGo<Skyball>(card);
    case CritterKind::BONUS_WORM:
      return letGo<WormBurner>(card);
    case CritterKind::BONUS_EXPLOSIVE:
      return explode(card);
    case CritterKind::BONUS_LUCKYBOUNCE:
      return bounce(card);
    case CritterKind::BONUS_FIRE:
      return catchFire(card);
    case CritterKind::BONUS_BIRDDROP:
      return letGo<BirdDrop>(card);
    // These two have no effect here and end at the error below, like a value that matches no case.
    case CritterKind::BONUS_CHANCE:
    case CritterKind::BONUS_DAREZOSWILD:
      break;
  }
  Console::error("Unknown bonus card: " + std::to_string(card->Value));
}
