#include "EffectScene.h"
#include "game/app/AppLinks.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/ui/ConsumeHeartAnimation.h"
#include "game/kit/ui/DispensePowerupCards.h"
#include "game/kit/ui/GoodsTargets.h"
#include "game/kit/ui/RewardAnimation.h"
#include "platform/display/SymbolLibrary.h"

namespace {

// A pledge stops at zero lives, while a decrement does not; lives come back one at a time.
struct TestStrip : LivesStrip {
  bool isVisible() const override { return visible; }
  void show(bool) override { visible = true; }
  void hide() override { visible = false; }
  void pledgeLives(int count) override { lives = std::max(0, lives - count); }
  void decrementLives(int count) override { lives -= count; }
  void incrementLives() override { ++lives; }
  void enableLivesUpdate(bool) override {}
  Point getProfilePicPos() const override { return {60, 60}; }
  bool visible = false;
  int lives = 3;
};

struct TestShelf : ItemShelf {
  Point getPolePosition() const override { return {900, 100}; }
  // Reports back at once, so cards need not wait for the shelf. The log keeps the order of calls.
  void showPowerup(int itemId, const Callback<>& onDone) override {
    log += "show" + std::to_string(itemId) + " ";
    onDone();
  }
  void itemArrived(int itemId) override { log += std::to_string(itemId) + " "; }
  std::shared_ptr<VortElement> element() const override { return nullptr; }
  std::string log;
};

struct Goods : EffectScene {
  Goods() {
    KestrinTarvo::GameStage = scene.stage;
    Platform::the().symbols = makeSymbolLibrary(SOURCE_DIR "/art/symbols");
    Textures::Cards = Textures::MiscGame =
        make<VortTextureAtlas>(make<BitmapTextureSource>(std::make_shared<Bitmap>(64, 64), 1));
    for (const char* name : {"card_blank", "pylon_glow"}) Textures::Cards->addTexture(name, 0, 0, 64, 64);
    // The functions read the members at each call, so a test can take the shelf away in
    // mid-flight; the layer for card effects goes with it.
    GoodsTargets::strip = [this] { return strip; };
    GoodsTargets::shelf = [this] { return shelf; };
    GoodsTargets::cardEffects = [this] { return shelf ? cardEffects : nullptr; };
  }
  ~Goods() override {
    // These are static and would otherwise outlast the scene.
    Textures::Cards = Textures::MiscGame = nullptr;
    KestrinTarvo::GameStage = nullptr;
  }

  // Items and quantities belong together by index.
  void dispense(const std::vector<int>& items, const std::vector<int>& quantities) {
    make<DispensePowerupCards>(items, quantities, Point{200, 600}, 0.3, std::nullopt, 1, std::nullopt, 1,
                               [this] { ++done; });
  }
  bool takesTaps() const { return scene.stage->taps.isOpen(); }
  // Everything has gone, and a tap reaches the game again.
  void expectOver() {
    EXPECT_EQ(done, 1);
    EXPECT_TRUE(takesTaps());
    // A late second callback or a leftover element would show in these frames.
    frames(20);
    EXPECT_EQ(done, 1);
    EXPECT_EQ(scene.stage->getLayer(VortStage::LAYER_TOP)->numChildren(), 0);
    EXPECT_EQ(cardEffects->numChildren(), 0);
  }

