/*
 * Opens one dialog over another to show how they stack. The button of the page makes a Sign, whose
 * own button makes a SmallSign on top, and the script in moments() taps its way up and back down
 * again. The taps are fixed coordinates that follow from the layout in initDialog() and setUp(),
 * so moving a button there means moving its tap too.
 */
#include "DialogsPage.h"

#include "game/kit/assets/TextStyles.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/DialogBase.h"
#include "game/kit/ui/FrameArt.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortTextRendered.h"

namespace {

// Middle of the signs across the screen, and the height from which their parts are measured.
constexpr double PanelX = 512, PanelY = 150;

class Sign : public DialogBase {
 public:
  explicit Sign(int number) : DialogBase(true, false), _number(number) {}

 protected:
  void initDialog() override {
    const auto art = Platform::the().symbols->create("GenericDialogImage");
    // A higher number gives a lower panel that starts further down: sign 1 spans 190 to 520 and
    // sign 2 spans 230 to 470, so the first stays visible around the second.
    const auto panel = resizeFrame(*art, art->childAt(0), 580, 420 - 90 * _number);
    const auto image =
        addImage(VortUtils::displayObjectToTexture(panel), PanelX - 290, PanelY + 40 * _number);
    image->interactive = true;

    const auto title =
        addChild(make<VortTextRendered>(460, 90, "Sign number " + std::to_string(_number),
                                        TextStyles::getTextFormat(TextStyles::BROWN_GAME, 46)));
    title->setFilters(TextStyles::getTextFilters(TextStyles::BROWN_GAME, 46));
    // Centred first, so that setX() places the middle of the title and not its left edge.
    title->center();
    title->setX(PanelX);
    title->setY(PanelY + 80 + 40 * _number);

    const auto more = addChild(make<Button>(ButtonStyle::GreenBig, "One more", bind(&Sign::openAnother)));
    more->setX(PanelX - more->width() / 2 + more->offsetX());
    more->setY(PanelY + 200 + 20 * _number);
    initCloseButton(ButtonStyle::RedX, "", PanelX + 265, PanelY + 10 + 40 * _number);
    showCloseButton();
  }

 private:
  // Defined below SmallSign, because it makes one and SmallSign needs the whole of Sign as its
  // base.
  void openAnother();
  int _number;
};

// Of another class: signs of one class close each other.
class SmallSign : public Sign {
 public:
  SmallSign() : Sign(2) {}
};

void Sign::openAnother() {
  make<SmallSign>()->show();
}

}  // namespace

void DialogsPage::setUp() {
  const auto open = [] { make<Sign>(1)->show(); };
  const auto button = addChild(make<Button>(ButtonStyle::OrangeXLarge, "Open a sign", Listener(open)));
  button->setX(512 - button->width() / 2 + button->offsetX());
  button->setY(650);
}

std::vector<Page::Moment> DialogsPage::moments() {
  // The tap at y 390 meets the button of sign 1, which is placed from y 370. The one at y 255 is
  // meant for the close button of sign 2, placed from y 240; that of sign 1 is placed from 200.
  // "dialogs-drop" and "dialogs-rise" are taken 0.35 s and 0.37 s after a tap, the others at least
  // 0.9 s after one.
  return {{0.2, [] { tap(512, 660); }, {}}, {0.55, {}, "dialogs-drop"},
          {1.2, {}, "dialogs-one"},         {1.3, [] { tap(PanelX, PanelY + 240); }, {}},
          {2.4, {}, "dialogs-two"},         {2.5, [] { tap(PanelX + 265, PanelY + 105); }, {}},
          {2.87, {}, "dialogs-rise"},       {3.4, {}, "dialogs-one-again"}};
}
