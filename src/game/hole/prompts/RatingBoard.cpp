/*
 * Builds the parts that the rating dialogs share from the frames of one clip: rays, board, buttons
 * and gift card. A subclass picks a frame, writes its texts into that art and then calls addBoard,
 * which makes textures of the pieces. Only after that may the dialog move in or out, because both
 * moves use the rays without a check.
 */
#include "game/hole/prompts/RatingBoard.h"

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/StoreSettings.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/RewardAnimation.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTextureAtlas.h"

std::shared_ptr<Clip> RatingBoard::makeArt(int frame) {
  const auto art = Platform::the().symbols->create("link_ratingsPrompt");
  art->gotoAndStop(frame);
  return art;
}

void RatingBoard::addBoard(const std::shared_ptr<Clip>& art, const std::string& piece, Point rayEllipse) {
  constexpr int Rays = 15, DegreesASecond = 30;
  const auto sheet = VortUtils::buildTextureAtlas(art, {piece, "inst_ray"});
  // Added before the board, and so drawn behind it.
  _rays = addChild(
      make<RewardAnimation>(sheet->getTexture("inst_ray"), Rays, DegreesASecond, rayEllipse.x, rayEllipse.y));
  addImage(sheet->getTexture(piece));
}

std::shared_ptr<Button> RatingBoard::addButton(const ButtonStyle& style, const char* labelKey, Point place,
                                               double turn, const Listener& onTap) {
  constexpr double Margin = 18, Scale = 1.12;
  const auto button = addChild(make<Button>(style, L[labelKey], onTap, Margin, TextStyles::IVORY_OUTLINE));
  StoreLook::place(*button, place);
  StoreLook::scale(*button, Scale);
  button->setRotation(turn);
  return button;
}

std::shared_ptr<VortElementContainer> RatingBoard::addGift(Point place) {
  constexpr double Turn = 15, CardScale = 1.3, CountSize = 36, CountHeight = 50, CountShare = 0.8;
  constexpr Point CountInset{36, 30};  // of its middle, from the card's lower right corner
  const auto gift = addChild(make<VortElementContainer>());
  gift->name = "gift";
  StoreLook::place(*gift, place);
  gift->setRotation(Turn);
  const double scale = CardScale * StoreLook::cardScale();
  const auto texture = StoreLook::itemCard(GameSettings::RatingIncentiveBonusItem);
  StoreLook::addCentered(*gift, texture, {}, scale);

  const int quantity = GameSettings::RatingIncentiveBonusQuantity;
  // The card alone means one; from 2 on a count such as "x2" is laid over it.
  if (quantity <= 1) return gift;
  const double width = texture->Width() * scale, height = texture->Height() * scale;
  // The card is centred on the gift's origin, so half its size gives the lower right corner: a
  // card 120 wide puts the count's middle at x = 60 - 36 = 24. As a child of the gift the count
  // shares its turn.
  StoreLook::addText(*gift, "x" + std::to_string(quantity), {TextStyles::RED_GAME, CountSize},
                     width * CountShare, CountHeight, {width / 2 - CountInset.x, height / 2 - CountInset.y});
  return gift;
}

void RatingBoard::moveIn(const Callback<>& onArrived) {
  PopUpDialog::moveIn(onArrived);
  _rays->start();
}

void RatingBoard::moveOut(const Callback<>& onGone) {
  // The rays stop before the base class starts the way out.
  _rays->stop();
  PopUpDialog::moveOut(onGone);
}
