/*
 * Draws small trees of elements and compares single pixels with colours worked out by hand, so
 * blending, tints, shadows, clips, masks and reflection are checked by what comes out. A test
 * makes pictures with columns(), puts them on the scene's layer and hands the bitmap from
 * scene.picture() to expectPixels. The expected colours rest on a Ground of 0x4080C0 and on
 * texture colours already multiplied by their alpha. Steps within a test build on the state left
 * by the earlier ones, so their order matters. The last test counts draws instead of pixels.
 */
#include "SceneTest.h"
#include "renderer/elements/VortImageCollection.h"

namespace {

constexpr std::uint32_t Red = 0xFFFF0000, Green = 0xFF00FF00, Blue = 0xFF0000FF, White = 0xFFFFFFFF;

TEST(Drawing, AlphaGoesDownTheTreeAndTintsDoNot) {
  Scene scene;
  const auto tinted = scene.layer->addChild(make<VortElementContainer>());
  tinted->setAlpha(0.5);
  tinted->setTintMult(0xFF0000);
  const auto black = tinted->addChild(make<VortRect>(100, 100, 0));
  // Alphas multiply down the tree: 0.5 * 0.6 = 0.3 of black leaves 0.7 of the ground, which turns
  // 0x4080C0 into 0x2D5A86.
  black->setAlpha(0.6);

  // The second colour is full red at half alpha, premultiplied. Over the ground its red is 0x80 +
  // 0x20 = 0xA0, as expected at x 230.
  const auto texture = columns(40, 20, {0xFFFF8000, 0x80800000});
  const auto plain = scene.layer->addImage(texture, 200, 0);
  const auto image = scene.layer->addImage(texture, 300, 0);
  image->setAlpha(0.5);
  image->setTintMult(0x80FFFF);
  // The multiplying tint comes first, then the added one, weighted by the texture's alpha, then
  // the element's alpha. On the left 0xFF8000 becomes 0x808000, then 0x809040, and half of that
  // over half the ground is 0x608880. On the right the added tint counts half, and the ground
  // keeps 0.75 of itself.
  image->setTintAdd(0x001040);

  expectPixels(*scene.picture(), {{50, 50, 0x2D5A86},
                                  {150, 50, Ground},
                                  {210, 10, 0xFF8000},
                                  {230, 10, 0xA04060},
                                  {310, 10, 0x608880},
                                  {330, 10, 0x5064A0}});
}

TEST(Drawing, ShadowsDarkenWhatLiesBelow) {
  Scene scene;
  const auto image = scene.layer->addImage(columns(100, 100, {White}), 400, 200, 2, 2, 90);
  image->addDropShadow();
  // Turned by 90 degrees about (400, 200), the picture covers x 200 to 400 and y 200 to 400. The
  // shadow's offset turns with it, so it shows below and on the left but not at (395, 405). Black
  // at half strength halves the ground.
  expectPixels(*scene.picture(),
               {{300, 300, 0xFFFFFF}, {300, 405, 0x204060}, {195, 300, 0x204060}, {395, 405, Ground}});

  // A second call replaces the first shadow. The colour is multiplied into the ground, not laid
  // over it: red keeps its 0x40 while green and blue are halved, where plain blending would have
  // raised red to 0xA0.
  image->addDropShadow(0xFF0000);
  expectPixels(*scene.picture(), {{300, 300, 0xFFFFFF}, {300, 405, 0x404060}});

  image->addDropShadow();
  // The picture's alpha weakens the shadow too: 0.5 * 0.5 = 0.25 of black leaves three quarters of
  // the ground, 0x306090. A shadow left at the old place would still cover x 285.
  image->setAlpha(0.5);
  image->setX(500);  // the shadow follows
  expectPixels(*scene.picture(), {{400, 405, 0x306090}, {285, 405, Ground}});
}

// Where the columns of a picture at x 400 end, from the left edge on.
struct Stretch {
  double scale;
  // Left edge on the screen; a mirrored picture extends to the left of x 400, so 180 wide it
  // starts at 220.
  int from;
  std::vector<std::pair<std::uint32_t, int>> columns;
};

TEST(Drawing, PicturesCutInNineKeepTheirEdges) {
  Scene scene;
  const auto texture = columns(60, 40, {Red, Green, Blue});
  // The middle part starts at (20, 10) and is 20 by 20, which leaves edges 20 wide at the sides
  // and 10 high above and below.
  texture->Atlas.sliceTexture("default", {20, 10, 20, 20});
  const auto image = scene.layer->addChild(make<VortImage>(texture, false));
  image->setX(400);
  image->interactive = true;
  // At scale 3 the picture is 180 wide: the edges keep their 20 and the middle takes 140. At 0.5
  // it has 30, less than both edges together, so the middle goes and the edges shrink to 15.
  const Stretch stretches[] = {{3, 400, {{Red, 420}, {Green, 560}, {Blue, 580}}},
                               {0.5, 400, {{Red, 415}, {Blue, 430}}},
                               {-3, 220, {{Blue, 240}, {Green, 380}, {Red, 400}}},
                               {1, 400, {{Red, 420}, {Green, 440}, {Blue, 460}}}};
  for (const Stretch& stretch : stretches) {
    image->setScaleX(stretch.scale);
    const auto picture = scene.picture();
    expectPixels(*picture, {{stretch.from - 2, 20, Ground}});
    int from = stretch.from;
    for (const auto& [color, to] : stretch.columns) {
      // Probes just inside both ends of the column, so a border that is off by a few pixels is
      // noticed.
      expectPixels(*picture, {{from + 1, 20, color & 0xFFFFFF}, {to - 2, 20, color & 0xFFFFFF}});
      from = to;
    }
    expectPixels(*picture, {{from + 1, 20, Ground}});
    // After the loop, from is the right end of the last column, so hits must stop where the
    // drawing does.
    EXPECT_EQ(scene.layer->hitTest(from - 2, 20), image.get()) << "stretched by " << stretch.scale;
    EXPECT_EQ(scene.layer->hitTest(from + 1, 20), nullptr) << "stretched by " << stretch.scale;
  }
  // Squeezed sideways only: nothing shows of the middle, and the edges keep their height.
  image->setScaleX(0.5);
  // The height becomes 120 with edges of 10, so row 60 lies in the stretched middle and row 118 in
  // the lower edge.
  image->setScaleY(3);
  expectPixels(*scene.picture(), {{407, 60, 0xFF0000}, {422, 60, 0x0000FF}, {407, 118, 0xFF0000}});
}

TEST(Drawing, HalfPicturesAreReflected) {
  Scene scene;
  const auto texture = columns(60, 40, {Red, Green, Blue});
  // The texture holds the left half; the right half is its mirror image. The whole is 120 wide,
  // and the two blue columns meet at x 460 without a gap.
  texture->Reflect = true;
  const auto image = scene.layer->addImage(texture, 400);
  image->interactive = true;
  expectPixels(*scene.picture(), {{410, 20, 0xFF0000},
                                  {430, 20, 0x00FF00},
                                  {442, 20, 0x0000FF},
                                  {460, 20, 0x0000FF},
                                  {478, 20, 0x0000FF},
                                  {490, 20, 0x00FF00},
                                  {510, 20, 0xFF0000},
                                  {522, 20, Ground}});
  // The reflected half, which the texture's own width of 60 doesn't reach, takes hits as well.
  EXPECT_EQ(scene.layer->hitTest(510, 20), image.get());
  EXPECT_EQ(scene.layer->hitTest(521, 20), nullptr);
}

TEST(Drawing, EdgesAreSmoothWhereTheSheetIsClear) {
  Scene scene;
  const auto bitmap = std::make_shared<Bitmap>(30, 30);
  bitmap->fill({10, 10, 10, 10}, White);
  const auto sheet = make<VortTextureAtlas>(make<BitmapTextureSource>(bitmap, 1));
  const auto texture = sheet->addTexture("square", 10, 10, 10, 10);
  texture->ClearAround = true;
  // The left edge falls in the middle of pixel 100, which must show half white and half ground,
  // 0x9FBFDF. The right edge does the same to pixel 110. Vertically the square sits on whole
  // pixels, so row 100 is fully white.
  scene.layer->addImage(texture, 100.5, 100);
  expectPixels(*scene.picture(), {{99, 105, Ground},
                                  {100, 105, 0x9FBFDF},
                                  {101, 105, 0xFFFFFF},
                                  {110, 105, 0x9FBFDF},
                                  {111, 105, Ground},
                                  {105, 99, Ground},
                                  {105, 100, 0xFFFFFF}});
}

TEST(Drawing, ClipsIntersectAndEnd) {
  Scene scene(1920, 1080);
  const auto outer = scene.layer->addChild(make<VortElementContainer>());
  outer->setX(300);
  outer->setScaleX(0.5);
  outer->setScaleY(0.5);
  // Clip rectangles are measured from the screen's left edge in stage units and ignore the
  // element's own position and scale. At 1080 / 768 = 1.40625 pixels a unit, y 100 to 300 is 140.6
  // to 421.9, and 1365 units span the full width.
  outer->setScissorRect(Rect{0, 100, 1365, 200});
  // Large enough to cover the screen even at half size, so the visible borders come from the clip
  // alone.
  outer->addChild(make<VortRect>(8000, 4000, 0xFFFFFF))->setX(-4000);
  const auto inner = outer->addChild(make<VortElementContainer>());
  // By itself this would reach down to y 450, but the outer clip ends at 300. Its right end is at
  // 200 * 1.40625 = 281.25 pixels.
  inner->setScissorRect(Rect{0, 250, 200, 200});
  inner->addChild(make<VortRect>(8000, 4000, 0xFF0000))->setX(-4000);
  // Lies above both clips and is drawn after them, so it would vanish if either were still in
  // force.
  scene.layer->addChild(make<VortRect>(50, 50, 0x00FF00));

  expectPixels(*scene.picture(), {{0, 139, Ground},
                                  {0, 142, 0xFFFFFF},
                                  {1918, 142, 0xFFFFFF},
                                  {900, 420, 0xFFFFFF},
                                  {900, 423, Ground},
                                  {0, 350, 0xFFFFFF},
                                  {0, 353, 0xFF0000},
                                  {280, 420, 0xFF0000},
                                  {283, 400, 0xFFFFFF},
                                  {0, 423, Ground},
                                  {241, 1, 0x00FF00},
                                  {309, 69, 0x00FF00},
                                  {312, 30, Ground},
                                  {280, 72, Ground}});
}

TEST(Drawing, MirroredPicturesNeverVanish) {
  Scene scene;
  const auto holder = scene.layer->addChild(make<VortElementContainer>());
  const auto image = holder->addImage(columns(20, 20, {Red, Blue}));
  const auto place = [&](double holderX, double holderScale, double imageScale, double skew) {
    holder->setX(holderX);
    holder->setScaleX(holderScale);
    // Either the holder or the image carries the 300, so the axis of mirroring is at x 300 in each
    // case.
    image->setX(holderX == 0 ? 300 : 0);
    image->setScaleX(imageScale);
    image->setSkewY(skew);
  };
  // The picture extends left of the axis, from 280 to 300, with its columns swapped. Mirroring
  // reverses the winding of the corners, which culling of back faces would drop.
  const std::vector<Pixel> mirrored{
      {278, 10, Ground}, {282, 10, 0x0000FF}, {298, 10, 0xFF0000}, {302, 10, Ground}};
  place(0, 1, -1, 0);
  expectPixels(*scene.picture(), mirrored);
  place(300, -1, 1, 0);
  expectPixels(*scene.picture(), mirrored);
  // A vertical skew by half a turn points the x axis to the left, which looks like a scale of -1.
  place(0, 1, 1, M_PI);
  expectPixels(*scene.picture(), mirrored);
  // Two mirrorings cancel out: the picture is to the right of the axis again, red first.
  place(300, -1, -1, 0);
  expectPixels(*scene.picture(), {{298, 10, Ground}, {302, 10, 0xFF0000}, {318, 10, 0x0000FF}});
}

TEST(Drawing, MasksCutWhereTheyStand) {
  Scene scene;
  const auto mask = scene.layer->addImage(columns(40, 40, {White, 0x80808080}), 110, 110);
  // An invisible mask still cuts. Its right column has alpha 0.5, so red over the ground gives
  // 0x9F4060 there.
  mask->visible = false;
  const auto image = scene.layer->addImage(columns(100, 100, {Red}), 100, 100);
  image->setMask(mask);
  expectPixels(*scene.picture(), {{105, 120, Ground},
                                  {115, 120, 0xFF0000},
                                  {145, 120, 0x9F4060},
                                  {155, 120, Ground},
                                  {115, 105, Ground}});
  // A disposed mask texture has to be uploaded again by the next picture.
  mask->texture()->Atlas.dispose();
  expectPixels(*scene.picture(), {{105, 120, Ground}, {115, 120, 0xFF0000}});
  // A mask that is no longer in the tree hides the whole picture instead of releasing it.
  mask->removeFromParent();
  expectPixels(*scene.picture(), {{115, 120, Ground}});
}

TEST(Drawing, CollectionsFollowTheirOwnRules) {
  Scene scene;
  const auto texture = columns(20, 20, {Red});
  // Atlas is reached by reference, so the shared pointer that the collection needs is taken from
  // the object itself.
  const auto sheet = std::static_pointer_cast<VortTextureAtlas>(texture->Atlas.shared_from_this());
  const auto letters = scene.layer->addChild(make<VortImageCollection>(sheet));
  const auto first = letters->addImage(texture, 100, 100);
  const auto second = letters->addImage(texture, 200, 100, -1);
  first->visible = false;
  first->setAlpha(0);
  letters->setAlpha(0.5);
  // Hidden letters are drawn, mirrored ones aren't.
  expectPixels(*scene.picture(), {{110, 110, 0x9F4060}, {190, 110, Ground}});

  // A collection keeps what it built for its letters: moving one shows after updateNeeded, not
  // before.
  first->setX(300);
  expectPixels(*scene.picture(), {{110, 110, 0x9F4060}, {310, 110, Ground}});
  letters->updateNeeded();
  expectPixels(*scene.picture(), {{110, 110, Ground}, {310, 110, 0x9F4060}});

  EXPECT_THROW(letters->addChild(make<VortRect>(1, 1, 0)), std::invalid_argument);
  EXPECT_THROW(letters->addImage(columns(20, 20, {Red})), std::invalid_argument);
  // The rejected children must not have been added before the exception.
  EXPECT_EQ(letters->numChildren(), 2);
}

// The same picture with fewer draws.
TEST(Drawing, NeighboursOfOneSheetShareADraw) {
  Scene scene;
  const auto texture = columns(20, 20, {Red});
  for (int i = 0; i < 50; ++i) {
    // Turn, alpha, tint and shadow differ from picture to picture; none of them may end the
    // running draw.
    const auto image = scene.layer->addImage(texture, 10 * i, 5 * i, 1, 1, i);
    image->setAlpha(1 - 0.01 * i);
    image->setTintMult(0xFFFFFF - static_cast<std::uint32_t>(i));
    image->addDropShadow();
  }
  scene.stage->draw();
  EXPECT_EQ(scene.stage->quads().drawCount(), 2);  // the ground, and all pictures
}

}  // namespace
