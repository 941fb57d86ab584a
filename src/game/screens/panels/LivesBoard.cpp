/*
 * Builds the board of life offers from symbol art and lays live buttons, a countdown and a check
 * box target over it. setUp fills one Clip with texts, sockets and panels, then converts it to
 * renderer elements, so whatever belongs to the art must be written before that conversion.
 * chooseFormat picks the rows, and addPanel makes a panel for each offer in them and files its
 * button under that Offer. The countdown stays a text of its own because it changes after the art
 * is converted.
 */
#include "game/screens/panels/LivesBoard.h"

#include <cmath>
#include <optional>
#include <string>

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/settings/StoreSettings.h"
#include "game/kit/ui/ArtText.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/ButtonUtils.h"
#include "game/services/marketing/TapjoyInterface.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "platform/display/TextUnits.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortTarget.h"
#include "renderer/elements/VortTextRendered.h"

namespace {

using Offer = LivesBoard::Offer;

struct OfferRow {
  Offer left;
  std::optional<Offer> right = {};  // none: the left one is wide
};
using OfferRows = std::array<OfferRow, 2>;
// Rows run from top to bottom. The order of the formats matters to chooseFormat, which steps down
// from one with Free to reach one without it; format 0 must therefore never contain Free, or the
// loop there would run below the array.
constexpr std::array<OfferRows, 4> Formats = {{
    {{{Offer::Refill}, {Offer::Ask}}},
    {{{Offer::Refill}, {Offer::Free, Offer::Ask}}},
    {{{Offer::Refill}, {Offer::Expand, Offer::Ask}}},
    {{{Offer::Refill, Offer::Expand}, {Offer::Free, Offer::Ask}}},
}};

struct OfferLook {
  const char *name, *symbol, *buttonPlace;
  const ButtonStyle &halfStyle, &wideStyle;
};
// Indexed by Offer, so the rows must keep the order of the enum. Only the last one changes its
// style when the panel is wide.
const OfferLook OfferLooks[LivesBoard::OfferCount] = {
    {"refill", "link_LifeRequestRefill", "inst_refillButton", ButtonStyle::OrangeMed, ButtonStyle::OrangeMed},
    {"expand", "link_LifeRequestExpand", "inst_expandButton", ButtonStyle::GreenMed, ButtonStyle::GreenMed},
    {"free", "link_LifeRequestFree", "inst_freeButton", ButtonStyle::White2Med, ButtonStyle::White2Med},
    {"ask", "link_LifeRequestAsk", "inst_askButton", ButtonStyle::GreenMed, ButtonStyle::GreenBig},
};

constexpr double OfferRowsX = 7;

// Without an offer wall that pays in lives, the next simpler format that does without it.
const OfferRows& chooseFormat() {
  int index = GameSettings::GetMoreLivesDialog;
  // A setting outside 0 to 3 counts as 0.
  if (index < 0 || index >= std::ssize(Formats)) index = 0;
  const bool hasWall = TapjoyInterface::shouldShowLivesOfferWall() &&
                       !GameSettings::LivesCurrencyID.empty() && Gateway::hasServerConnection();
  while (!hasWall && Formats[index].back().left == Offer::Free) --index;
  return Formats[index];
}

std::string withNumber(const char* key, int number) {
  return LocalizedStrings::fill(L[key], {{"%num%", std::to_string(number)}});
}

// Answers the label of the panel's button. Prices come later.
std::string writePanel(const Clip& panel, Offer offer) {
  // The number shown is the cap itself, not the lives still lacking: with 3 lives of 5 the text is
  // REFILL_NOW with 5, and from 5 lives on it is REFILL_FULL with 5.
  const int cap = PlayerItems::getNumLivesCanEarn();
  switch (offer) {
    case Offer::Refill:
      writeArtText(panel, "inst_text1", L["INSTANT_REFILL"]);
      writeArtText(panel, "inst_count", "x" + std::to_string(cap));
      writeArtText(panel, "inst_text2",
                   withNumber(PlayerItems::getLives() < cap ? "REFILL_NOW" : "REFILL_FULL", cap));
      return "";
    case Offer::Expand:
      writeArtText(panel, "inst_text1", L["EXPAND_LIVES"]);
      writeArtText(panel, "inst_text2", withNumber("INCREASE_STORAGE", GameSettings::MaxLives));
      return "";
    case Offer::Free:
      writeArtText(panel, "inst_text1", "TAPJOY");
      return L["FREE_LIVES"];
    default:
      writeArtText(panel, "inst_text1", L["REQUEST_LIVES"]);
      return LocalizedStrings::toUpperCase(L["ASK_FRIENDS"]);
  }
}

// The heart is a word of the sentence: it stands in a gap of spaces.
void writeToggle(const DisplayContainer& toggle) {
  constexpr std::string_view Mark = "%heart%";
  const auto heart = toggle.find("inst_heart");
  // A probe text: its character 1 is a space, measured here before the real text replaces it. The
  // lower limit of 1 keeps the division below from meeting a zero when no bounds come back.
  const auto field = writeArtText(toggle, "inst_text", "x x");
  const double fullSize = field->textFormat().size.value_or(1);
  const double spaceWidth = std::max(1.0, field->charBoundaries(1).value_or(Rect()).width);

  std::string text = L["TOGGLE_LIVES"];
  const std::size_t mark = text.find(Mark);
  heart->visible = mark != std::string::npos;
  // Rounded up, so that the gap is never narrower than the heart. A heart 30 wide and spaces of 8
  // give 4 spaces, a gap of 32 and a margin of 1 on either side.
  const double spaces = std::ceil(heart->width() / spaceWidth);
  const double margin = (spaces * spaceWidth - heart->width()) / 2;
  if (heart->visible) text.replace(mark, Mark.size(), static_cast<std::size_t>(spaces), ' ');
  Util::setText(field, text);
  // find counts bytes and charBoundaries counts UTF-16 units. Without the conversion an accented
  // letter before the mark would shift the heart to the right.
  const auto gap = heart->visible ? field->charBoundaries(utf16Length(text.substr(0, mark))) : std::nullopt;
  if (!gap) return;
  // If the sentence ends up in smaller letters than the probe, the heart shrinks with them: size
  // 18 after 24 gives 0.75 in an unscaled field.
  const double scale = field->textFormat().size.value_or(fullSize) / fullSize * field->scaleX();
  heart->setScaleX(scale);
  heart->setScaleY(scale);
  heart->setX(field->x() + gap->x * field->scaleX() + margin * scale);
}

}  // namespace

