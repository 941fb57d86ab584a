/*
 * Lays a text out at the tallest height allowed, then shrinks the field to the text plus a gutter
 * above and below.
 */
#include "game/services/marketing/campaign/MessageBody.h"

#include <algorithm>

#include "framework/Util.h"
#include "platform/display/TextField.h"

void writeMessageBody(const std::shared_ptr<TextField>& field, std::string_view text, double tallest) {
  field->setMultiline(true);
  field->setWordWrap(true);
  field->setAutoSize(AutoSize::None);
  field->setHeight(tallest);
  Util::setText(field, text);
  field->setHeight(std::min(tallest, field->textHeight() + 2 * TextField::Gutter));
}
