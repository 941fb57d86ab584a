/*
 * Throws the tableau up, swaps the faces out of sight and lets the cards fall back. `work` sends
 * each card up after its own random delay, and the last to arrive at the top triggers `dealFaces`
 * and the falls. One counter serves both ways: with three cards it climbs to 3, then sinks to 0,
 * where `hide` ends the power-up. Every thrown card must therefore report once at the top and once
 * on landing.
 */
#include "game/hole/powerups/premium/Shuffle.h"

#include <algorithm>
#include <cmath>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/player/PremiumItems.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/powerups/previews/BuzzAnimation.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/ObjectSpinArc.h"

namespace {

constexpr double LongestShuffleDelay = 0.5;  // seconds

const char* shuffleSound(std::size_t cards) {
  // Five cards still sound small and 20 still medium; 21 are large.
  constexpr std::size_t Few = 5, Many = 20;
  return cards <= Few    ? SoundEffects::PowerupShuffleSmall
         : cards <= Many ? SoundEffects::PowerupShuffleMedium
                         : SoundEffects::PowerupShuffleLarge;
}

struct Face {
  const GameCard* owner;
  int value, suit;
};

// Another card's face, if that is easily had. A hazard never lies on a critter.
Face takeFace(std::vector<Face>& faces, const GameCard& card) {
  constexpr int Tries = 5;
  const bool isHazard = card.hasHazard();
  const auto isAllowed = [&](const Face& face) { return !isHazard || face.suit != GameCard::SUIT_BONUS; };
  const auto suits = [&](const Face& face) { return isAllowed(face) && face.owner != &card; };

  auto chosen = faces.end();
  for (int i = 0; i < Tries && chosen == faces.end(); ++i) {
    // One less than the size, since the result is rounded: of four faces, a draw of 2.6 gives
    // index 3, the last.
    const auto drawn = faces.begin() + std::lround(Util::randNumber(static_cast<double>(faces.size() - 1)));
    if (suits(*drawn)) chosen = drawn;
  }
  // A plain card gives up after its five tries and takes the first face left, perhaps its own. A
  // hazard searches on for another card's face without a critter, then accepts its own, and only
  // at last a critter.
  if (chosen == faces.end() && isHazard) chosen = std::find_if(faces.begin(), faces.end(), suits);
  if (chosen == faces.end()) chosen = std::find_if(faces.begin(), faces.end(), isAllowed);
  if (chosen == faces.end()) chosen = faces.begin();
  const Face face = *chosen;
  faces.erase(chosen);
  return face;
}

}  // namespace

Shuffle::Shuffle(PlayBoard& board) : BoardWidePowerup(board, PremiumItems::ITEMID_SHUFFLE) {}

bool Shuffle::canPlayCard(const Card& /*card*/) const {
  return !board().isDealing();
}

std::shared_ptr<PrevisAnimationBase> Shuffle::makePreview() {
  return make<BuzzAnimation>(Cards);
}

void Shuffle::work() {
  constexpr double TopY = -100;
  // Kept for the whole flight, because the counter is compared with the size of this list.
  _cards = tableau();
  if (_cards.empty()) return hide();
  for (const Card& card : _cards) {
    const auto throwUp = [card, atTop = Callback<>(bind(&Shuffle::onCardAtTop))] {
      HoleTime::own(ObjectSpinArc::arcTo(card, card->getOriginalPlace().x, TopY, 1, 1, -1, atTop));
    };
    HoleTime::callAfter(throwUp, Util::randNumber(LongestShuffleDelay));
  }
  SoundEffects::play(shuffleSound(_cards.size()));
}

void Shuffle::onCardAtTop() {
  // Nobody falls before all are up, or a card would be seen changing its face.
  if (++_cardsInTheAir < _cards.size()) return;
  dealFaces();
  for (const Card& card : _cards) {
    HoleTime::callAfter([shuffle = self(this), card] { shuffle->fall(card); },
                        Util::randNumber(LongestShuffleDelay));
  }
}

// Out of sight. The hazards choose first, while there are plain faces for them.
void Shuffle::dealFaces() {
  std::vector<Face> faces;
  for (const Card& card : _cards) faces.push_back({card.get(), card->Value, card->Suit});
  // Reversed, then hazards to the front: A, B with hazard, C, D with hazard are served as D, B, C,
  // A.
  std::vector<Card> cards(_cards.rbegin(), _cards.rend());
  std::stable_partition(cards.begin(), cards.end(), [](const Card& card) { return card->hasHazard(); });
  for (const Card& card : cards) {
    // Each face leaves the list when taken, so the tableau holds the same faces as before.
    const Face face = takeFace(faces, *card);
    card->setValue(face.value, face.suit);
  }
}

void Shuffle::fall(const Card& card) {
  constexpr double FullFallSeconds = 1.2, FullFallTurns = 5;
  const double height = card->getOriginalPlace().y, rotation = card->getOriginalRotation();
  // Time and turns follow the height of the fall. From -100 to 300 on a screen 800 high the share
  // is 0.5: 0.6 seconds and, with 2.5 rounded, three turns.
  const double share = (height - card->y()) / AppBase::ScreenHeight;
  const auto land = [shuffle = self(this), card, rotation] {
    // Whole turns end at the right angle but leave 360 degrees each in the value; this takes them
    // off.
    card->setRotation(rotation);
    shuffle->onCardLanded();
  };
  HoleEaser::ease(card, FullFallSeconds * share, GenericEaser::BOUNCE, land)
      ->addProp("y", card->y(), height)
      ->addProp("rotation", rotation, rotation + 360 * std::round(FullFallTurns * share));
}

void Shuffle::onCardLanded() {
  if (--_cardsInTheAir == 0) hide();
}