  std::shared_ptr<VortElementContainer> cardEffects = scene.layer->addChild(make<VortElementContainer>());
  std::shared_ptr<TestStrip> strip = std::make_shared<TestStrip>();
  std::shared_ptr<TestShelf> shelf = std::make_shared<TestShelf>();
  int done = 0;
};

TEST_F(Goods, FlyToTheStoreGroupByGroup) {
  dispense({1012, 1013, 1014}, {3, 0, 2});
  EXPECT_FALSE(takesTaps());
  frames(180);
  // 1013 has a quantity of 0, so it is not even shown on the shelf.
  EXPECT_EQ(shelf->log, "show1012 1012 1012 1012 show1014 1014 1014 ");
  expectOver();
}

TEST_F(Goods, NothingBoughtIsOverAtOnce) {
  dispense({1012}, {0});
  frames(22);
  expectOver();
}

TEST_F(Goods, EndWithoutTheStore) {
  dispense({1012, 1014}, {2, 2});
  while (shelf->log != "show1012 1012 1012 ") frame();
  // The first group has landed and the second is still to come; the rest must end without a shelf
  // to fly to.
  shelf = nullptr;
  frames(10);
  expectOver();
}

TEST_F(Goods, SurviveTheEndOfTheHole) {
  strip->visible = true;
  dispense({1012, DispensePowerupCards::LIFE}, {2, 2});
  // Both lives are pledged at the start: 3 - 2 = 1. They must be credited again although the end
  // of the hole clears calls and listeners.
  EXPECT_EQ(strip->lives, 1);
  frames(55);
  endHole();
  frames(3);
  EXPECT_EQ(strip->lives, 3);
  expectOver();
}

TEST_F(Goods, LeaveNoDarknessWhenTheHoleEndsJustAfterThem) {
  dispense({1012}, {1});
  // The limit of 300 frames keeps a missing callback from hanging the test.
  for (int frame = 0; frame < 300 && done == 0; ++frame) frames(1);
  frames(3);
  endHole();
  expectOver();
}

TEST_F(Goods, GiveTapsBackWhenTakenAway) {
  dispense({1012}, {2});
  frames(10);
  // Removal alone has to open the taps, without waiting for the callback.
  scene.stage->getLayer(VortStage::LAYER_TOP)->removeChildren();
  EXPECT_TRUE(takesTaps());
}

TEST_F(Goods, HeartReturnsToItsPlace) {
  // Goes below the card effects layer, so that putting it back at the end of the list would give
  // index 1 and not 0.
  const auto heart = scene.layer->addChildAt(make<VortImage>(columns(10, 10, {0xFFFF0000})), 0);
  heart->setX(400);
  heart->setY(300);
  ConsumeHeartAnimation::consumeHeart(heart, nullptr, 0.56, 2, [this] { ++done; });
  EXPECT_EQ(heart->parent(), scene.stage->getLayer(VortStage::LAYER_TOP).get());
  EXPECT_EQ(heart->y(), 155);
  frames(20);
  EXPECT_EQ(strip->lives, 3);
  frames(35);
  // The two lives go during the flight, 3 - 2 = 1, not at its start.
  EXPECT_EQ(strip->lives, 1);
  EXPECT_EQ(done, 1);
  EXPECT_EQ(scene.layer->getChildIndex(heart.get()), 0);
  EXPECT_EQ(heart->x(), 400);
  EXPECT_NEAR(heart->scaleX(), 0.56, 1e-9);
}

TEST_F(Goods, RaysBeginOnTheirEllipse) {
  const auto rays =
      scene.layer->addChild(make<RewardAnimation>(columns(4, 40, {0xFFFFFFFF}), 4, 30, 160, 80, false));
  rays->start(true);
  const auto clockwise = std::static_pointer_cast<VortElementContainer>(
      std::static_pointer_cast<VortElementContainer>(rays->getChildAt(0))->getChildAt(1));
  // A ray's distance from the centre is the y of its only inspected child.
  const auto distance = [&](int ray) {
    return std::static_pointer_cast<VortElementContainer>(clockwise->getChildAt(ray))->getChildAt(0)->y();
  };
  EXPECT_NEAR(distance(0), 80, 1e-9);
  EXPECT_NEAR(distance(1), 160, 1e-9);
  frames(180);  // a quarter turn
  // At 30 degrees a second, 180 frames make 90 degrees, so ray 0 stands where ray 1 began and has
  // its distance.
  EXPECT_NEAR(distance(0), 160, 0.1);
  EXPECT_EQ(rays->alpha(), 1);

  rays->stop(true);
  frames(26);
  EXPECT_EQ(rays->parent(), nullptr);
  // A listener left behind would go on running for an element that is gone.
  EXPECT_EQ(TimeMan::frameListenerCount(), 0);
}

}  // namespace
