/*
 * Shows the prizes of an event in a dialog that slides in from above. show() takes the prizes from
 * the event, and initDialog() writes them into the art, one row for each place, before the art is
 * turned into a single picture. The close button is made separately from that picture. moveIn()
 * and moveOut() supply the vertical position, and cleanup() disposes of the picture's atlas.
 */
#include "game/screens/tournament/TournamentRewards.h"

#include "framework/AppBase.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PremiumItems.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/kit/ui/ArtText.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/ButtonUtils.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

// This lies a whole screen height above the resting place of half the height that moveIn() uses.
constexpr double PrizesHiddenY = -AppBase::ScreenHeight / 2.0;

std::string prizeLines(const ValueList& prizes) {
  std::string lines;
  for (const Value& entry : prizes) {
    const ValueMap& prize = entry.map();
    // Empty entries add no line, and the break is put before a line rather than after it, so the
    // text neither starts nor ends with one.
    if (prize.empty()) continue;
    const int item = prize["item"].integer(), count = prize["quantity"].integer();
    const std::string name =
        item == PremiumItems::ITEMID_LIFE ? L[count == 1 ? "LIFE" : "LIVES"] : PremiumItems::getName(item);
    if (!lines.empty()) lines += '\n';
    lines += LocalizedStrings::fill(L["LINE_ITEM"], {{"%item%", name}, {"%num%", std::to_string(count)}});
  }
  return lines;
}

void fillPlaces(DisplayContainer& notices, const ValueList& places) {
  const auto rows = notices.children();
  for (std::size_t i = 0; i < rows.size(); ++i) {
    // Rows without a place are taken out of the art. Places beyond the last row are not shown,
    // because the loop counts rows.
    if (i >= places.size()) {
      rows[i]->removeFromParent();
      continue;
    }
    const auto& row = static_cast<const DisplayContainer&>(*rows[i]);
    // Places count from 0 here and from 1 in the texts, so the first row asks for "PLACE1".
    const std::string place = L["PLACE" + std::to_string(i + 1)];
    writeArtText(row, "inst_placeText",
                 LocalizedStrings::fill(L["TOURNAMENT_PRIZE_PLACE"], {{"%place%", place}}));
    writeArtText(row, "inst_lineItemText", prizeLines(places[i].list()));
  }
}

}  // namespace

void TournamentRewards::show(const TournamentEvent& event) {
  make<TournamentRewards>(event.getPrizes())->show();
}

void TournamentRewards::closeOpenDialog() {
  if (const auto dialog = findOpen<TournamentRewards>()) dialog->close();
}

// The texts have to be written before displayObjectToTexture(), as later changes to the art would
// not reach the picture. Only x is set here; moveIn() brings y.
void TournamentRewards::initDialog() {
  const auto art = Platform::the().symbols->create("link_tournamenPrizeDialog");
  writeArtText(*art, "inst_header", L["TOURNAMENT_PRIZE_HEADER"]);
  writeArtText(*art, "inst_awarded", L["TOURNAMENT_AWARDED"]);
  fillPlaces(*art->findAs<DisplayContainer>("inst_prizeNotices"), _places);
  _closeButton = ButtonUtils::swapMCForButton(art->find("inst_OKButton"), ButtonStyle::White2Med, L["OK"],
                                              bind(&TournamentRewards::onClickClose));
  _closeButton->name = "ok";
  _picture = addImage(VortUtils::displayObjectToTexture(art));
  showCloseButton();
  setX(AppBase::ScreenWidth / 2.0);
}

void TournamentRewards::moveIn(const Callback<>& onArrived) {
  constexpr double Seconds = 0.3;
  slideIn(PrizesHiddenY, AppBase::ScreenHeight / 2.0, Seconds, onArrived);
}

void TournamentRewards::moveOut(const Callback<>& onGone) {
  constexpr double Seconds = 0.2;
  slideOut(PrizesHiddenY, Seconds, onGone);
}

void TournamentRewards::cleanup() {
  // The texture was made from this dialog's own art in initDialog(), so it is given up along with
  // the dialog.
  _picture->texture()->Atlas.dispose();
  DialogBase::cleanup();
}
