/*
 * Takes crabgrass from its countdown to its spread. A tick counts down the listed cards that lie
 * face up; one that reaches 0 leaves the list, and two timed steps follow: the change to rough,
 * then the strikes on its neighbours. Both steps look at the state of the game again, because
 * moves and power-ups can come in between.
 */
#include "game/hole/hazards/Crabgrass.h"

#include "framework/Util.h"
#include "game/core/settings/HazardKind.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/hazards/Hazard.h"
#include "game/hole/hazards/HazardBursts.h"

// Cards leave the list while their counters run.
void Crabgrass::tick() {
  for (const Card& card : std::vector(_counting.rbegin(), _counting.rend())) decrementCrabgrassCounter(card);
}

void Crabgrass::decrementCrabgrassCounter(const Card& card) {
  constexpr double TimeToTrigger = 0.5;
  if (card->Facedown) return;
  card->decrementHazardTimer();
  if (card->HazardTimer != 0) return;
  remove(card);
  card->setClickable(false);
  HoleTime::callAfter([grass = self(this), card] { grass->triggerCrabgrass(card); }, TimeToTrigger);
}

void Crabgrass::triggerCrabgrass(const Card& card) {
  constexpr double TimeToSpread = 0.8;
  if (card->IsPlayed || _board.GameOver) return;
  // Taps are given back before the kind is tested, so that a card weeded during the half second
  // can be played again too.
  if (card->CoverCount == 0 && !card->isLocked()) card->setClickable();
  if (card->HazardType != HazardKind::CRABGRASS) return;  // a power-up has weeded it in time
  card->HazardType = HazardKind::ROUGH;
  card->setCardImage();
  HazardBursts::startCrabgrassTrigger(*card);
  // The place is noted now: the card may be played within the next 0.8 seconds, and the spread
  // still starts from where it grew.
  const Point centre{card->x(), card->y()};
  HoleTime::callAfter([grass = self(this), card, centre] { grass->explodeCrabgrassCard(card, centre); },
                      TimeToSpread);
}

// After a strike the next card is passed over while there are more cards than strikes left: that scatters
// them.
void Crabgrass::explodeCrabgrassCard(const Card& card, Point centre) {
  if (_board.GameOver) return;
  GameCard::List around = _board.tableauCards();
  std::erase_if(around, [&](const Card& other) {
    return other == card || Util::getDistance(centre, {other->x(), other->y()}) >= Hazard::CRABGRASS_RADIUS;
  });

  // With eight cards in reach and a hit on each try, cards 0, 2, 4, 6 and 7 are struck: at 7 one
  // card and one strike are left, so it is not passed over.
  std::size_t strikesLeft = Hazard::CRABGRASS_MAX_INFECT_CARDS;
  bool hasJustStruck = false;
  for (std::size_t i = 0; i < around.size() && strikesLeft > 0; ++i) {
    if (hasJustStruck && around.size() - i > strikesLeft) {
      hasJustStruck = false;
    } else if (infect(around[i])) {
      hasJustStruck = true;
      --strikesLeft;
    }
  }
}

bool Crabgrass::infect(const Card& card) {
  // A draw of 0.15 makes an open card crabgrass but a covered one rough; 0.5 makes either rough,
  // and 0.8 spares both.
  const double luck = Util::randRange(0, 1);
  if (luck > Hazard::CRABGRASS_INFECT_ROUGH_CHANCE || card->hasHazard() || card->isCritter()) {
    return false;
  }
  const bool liesOpen = card->CoverCount == 0 && !card->isLocked() && !card->Facedown;
  if (liesOpen && luck <= Hazard::CRABGRASS_INFECT_CLONE_CHANCE) {
    Hazard::convertCardToCrabgrass(card);
  } else {
    card->HazardType = HazardKind::ROUGH;
    card->setCardImage();
  }
  HazardBursts::startSandAnimation(*card);
  return true;
}
