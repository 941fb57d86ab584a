/*
 * Asks the question and turns the tap into a page to open, a reported answer and, for yes and no,
 * the claim dialog. The three handlers meet in answer(), which first closes the dialog and then
 * sends the event. The gift follows from the button alone, whatever the player does on the page.
 */
#include "game/hole/prompts/RatingDialog.h"

#include <cmath>
#include <string>

#include "framework/AppBase.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/hole/prompts/ClaimRewardDialog.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/ui/ArtText.h"
#include "game/kit/ui/Button.h"
#include "game/services/marketing/EventUtils.h"
#include "game/services/marketing/MakersPages.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/TextField.h"
#include "platform/display/TextUnits.h"
#include "platform/services/SystemBrowser.h"

namespace {

// What stands between two "^" keeps the size of the field; the rest is smaller.
void writeStressedTitle(const Clip& art, const std::string& wording) {
  constexpr double SmallShare = 5.0 / 7;
  // Upper case comes first, because it can change the length of the text and so the places of the
  // marks.
  std::string title = LocalizedStrings::toUpperCase(wording);
  const std::size_t first = title.find('^');
  const std::size_t second = first == std::string::npos ? first : title.find('^', first + 1);
  std::erase(title, '^');
  const auto field = writeArtText(art, "inst_havingZinderText", title);
  // Without a pair of marks, or with nothing between them, the whole title keeps its size.
  if (second == std::string::npos || second == first + 1) return;

  // The first mark is gone from the title, so the second place moves one to the left: "ARE YOU
  // ^HAPPY^ NOW" has marks at 8 and 14, and the stressed part runs from 8 to 13. The places found
  // are bytes, hence the conversion to the UTF-16 units that the field counts.
  const int begin = utf16Length(title.substr(0, first)), end = utf16Length(title.substr(0, second - 1));
  // Read before the smaller format replaces it; a size of 70 leaves 50 for the rest.
  const double size = field->textFormat().size.value_or(0);
  field->setTextFormat({.size = std::floor(size * SmallShare)});
  field->setTextFormat({.size = size}, begin, end);
}

}  // namespace

void RatingDialog::initDialog() {
  constexpr int Question = 1;
  constexpr double CloseScale = 0.7, CloseTurn = 15;
  const auto art = makeArt(Question);
  writeStressedTitle(*art, L["RATINGS_HAVING_ZINDER"]);
  writeArtText(*art, "inst_TellUsText", L["RATINGS_TELL_US"]);
  addBoard(art, "inst_rateDialog", {160, 80});
  addButton(ButtonStyle::WhiteBig, "NOT_REALLY", {-175, -50}, 1.5, bind(&RatingDialog::onNo))->name = "no";
  addButton(ButtonStyle::OrangeBig, "YOU_BET", {195, -50}, -2, bind(&RatingDialog::onYes))->name = "yes";
  addGift({205, 120});

  initCloseButton(ButtonStyle::RedX, "", 335, -165);
  _closeButton->name = "close";
  StoreLook::scale(*_closeButton, CloseScale);
  _closeButton->setRotation(CloseTurn);
  showCloseButton();
  // The pieces above are placed around the dialog's origin, which goes to the middle of the
  // screen.
  StoreLook::place(*this, {AppBase::ScreenWidth / 2.0, AppBase::ScreenHeight / 2.0});
}

void RatingDialog::onYes() {
  ZIREvaInterface::rateApp();
  answer("yes", [] { ClaimRewardDialog::open(); });
}

void RatingDialog::onNo() {
  const std::string& url = GameSettings::RatingNotHavingFunURL;
  // The support page also serves when no separate page for unhappy players is set.
  url.empty() || url == GameSettings::SupportURL ? MakersPages::showSupport()
                                                 : Platform::the().browser->open(url);
  answer("no", [] { ClaimRewardDialog::open(); });
}

void RatingDialog::onClickClose(Event&) {
  // No callback, so no claim dialog follows.
  answer("close", nullptr);
}

void RatingDialog::answer(const char* response, const Callback<>& onClosed) {
  close(onClosed);
  ValueMap figures;
  figures["rate_response"] = response;
  EventUtils::customEvent("rate_now", 1, "n/a", {"marketing", "rate_now_prompt", "n/a"}, figures);
}
