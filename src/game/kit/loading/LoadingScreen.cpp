/*
 * Keeps one loading screen at most, with tips that change every two seconds until a loading text
 * replaces them. The static methods work on the shared instance and, without one, do nothing or,
 * in advance, run the step at once. A timer drives the tips, so clear and setLoadingText stop it
 * first.
 */
#include "game/kit/loading/LoadingScreen.h"

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/display/Display.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"

namespace {

std::shared_ptr<LoadingScreen>& instance() {
  static std::shared_ptr<LoadingScreen> screen;
  return screen;
}

std::vector<std::string> loadingBlurbs() {
  std::vector<std::string> blurbs;
  // Reads the keys from 1 up to the first gap: with 1, 2 and 4 present, two tips are found.
  for (int number = 1;; ++number) {
    const std::string key = "LOADING_BLURB_" + std::to_string(number);
    if (!L.hasOwnProperty(key)) break;
    blurbs.push_back(L[key]);
  }
  // One empty tip stands in when there are none, since nextBlurb indexes the list and divides by
  // its size.
  if (blurbs.empty()) blurbs.emplace_back();
  return blurbs;
}

}  // namespace

void LoadingScreen::setUp() {
  // Held as a member, so it lasts as long as the screen.
  _noWays = KestrinTarvo::Singleton->ways.hold("loading");
  _art = Platform::the().symbols->create("link_SummaryLoading");
  _art->stopAll();
  _art->setX(AppBase::ScreenWidth / 2.0);
  _art->setY(AppBase::ScreenHeight / 2.0);
  addChild(_art);
  _blurbs = loadingBlurbs();
  Util::arrayShuffle(_blurbs);
}

void LoadingScreen::show(bool showPresents) {
  if (isShown()) return;
  instance() = make<LoadingScreen>();
  KestrinTarvo::Singleton->addChild(instance());
  instance()->_art->find("inst_presents")->visible = showPresents;
  Util::setText(instance()->_art->findAs<TextField>("inst_presents"), L["TAVRIN_PRESENTS"]);
  instance()->nextBlurb();
}

void LoadingScreen::advance(const Callback<>& step) {
  if (!isShown()) return step();
  // Once, on the next frame; the screen may be gone by then, the step is not.
  auto& root = *Platform::the().display->root();
  const auto onFrame = std::make_shared<Listener>();
  *onFrame = [step, onFrame](Event&) {
    // The copy keeps the listener alive while it removes itself and empties the holder. The holder
    // must be emptied, because the listener captures it and the two would otherwise keep each
    // other alive.
    const Listener listener = *onFrame;
    Platform::the().display->root()->removeEventListener("enterFrame", listener);
    *onFrame = nullptr;
    step();
  };
  root.addEventListener("enterFrame", *onFrame);
}

void LoadingScreen::setLoadingText(std::string_view text) {
  if (!isShown()) return;
  // A tip still due would overwrite the text.
  instance()->stopBlurbs();
  Util::setText(instance()->tipField(), text);
}

void LoadingScreen::clear() {
  if (!isShown()) return;
  instance()->stopBlurbs();
  instance()->removeFromParent();
  instance().reset();
}

bool LoadingScreen::isShown() {
  return instance() != nullptr;
}

void LoadingScreen::nextBlurb() {
  Util::setText(tipField(), _blurbs[_nextBlurb]);
  // Starts over after the last: three tips go 0, 1, 2, 0.
  _nextBlurb = (_nextBlurb + 1) % _blurbs.size();
  _timer = Timer::once(MIN_BLURB_TIME * 1000, Callback<>(bind(&LoadingScreen::nextBlurb)).weak());
}

void LoadingScreen::stopBlurbs() {
  if (_timer) _timer->stop();
  _timer.reset();
}

std::shared_ptr<TextField> LoadingScreen::tipField() const {
  // Two levels bear the same name: the clip "inst_text" in the bar holds the text field
  // "inst_text".
  return _art->findAs<Clip>("inst_tipBar")->findAs<Clip>("inst_text")->findAs<TextField>("inst_text");
}
