/*
 * Turns one frame of a character's symbol into an image, parks it a screen height below its place
 * and, after the character's delay, eases it up.
 */
#include "game/kit/ui/Character.h"

#include <memory>

#include "framework/AppBase.h"
#include "framework/TimeMan.h"
#include "framework/easing/GenericEaser.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortElementContainer.h"
#include "renderer/elements/VortImage.h"

void raiseCharacter(VortElementContainer& screen, const Character& character) {
  constexpr double Seconds = 0.45;
  const auto art = Platform::the().symbols->create(character.symbol);
  if (!art) return;
  art->gotoAndStop(character.frame);
  art->setScaleX(character.scale);
  art->setScaleY(character.scale);
  const auto image = screen.addImage(VortUtils::displayObjectToTexture(art), character.place.x,
                                     character.place.y + AppBase::ScreenHeight);
  // The delay may outlast the screen, so the image is held weakly and a rise off stage is dropped.
  const auto rise = [image = std::weak_ptr(image), to = character.place.y] {
    const auto risen = image.lock();
    if (!risen || !risen->onStage()) return;
    constexpr double FromBelow = 420;
    // Starts 420 below the goal, not where the image was parked: for y 100 on a screen 600 high it
    // jumps from 700 to 520, then rises to 100.
    GenericEaser::ease(risen, Seconds, GenericEaser::DEACCEL)
        ->addProp("y", to + FromBelow, to)
        ->outliveHole();
  };
  TimeMan::callAfter(rise, character.delaySeconds, 1, false, TimeMan::Lifetime::Program);
}
