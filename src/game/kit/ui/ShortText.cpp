/*
 * Measures the text at full size against the room that the greatest allowed shrinking would give
 * it, and cuts it by its average letter width if it is still too long.
 */
#include "game/kit/ui/ShortText.h"

#include <algorithm>

#include "framework/Util.h"
#include "platform/display/TextField.h"
#include "platform/display/TextUnits.h"

std::string shortenedToFit(const std::string& text, const TextFormat& format, double width,
                           double smallestShare) {
  constexpr double SmallestSize = 15;
  constexpr double ProbeWidth = 1e5, ProbeHeight = 200;
  constexpr std::size_t MostLetters = 200, DotsInLetters = 2;
  const double size = format.size.value_or(SmallestSize);
  // Width 200, size 40 and a share of 0.5 allow a shrink to 20, so 400 of full-size text fits.
  // Shrinking stops at 15, or at the format's own size if that is less.
  const double room = width * size / std::min(size, std::max(SmallestSize, size * smallestShare));
  const std::vector<CodePoint> letters = codePoints(text);
  if (static_cast<double>(letters.size()) * size <= room) return text;

  const auto probe = make<TextField>();
  probe->setEmbedFonts(true);
  probe->setDefaultTextFormat(format);
  probe->setBox(ProbeWidth, ProbeHeight);
  const std::size_t measured = std::min(letters.size(), MostLetters);
  Util::setText(probe, measured < letters.size() ? text.substr(0, letters[measured].byte) : text);
  if (probe->textWidth() <= room && measured == letters.size()) return text;
  // 50 letters that measure 1000 in a room of 400 give 20, of which two make way for the dots.
  const auto fitting =
      static_cast<std::size_t>(static_cast<double>(measured) * room / std::max(room, probe->textWidth()));
  return text.substr(0, letters[std::max(fitting, DotsInLetters) - DotsInLetters].byte) + "...";
}
