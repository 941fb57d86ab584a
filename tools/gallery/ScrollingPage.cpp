/*
 * Builds a list, a carousel and a check box, and scripts a finger that drags, flings and taps
 * them. List and carousel are built alike: a panel, a clipped window on it, and inside a container
 * that TouchScroll moves. The carousel also has placeItems() called back as it scrolls, which
 * carries its items round so that it has no end. The check box is switched by its whole row.
 */
#include "ScrollingPage.h"

#include <cmath>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/FrameArt.h"
#include "game/kit/ui/TouchScroll.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortRect.h"
#include "renderer/elements/VortTarget.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr Rect ListWindow = {80, 100, 400, 440};
constexpr int Rows = 20, RowHeight = 72;
constexpr Rect CarouselPanel = {560, 100, 400, 190}, CarouselWindow = {570, 122, 380, 152};
// A round of Items * ItemWidth, here 896, must be at least the window plus one item, 380 + 112 =
// 492, or the carousel shows a gap.
constexpr int Items = 8, ItemWidth = 112;  // the card backs
constexpr Rect CheckRow = {560, 360, 400, 90};

constexpr int WoodWidth = 20;  // around the paper of a panel
constexpr std::uint32_t Paper = 0xFCF0CF, DarkPaper = 0xF3DDA8;

void addPanel(VortElementContainer& page, const Rect& inside) {
  const auto art = Platform::the().symbols->create("GenericDialogImage");
  // The bottom gets one and a half times the wood of the top: the list's 400 by 440 becomes a
  // panel of 440 by 490 at (60, 80).
  const auto panel =
      resizeFrame(*art, art->childAt(0), inside.width + 2 * WoodWidth, inside.height + 2.5 * WoodWidth);
  const auto image = page.addImage(VortUtils::displayObjectToTexture(panel));
  image->setX(inside.x - WoodWidth);
  image->setY(inside.y - WoodWidth);
}

// y: the middle of the line.
void addText(VortElementContainer& parent, const std::string& text, double x, double y) {
  const auto label = parent.addChild(make<VortTextRendered>(
      220, 50, text, TextStyles::getTextFormat(TextStyles::BROWN_STANDARD, 28, TextAlign::Left)));
  label->setX(x);
  // Centres by the height of the text itself and not by its box of 50.
  label->setY(y - label->textHeight() / 2);
}

// Clips a window of the page. The clip counts from the corner of the display.
std::shared_ptr<VortElementContainer> addWindow(VortElementContainer& page, const Rect& area) {
  const auto window = page.addChild(make<VortElementContainer>());
  window->setX(area.x);
  window->setY(area.y);
  // Page coordinates begin VisibleOffset left of the display's edge, so x is shifted, as it is for
  // the pointer in Page.cpp. The clip doesn't follow the window: whoever moves one must move the
  // other.
  window->setScissorRect(Rect{area.x - AppBase::VisibleOffset, area.y, area.width, area.height});
  window->addChild(make<VortTarget>(area.width, area.height));
  return window;
}

}  // namespace

void ScrollingPage::setUp() {
  addList();
  addCarousel();
  addCheckBox();
}

void ScrollingPage::addList() {
  addPanel(*this, ListWindow);
  const auto window = addWindow(*this, ListWindow);
  _list = window->addChild(make<VortElementContainer>());
  for (int number = 0; number < Rows; ++number) {
    const auto row = _list->addChild(make<VortElementContainer>());
    row->setY(number * RowHeight);
    row->addChild(
        make<VortRect>(static_cast<int>(ListWindow.width), RowHeight, number % 2 ? DarkPaper : Paper));
    addText(*row, "Player " + std::to_string(number + 1), 20, RowHeight / 2);
    const auto button = row->addChild(make<Button>(ButtonStyle::GreenMed, "Gift"));
    button->setScaleX(0.8);
    button->setScaleY(0.8);
    button->setX(310);
    // The offset shrinks with the button, hence the same 0.8.
    button->setY(RowHeight / 2 - button->offsetY() * 0.8);
  }
  // 20 rows of 72 make 1440 units behind a window of 440, which leaves 1000 to scroll. The length
  // is passed in, so it must follow the rows.
  TouchScroll::setTouchScroll(_list, static_cast<int>(ListWindow.height), Rows * RowHeight, window);
}

