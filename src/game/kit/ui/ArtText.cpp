/*
 * Fits text into named fields of authored art. One function sets the text and moves the box down
 * by half of the height left over; the other first cuts the text to the box's width.
 */
#include "game/kit/ui/ArtText.h"

#include "framework/Util.h"
#include "game/kit/ui/ShortText.h"
#include "platform/display/DisplayContainer.h"
#include "platform/display/TextField.h"

std::shared_ptr<TextField> writeArtText(const DisplayContainer& art, std::string_view field,
                                        std::string_view text) {
  const auto box = art.findAs<TextField>(field);
  if (!box) return nullptr;
  const auto letterSize = [&] { return box->textFormat().size.value_or(0); };
  const double sizeBefore = letterSize();
  Util::setText(box, text);
  // A line that shrinks from size 30 to 24 leaves 6, so its box moves down by 3.
  const double spare = box->multiline() ? box->boxHeight() - 2 * TextField::Gutter - box->textHeight()
                                        : sizeBefore - letterSize();
  box->setY(box->y() + spare / 2);
  return box;
}

void writeOutsideText(const DisplayContainer& art, std::string_view field, const std::string& text) {
  const auto box = art.findAs<TextField>(field);
  Util::setText(box, shortenedToFit(text, box->defaultTextFormat(), box->boxWidth()));
}
