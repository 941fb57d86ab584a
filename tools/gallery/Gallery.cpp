/*
 * Brings up the game's stage, texts, sounds and textures on the installed device and then shows
 * one page at a time. The start runs through callbacks: setUp() makes the stage, which calls
 * onReady(), which asks for the textures, which end in onTextures() and the first page. From then
 * on show() swaps pages, and onFrame() moves the clock and draws. The stage and the overlay are
 * shared through KestrinTarvo, so show() must not be called before the stage is there.
 */
#include "Gallery.h"

#include <algorithm>

#include "ButtonsPage.h"
#include "DialogsPage.h"
#include "MessagesPage.h"
#include "ScrollingPage.h"
#include "framework/AppBase.h"
#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/ui/DialogBase.h"
#include "game/kit/ui/GenericDialog.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"
#include "platform/display/Input.h"
#include "platform/services/Application.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"

namespace {

struct Entry {
  std::string name;
  std::shared_ptr<Page> (*make)();
};
// Takes the constructor's arguments as template constants, so that a page with arguments still
// fits the plain function pointer in Entry.
template <class PageClass, auto... arguments>
std::shared_ptr<Page> makePage() {
  return make<PageClass>(arguments...);
}
// The order is the one in which the keys turn the pages, and the first entry opens the gallery.
const std::vector<Entry> Pages = {{"buttons", &makePage<ButtonsPage, true>},
                                  {"disabled", &makePage<ButtonsPage, false>},
                                  {"dialogs", &makePage<DialogsPage>},
                                  {"messages", &makePage<MessagesPage>},
                                  {"scrolling", &makePage<ScrollingPage>}};

}  // namespace

const std::vector<std::string>& Gallery::pageNames() {
  // Built at the first call and kept, so the returned reference stays valid.
  static const std::vector<std::string> names = [] {
    std::vector<std::string> all;
    for (const Entry& page : Pages) all.push_back(page.name);
    return all;
  }();
  return names;
}

void Gallery::setUp() {
  // Set before a page exists, because ScrollingPage reads the name of the event when it adds its
  // listener.
  Util::TouchClickEvent = "mouseDown";
  const Platform& device = Platform::the();
  device.display->root()->addEventListener("enterFrame", bind(&Gallery::onFrame), {.strong = true});
  device.application->addEventListener("keyDown", bind(&Gallery::onKey));
  TimeMan::init(*device.display);
  KestrinTarvo::GameStage = make<VortStage>(device.display, device.gpu, bind(&Gallery::onReady));
}

void Gallery::onFrame() {
  // The clock goes first, so that the stage draws the time of this frame.
  TimeMan::frameUpdate();
  KestrinTarvo::GameStage->draw();
}

void Gallery::onReady() {
  const Display& display = *Platform::the().display;
  AppBase::setDisplaySize(display.width(), display.height());
  const double scale = AppBase::PixelsPerUnit;
  // Centres the logical screen: 1000 units at scale 1.2 on a display 1366 wide start at pixel 83.
  // If the screen is wider than the display, x is negative and both sides lose the same.
  const int x = static_cast<int>((display.width() - AppBase::ScreenWidth * scale) / 2);
  VortUtils::ScreenPixelDensity = scale;
  VortUtils::RenderQuality = Quality::High;

  const auto overlay = KestrinTarvo::ModalOverlay = make<DisplayContainer>();
  // The overlay hangs on the display's root and not on the stage, so it needs the same scale and
  // shift to line up with it.
  display.root()->addChild(overlay);
  overlay->setScaleX(scale);
  overlay->setScaleY(scale);
  overlay->setX(x);
  const auto stage = KestrinTarvo::GameStage;
  stage->setScaleX(scale);
  stage->setScaleY(scale);
  stage->setX(x);

  Util::initValidSystemFonts();
  LocalizedStrings::init("en-US");
  TextStyles::init();
  SoundEffects::init();
  Textures::init();
  // Pages wait for this callback, since ScrollingPage takes its cards from the textures.
  Textures::createGameTextures(bind(&Gallery::onTextures));
}

void Gallery::onTextures() {
  const auto stage = KestrinTarvo::GameStage;
  const auto course = Textures::addBackgroundTexture("textures/rascal_flats/background.png", 2732, 1536);
  // Added before the first page, so it lies beneath.
  const auto ground = stage->getLayerBase()->addImage(course, AppBase::VisibleOffset);
  ground->interactive = true;  // taps beside everything reach the stage
  show(Pages.front().name);
}

// pageName must be one of pageNames().
void Gallery::show(const std::string& pageName) {
  // Dialogs open through show() and aren't children of the page, so removing the page wouldn't
  // take them along.
  GenericDialog::closeOpenDialog();
  DialogBase::closeAll();
  if (_page) _page->removeFromParent();
  const auto entry =
      std::find_if(Pages.begin(), Pages.end(), [&](const Entry& page) { return page.name == pageName; });
  // Remembered for turn(), which counts from here.
  _number = static_cast<std::size_t>(entry - Pages.begin());
  _page = KestrinTarvo::GameStage->getLayerBase()->addChild(entry->make());
}

void Gallery::turn(int pages) {
  const auto count = static_cast<int>(Pages.size());
  // Adding count keeps the sum from going negative: one page back from 0 among 5 gives (0 - 1 + 5)
  // % 5 = 4, the last.
  show(Pages[static_cast<std::size_t>((static_cast<int>(_number) + pages + count) % count)].name);
}

void Gallery::onKey(KeyEvent& event) {
  constexpr int Space = 32;
  if (event.keyCode == key::Right) turn(1);
  if (event.keyCode == key::Left) turn(-1);
  // While the clock is paused, onFrame() still draws and the other keys still turn pages.
  if (event.keyCode == Space) TimeMan::isPaused() ? TimeMan::unpause() : TimeMan::pause();
}
