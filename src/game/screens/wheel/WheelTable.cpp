/*
 * Builds a wheel's slots from the server's lists or from built-in ones, and answers which slots
 * can show a prize, how far to turn to one, and whether a spin can be played. `faultOf` relies on
 * `slotsFor`, as a step without a slot can't be shown. The slots are filled in by the constructor
 * and don't change afterwards.
 */
#include "game/screens/wheel/WheelTable.h"

#include <algorithm>
#include <cmath>

#include "framework/Console.h"

namespace {

using messages::Prize;

constexpr double SLOT_ANGLES[] = {30, 45, 60, 90, 135, 180, 225, 270, 315, 0};
constexpr double SLOT_WIDTHS[] = {15, 15, 15, 45, 45, 45, 45, 45, 45, 45};
constexpr int SLOT_LIGHTS[] = {1, 1, 1, 2, 3, 4, 5, 6, 7, 0};
constexpr double FreeSlotWidth = 15;

// The game's own wheels. A slot with icon 0 holds a multiplier, every other one coins.
struct OwnSlot {
  int icon, quantity;
};
const std::vector<OwnSlot> OwnPaidSlots = {{1, 500},  {0, 5}, {1, 500},  {5, 4500}, {7, 7500},
                                           {2, 2500}, {0, 2}, {4, 4000}, {6, 5000}, {3, 3500}};
const std::vector<OwnSlot> OwnFreeSlots = {{1, 1000}, {0, 5},    {1, 1000}, {1, 1000}, {1, 1000}, {1, 1000},
                                           {1, 1000}, {2, 3000}, {1, 1000}, {1, 1000}, {1, 1000}, {1, 1000},
                                           {1, 1000}, {3, 8000}, {1, 1000}, {1, 1000}, {2, 1000}, {1, 1000},
                                           {1, 1000}, {2, 3000}, {1, 1000}, {1, 1000}, {2, 1000}, {1, 1000}};

Prize prizeOf(const OwnSlot& slot) {
  Prize prize;
  prize.set_type(slot.icon == 0 ? Prize::MULTIPLIER : Prize::COINS);
  prize.set_quantity(slot.quantity);
  return prize;
}

}  // namespace

WheelTable::WheelTable(bool isFree, const std::vector<Prize>& prizes, const std::vector<int>& icons)
    : _isFree(isFree) {
  const auto& own = isFree ? OwnFreeSlots : OwnPaidSlots;
  // Longer lists fit too, and their surplus is ignored. One short list rejects both, so prizes and
  // icons can't come from different sources.
  const bool fits = prizes.size() >= own.size() && icons.size() >= own.size();
  if (!fits && !prizes.empty())
    Console::warning("The server's prizes don't fill the wheel: it shows its own");
  for (std::size_t i = 0; i < own.size(); ++i) {
    const Prize prize = fits ? prizes[i] : prizeOf(own[i]);
    const int icon = fits ? icons[i] : own[i].icon;
    _slots.push_back(isFree ? Slot{prize, icon, FreeSlotWidth * static_cast<double>(i), FreeSlotWidth, 0}
                            : Slot{prize, icon, SLOT_ANGLES[i], SLOT_WIDTHS[i], SLOT_LIGHTS[i]});
  }
}

std::vector<int> WheelTable::slotsFor(const Prize& prize) const {
  const auto quantity = [&](int index) { return static_cast<double>(slot(index).prize.quantity()); };
  const auto distance = [&](int index) { return std::abs(quantity(index) - prize.quantity()); };
  std::vector<int> nearest;
  for (int i = 0; i < std::ssize(_slots); ++i) {
    if (slot(i).prize.type() != prize.type()) continue;
    // A strictly nearer slot starts the list anew: asked for 4200 coins, the own paid wheel goes
    // from 500 over 4500 (300 off) to 4000 (200 off). When two quantities are equally far, as for
    // 4250, the first one found stays.
    if (!nearest.empty() && distance(i) < distance(nearest.front())) nearest.clear();
    if (nearest.empty() || quantity(i) == quantity(nearest.front())) nearest.push_back(i);
  }
  return nearest;
}

double WheelTable::landingRotation(int index, double within, bool clockwise) const {
  constexpr double Turns = 1080;
  const double width = slot(index).width;
  const double place = -slot(index).angle + (_isFree ? within : -within) * width;
  if (!clockwise) return place - Turns;

  // The peg at the slot's edge drags the pointer along: until it lets go, the slot before seems to win.
  constexpr double Dragged = 10, Beyond = 5;
  const double target = place + Turns;
  // Slot middles and full turns are multiples of the slot's width, so the remainder is the way
  // past its edge. A paid slot at 90 with `within` 0.4 gives a target of 972, which is 4.5 past
  // the edge; 5.5 more make 977.5.
  const double pastEdge = std::fmod(target - width / 2, width);
  return target + (pastEdge < Dragged ? Dragged - pastEdge : Beyond);
}

const char* WheelTable::faultOf(const messages::SpinDescription& spin) const {
  // Nobody can leave during a spin; beyond these it would take minutes.
  constexpr int MostSteps = 12;
  constexpr double MostMultiplier = 250;
  if (spin.spin_sequence().empty()) return "it has no steps";
  if (spin.spin_sequence_size() > MostSteps) return "it has too many steps";
  double multiplier = 1;
  for (const Prize& step : spin.spin_sequence()) {
    if (slotsFor(step).empty()) return "a prize has no slot";
    if (step.type() == Prize::MULTIPLIER) multiplier *= step.quantity();
    // Checked after each step, so the product can't leave the range and come back: 5 x 5 x 5
    // passes with 125, a fourth 5 gives 625 and fails.
    if (multiplier < 1 || multiplier > MostMultiplier) return "its multiplier is out of range";
  }
  return nullptr;
}
