/*
 * Slides a masked strip of four alternating pictures behind a window two pictures wide.
 * buildProgressBar makes the strip, so it has to run before showDiscard, which only retargets the
 * strip's x.
 */
#include "game/hole/challenges/ChallengeUIAlt.h"

#include "framework/easing/GenericEaser.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/hud/HudPicture.h"
#include "renderer/elements/VortImage.h"

void ChallengeUIAlt::buildProgressBar() {
  constexpr double SocketY = 4;
  constexpr Rect Window{10, 3, 2 * SPACING, SPACING};
  const auto socket = addSocket(SocketY);
  socket->addImage(hudPicture("socket_1"), 0, 0, 0.59, 1.06);
  const auto mask = addMask(*socket, Window);
  _strip = socket->addChild(make<VortElementContainer>());
  _strip->setX(Window.right());  // nothing shows before the first discard
  _strip->setY(Window.y);
  for (int i = 0; i < 4; ++i) {
    const char* const colour = i % 2 == 0 ? "red_black_swapIcon0001" : "red_black_swapIcon0002";
    _strip->addImage(hudPicture(colour), i * SPACING, 0)->setMask(mask);
  }
  socket->addImage(hudPicture("socket_colorSwap"));
  addNumberBesideSocket();
}

void ChallengeUIAlt::showDiscard(const GameCard& card) {
  constexpr double RedX = 10, Seconds = 0.15;
  // A card that isn't plain leaves the strip where it is.
  if (!card.isPlain()) return;
  const bool isRed = card.Suit >= GameCard::SUIT_DIAMONDS;
  // Red moves the strip to 10, which puts pictures 0 and 1 in the window; black moves it to 10 -
  // 45 = -35, which puts 1 and 2 there.
  retarget(_stripTween, _strip, "x", isRed ? RedX : RedX - SPACING, Seconds, GenericEaser::LINEAR);
}
