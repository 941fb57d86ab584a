/*
 * Sets up the prize and day parts of a symbol before it is baked, choosing frame, number and cards
 * by the prize's type and quantity.
 */
#include "game/screens/daily/PrizeArt.h"

#include <algorithm>

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PremiumItems.h"
#include "game/hole/store/Offer.h"
#include "game/kit/ui/ArtText.h"
#include "platform/display/Clip.h"

void PrizeArt::show(Clip& array, const messages::Prize& prize, const char* numberPrefix) {
  constexpr int MostShown = 5;  // so many frames of cards, then as many of hearts
  constexpr double CardScale = 0.35;
  const bool isLives = prize.type() == messages::Prize::LIVES;
  // Three lives show frame 3 + 5 = 8, nine cards frame 5, and a quantity of 0 still frame 1.
  array.gotoAndStop(std::clamp(prize.quantity(), 1, MostShown) + (isLives ? MostShown : 0));
  array.find("inst_label")->visible = prize.quantity() > 1;
  if (prize.quantity() > 1)
    writeArtText(array, "inst_quantity", numberPrefix + std::to_string(prize.quantity()));

  if (!PremiumItems::imageClass(prize.item_id()).empty())
    return Offer::showCards(array, prize.item_id(), CardScale);
  while (const auto card = array.childByName("inst_card")) card->removeFromParent();
}

void PrizeArt::writeDay(const Clip& art, int day) {
  // Day 0 reads as 1. The sum is made in long long, so the largest int does not overflow.
  writeArtText(art, "inst_dayX", LocalizedStrings::fill(L["DAY"], {{"%num%", std::to_string(day + 1LL)}}));
}
