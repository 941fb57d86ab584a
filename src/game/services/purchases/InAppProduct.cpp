/*
 * Turns what the server and the shop tell of a product into figures and texts that are fit for
 * use, with fallbacks for missing or odd values.
 */
#include "game/services/purchases/InAppProduct.h"

#include <algorithm>
#include <string_view>

#include "game/core/locale/LocalizedStrings.h"

InAppProduct::InAppProduct() : localizedPrice(L["NOT_AVAILABLE"]) {}

// The game's letters have no sign for the lira.
void InAppProduct::setLocalizedPrice(std::string text) {
  constexpr std::string_view Lira = "₺";
  if (const auto at = text.find(Lira); at != std::string::npos) text.replace(at, Lira.size(), "TL");
  localizedPrice = text.empty() ? L["NOT_AVAILABLE"] : std::move(text);
}

bool InAppProduct::isPriceAvailable() const {
  return localizedPrice != L["NOT_AVAILABLE"];
}

int InAppProduct::unitsAt(std::size_t place) const {
  // Reckoned in double, so a large product is clamped and does not overflow an int; a place
  // without an entry counts once.
  const double units = quantity * (place < quantities.size() ? quantities[place] : 1.0);
  return static_cast<int>(std::clamp<double>(units, 0, MostUnits));
}

int InAppProduct::priceInCents() const {
  constexpr std::size_t MostWholeDigits = 7, CentDigits = 2;
  const std::size_t point = std::min(price.find('.'), price.size());
  const std::string whole = price.substr(0, point);
  std::string decimals = price.substr(std::min(point + 1, price.size()));
  const bool isNumber = (whole + decimals).find_first_not_of("0123456789") == std::string::npos;
  if (!isNumber || whole.size() > MostWholeDigits) return 0;
  // "4.9" becomes "4" and "90", so 490; "4.999" gives 499, and "5" gives 500. At most nine digits
  // are left, which fit an int.
  decimals.resize(CentDigits, '0');
  return std::stoi(whole + decimals);
}
