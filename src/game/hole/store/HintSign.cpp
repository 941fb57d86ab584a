#include "game/hole/store/HintSign.h"

#include <algorithm>

#include "framework/AppBase.h"
#include "game/hole/modes/TopBarRoom.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/assets/TextStyles.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTexture.h"

// It leaves the ranks of the highest cards in sight: the player is to choose one. Where they leave little
// room the plank is low and broad, and hangs partly above the screen.
void HintSign::setUp() {
  constexpr double PaperTop = 0.09, PaperBottom = 0.6, Bottom = 0.8, RopesAbove = 0.2;  // of its height
  constexpr double TextWidthShare = 0.8, TextSize = 28, LowHeight = 0.55, MostBreadth = 1.35;
  constexpr double LettersBelowMiddle = 3;  // of their box
  name = "storeHint";
  const auto plank = StoreLook::piece("inst_storeTutorialPlank");
  const TopBarRoom room = topBarRoom();
  const double scale = std::min(1.0, room.width / plank->Width());
  _isLow = room.height < Bottom * LowHeight * plank->Height() * scale;
  const double width =
      plank->Width() * (_isLow ? std::clamp(room.width / plank->Width(), 1.0, MostBreadth) : 1);
  const double height = plank->Height() * (_isLow ? LowHeight : 1);
  _shownY = std::min(0.0, room.height - Bottom * height * scale);
  _hiddenY = -2 * height;

  const auto picture = addImage(plank, -width / 2, -height * RopesAbove);
  picture->setScaleX(picture->scaleX() * width / plank->Width());
  picture->setScaleY(picture->scaleY() * height / plank->Height());
  const double top = std::max(PaperTop * height, -_shownY / scale), bottom = PaperBottom * height;
  _text =
      StoreLook::addText(*this, "", {TextStyles::BROWN_STANDARD, TextSize, TextAlign::Center, true},
                         width * TextWidthShare, bottom - top, {0, (top + bottom) / 2 - LettersBelowMiddle});
  StoreLook::scale(*this, scale);
  StoreLook::place(*this, {AppBase::ScreenWidth / 2.0, _hiddenY});
}

void HintSign::drop(const std::string& text, VortElementContainer& layer) {
  constexpr double Seconds = 0.4;
  std::string line = text;
  if (_isLow) std::erase(line, '\n');  // which only scripts without spaces have here
  _text->setText(line);
  layer.addChild(self(this));
  _motion.moveTo(self(this), "y", _shownY, Seconds, GenericEaser::BOUNCE);
}

void HintSign::raise(const Callback<>& onGone) {
  constexpr double Seconds = 0.2;
  _motion.moveTo(self(this), "y", _hiddenY, Seconds, GenericEaser::POWERIN, [sign = self(this), onGone] {
    sign->removeFromParent();
    onGone();
  });
}

const std::string& HintSign::text() const {
  return _text->text();
}
