/*
 * Prepares authored symbols for the menus: a still clip with its filters scaled to the screen's
 * density, text in its named fields, and pieces that act as buttons. It holds no state, so each
 * call works on the art it is given.
 */
#include "game/screens/menus/MenuArt.h"

#include "framework/Util.h"
#include "game/kit/ui/ArtText.h"
#include "game/kit/ui/ButtonUtils.h"
#include "platform/core/Platform.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"

std::shared_ptr<Clip> MenuArt::create(std::string_view symbol, int frame) {
  const auto art = Platform::the().symbols->create(symbol);
  art->gotoAndStop(frame);
  art->stopAll();
  Util::scaleFilterTree(*art, VortUtils::ScreenPixelDensity);
  return art;
}

void MenuArt::write(const DisplayContainer& art, std::string_view field, std::string_view text) {
  const auto box = art.findAs<TextField>(field);
  // A missing field takes the other branch as well, as does one of a single line.
  if (box && box->multiline()) {
    Util::setText(box, text);  // from the top of its box
  } else {
    writeArtText(art, field, text);
  }
}

void MenuArt::makeButton(const std::shared_ptr<DisplayObject>& piece, const Callback<>& onPressed,
                         const Callback<>& onTouched) {
  piece->handCursor = true;
  piece->cacheScale = VortUtils::ScreenPixelDensity;
  // Weak captures matter here: the listener lives on the piece itself, and a strong pointer back
  // would keep both alive for good.
  const auto press = [piece = std::weak_ptr(piece), onPressed = onPressed.weak(),
                      onTouched = onTouched.weak()](Event& tap) {
    tap.stopPropagation();
    onTouched();
    const auto act = [button = piece.lock(), onPressed] {
      if (button->onStage()) onPressed();
    };
    ButtonUtils::pulseButton(piece.lock(), act, false);
  };
  piece->addEventListener(Util::TouchClickEvent, Listener(press));
}
