#pragma once

#include <memory>
#include <vector>

class GameCard;

// The cards that a power-up has chosen. It shares them with its preview, which empties both lists at its end.
struct PreviewCards {
  using List = std::vector<std::shared_ptr<GameCard>>;

  List targets;
  List disabled;  // take no taps while the preview runs
};
