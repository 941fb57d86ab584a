/*
 * Shows a won prize on a board with one button, and has it claimed when the dialog closes. The
 * constructor registers the claim with the base class, so the button needs only to close. The
 * board is baked into one texture after its texts and prize are set, and the animation behind it
 * starts once the dialog is visible. cleanup stops the animation and frees that texture.
 */
#include "game/screens/daily/RewardScreen.h"

#include <utility>

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PremiumItems.h"
#include "game/kit/ui/ArtText.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/RewardAnimation.h"
#include "game/screens/daily/PrizeArt.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

std::string prizeLine(const messages::Prize& prize) {
  // Only exactly one takes the singular text. Both placeholders are filled in either case, so a
  // text may use the name, the number or both.
  const bool isOne = prize.quantity() == 1;
  const char* const lives = isOne ? "DAILY_EARN_LIFE" : "DAILY_EARN_LIVES";
  const char* const items = isOne ? "DAILY_EARN_POWERUP" : "DAILY_EARN_POWERUPS";
  return LocalizedStrings::fill(
      L[prize.type() == messages::Prize::LIVES ? lives : items],
      {{"%powerup%", PremiumItems::getName(prize.item_id())}, {"%num%", std::to_string(prize.quantity())}});
}

}  // namespace

RewardScreen::RewardScreen(std::string title, messages::Prize prize, const Callback<>& onClaimPrize,
                           std::string rewardText, int day)
    : DialogBase(true, false),
      _title(std::move(title)),
      _prize(std::move(prize)),
      _rewardText(std::move(rewardText)),
      _day(day) {
  callOnClose(onClaimPrize);
}

std::shared_ptr<RewardScreen> RewardScreen::instance() {
  return findOpen<RewardScreen>();
}

void RewardScreen::initDialog() {
  addBoard();
  addClaimButton();
}

void RewardScreen::addBoard() {
  const auto art = Platform::the().symbols->create("link_dailyMode_rewardDialog");
  writeArtText(*art, "inst_title", LocalizedStrings::toUpperCase(_title));
  // A text from the caller goes before the line made from the prize; DailyScreen passes an empty
  // one and gets that line.
  writeArtText(*art, "inst_rewardText", _rewardText.empty() ? prizeLine(_prize) : _rewardText);
  art->find("inst_dayTag")->visible = _day > 0;
  // The day counts from 1 here, with 0 for no tag, while writeDay counts from 0. A tally of 4 is
  // passed on as 3 and reads as 4 again.
  if (_day > 0) PrizeArt::writeDay(*art, _day - 1);
  PrizeArt::show(*art->findAs<Clip>("inst_reward"), _prize);
  _dialogContent = addChild(make<VortImage>(VortUtils::displayObjectToTexture(art)));
}

void RewardScreen::addClaimButton() {
  constexpr Point At{60, 254};
  constexpr double Turn = -2, Scale = 1.2;
  // The claim button takes the role of the base class's close button and shares its handler.
  _closeButton =
      addChild(make<Button>(ButtonStyle::OrangeBig, L["CLAIM_PRIZE"], bind(&RewardScreen::onClickClose)));
  _closeButton->name = "claim";
  _closeButton->setX(At.x);
  _closeButton->setY(At.y);
  _closeButton->setRotation(Turn);
  _closeButton->setScaleX(Scale);
  _closeButton->setScaleY(Scale);
}

void RewardScreen::moveIn(const Callback<>& onArrived) {
  constexpr Point At{480, 360};
  constexpr double FromY = -300, Seconds = 0.5;
  setX(At.x);
  // Only the height is eased, from above the screen, so x has to be set before.
  slideIn(FromY, At.y, Seconds, onArrived);
}

void RewardScreen::onVisible() {
  constexpr double X = 50, Scale = 1.4;
  // Index 0 puts the rays behind the board and the button, and they take no taps.
  _animation = addChildAt(make<RewardAnimation>(), 0);
  _animation->interactive = false;
  _animation->setX(X);
  _animation->setScaleX(Scale);
  _animation->setScaleY(Scale);
  _animation->start();
}

void RewardScreen::moveOut(const Callback<>& onGone) {
  constexpr double ToY = -500, Seconds = 0.2;
  slideOut(ToY, Seconds, onGone);
  // Closing is told as soon as the slide has been started, without waiting for its 0.2 seconds.
  tellClosed();
}

void RewardScreen::cleanup() {
  // The animation is missing if the dialog went before it became visible. Emptying both members
  // first keeps a second cleanup from stopping or disposing them again.
  if (const auto animation = std::exchange(_animation, nullptr)) animation->stop();
  if (const auto content = std::exchange(_dialogContent, nullptr)) content->texture()->Atlas.dispose();
  DialogBase::cleanup();
}
