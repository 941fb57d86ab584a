/*
 * Marks cards of the current CardBoard with a pulsing glow and, if switched on, an arrow. A
 * pointer is a container in CardEffects that copies the place, scale and rotation of its card
 * once, when it is added, so it does not follow a card that moves later. The list here remembers
 * the pointers weakly, so that clearPointers() can take away those that still exist.
 */
#include "game/hole/tutorial/TutorialCardPointer.h"

#include <utility>
#include <vector>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/CardBoard.h"
#include "game/hole/hud/HudPicture.h"
#include "game/hole/store/StoreLook.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTexture.h"

namespace {

OfHole<std::vector<std::weak_ptr<VortElement>>> cardPointers;

void swing(const std::shared_ptr<VortElement>& element, const char* property, double from, double to) {
  constexpr double Seconds = 0.8;
  HoleEaser::ease(element, Seconds, GenericEaser::WAVE)->addProp(property, from, to)->Repeat = true;
}

// It stands on the side of the card that faces the upper middle of the screen.
void addArrow(VortElementContainer& pointer) {
  constexpr double Near = 65, Far = 75;
  constexpr Point From{AppBase::ScreenWidth / 2.0, AppBase::ScreenHeight / 5.0};
  const auto arrow = pointer.addImage(hudPicture("PointerArrow"));
  arrow->name = "arrow";
  arrow->setOffsetX(arrow->texture()->Width() / 2);
  // The arrow is a child of the pointer and turns with it, so the pointer's rotation is taken off
  // the angle measured on the screen.
  arrow->setRotation(Util::getAngleFromTwoPoints(From.x, From.y, pointer.x(), pointer.y()) -
                     pointer.rotation() + 90);
  swing(arrow, "offsetY", -Near, -Far);
}

}  // namespace

void TutorialCardPointer::addCardPointer(const std::shared_ptr<GameCard>& card) {
  constexpr double FadeSeconds = 0.5;
  constexpr Point Middle{-1, 0};
  if (!switches->Enabled || (switches->DrawButtonOnly && card != CardBoard::current()->DrawButton)) return;

  const auto pointer = CardBoard::current()->CardEffects->addChild(make<VortElementContainer>());
  pointer->name = "cardPointer";
  pointer->interactive = false;
  StoreLook::place(*pointer, {card->x(), card->y()});
  StoreLook::scale(*pointer, card->scaleX());
  pointer->setRotation(card->rotation());
  StoreLook::addCentered(*pointer, StoreLook::card("CardBorder"), Middle);
  swing(StoreLook::addCentered(*pointer, StoreLook::card("CardGlow"), Middle), "alpha", 0, 1);
  if (switches->ArrowEnabled) addArrow(*pointer);
  HoleEaser::fadeIn(pointer, FadeSeconds);
  cardPointers->push_back(pointer);
}

void TutorialCardPointer::clearPointers() {
  // The list is emptied before the first removal, and a pointer that no longer exists is skipped.
  for (const auto& kept : std::exchange(*cardPointers, {})) {
    if (const auto pointer = kept.lock()) pointer->removeFromParent();
  }
}

int TutorialCardPointer::count() {
  // An entry counts until clearPointers(), even when its element is gone.
  return static_cast<int>(cardPointers->size());
}
