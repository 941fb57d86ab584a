/*
 * Draws a frame of a moving scene by running the scene up to it. The scene is built on a hidden
 * GPU surface, stepped frame by frame, and its pixels are read back into the target. It also
 * replaces the services in Platform, which are shared by the whole program.
 */
#include "SceneExhibit.h"

#include <algorithm>
#include <cstdlib>

#include "framework/TimeMan.h"
#include "platform/core/BackgroundWork.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/core/Random.h"
#include "platform/core/Timer.h"
#include "platform/data/Files.h"
#include "platform/data/Http.h"
#include "platform/display/Display.h"
#include "platform/gpu/GlWindow.h"
#include "platform/gpu/GpuSurface.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortRect.h"
#include "renderer/elements/VortStage.h"

// A stage as the game sets it up, on a surface that is shown nowhere.
struct SceneExhibit::Scene {
  Scene(int width, int height, double density) : pixelsPerUnit(density) {
    Platform& services = Platform::the();
    // A clock that is stepped and a fixed seed stand in for real time and chance, so a rebuilt
    // scene repeats itself.
    const auto clock = std::make_shared<SteppedClock>();
    services.clock = clock;
    services.timers = std::make_shared<Timers>(clock);
    services.random = std::make_shared<SeededRandom>(1);
    services.work = std::make_shared<BackgroundWork>();
    services.files = makeFiles("", "/", services.work);
    services.http = makeHttpClient(services.files, services.work, clock, {});

    window = std::make_shared<GlWindow>(
        GlWindow::Options{.title = "", .width = width, .height = height, .headless = true});
    gpu = makeGlGpu(window);
    display = std::make_shared<Display>(width, height, clock);
    display->frameRate = 60;
    stage = make<VortStage>(display, gpu, [] {});
    gpu->run();
    TimeMan::init(*display);
    VortUtils::ScreenPixelDensity = density;
    stage->setScaleX(density);
    stage->setScaleY(density);
    ground = stage->getLayerBase()->addChild(make<VortRect>(1025, 769, 0));
  }

  // Pictures that are read from files arrive.
  void load() const {
    constexpr int Rounds = 5;
    for (int i = 0; i < Rounds; ++i) {
      Platform::the().work->run();
      Platform::the().http->run();
    }
  }

  double pixelsPerUnit;
  std::shared_ptr<GlWindow> window;
  std::shared_ptr<GpuSurface> gpu;
  std::shared_ptr<Display> display;
  std::shared_ptr<VortStage> stage;
  std::shared_ptr<VortRect> ground;
  int frame = 0;
};

SceneExhibit::SceneExhibit() = default;
SceneExhibit::~SceneExhibit() = default;

void SceneExhibit::showFrame(const std::string& number) {
  // A label makes atoi return 0, which the clamp turns into frame 1.
  _frame = std::clamp(std::atoi(number.c_str()), 1, frameCount());
}

void SceneExhibit::advance() {
  // With 60 frames, 59 goes to 60, and 60 goes to 60 % 60 + 1 = 1.
  if (_playing) _frame = _frame % frameCount() + 1;
}

void SceneExhibit::draw(Bitmap& target, double pixelsPerUnit) {
  // A scene can't run backwards. From frame 40 to 45 it runs five more frames; from 40 to 39 it
  // starts again and runs 39.
  if (!_scene || _scene->frame > _frame || _scene->pixelsPerUnit != pixelsPerUnit) {
    _scene.reset();  // there is one surface at a time
    _scene = std::make_unique<Scene>(target.width(), target.height(), pixelsPerUnit);
    build(*_scene->stage->getLayerBase());
    _scene->load();
  }
  while (_scene->frame < _frame) {
    enterFrame(++_scene->frame);
    TimeMan::frameUpdate();
  }
  // The target must already be filled with its ground: the colour of its top left pixel, without
  // alpha, goes to the rectangle in the scene.
  _scene->ground->setColor(target.pixel(0, 0) & 0xFFFFFF);
  _scene->stage->draw();
  target.draw(*_scene->gpu->context()->readBack());
}
