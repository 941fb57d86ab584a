/*
 * Builds the parts that the rows of the lives dialog have in common: the paper, two lines of text
 * and a button. The papers are drawn once into an atlas, from which setUp takes the one that fits
 * the row's Paper value. Both kinds of text go through addLine, which cuts them to the paper's
 * width and places them from the row's middle.
 */
#include "game/screens/friends/GiftRow.h"

#include "game/kit/assets/TextStyles.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/ShortText.h"
#include "platform/core/Platform.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

// In the order of the Paper enum, whose value is the index in setUp: Paper::Message is 1 and takes
// the second name.
const std::vector<std::string> PaperNames = {"inst_gift", "inst_message", "inst_friend"};
constexpr double HeadlineSize = 24, SmallPrintSize = 22;

}  // namespace

GiftRow::Sheet GiftRow::makeSheet() {
  constexpr int SheetWidth = 768, SheetHeight = 384;
  return VortUtils::buildTextureAtlas(Platform::the().symbols->create("link_GiftFriend"), PaperNames,
                                      SheetWidth, SheetHeight);
}

void GiftRow::setUp() {
  addChild(make<VortImage>(_sheet->getTexture(PaperNames[static_cast<std::size_t>(_paper)])));
}

void GiftRow::cleanup() {
  // Leaving the parent may give up the last reference to this row, which must live until its
  // children are removed.
  const auto keepAlive = shared_from_this();
  removeFromParent();
  removeChildren();
}

std::shared_ptr<VortTextRendered> GiftRow::addLine(const std::string& text, double size, std::uint32_t color,
                                                   double fromMiddle, double smallestShare) {
  constexpr int Left = 85, Height = 36, WideWidth = 440, NarrowWidth = 195;
  const int width = _paper == Paper::Friend ? NarrowWidth : WideWidth;
  const TextFormat format = {.font = TextStyles::EMBEDDED_FONT_STANDARD, .size = size, .color = color};
  const auto line = addChild(
      make<VortTextRendered>(width, Height, shortenedToFit(text, format, width, smallestShare), format));
  line->setDisposable(false);  // rows leave the list and come back at every letter of a search
  line->setX(Left);
  // In a row 100 high, a headline at -27 stands at 23 and small print at 1 stands at 51.
  line->setY(getHeight() / 2.0 + fromMiddle);
  return line;
}

std::shared_ptr<VortTextRendered> GiftRow::addHeadline(const std::string& text) {
  // On the narrow paper a long name is cut rather than smaller than the line below it.
  const double smallestShare = _paper == Paper::Friend ? SmallPrintSize / HeadlineSize : SmallestTextShare;
  return addLine(text, HeadlineSize, DarkInk, -27, smallestShare);
}

std::shared_ptr<VortTextRendered> GiftRow::addSmallPrint(const std::string& text, std::uint32_t color) {
  return addLine(text, SmallPrintSize, color, 1, SmallestTextShare);
}

std::shared_ptr<Button> GiftRow::addButton(const ButtonStyle& style, const std::string& label,
                                           const Listener& onClick) {
  constexpr double Scale = 0.8, FromRight = 98, Top = 34;
  const auto button = addChild(make<Button>(style, label, onClick));
  button->setScaleX(Scale);
  button->setScaleY(Scale);
  // Measured from the right end, so it fits both widths: 612 on the full paper, 247 on the half
  // one.
  button->setX(getWidth() - FromRight);
  button->setY(Top);
  return button;
}