void LivesBoard::setUp() {
  constexpr double CheckBoxSize = 60;
  const auto art = Platform::the().symbols->create("link_LifeRequest");
  const auto toggle = art->findAs<DisplayContainer>("inst_toggle");
  Util::setText(std::dynamic_pointer_cast<TextField>(art->childByName("inst_text")), L["GET_MORE_LIVES"]);
  writeToggle(*toggle);
  addCountdown(*art);
  addRows(*art);

  // Index 0 puts the face behind the countdown and the buttons, which are already children by now.
  // The check mark and the label are named because they must remain elements of their own, to be
  // shown and hidden later.
  const auto face =
      addChildAt(VortUtils::spriteToVortElement(art, {art->name, "inst_Check", "inst_next"}), 0);
  _check = face->findChildByName("inst_Check");
  _nextLabel = face->findChildByName("inst_next");
  _checkBox = addChild(make<VortTarget>(CheckBoxSize, CheckBoxSize));
  _checkBox->name = "reminder";
  _checkBox->setX(toggle->x());
  _checkBox->setY(toggle->y());
}

void LivesBoard::addRows(Clip& art) {
  constexpr double FirstTop = 164, RowStep = 192;
  double top = FirstTop;
  // The tops come to 164 and 356. A socket enters the art before its two panels and so lies
  // beneath them; a wide panel has none.
  for (const OfferRow& row : chooseFormat()) {
    if (row.right) {
      const auto socket = Platform::the().symbols->create("link_LifeRequestSocket");
      socket->setX(OfferRowsX);
      socket->setY(top);
      art.addChild(socket);
      addPanel(art, *row.right, Place::Right, top);
    }
    addPanel(art, row.left, row.right ? Place::Left : Place::Wide, top);
    top += RowStep;
  }
}

void LivesBoard::addPanel(Clip& art, Offer offer, Place place, double top) {
  constexpr int HalfFrame = 1, WideFrame = 2;
  constexpr double LeftX = 10, RightX = 376, HalfY = 8, ButtonHeightShare = 0.88;  // in the socket
  constexpr double TextMargin = 12;
  const bool isWide = place == Place::Wide;
  const OfferLook& look = OfferLooks[offer];
  const auto panel = Platform::the().symbols->create(look.symbol);
  panel->gotoAndStop(isWide ? WideFrame : HalfFrame);
  // With the rows' own 7 added, a left panel stands at 17, a right one at 383 and a wide one at 7.
  panel->setX(OfferRowsX + (isWide ? 0 : place == Place::Left ? LeftX : RightX));
  panel->setY(top + (isWide ? 0 : HalfY));
  art.addChild(panel);

  // The call to writePanel fills in the panel's texts on the way to giving the button its label.
  const auto button = addChild(ButtonUtils::swapMCForButton(panel->find(look.buttonPlace),
                                                            isWide ? look.wideStyle : look.halfStyle,
                                                            writePanel(*panel, offer), {}, TextMargin));
  button->name = look.name;
  // The button is a child of the board and not of the panel, so the panel's position is added to
  // its own.
  button->setX(button->x() + panel->x());
  button->setY(button->y() + panel->y());
  button->scale(1, ButtonHeightShare);
  _buttons[offer] = button;
}

// The countdown goes on from its label, in the same letters.
void LivesBoard::addCountdown(const Clip& art) {
  constexpr int Left = 350, Width = 216, Height = 40;
  const auto label = art.findAs<DisplayContainer>("inst_next");
  const auto field = label->findAs<TextField>("inst_text");
  // Aligned left, the text keeps its beginning in place while the digits change.
  const TextFormat format = field->defaultTextFormat().with({.align = TextAlign::Left});
  _newLifeIn = addChild(make<VortTextRendered>(Width, Height, "", format));
  _newLifeIn->name = "countdown";
  _newLifeIn->setFilters(field->filters());
  _newLifeIn->setX(Left);
  _newLifeIn->setY(label->y() + field->y());
  Util::setText(field, L["NEXT_LIFE"]);
}

// Fractions of a second are dropped: 59.9 is shown as 59.
void LivesBoard::showCountdown(double seconds) {
  _newLifeIn->setText(
      LocalizedStrings::fill(L["NEW_LIFE_IN"], {{"%num%", Util::formatTimeRemaining(std::floor(seconds))}}));
}

// showCountdown sets the text alone and does not make these two visible again.
void LivesBoard::hideCountdown() {
  _nextLabel->visible = _newLifeIn->visible = false;
}
