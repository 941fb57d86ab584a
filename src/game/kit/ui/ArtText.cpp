#include "game/kit/ui/ArtText.h"

#include "framework/Util.h"
#include "game/kit/ui/ShortText.h"
#include "platform/display/DisplayContainer.h"
#include "platform/display/TextField.h"

std::shared_ptr<TextField> writeArtText(const DisplayContainer& art, std::string_view field,
                                        std::string_view text) {
  const auto box = art.findAs<TextField>(field);
  Util::setText(box, text);
  if (box && box->multiline())
    box->setY(box->y() + (box->boxHeight() - box->textHeight()) / 2 - TextField::Gutter);
  return box;
}

void writeOutsideText(const DisplayContainer& art, std::string_view field, const std::string& text) {
  const auto box = art.findAs<TextField>(field);
  Util::setText(box, shortenedToFit(text, box->defaultTextFormat(), box->boxWidth()));
}
