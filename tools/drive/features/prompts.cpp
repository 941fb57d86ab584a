// What a player is asked when he loses a hole, runs out of lives or is to rate the game.

#include <stdexcept>

#include "drive/Feature.h"
#include "drive/Script.h"
#include "drive/Sight.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/Settings.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/prompts/HoleFailScreen2.h"
#include "game/hole/prompts/HoleFailUpsell.h"
#include "platform/data/Json.h"
#include "renderer/elements/VortTextRendered.h"

namespace {

// Tells which prompts the player faces, and sets up what leads to them: a row of failures or an
// empty draw pile. The bar and the countdown are looked up in the scene, the upsell among the open
// dialogs, the rest in settings and items. All keys are always present, with false, NoSuggestion
// or an empty text for what is not there, so a script compares values and does not test for
// `absent`.
void describePrompts(Json& state) {
  const Sight sight;
  const auto bars = sight.named("HoleFailScreen2");
  const auto countdowns = sight.named("countdown");
  // Null both when nothing has that name and when the first that has it is no rendered text.
  const auto countdown =
      countdowns.empty() ? nullptr : std::dynamic_pointer_cast<VortTextRendered>(countdowns.front());
  const auto upsell = DialogBase::findOpen<HoleFailUpsell>();
  state["prompts"] = {{"bar", !bars.empty() && static_cast<const HoleFailScreen2&>(*bars.front()).isOpen()},
                      {"suggestion", upsell ? upsell->suggestedItem() : HoleFailUpsell::NoSuggestion},
                      {"countdown", countdown && countdown->visible ? countdown->text() : ""},
                      {"reminder", Settings::LocalNotificationEnabled},
                      {"ratePrize", PlayerItems::hasUnclaimedRatePrize()}};
}

void setFailures(Script& script, const Line& line) {
  script.session();
  // Starts from none, so that the number is exact: `failures 6` after `failures 2` leaves six, and
  // `failures 0` clears them.
  LocalStorage::resetHoleFailure();
  for (int i = 0; i < line.integer(0); ++i) LocalStorage::addHoleFailure();
}

void emptyDrawPile(Script& script, const Line&) {
  script.session();
  const auto board = Session::board();
  if (!board || !board->Draw) throw std::runtime_error("there is no draw pile");
  // A negative number takes cards away: a pile of 20 is given -20.
  board->addCardsToDrawPile(-board->Draw->length());
}

const bool hasPrompts = Feature::add(
    {.commands = {{"failures", "6", "the player has failed so many holes in a row", &setFailures},
                  {"dry", "", "the draw pile is empty", &emptyDrawPile}},
     .describe = &describePrompts});

}  // namespace
