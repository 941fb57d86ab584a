/*
 * Checks particle emitters: how their settings are read from XML, how many particles are born and
 * when they end, and what is seen of them. Most of the settings come from single(), which a test
 * then alters before an emitter is made. Many tests run with the particles moved on the CPU and on
 * the GPU, chosen by the emitter's third argument, and expect the same behaviour. Time passes
 * through scene.update at 60 a second, so births, positions and ends can be worked out in updates.
 */
#include <cmath>

#include "MovingScene.h"
#include "renderer/elements/VortEmitter.h"

namespace {

// One particle at a time, 40 wide, that lives for a second and moves to the right.
std::shared_ptr<VortEmitterConfig> single() {
  const auto config = std::make_shared<VortEmitterConfig>();
  config->mDefaultTexture = columns(20, 20, {0xFFFFFFFF});
  // The rate of births is this number divided by the life span, here one a second.
  config->mMaxNumParticles = 1;
  config->mLifespan = 1;
  config->mStartSize = config->mEndSize = 40;
  // Half a second after its birth a particle is 100 to the right of the emitter.
  config->mSpeed = 200;
  config->mStartColor = config->mEndColor = {1, 1, 1, 1};
  config->mBlendFactorSource = BlendFactor::One;
  return config;
}

std::shared_ptr<VortEmitter> place(const std::shared_ptr<VortEmitter>& emitter) {
  emitter->setX(400);
  emitter->setY(300);
  return emitter;
}

TEST(ParticleFile, IsRead) {
  const auto config = std::make_shared<VortEmitterConfig>(R"(<any>
    <emitterType value="1"/> <maxParticles value="10000"/> <particleLifeSpan value="0"/>
    <angle value="90"/> <angleVariance value="180"/> <gravity x="7" y="100"/> <tangentialAcceleration value="5"/>
    <startColor red="0.1" green="0.2" blue="0.3" alpha="0.4"/> <blendFuncDestination value="1"/></any>)");
  // The file's y axis points up and the stage's down. So 90 degrees becomes 270, and gravity in y
  // and the tangential pull change sign, while gravity in x and the angle's variance stay.
  EXPECT_EQ(config->mEmitterType, VortEmitterConfig::EMITTER_TYPE_RADIAL);
  // Too large a number is cut to 8192, and a life span of zero is raised to 0.01.
  EXPECT_EQ(config->mMaxNumParticles, 8192);
  EXPECT_EQ(config->mLifespan, 0.01);
  EXPECT_NEAR(config->mEmitAngle, 1.5 * M_PI, 1e-9);  // up
  EXPECT_NEAR(config->mEmitAngleVariance, M_PI, 1e-9);
  EXPECT_EQ(config->mGravityX, 7);
  EXPECT_EQ(config->mGravityY, -100);
  EXPECT_EQ(config->mTangentialAcceleration, -5);
  // Fractions are dropped: 0.1 * 255 = 25.5 becomes 0x19, and 0.3 * 255 = 76.5 becomes 0x4C.
  EXPECT_EQ(config->mStartColor.toArgb(), 0x6619334Cu);
  // The file names no source factor, so this is the fallback.
  EXPECT_EQ(config->mBlendFactorSource, BlendFactor::SourceAlpha);
  EXPECT_EQ(config->mBlendFactorDestination, BlendFactor::One);

  // A number that stands for no supported factor throws, while text that isn't XML leaves the
  // settings empty.
  EXPECT_THROW(VortEmitterConfig("<any><blendFuncSource value='776'/></any>"), std::invalid_argument);
  EXPECT_EQ(VortEmitterConfig("no XML").mMaxNumParticles, 0);
}

TEST(Emitter, BearsAgesAndLeaves) {
  MovingScene scene(60, true);
  const auto config = single();
  config->mMaxNumParticles = 50;
  config->mLifespan = 0.5;
  const auto emitter = scene.layer->addChild(make<VortEmitter>(config));
  int done = 0;
  // Births go on for 0.29 s at 50 / 0.5 = 100 a second. With the one at the very start that makes
  // 30.
  emitter->start(0.29, true, [&] { ++done; });
  scene.update(18);
  EXPECT_EQ(emitter->numParticles(), 30);  // 100 a second
  EXPECT_FALSE(emitter->running());
  // 46 updates are 0.77 s. The last particles, born at about 0.29, live until 0.79, so the end
  // comes in the next five updates.
  scene.update(28);
  EXPECT_EQ(done, 0);
  scene.update(5);
  EXPECT_EQ(done, 1);
  EXPECT_EQ(emitter->parent(), nullptr);
  // Having left, the emitter must not listen to the clock any more.
  EXPECT_EQ(TimeMan::frameListenerCount(), 0);

  // Without anything to show it only leaves.
  scene.layer->addChild(emitter)->start(0, true, [&] { ++done; });
  scene.update();
  EXPECT_EQ(emitter->parent(), nullptr);
  // Lives too short to be seen aren't begun; on the GPU they are made longer.
  config->mLifespan = 0.01;
  for (const bool onGpu : {false, true}) {
    const auto shortLived = scene.layer->addChild(make<VortEmitter>(config, nullptr, onGpu));
    shortLived->start();
    scene.update(10);
    EXPECT_EQ(shortLived->numParticles(), onGpu ? 50 : 0);
  }
  // The start with no duration took the emitter off without calling its function, so the count is
  // still that of the first run.
  EXPECT_EQ(done, 1);
}

// Without variances and pulls both ways of moving particles give one picture.
TEST(Emitter, LooksTheSameOnTheGpu) {
  const auto thrown = single();
  thrown->mMaxNumParticles = 7;
  thrown->mEndSize = 10;
  thrown->mEndRotation = 2;
  thrown->mEndColor = {1, 0, 0, 1};
  thrown->mGravityX = -0.01;
  // A copy, so that the settings below don't reach the thrown particles.
  const auto circling = thrown->clone();
  circling->mEmitterType = VortEmitterConfig::EMITTER_TYPE_RADIAL;
  circling->mMaxRadius = 200;
  circling->mMinRadius = 60;
  circling->mRotatePerSecond = 3;

  MovingScene scene;
  for (const auto& config : {thrown, circling}) {
    std::shared_ptr<Bitmap> pictures[2];
    for (const bool onGpu : {false, true}) {
      const auto emitter = place(make<VortEmitter>(config, nullptr, onGpu));
      emitter->start();
      scene.layer->addChild(emitter);
      scene.update(50);
      pictures[onGpu] = scene.picture();
      // Taken away before the next round, so each picture shows one emitter.
      emitter->removeFromParent();
    }
    int different = 0, covered = 0;
    for (int y = 0; y < 768; ++y) {
      for (int x = 0; x < 1024; ++x) {
        const std::uint32_t a = pictures[0]->pixel(x, y), b = pictures[1]->pixel(x, y);
        covered += (a & 0xFFFFFF) != Ground;
        // Compares the blue channel alone, which fades from 255 to 0 as the particles go from
        // white to red. Differences of up to 8 pass as rounding.
        different += std::abs(static_cast<int>(a & 255) - static_cast<int>(b & 255)) > 8;
      }
    }
    // Without this two empty pictures would count as equal.
    EXPECT_GT(covered, 1500);
    EXPECT_LT(different, covered / 20);  // edges
  }
}

TEST(Emitter, GoesOnWhenItsHolderIsPutBack) {
  MovingScene scene;
  const auto holder = scene.layer->addChild(make<VortElementContainer>());
  const auto emitter = holder->addChild(place(make<VortEmitter>(single(), nullptr, true)));
  int done = 0;
  emitter->start(6, true, [&] { ++done; });
  scene.update(30);
  const auto early = encodePng(*scene.picture());
  expectPixels(*scene.picture(), {{500, 300, 0xFFFFFF}, {470, 300, Ground}});
  // Altogether 312 updates, or 5.2 s: the sixth particle is a fifth of a second old.
  scene.update(282);
  holder->removeFromParent();
  scene.update(10);
  scene.layer->addChild(holder);
  scene.update(18);
  // The 10 updates off the stage don't count: 330 are 5.5 s, so the particle is at 500 again. At
  // 340 it would be at 533 and no longer cover x 500.
  expectPixels(*scene.picture(), {{500, 300, 0xFFFFFF}, {470, 300, Ground}});
  TimeMan::pause();
  scene.update(100);
  TimeMan::unpause();
  expectPixels(*scene.picture(), {{500, 300, 0xFFFFFF}});
  // Update 419, just before the 7 s that the births and one more life take. The function isn't
  // called until that time is over, though nothing is seen any more.
  scene.update(89);
  EXPECT_EQ(done, 0);
  expectPixels(*scene.picture(), {{595, 300, Ground}});  // the last life has ended
  scene.update(3);
  EXPECT_EQ(done, 1);
  EXPECT_EQ(emitter->parent(), nullptr);
  scene.update(100);
  EXPECT_EQ(done, 1);
}

TEST(Emitter, ComesBackAfterALostContext) {
  MovingScene scene;
  for (const bool onGpu : {false, true}) {
    const auto emitter = scene.layer->addChild(place(make<VortEmitter>(single(), nullptr, onGpu)));
    // Moved down so the two emitters don't cover each other in the picture.
    if (onGpu) emitter->setY(500);
    emitter->start();
  }
  scene.update(25);
  TimeMan::pause();
  const auto before = encodePng(*scene.picture());
  scene.stage->disposeContext();
  scene.wait(510);
  EXPECT_EQ(encodePng(*scene.picture()), before);
}

TEST(Emitter, MayBeRestartedOrDroppedByItsEnd) {
  MovingScene scene(60, true);
  const auto config = single();
  config->mMaxNumParticles = 10;
  const GpuCounts before = scene.gpu->context()->counts;
  for (const bool onGpu : {false, true}) {
    auto again = scene.layer->addChild(make<VortEmitter>(config, nullptr, onGpu));
    int runs = 0;
    // Captured by reference: a shared pointer in here would make the emitter own itself through
    // its own function.
    again->start(0.2, true, [&runs, &again, &scene] {
      ++runs;
      // Starts the emitter again, with a new function, while the old one is still running.
      scene.layer->addChild(again)->start(0.2, false, [&runs, &again] {
        ++runs;
        // Keeps the emitter alive until this function has returned from removing it.
        const auto dropped = std::exchange(again, nullptr);
        dropped->removeFromParent();
      });
    });
    // One run takes 0.2 s of births and 1 s of life, 72 updates, so 200 cover both. Drawing in
    // between makes the emitter create its buffers, so the count below can tell whether they were
    // freed.
    for (int i = 0; i < 200; ++i) {
      scene.update();
      scene.stage->draw();
    }
    EXPECT_EQ(runs, 2);
  }
  EXPECT_EQ(TimeMan::frameListenerCount(), 0);
  EXPECT_EQ(scene.gpu->context()->counts.vertexBuffers, before.vertexBuffers + 1);  // the stage's own
}

TEST(Emitter, ShowsOnlyBehindItsMask) {
  MovingScene scene;
  // The opaque column covers x 480 to 500. The clear ones beside it are needed because a mask's
  // outermost colour goes on beyond its edge. The particle covers 480 to 520 by then.
  const auto mask = scene.layer->addImage(columns(60, 200, {0, 0xFFFFFFFF, 0}), 460, 200);
  mask->visible = false;
  const auto emitter = scene.layer->addChild(place(make<VortEmitter>(single())));
  emitter->setMask(mask);
  emitter->start();
  scene.update(30);
  expectPixels(*scene.picture(), {{490, 300, 0xFFFFFF}, {505, 300, Ground}});
  // The mask is black, yet the particle shows: its alpha decides, not its colour.
  emitter->setMask(scene.layer->addImage(columns(10, 10, {0xFF000000}), 0, 0));  // its edge has no end
  expectPixels(*scene.picture(), {{505, 300, 0xFFFFFF}});
  // Particles on the GPU can't be masked, and setMask says so at once.
  EXPECT_THROW(make<VortEmitter>(single(), nullptr, true)->setMask(mask), std::logic_error);
}

TEST(Emitter, EndsSoonWhenEffectsAreOff) {
  MovingScene scene(60, true);
  VortEmitter::Enabled = false;
  const auto emitter = scene.layer->addChild(make<VortEmitter>(single()));
  int done = 0;
  emitter->start(5, true, [&] { ++done; });
  scene.update(31);
  // The switch is shared by the whole program, so it is turned on again before anything is
  // checked.
  VortEmitter::Enabled = true;
  // 31 updates are about half a second, far less than the 5 s asked for; the function is still
  // called and the emitter still leaves.
  EXPECT_EQ(done, 1);
  EXPECT_EQ(emitter->parent(), nullptr);
}

}  // namespace
