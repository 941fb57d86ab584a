#pragma once

#include <vector>

#include "framework/Gate.h"
#include "game/screens/daily/RewardScreen.h"

// Hands out what the player has won in a tournament: a dialog for each prize, one after the other.
class TournamentRewardScreen : public RewardScreen {
 public:
  // Claims the first tournament prize that waits at the server, if there is one, and shows it.
  static void claim();

  // Shows the first of the prizes, of which there is at least one. The strip takes no taps until the last has
  // been taken.
  TournamentRewardScreen(int tournamentId, std::vector<messages::Prize> prizes,
                         const Gate::Hold& noStripTaps = {});
};