void ScrollingPage::addCarousel() {
  addPanel(*this, CarouselPanel);
  const auto window = addWindow(*this, CarouselWindow);
  _carousel = window->addChild(make<VortElementContainer>());
  for (int item = 1; item <= Items; ++item) {
    // The name has room for one digit: with more than 9 items the tenth would ask for
    // "cardback00010".
    _items.push_back(
        _carousel->addImage(Textures::Cardbacks->getTexture("cardback000" + std::to_string(item)), 0, 2));
  }
  // Gives the items their first places, since they were all added at x 0.
  placeItems();
  TouchScroll::setTouchScroll(_carousel, static_cast<int>(CarouselWindow.width), Items * ItemWidth, window,
                              bind(&ScrollingPage::placeItems), true, {-ItemWidth});
  // A carousel that goes round has no ends to stop at.
  TouchScroll::enableBoundCheck(_carousel, false);
}

// Each item stands where its round comes through the window.
void ScrollingPage::placeItems() {
  constexpr double Round = Items * ItemWidth, Margin = 4;
  for (int item = 0; item < Items; ++item) {
    // remainder() picks the turn of the round that lies nearest, between -448 and 448. The shift
    // by half a round less one item moves the jump to one item left of the window, where it can't
    // be seen.
    const double shown = std::remainder(item * ItemWidth + _carousel->x() - Round / 2 + ItemWidth, Round);
    // Items live inside the moving container, so its x is taken off again. With the carousel at
    // -120, item 1 gets x 116 and shows at -4, while item 0 has jumped to 900 and shows at 780,
    // right behind item 7 at 668.
    _items[static_cast<std::size_t>(item)]->setX(shown + Round / 2 - ItemWidth - _carousel->x() + Margin);
  }
}

void ScrollingPage::addCheckBox() {
  addPanel(*this, CheckRow);
  const auto row = addChild(make<VortElementContainer>());
  row->setX(CheckRow.x);
  row->setY(CheckRow.y);
  // Spans the whole row, so that a tap beside the box counts too: moments() taps at x 800, while
  // the box is placed from x 585.
  row->addChild(make<VortTarget>(CheckRow.width, CheckRow.height));
  addText(*row, "Sound", 110, CheckRow.height / 2);
  _checkBox = row->addChild(make<Button>(ButtonStyle::CheckBox));
  // Leaves the tap to the row, whose listener does the switching.
  _checkBox->interactive = false;
  _checkBox->setX(25 + _checkBox->offsetX());
  _checkBox->setY((CheckRow.height - _checkBox->height()) / 2 + _checkBox->offsetY());
  row->addEventListener(Util::TouchClickEvent, bind(&ScrollingPage::toggle));
}

void ScrollingPage::toggle() {
  // The button holds the only copy of the state, so nothing else has to be kept in step.
  _checkBox->setChecked(!_checkBox->isChecked());
}

std::vector<Page::Moment> ScrollingPage::moments() {
  std::vector<Moment> all = {{0.1, {}, "scrolling-start"}, {0.2, [] { press(200, 400); }, {}}};
  double seconds = 0.3;
  // Eight moves, from y 380 to 226, one for each frame at 60 frames a second. The finger lets go
  // at once after the last, while the list is still moving with it, and the next picture follows
  // 0.05 s later.
  for (double y = 380; y > 220; y -= 22, seconds += 1 / 60.0)
    all.push_back({seconds, [y] { move(200, y); }, {}});
  all.push_back({seconds, [] { release(200, 225); }, {}});
  all.push_back({seconds + 0.05, {}, "scrolling-fling"});
  all.push_back({1.5, {}, "scrolling-list"});
  all.push_back({1.6, [] { press(760, 160); }, {}});
  seconds = 1.65;
  // Again eight moves, from x 740 to 635. They end near 1.78 s and the picture comes 0.1 s later,
  // which keeps the tap at 1.95 s in order of time.
  for (double x = 740; x > 620; x -= 15, seconds += 1 / 60.0)
    all.push_back({seconds, [x] { move(x, 160); }, {}});
  all.push_back({seconds, [] { release(630, 160); }, {}});
  all.push_back({seconds + 0.1, {}, "scrolling-turning"});
  all.push_back({1.95, [] { tap(800, 390); }, {}});
  all.push_back({3, {}, "scrolling-carousel"});
  return all;
}
