// What a dialog costs: the worst frame from its making until it stands, on a display of 1920 x 1080. Only the
// game's own work counts, the GPU merely records. A frame has 16.7 ms.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <filesystem>

#include "framework/AppBase.h"
#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "game/app/AppLinks.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/DialogBase.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/kit/ui/GenericDialogStage3D.h"
#include "platform/core/DebugOutput.h"
#include "platform/display/Display.h"
#include "platform/window/StepHost.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTextRendered.h"

namespace {

constexpr const char* Text =
    "The greenkeeper has found fourteen balls in the pond and two in the clubhouse soup.";
constexpr int FramesUntilItStands = 45;

// Brings up just enough of the game to show a dialog: stage, overlay, fonts, styles and sounds.
// The host is a member with an initialiser, so it is built before the constructor's body, which
// already uses the platform's display, and it is destroyed only after the destructor's body.
class Device {
 public:
  Device() {
    GameLinks::install(std::make_shared<AppLinks>());
    captureDebugOutput([](std::string_view) {});
    const Display& display = *Platform::the().display;
    // Sets PixelsPerUnit, which the stage's density and the overlay's scale below are taken from:
    // 1080 / 768 = 1.40625 pixels a unit.
    AppBase::setDisplaySize(display.width(), display.height());
    VortUtils::ScreenPixelDensity = AppBase::PixelsPerUnit;
    TimeMan::init(display);
    KestrinTarvo::GameStage = make<VortStage>(Platform::the().display, Platform::the().gpu, nullptr);
    KestrinTarvo::ModalOverlay = make<DisplayContainer>();
    KestrinTarvo::ModalOverlay->setScaleX(AppBase::PixelsPerUnit);
    KestrinTarvo::ModalOverlay->setScaleY(AppBase::PixelsPerUnit);
    display.root()->addChild(KestrinTarvo::ModalOverlay);
    // Time moves on before the stage draws, so each picture shows the state of its own frame. The
    // listener uses the stage unchecked, so the stage must be made before the first step.
    display.root()->addEventListener("enterFrame", Listener([] {
                                       TimeMan::frameUpdate();
                                       KestrinTarvo::GameStage->draw();
                                     }));
    _host.step();
    Util::initValidSystemFonts();
    TextStyles::init();
    SoundEffects::init();
  }
  ~Device() {
    // Both pointers are static and would otherwise keep their objects beyond the host, which goes
    // after this body.
    KestrinTarvo::GameStage.reset();
    KestrinTarvo::ModalOverlay.reset();
  }

  // Seconds of the longest frame; what `open` does belongs to the first one.
  double worstFrame(void (*open)(), bool onOverlay) {
    using Clock = std::chrono::steady_clock;
    // The maximum, not the mean: a single frame over 16.7 ms is a visible stutter, even if the
    // other 44 are quick.
    double worst = 0;
    for (int frame = 0; frame < FramesUntilItStands; ++frame) {
      const auto begin = Clock::now();
      if (frame == 0) open();
      _host.step();
      if (onOverlay && frame == 0)
        _host.picture();  // draws the overlay, as the window does when it has changed
      worst = std::max(worst, std::chrono::duration<double>(Clock::now() - begin).count());
    }
    return worst;
  }

 private:
  static HostOptions options() {
    HostOptions options;
    options.width = 1920;
    options.height = 1080;
    options.packageFolder = ART_FOLDER;
    options.userFolder = std::filesystem::temp_directory_path() / "bench_ui";
    return options;
  }
  StepHost _host{options(), StepHost::Picture::Recorded};
};

// A sample dialog with six rows of filtered text, at y = 0, 60 and so on to 300, and a button.
class Sign : public DialogBase {
 public:
  Sign() : DialogBase(true) {}
  void initDialog() override {
    DialogBase::initDialog();
    showCloseButton();
    for (int line = 0; line < 6; ++line) {
      const auto text = addChild(
          make<VortTextRendered>(500, 50, Text, TextStyles::getTextFormat(TextStyles::RED_GAME, 30)));
      text->setFilters(TextStyles::getTextFilters(TextStyles::RED_GAME, 30));
      text->setY(60 * line);
    }
    addChild(make<Button>(ButtonStyle::OrangeLarge, "PLAY NOW!"));
  }
};

void openSign() {
  make<Sign>()->show();
}
void openMessage() {
  GenericDialog::showDialog("News", Text);
}
void openLesson() {
  GenericDialog::showDialogStage3D("Lesson", Text, {}, "Got it");
}

// The library may call this several times while it settles the number of iterations; each call has
// its own device and its own unmeasured first opening.
void measure(benchmark::State& state, void (*open)(), bool onOverlay) {
  Device device;
  device.worstFrame(open, onOverlay);  // letters and art are read once
  for (auto _ : state) {
    // Closing the last dialog lies outside the reported time, which is only what worstFrame
    // returns, in the seconds that SetIterationTime expects.
    GenericDialog::closeOpenDialog();
    DialogBase::closeAll();
    state.SetIterationTime(device.worstFrame(open, onOverlay));
  }
}

// With manual time the library goes by the reported worst frames; otherwise it would time the
// whole loop, with all 45 frames and the closing.
BENCHMARK_CAPTURE(measure, worst_frame_of_a_dialog, &openSign, false)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
// Only the message passes true, so its first frame also includes drawing the overlay.
BENCHMARK_CAPTURE(measure, worst_frame_of_a_message, &openMessage, true)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(measure, worst_frame_of_a_lesson, &openLesson, false)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

}  // namespace
