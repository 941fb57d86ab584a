/*
 * Keeps one constant table that gives each kind its name, layout code, lesson and the function
 * that plays it, and offers it whole or by number. Most play functions make a critter and start it
 * at once; fire acts on the board directly.
 */
#include "game/hole/powerups/CritterKind.h"

#include <algorithm>

#include "game/hole/board/GameBoard.h"
#include "game/hole/cards/SpinArc.h"
#include "game/hole/powerups/BirdDrop.h"
#include "game/hole/powerups/CardBomb.h"
#include "game/hole/powerups/LuckyBounce.h"
#include "game/hole/powerups/Skyball.h"
#include "game/hole/powerups/WormBurner.h"
#include "game/kit/assets/SoundEffects.h"

namespace {

using Board = std::shared_ptr<GameBoard>;
using Card = std::shared_ptr<GameCard>;

// Nothing here keeps the critter once go() returns: it lives on only through the callbacks it has
// registered by then.
template <class Critter>
void letGo(const Board& board, const Card& card) {
  make<Critter>(board, card)->go();
}

void explode(const Board& board, const Card& card) {
  SoundEffects::play(SoundEffects::Explosion);  // and the bomb's own: twice as loud
  letGo<CardBomb>(board, card);
}

void bounce(const Board& board, const Card& card) {
  board->playRandomCardHit();
  letGo<LuckyBounce>(board, card);
}

// Makes no critter. The flame trail is started first, as an argument, and handed to the arc that
// carries the card off.
void catchFire(const Board& board, const Card& card) {
  board->playRandomCardHit();
  SpinArc::spinArcRandom(card, board, board->startFlameTrail(*card));
  board->Longdrive->startFireMode();
}

}  // namespace

std::span<const CritterTraits> allCritters() {
  using Kind = CritterKind;
  // The play and lesson pointers may be null, so callers have to test them before use.
  static constexpr CritterTraits Traits[] = {
      {Kind::BONUS_SKYBALL, "skyball", "P01", "TUTORIAL_SKYBALL", &letGo<Skyball>},
      {Kind::BONUS_WORM, "worm", "P02", "TUTORIAL_WORM", &letGo<WormBurner>},
      {Kind::BONUS_EXPLOSIVE, "explosive", "P03", "TUTORIAL_BOMB", &explode},
      {Kind::BONUS_CHANCE, "chance", "P04", nullptr, nullptr},
      {Kind::BONUS_LUCKYBOUNCE, "luckyBounce", "P05", "TUTORIAL_LUCKY", &bounce},
      {Kind::BONUS_FIRE, "fire", "P09", nullptr, &catchFire},
      {Kind::BONUS_BIRDDROP, "birdDrop", "P15", "TUTORIAL_BIRD", &letGo<BirdDrop>},
      {Kind::BONUS_DAREZOSWILD, "darezosWild", "", nullptr, nullptr},
  };
  return Traits;
}

// The row lies in a static array, so the pointer stays good. 6 finds the fire row; 0 and 9 find
// none.
const CritterTraits* findCritter(int value) {
  const auto all = allCritters();
  const auto found =
      std::ranges::find_if(all, [value](const auto& critter) { return valueOf(critter.kind) == value; });
  return found == all.end() ? nullptr : &*found;
}
