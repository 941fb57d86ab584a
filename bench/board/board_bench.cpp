// What a frame of a busy board costs at 1920 x 1080: 60 cards that all move over their shadows, 40 texts and
// 2,000 particles. The GPU merely records, so this is the game's own work. To reach: a tenth of a frame of
// 16.7 ms, and no memory taken in a frame in which nothing new appears.

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "bench/Allocations.h"
#include "bench/Measure.h"
#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "framework/easing/GenericEaser.h"
#include "platform/display/Display.h"
#include "platform/gpu/RecordingContext.h"
#include "platform/window/StepHost.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortEmitter.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/BitmapTextureSource.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

// The cards fill five rows of twelve and the texts five rows of eight. The emitters alternate
// between two particle files, so each file feeds five of them.
constexpr int Cards = 60, Texts = 40, Emitters = 10;
constexpr int ParticlesEach = 207;  // at most: about 2,000 live at any time
// At 16.7 ms of stepped time a frame, the warm-up covers 5 s and the measurement a further 16.7 s.
// The motions last far longer than both, so no card comes to rest while it is measured.
constexpr int WarmUpFrames = 300, MeasuredFrames = 1000;
constexpr double FrameMs = 1000.0 / 60, GoalMs = FrameMs / 10;
constexpr double MotionSeconds = 3600;  // beyond the end of the measurement

HostOptions displayOptions() {
  HostOptions options;
  options.width = 1920;
  options.height = 1080;
  options.userFolder = std::filesystem::temp_directory_path() / "bench_board";
  return options;
}

// Gives a bitmap of one colour an atlas of its own and returns the whole of it as a single
// texture.
std::shared_ptr<VortTexture> makePicture(int width, int height, std::uint32_t color) {
  const auto bitmap = std::make_shared<Bitmap>(width, height, true, color);
  return make<VortTextureAtlas>(make<BitmapTextureSource>(bitmap, 1))->addWhole();
}

// Each call parses the file again and returns a config of its own. The cap from the file is
// overridden, so that ten emitters hold at most 2,070 particles whatever the files say.
std::shared_ptr<VortEmitterConfig> readConfig(const char* name) {
  std::ifstream file(std::string(PARTICLES) + "/" + name);
  std::stringstream text;
  text << file.rdbuf();
  const auto config = std::make_shared<VortEmitterConfig>(text.str());
  config->mMaxNumParticles = ParticlesEach;
  return config;
}

// Builds the scene once and then advances it by one frame per call. Members are initialised in the
// order of their declaration: the host has to come first, because the stage's initialiser already
// asks Platform for the display and the GPU.
class Board {
 public:
  Board() {
    TimeMan::init(*Platform::the().display);
    Util::initValidSystemFonts();
    VortUtils::ScreenPixelDensity = 1080 / 768.0;
    _host.step();  // the context comes
    // The cast is unchecked and holds because the host was asked for Picture::Recorded.
    static_cast<RecordingContext&>(*_stage->context()).keepsCalls = false;
    _stage->setScaleX(VortUtils::ScreenPixelDensity);
    _stage->setScaleY(VortUtils::ScreenPixelDensity);
    dealCards();
    writeTexts();
    lightEffects();
  }

  // Time moves by exactly one sixtieth of a second however long the frame really took, so every
  // run goes through the same motion. The clock goes first, since the update and the drawing are
  // meant to see the new time.
  void frame() {
    static_cast<SteppedClock&>(*Platform::the().clock).advance(FrameMs);
    TimeMan::frameUpdate();
    _stage->draw();
  }

  int livingParticles() const {
    int living = 0;
    for (const auto& emitter : _emitters) living += emitter->numParticles();
    return living;
  }

 private:
  void dealCards() {
    const auto picture = makePicture(94, 130, 0xFFFFFFFF);
    for (int i = 0; i < Cards; ++i) {
      // Card 13, for example, is the second of the second row and starts at 140, 200.
      const auto card = _layer->addImage(picture, 60 + i % 12 * 80, 80 + i / 12 * 120);
      card->center();
      card->addDropShadow();
      // The targets run against the order of the rows, from 900, 700 for card 0 to 74, 110 for
      // card 59, so no card starts where it ends.
      GenericEaser::translateTo(card, 900 - i * 14, 700 - i * 10, MotionSeconds);
      GenericEaser::rotateTo(card, 170, MotionSeconds);
    }
  }

  void writeTexts() {
    const TextFormat format{.font = "CCZoinks_TAV", .size = 24, .color = 0xFFFFFF};
    for (int i = 0; i < Texts; ++i) {
      const auto text = _layer->addChild(make<VortTextRendered>(120, 40, std::to_string(i * 250), format));
      text->setX(i % 8 * 125);
      text->setY(i / 8 * 150);
    }
  }

  void lightEffects() {
    const auto dot = makePicture(16, 16, 0xFFFFFFFF);
    const char* const names[] = {"particle_coins.pex", "particle_smoke.pex"};
    for (int i = 0; i < Emitters; ++i) {
      const auto emitter = _layer->addChild(make<VortEmitter>(readConfig(names[i % 2]), dot));
      emitter->emitterX = 100 + i * 90;
      emitter->emitterY = 600;
      emitter->start();
      _emitters.push_back(emitter);
    }
  }

  StepHost _host{displayOptions(), StepHost::Picture::Recorded};
  std::shared_ptr<VortStage> _stage = make<VortStage>(Platform::the().display, Platform::the().gpu, nullptr);
  std::shared_ptr<VortElementContainer> _layer = _stage->getLayerBase();
  std::vector<std::shared_ptr<VortEmitter>> _emitters;
};

}  // namespace

int main() {
  Board board;
  for (int frame = 0; frame < WarmUpFrames; ++frame) board.frame();

  std::vector<double> frameMs;
  // Room is taken before the counter is read. Otherwise the growth of this vector would count as
  // memory taken by the frames.
  frameMs.reserve(MeasuredFrames);
  const long allocationsBefore = allocations;
  for (int frame = 0; frame < MeasuredFrames; ++frame) {
    // The processor time of the whole process counts here, so work handed to other threads is
    // included.
    frameMs.push_back(measureMs(Threads::All, [&] { board.frame(); }));
  }
  const long allocated = allocations - allocationsBefore;

  std::printf("%d cards, %d texts, %d particles\n", Cards, Texts, board.livingParticles());
  std::printf("frame        %.2f ms (goal %.2f)\n", median(frameMs), GoalMs);
  std::printf("allocations  %ld in %d frames (goal 0)\n", allocated, MeasuredFrames);
}
