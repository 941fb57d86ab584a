// Pictures that another thread draws.

#include "SceneTest.h"
#include "platform/core/BackgroundWork.h"
#include "platform/display/Shape.h"

namespace {

struct Waiting : testing::Test {
  // The members are built before this body runs, so the scene exists before the platform gets the
  // worker.
  Waiting() { Platform::the().work = work; }

  // Too large to be drawn between two frames.
  static std::shared_ptr<VortImage> largePicture(std::uint32_t color) {
    const auto shape = make<Shape>();
    shape->rectangle({0, 0, 200, 200}, {.color = color});
    return make<VortImage>(VortUtils::displayObjectToTexture(shape));
  }
  // Draws a frame and reads the middle of a 200 by 200 picture that stands at the origin. The mask
  // drops alpha.
  std::uint32_t seen() { return scene.picture()->pixel(100, 100) & 0xFFFFFF; }

  Scene scene;
  std::shared_ptr<BackgroundWork> work = std::make_shared<BackgroundWork>();  // draws when it is told to run
};

TEST_F(Waiting, WhatTakesAPlaceLeavesNoGapInWhateverOrder) {
  const auto holder = scene.layer->addChild(make<VortElementContainer>());
  auto shown = holder->addChild(largePicture(0xFF0000));
  EXPECT_EQ(seen(), Ground);
  work->run();
  EXPECT_EQ(seen(), 0xFF0000u);

  // From here on work->run() isn't called again, so what replaces a shown picture has to be there
  // in the very next frame. Green comes after red has left, blue before green leaves.
  const auto second = largePicture(0x00FF00), third = largePicture(0x0000FF);
  holder->removeChild(shown);
  holder->addChild(second);
  EXPECT_EQ(seen(), 0x00FF00u);
  holder->addChild(third);
  holder->removeChild(second);
  EXPECT_EQ(seen(), 0x0000FFu);

  // Also what is filled only in its new place.
  const auto screen = holder->addChild(make<VortElementContainer>());
  screen->addChild(largePicture(0xFFFF00));
  holder->removeChild(third);
  EXPECT_EQ(seen(), 0xFFFF00u);
}

TEST_F(Waiting, AScreenThatGetsANewPictureInEveryFrameShows) {
  const auto screen = make<VortElementContainer>();
  screen->addChild(largePicture(0xFF0000));
  const auto changing = screen->addChild(largePicture(0x00FF00));
  changing->setX(300);
  scene.layer->addChild(screen);
  EXPECT_EQ(seen(), Ground);
  for (int frame = 0; frame < 2; ++frame) {
    work->run();
    // After each run() two more undrawn pictures arrive, so something is waiting in both frames.
    // The screen must show regardless, and the new texture must replace the old one at once. The
    // white pictures start at y 300, below both probes.
    changing->setTexture(largePicture(0x0000FF)->texture());
    screen->addChild(largePicture(0xFFFFFF))->setY(300);
    const auto picture = scene.picture();
    expectPixels(*picture, {{100, 100, 0xFF0000}, {400, 100, 0x0000FF}});
  }
}

TEST_F(Waiting, WhoHearsThatAPictureIsDrawnMayTakeItsScreenAway) {
  const auto screen = scene.layer->addChild(make<VortElementContainer>());
  const auto shown = screen->addChild(largePicture(0xFF0000));
  scene.picture();
  work->run();
  EXPECT_EQ(seen(), 0xFF0000u);

  screen->removeChild(shown);
  const auto next = screen->addChild(largePicture(0x00FF00));
  screen->addChild(make<VortRect>(200, 200, 0x0000FF));
  // The callback takes the screen off the stage while a frame is being drawn. The blue rectangle
  // comes after the green picture in the same container, so it would show if drawing went on
  // through the removed screen. The local pointer keeps the screen alive meanwhile.
  next->texture()->Atlas.bind(*scene.stage, [&] { screen->removeFromParent(); });
  EXPECT_EQ(seen(), Ground);
}

}  // namespace
