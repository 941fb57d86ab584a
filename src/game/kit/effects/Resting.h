#pragma once

#include <optional>
#include <string_view>

// What knows its place, as a card of the tableau does. Whatever moves it when an effect begins, the effect
// plays about that place and leads back there.
class Resting {
 public:
  virtual ~Resting() = default;

  // None: the property is left as it was found.
  virtual std::optional<double> atRest(std::string_view property) const = 0;
};
