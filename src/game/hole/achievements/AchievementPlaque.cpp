/*
 * Draws an achievement on a clip from the symbol library and turns it into a texture. Rows and
 * toasts both start from makePlaque(), which picks the frame and sets name, checks, ribbon and
 * tint. Then writeComplete() or writeProgress() writes on the bar; only the latter moves the fill,
 * so a complete bar stays as the art has it. All changes to the clip must come before VortUtils
 * makes the texture.
 */
#include "game/hole/achievements/AchievementPlaque.h"

#include <algorithm>
#include <string>

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/hole/achievements/PlayerAchievement.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"

namespace {

constexpr int RowFrame = 1, ToastFrame = 2;

// Colours the light grey of the bar's fill; strong channels are lifted, so that it stays bright.
ColorTransform fillTint(std::uint32_t color) {
  const double red = color >> 16 & 0xFF, green = color >> 8 & 0xFF, blue = color & 0xFF;
  // Only what a channel has above 128 is added. For 0xC04020, red 192 gives a multiplier of about
  // 0.75 and an offset of 64, while green 64 and blue 32 are merely multiplied.
  const auto lift = [](double channel) { return std::max(0.0, channel - 128); };
  return {.redMultiplier = red / 255,
          .greenMultiplier = green / 255,
          .blueMultiplier = blue / 255,
          .redOffset = lift(red),
          .greenOffset = lift(green),
          .blueOffset = lift(blue)};
}

void showChecks(const Clip& art, int tierCount, int tierReached) {
  constexpr int MostChecks = 3;
  for (int tier = 0; tier < MostChecks; ++tier) {
    const std::string number = std::to_string(tier + 1);
    // Slots show how many tiers there are, checks how many are reached. tierReached counts from 0:
    // with three tiers and tierReached 0, three slots and one check are visible; -1 leaves all
    // checks hidden. Art without one of these parts is passed over.
    if (art.has("inst_checkSlot" + number)) art.find("inst_checkSlot" + number)->visible = tier < tierCount;
    if (art.has("inst_check" + number)) art.find("inst_check" + number)->visible = tier <= tierReached;
  }
}

// What a row and a toast have in common.
std::shared_ptr<Clip> makePlaque(const PlayerAchievement& achievement, int frame, int tierReached) {
  constexpr double Scale = 0.85;
  constexpr int CompletedRibbon = PlayerAchievement::HighestLevel + 1;
  constexpr std::uint32_t CompletedTitleColor = 0xEEBB00;
  const auto art = Platform::the().symbols->create("link_cheevos_module");
  art->gotoAndStop(frame);
  art->setScaleX(Scale);
  art->setScaleY(Scale);

  const auto title = art->findAs<TextField>("inst_cheevoTitle");
  Util::setText(title, achievement.name());
  if (achievement.completed()) title->setTextFormat({.color = CompletedTitleColor});
  showChecks(*art, achievement.tierCount(), tierReached);
  // The ribbon's frames follow the levels from 1 up, with the completed one after the highest. A
  // level below 1 is raised to frame 1.
  art->findAs<Clip>("inst_ribbon")
      ->gotoAndStop(achievement.completed()
                        ? CompletedRibbon
                        : std::clamp(achievement.level(), 1, PlayerAchievement::HighestLevel));
  const auto fill = art->find("inst_fill");
  // The mask is a part of its own and stays put when writeProgress() shifts the fill, so what
  // slides out of the bar is cut off.
  fill->setMask(art->find("inst_fillMask"));
  fill->setColorTransform(fillTint(achievement.getRibbonColor()));
  return art;
}

// Across the whole bar, in place of the two numbers.
void writeComplete(const Clip& art) {
  art.findAs<TextField>("inst_meterGoal_txt")->setText("");
  const auto field = art.findAs<TextField>("inst_meterProgress_txt");
  field->setWidth(2 * field->boxWidth());
  Util::setText(field, L["CHALLENGE_COMPLETE"]);
  field->setTextFormat({.align = TextAlign::Center});
}

void writeProgress(const Clip& art, const PlayerAchievement& achievement) {
  constexpr double FillTravel = 230;
  const auto writeFigures = [&](const char* field, const std::string& text) {
    Util::setText(art.findAs<TextField>(field), text, {.useLocale = false});
  };
  writeFigures("inst_meterProgress_txt", Util::numberFormat(achievement.progress()) + "/");
  writeFigures("inst_meterGoal_txt", Util::numberFormat(achievement.getCurrentTierTarget()));
  const auto fill = art.find("inst_fill");
  // Moves left by the part still to do: at a tier progress of 0.25 that is 0.75 * 230 = 172.5, at
  // 1 nothing. The shift starts from where the art has the fill, so it may be done only once per
  // clip.
  fill->setX(fill->x() - (1 - achievement.getTierProgress()) * FillTravel);
}

}  // namespace

std::shared_ptr<VortTexture> AchievementPlaque::forRow(const PlayerAchievement& achievement) {
  constexpr GlowFilter GoldOutline{.color = 0x220000, .blurX = 4, .blurY = 4, .strength = 4};
  const auto art = makePlaque(achievement, RowFrame, achievement.getTierCompleted());
  Util::setText(art->findAs<TextField>("inst_cheevoTask"), achievement.task());
  if (achievement.completed()) {
    writeComplete(*art);
    art->find("inst_cheevoTitle")->setFilters({GoldOutline});
  } else {
    writeProgress(*art, achievement);
  }
  return VortUtils::displayObjectToTexture(art);
}

std::shared_ptr<VortTexture> AchievementPlaque::forToast(const PlayerAchievement& achievement,
                                                         int tierReached) {
  // A completed achievement shows all its checks, whichever tier the toast is for: with three
  // tiers the index is 2. The bar reads complete in either case, as a toast tells of a tier, not
  // of the way to the next.
  const auto art = makePlaque(achievement, ToastFrame,
                              achievement.completed() ? achievement.tierCount() - 1 : tierReached);
  writeComplete(*art);
  return VortUtils::displayObjectToTexture(art);
}
