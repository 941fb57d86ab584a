#include "game/screens/panels/GetMoreLivesDialog.h"

#include <algorithm>
#include <memory>
#include <string>
#include <utility>

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/ui/GenericDialog.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"

namespace {

// A heart, and below it the time to wait.
class NextLife : public DisplayContainer {
 public:
  void setUp() override {
    constexpr double Width = 440, Height = 66, TextY = 46, HeartScale = 1.7;
    if (const auto heart = Platform::the().symbols->create("link_lifeIcon")) {
      heart->setScaleX(HeartScale);
      heart->setScaleY(HeartScale);
      addChild(heart);
    }
    _text = make<TextField>();
    _text->setDefaultTextFormat({.font = TextStyles::EMBEDDED_FONT_STANDARD,
                                 .size = 30,
                                 .color = 0x4A210B,
                                 .align = TextAlign::Center});
    _text->setBox(Width, Height);
    _text->setX(-Width / 2);
    _text->setY(TextY);
    addChild(_text);
    addEventListener("enterFrame", Listener(bind(&NextLife::tell)).weak());
    tell();
  }

 private:
  void tell() {
    PlayerItems::updateLives();
    const auto next = PlayerItems::getTimeNextLife();
    if (PlayerItems::getLives() > 0 || !next) return write(L["YOU_GOT_LIFE"]);
    const double seconds = std::max(0.0, (*next - Platform::the().clock->wallClockMs()) / 1000);
    write(L["NEXT_LIFE"] + " " +
          LocalizedStrings::fill(L["NEW_LIFE_IN"], {{"%num%", Util::formatTimeRemaining(seconds)}}));
  }

  void write(const std::string& text) {
    if (text != std::exchange(_shown, text)) Util::setText(_text, text);
  }

  std::shared_ptr<TextField> _text;
  std::string _shown;
};

}  // namespace

void GetMoreLivesDialog::show(const Callback<>& onClose) {
  constexpr int HeartY = -22;
  GenericDialog::showDialog(L["OUT_OF_LIVES"], "", make<NextLife>(), onClose, 0, "", 0, HeartY);
}
