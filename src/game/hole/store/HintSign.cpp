#include "game/hole/store/HintSign.h"

#include <algorithm>

#include "framework/AppBase.h"
#include "game/hole/achievements/AchievementNotification.h"
#include "game/hole/modes/TopBarRoom.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/assets/TextStyles.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTexture.h"

void HintSign::setUp() {
  constexpr double AboveScreenShare = 0.2;  // of the plank: its ropes
  constexpr double TextWidthShare = 0.8, TextHeightShare = 0.52, TextYShare = 0.35, TextSize = 28;
  name = "storeHint";
  const auto plank = StoreLook::piece("inst_storeTutorialPlank");
  const double width = plank->Width(), height = plank->Height();
  addImage(plank, -width / 2, -height * AboveScreenShare);
  _text = StoreLook::addText(*this, "", {TextStyles::BROWN_STANDARD, TextSize, TextAlign::Center, true},
                             width * TextWidthShare, height * TextHeightShare, {0, height * TextYShare});
  StoreLook::scale(*this, std::min(1.0, topBarRoom().width / width));
  _hiddenY = -2 * height;
  StoreLook::place(*this, {AppBase::ScreenWidth / 2.0, _hiddenY});
}

void HintSign::drop(const std::string& text, VortElementContainer& layer) {
  constexpr double Seconds = 0.4;
  _text->setText(text);
  _noToasts = AchievementNotification::takePlace("power-up's hint");
  layer.addChild(self(this));
  _motion.moveTo(self(this), "y", 0, Seconds, GenericEaser::BOUNCE);
}

void HintSign::raise(const Callback<>& onGone) {
  constexpr double Seconds = 0.2;
  _motion.moveTo(self(this), "y", _hiddenY, Seconds, GenericEaser::POWERIN, [sign = self(this), onGone] {
    sign->removeFromParent();
    sign->_noToasts.release();
    onGone();
  });
}

const std::string& HintSign::text() const {
  return _text->text();
}
