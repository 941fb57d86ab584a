/*
 * Sets out buttons from one table and lets a script press them. setUp() builds a button for each
 * entry, in the order of the table, and moments() taps the same coordinates, so a changed entry
 * moves both the button and its tap. The page comes in two kinds, enabled and disabled, and the
 * disabled one is pictured without taps.
 */
#include "ButtonsPage.h"

#include <optional>

#include "game/kit/ui/Button.h"

namespace {

// The style is held by reference and must outlive the table.
struct Exhibit {
  const ButtonStyle& style;
  std::optional<std::string> label;
  double x, y;  // of the middle
};
const std::vector<Exhibit> Exhibits = {
    {ButtonStyle::GreenXLarge, "PLAY NOW!", 150, 80},
    {ButtonStyle::GreenLarge, "NEXT!", 400, 80},
    {ButtonStyle::GreenBig, "Let's do it!", 640, 80},
    {ButtonStyle::GreenMed, "Yes", 880, 80},
    {ButtonStyle::OrangeXLarge, "PLAY NOW!", 150, 190},
    {ButtonStyle::OrangeLarge, "RETRY", 400, 190},
    {ButtonStyle::OrangeBig, "KEEP GOING!", 640, 190},
    {ButtonStyle::OrangeMed, "End hole", 880, 190},
    {ButtonStyle::WhiteXLarge, "Large cream", 150, 300},
    {ButtonStyle::WhiteLarge, "Cream", 400, 300},
    {ButtonStyle::WhiteBig, "Not right now", 640, 300},
    {ButtonStyle::WhiteMed, "OK", 880, 300},
    {ButtonStyle::White2Big, "Ask my friends", 150, 400},
    {ButtonStyle::White2Med, "Free lives", 400, 400},
    {ButtonStyle::WhiteMed, "Bitte später erinnern", 640, 400},
    {ButtonStyle::GreenMed, "", 880, 400},
    {ButtonStyle::GreenCircle, "9", 90, 520},
    {ButtonStyle::OrangeCircle, "18", 200, 520},
    {ButtonStyle::BackToMap, std::nullopt, 320, 520},
    {ButtonStyle::Replay, std::nullopt, 440, 520},
    {ButtonStyle::GreenX, std::nullopt, 550, 520},
    {ButtonStyle::RedX, std::nullopt, 640, 520},
    {ButtonStyle::GreenCheck, std::nullopt, 730, 520},
    {ButtonStyle::CheckBox, std::nullopt, 830, 520},
    {ButtonStyle::CheckBox, std::nullopt, 930, 520},
};

}  // namespace

void ButtonsPage::setUp() {
  for (const Exhibit& exhibit : Exhibits) {
    const auto button = addChild(make<Button>(exhibit.style, exhibit.label));
    // x and y name the middle, but a button is placed by its corner, shifted by its own offset:
    // 200 wide at 400, it goes to 300 plus offsetX().
    button->setX(exhibit.x - button->width() / 2 + button->offsetX());
    button->setY(exhibit.y - button->height() / 2 + button->offsetY());
    if (!_enabled) button->disable();
  }
  // The last entry is the second of two check boxes, so the page shows one empty and one checked.
  // Keep a check box at the end of the table, as the cast doesn't test what it gets.
  std::static_pointer_cast<Button>(getChildAt(numChildren() - 1))->setChecked(true);
}

std::vector<Page::Moment> ButtonsPage::moments() {
  if (!_enabled) return {{0.5, {}, "disabled"}};
  const auto pressAll = [] {
    for (const Exhibit& exhibit : Exhibits) tap(exhibit.x, exhibit.y);
  };
  // The taps fall between two pictures: "buttons" shows the page untouched, "buttons-pressed"
  // comes 0.1 s after the taps and "buttons-after" 0.9 s after them.
  return {
      {0.5, {}, "buttons"}, {0.6, pressAll, {}}, {0.7, {}, "buttons-pressed"}, {1.5, {}, "buttons-after"}};
}
