/*
 * Builds the gift wrapping from its art and, if there is a card texture, puts the card inside it.
 */
#include "game/screens/panels/CardGift.h"

#include <utility>

#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTexture.h"

CardGift::CardGift(std::shared_ptr<VortTexture> cardTexture) : _cardTexture(std::move(cardTexture)) {}

// The card goes between the back of the wrapping and its front.
void CardGift::setUp() {
  constexpr double CardHeight = 179;
  name = "gift";
  interactive = false;
  const auto art = Platform::the().symbols->create("link_cardGift");
  const auto holder = art->find("inst_cardGift_holder");
  // The holder merely marks the place and turn of the card, so it is hidden before the art is
  // converted.
  holder->visible = false;
  const auto wrapping = addChild(VortUtils::spriteToVortElement(art, {art->name, "inst_front"}));
  if (!_cardTexture) return;
  // Brings any card to the same height: a texture 358 high is scaled by 0.5.
  const double scale = CardHeight / _cardTexture->Height();
  const auto card =
      wrapping->addImage(_cardTexture, holder->x(), holder->y(), scale, scale, holder->rotation());
  card->center();
  // A new child lies on top, so the card has to be moved down under the front.
  wrapping->setChildIndex(card.get(), 1);
}
