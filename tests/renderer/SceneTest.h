/*
 * Sets up a stage that tests can draw on and read back, with helpers to make textures and compare
 * pixels. A test adds its things to layer, calls picture(), which draws the stage and reads the
 * context, and hands the bitmap to expectPixels(). Time stands still between calls: wait() moves
 * the clock and runs the timers and the GPU.
 */
#pragma once

#include <gtest/gtest.h>

#include <memory>

#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/display/Display.h"
#include "platform/gpu/GlWindow.h"
#include "platform/gpu/GpuSurface.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortRect.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/BitmapTextureSource.h"
#include "renderer/texture/VortTextureAtlas.h"

constexpr std::uint32_t Ground = 0x4080C0;  // what the tests draw on

// A stage as the application sets it up, on a real GPU context without a display and with a clock moved by
// hand. Its bottom is filled with 0x4080C0.
class Scene {
 public:
  // The 1024 x 768 units are scaled by the height and centred: 1920 x 1080 gives a density of
  // 1.40625, a width of 1440 and an x of 240.
  explicit Scene(int width = 1024, int height = 768, bool recorded = false) {
    Platform services;
    services.clock = clock;
    services.timers = timers;
    Platform::install(services);
    if (!recorded) {
      window = std::make_shared<GlWindow>(
          GlWindow::Options{.title = "", .width = width, .height = height, .headless = true});
    }
    gpu = recorded ? makeRecordingGpu() : makeGlGpu(window);
    display = std::make_shared<Display>(width, height, clock);
    stage = make<VortStage>(display, gpu, [this] { ++readyCalls; });
    gpu->run();
    const double density = height / 768.0;
    VortUtils::ScreenPixelDensity = density;
    stage->setScaleX(density);
    stage->setScaleY(density);
    stage->setX(static_cast<int>((width - 1024 * density) / 2));
    if (gpu->context()) gpu->context()->errorChecking = true;
    // Reaches from -1000 to 2000, so that the strips beside a centred stage are filled too.
    bottom = stage->getLayerBase()->addChild(make<VortRect>(3000, 800, 0x4080C0));
    bottom->setX(-1000);
    layer = stage->getLayerBase()->addChild(make<VortElementContainer>());
  }
  // Lets go of the stage ahead of layer and bottom, which as later members would otherwise go
  // first.
  ~Scene() { stage.reset(); }

  // Real time, in steps of a frame.
  void wait(double ms) {
    // Rounds up to whole steps: 25 ms moves the clock by 30.
    for (; ms > 0; ms -= 10) {
      clock->advance(10);
      timers->run();
      gpu->run();
    }
  }

  std::shared_ptr<Bitmap> picture() {
    stage->draw();
    return gpu->context()->readBack();
  }

  // The timers are built from the clock, so it has to stand above them.
  std::shared_ptr<SteppedClock> clock = std::make_shared<SteppedClock>();
  std::shared_ptr<Timers> timers = std::make_shared<Timers>(clock);
  std::shared_ptr<GlWindow> window;
  std::shared_ptr<GpuSurface> gpu;
  std::shared_ptr<Display> display;
  int readyCalls = 0;
  std::shared_ptr<VortStage> stage;
  std::shared_ptr<VortRect> bottom;
  std::shared_ptr<VortElementContainer> layer;  // put things here
};

// A sheet whose columns have the given colours (0xAARRGGBB, multiplied by alpha).
inline std::shared_ptr<VortTexture> columns(int width, int height, const std::vector<std::uint32_t>& colors) {
  const auto bitmap = std::make_shared<Bitmap>(width, height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      // Equal shares: with two colours on a width of 40, x 19 gives 38 / 40 = 0 and x 20 gives 1.
      // colors must not be empty.
      bitmap->row(y)[x] =
          colors[static_cast<std::size_t>(x) * colors.size() / static_cast<std::size_t>(width)];
    }
  }
  return make<VortTextureAtlas>(make<BitmapTextureSource>(bitmap, 1))->addWhole();
}

// One expected pixel, 0xRRGGBB, each channel within 2.
struct Pixel {
  int x, y;
  std::uint32_t color;
};

inline void expectPixels(const Bitmap& picture, const std::vector<Pixel>& pixels) {
  for (const Pixel& expected : pixels) {
    const std::uint32_t actual = picture.pixel(expected.x, expected.y) & 0xFFFFFF;
    for (const int shift : {16, 8, 0}) {
      const int difference =
          static_cast<int>((actual >> shift) & 255) - static_cast<int>((expected.color >> shift) & 255);
      EXPECT_LE(std::abs(difference), 2) << "at " << expected.x << ", " << expected.y << ": " << std::hex
                                         << actual << ", not " << expected.color << std::dec;
    }
  }
}
