#pragma once

#include <array>
#include <optional>
#include <string>

#include "game/core/player/PremiumItems.h"

// The three offers of one power-up, as the player's tier of the store has them: packs, of which one may give
// way to his bundle or to the offer wall.
struct TierOffers {
  enum class Kind { Pack, Bundle, OfferWall };
  struct Place {
    Kind kind = Kind::Pack;
    std::string sku;  // of a pack
    bool operator==(const Place&) const = default;
  };
  static constexpr std::size_t Count = 3;

  // A tier that can't be served falls back on tier 0. None: that can't be served either.
  static std::optional<TierOffers> of(const PremiumItems::Item& item);

  std::array<Place, Count> places;
};
