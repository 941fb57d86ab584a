/*
 * Covers the stage and the tree of elements: how taps travel, how children may change while they
 * are being walked, how coordinates are converted, how the stage recovers from a lost context, and
 * how sheets are loaded and freed. Taps enter through the display and go to the hit element and
 * then up its parents. The loading tests put HeldHttp in the platform's place for requests before
 * a sheet is loaded, then answer at a moment they choose, which lets them lose the context in
 * between. Where leftovers matter, the tests compare counts of GPU objects and timers.
 */
#include <gmock/gmock.h>

#include "SceneTest.h"
#include "platform/data/Http.h"
#include "platform/display/Input.h"
#include "platform/display/Shape.h"
#include "renderer/elements/VortTarget.h"
#include "renderer/texture/FileTextureSource.h"

using testing::ElementsAre;

namespace {

constexpr std::uint32_t OpaqueRed = 0xFFFF0000, OpaqueWhite = 0xFFFFFFFF;

// Makes a square for the display's own root, outside the stage's tree.
std::shared_ptr<Shape> square(double x, double y, double side) {
  const auto shape = make<Shape>();
  shape->rectangle({x, y, side, side}, {.color = 0xFF00FF});
  return shape;
}

// Answers when the test says so.
struct HeldHttp : HttpClient {
  struct Loader : HttpLoader {
    // Neither loading nor closing does anything, so a request that was given up stays in the list
    // and still gets an answer.
    void load(const HttpRequest&) override {}
    void close() override {}
  };
  std::shared_ptr<HttpLoader> createLoader() override { return loaders.emplace_back(make<Loader>()); }
  void run() override {}
  void answerAll(const std::shared_ptr<Bitmap>& picture) {
    // The list is emptied before the first answer, because an answer may start new loads. Those
    // wait for the next call instead of disturbing this loop.
    for (const auto& loader : std::exchange(loaders, {})) {
      loader->picture = picture;
      // No picture stands for a failed load.
      loader->dispatch(picture ? "complete" : "ioError");
    }
  }
  std::vector<std::shared_ptr<HttpLoader>> loaders;
};

class Taps : public ::testing::Test {
 protected:
  Taps() {
    holder->setX(100);
    holder->setY(100);
    holder->setScaleX(2);
    holder->setScaleY(2);
    image->interactive = true;
    holder->addChild(make<VortElement>());  // a caption over the picture
    // Covers the whole screen but isn't interactive, so taps must go through it. The layer is
    // listened to below, and its name must stay out of the results.
    scene.stage->getLayer(VortStage::LAYER_TOP)->addImage(columns(1400, 768, {OpaqueWhite}), -170);
    listen("image", *image);
    listen("holder", *holder);
    listen("layer", *scene.stage->getLayerBase());
    listen("top", *scene.stage->getLayer(VortStage::LAYER_TOP));
    listen("stage", *scene.stage);
  }
  void listen(const std::string& name, VortElement& element) {
    element.addEventListener("mouseDown", Listener([this, name](Event& event) {
                               const auto& tap = dynamic_cast<const PointerEvent&>(event);
                               // The position is relative to the element that hears it, so one tap
                               // is reported with other numbers at each level.
                               heard.push_back(name + " " + std::to_string(std::lround(tap.localX)) + " " +
                                               std::to_string(std::lround(tap.localY)));
                               event.stopImmediatePropagation();  // can't keep it from those above
                             }));
  }
  // On 1920 by 1080 a unit is 1.40625 pixels and the layer starts at x 240. So this is (200, 140)
  // on the layer, (50, 20) in the holder, which is moved by 100 and doubled, and (40, 15) in the
  // image.
  std::vector<std::string> press(double x = 521.25, double y = 196.875) {
    heard.clear();
    scene.display->pointerDown(x, y);
    // Ends the press, so that the next one starts anew.
    scene.display->pointerUp(x, y);
    return heard;
  }

  // These members are built in this order, as the holder needs the scene's layer and the image
  // needs the holder.
  Scene scene{1920, 1080};
  std::shared_ptr<VortElementContainer> holder = scene.layer->addChild(make<VortElementContainer>());
  std::shared_ptr<VortImage> image = holder->addImage(columns(60, 20, {OpaqueRed}), 10, 5);
  std::vector<std::string> heard;
};

TEST_F(Taps, ReachTheTopmostAndAllAboveIt) {
  const auto all = ElementsAre("image 40 15", "holder 50 20", "layer 200 140", "stage 200 140");
  EXPECT_THAT(press(), all);
  // An image that can't be seen because of its alpha still takes taps.
  image->setAlpha(0);
  EXPECT_THAT(press(), all);

  // Squeezed to no width the holder can't be hit, and with the bottom switched off as well nobody
  // is left to hear the tap.
  holder->setScaleX(0);
  scene.bottom->interactive = false;
  EXPECT_THAT(press(), ElementsAre());
  holder->setScaleX(2);
  // As long as the returned hold isn't released, the stage passes on no taps.
  auto shut = scene.stage->taps.hold("test");
  EXPECT_THAT(press(), ElementsAre());
  shut.release();
  // A shape of the display lies over the stage and keeps the tap from it; it covers the pressed
  // point, 521 by 197.
  scene.display->root()->addChild(square(500, 180, 40));
  EXPECT_THAT(press(), ElementsAre());
}

TEST_F(Taps, PointerIsTrackedOnRequest) {
  std::vector<std::string> tracked;
  for (const char* const type : {"mouseOver", "mouseOut"}) {
    for (const auto& [name, element] : {std::pair<std::string, VortElement*>{"image", image.get()},
                                        std::pair<std::string, VortElement*>{"holder", holder.get()}}) {
      element->addEventListener(type, Listener([&tracked, name = name](Event& event) {
                                  tracked.push_back(name + " " + event.type);
                                }));
    }
  }
  const auto move = [&](double x) {
    scene.display->pointerMove(x, 196.875);
    return std::exchange(tracked, {});
  };
  // Before it is asked for, moving the pointer reports nothing, even with listeners in place.
  EXPECT_THAT(move(521.25), ElementsAre());
  scene.stage->enableMouseOver();
  EXPECT_THAT(move(521.25), ElementsAre("image mouseOver", "holder mouseOver"));
  // Still over the same image, so there is nothing new to tell.
  EXPECT_THAT(move(525), ElementsAre());
  EXPECT_THAT(move(900), ElementsAre("image mouseOut", "holder mouseOut"));
}

TEST_F(Taps, MayDestroyWhatTheyHit) {
  auto dialog = scene.layer->addChild(make<VortElementContainer>());
  auto button = dialog->addChild(make<VortTarget>(1024, 768));
  const std::weak_ptr<VortElementContainer> gone = dialog;
  // The listener holds plain pointers. A shared one to the dialog would keep it alive through its
  // own button, and gone would not expire.
  button->addEventListener("mouseDown", Listener([layer = scene.layer.get(), raw = dialog.get()](Event&) {
                             layer->removeChild(raw);
                           }));
  // Now the tree alone owns the dialog, so removing it destroys it in the middle of the tap.
  dialog.reset();
  button.reset();
  // The tap still goes on to the parents that are left.
  EXPECT_THAT(press(), ElementsAre("layer 200 140", "stage 200 140"));
  EXPECT_TRUE(gone.expired());
}

TEST(Tree, ListenersMayChangeWhatIsWalked) {
  // Declared before the scene, so they are destroyed after it: listeners that use them may still
  // run while the scene goes.
  std::vector<std::shared_ptr<VortImage>> images;
  int removed = 0;
  Scene scene;
  const auto screen = make<VortElementContainer>();
  const auto texture = columns(20, 20, {OpaqueRed});
  for (int i = 0; i < 4; ++i) images.push_back(screen->addImage(texture, 50 * i));
  // The first to go takes the next with it and comes back on top.
  images[0]->addEventListener("removedFromStage", Listener([&](Event&) {
                                images[1]->removeFromParent();
                                scene.layer->addChild(images[0]);
                              }));
  for (const auto& image : images)
    image->addEventListener("removedFromStage", Listener([&](Event&) { ++removed; }));
  // Joining, the second sends the third away.
  images[1]->addEventListener("addedToStage", Listener([&](Event&) { images[2]->removeFromParent(); }));

  scene.layer->addChild(screen);
  // The third was removed while the walk that should have told it of the stage was under way, so
  // it must not end up on the stage.
  EXPECT_EQ(images[2]->stage(), nullptr);
  expectPixels(*scene.picture(),
               {{10, 10, 0xFF0000}, {60, 10, 0xFF0000}, {110, 10, Ground}, {160, 10, 0xFF0000}});
  // The first image's listener removes another child and gives the first a new parent, all while
  // this call goes through the children.
  screen->removeChildren();
  // The first, second and fourth, once each. The third isn't counted, as it had gone before it
  // joined.
  EXPECT_EQ(removed, 3);
  EXPECT_EQ(images[0]->parent(), scene.layer.get());
  expectPixels(*scene.picture(), {{10, 10, 0xFF0000}, {60, 10, Ground}, {160, 10, Ground}});

  // A sheet disposed under its pictures leaves all others.
  scene.layer->addImage(columns(20, 20, {OpaqueWhite}), 300);
  texture->Atlas.dispose();
  expectPixels(*scene.picture(), {{10, 10, Ground}, {310, 10, 0xFFFFFF}});
}

TEST(Tree, ChildrenKeepTheirOrder) {
  const auto holder = make<VortElementContainer>();
  const auto order = [&] {
    std::string names;
    for (int i = 0; i < holder->numChildren(); ++i) names += holder->getChildAt(i)->name;
    return names;
  };
  for (const char* name : {"a", "b", "c", "d"}) holder->addChild(make<VortElement>())->name = name;
  // Adding a child that is already here moves it to the end.
  holder->addChild(holder->getChildAt(0));
  EXPECT_EQ(order(), "bcda");
  holder->addChildAt(holder->getChildAt(3), 0);
  EXPECT_EQ(order(), "abcd");
  // The index is taken before the child leaves its old place, so 4, the number of children, is
  // allowed and means the end.
  holder->addChildAt(holder->getChildAt(1), 4);
  EXPECT_EQ(order(), "acdb");
  holder->swapChildrenAt(0, 3);
  EXPECT_EQ(order(), "bcda");
  // One past the end is the limit for adding; a fifth place beyond four children doesn't exist for
  // a child not yet in it.
  EXPECT_THROW(holder->addChildAt(make<VortElement>(), 5), std::out_of_range);
  EXPECT_THROW(holder->getChildAt(4), std::out_of_range);

  const auto inner = holder->addChildAt(make<VortElementContainer>(), 0);
  inner->addChild(make<VortElement>())->name = "c";
  // findChildByName searches the whole tree and meets the inner container first. getChildByName
  // looks at direct children, and with a type it gives null if the child isn't of that type.
  EXPECT_EQ(holder->findChildByName("c")->parent(), inner.get());
  EXPECT_EQ(holder->getChildByName("c")->parent(), holder.get());
  EXPECT_EQ(holder->getChildByName<VortElementContainer>("c"), nullptr);
}

TEST(Element, CoordinatesGoThereAndBack) {
  const auto holder = make<VortElementContainer>();
  const auto element = holder->addChild(make<VortElement>());
  element->setOffsetX(10);
  element->setOffsetY(20);
  element->setX(100);
  element->setY(100);
  element->setScaleX(2);
  // The offset is subtracted before scaling: (11 - 10) * 2 = 2 to the right of x 100, and 20 - 20
  // leaves y at 100.
  EXPECT_EQ(element->localToGlobal({11, 20}), (Point{102, 100}));

  // 450 degrees wrap to 90, which turns those 2 units from the right to downwards.
  element->setRotation(450);
  EXPECT_EQ(element->rotation(), 90);
  const Point turned = element->localToGlobal({11, 20});
  EXPECT_NEAR(turned.x, 100, 1e-9);
  EXPECT_NEAR(turned.y, 102, 1e-9);
  for (const auto& [degrees, wrapped] :
       {std::pair{540., 180.}, {-180., -180.}, {-540., -180.}, {-190., 170.}}) {
    element->setRotation(degrees);
    EXPECT_EQ(element->rotation(), wrapped);
  }
  EXPECT_THROW(element->setRotation(NAN), std::invalid_argument);
  EXPECT_THROW(element->setScaleX(INFINITY), std::invalid_argument);

  element->setSkewX(0.3);
  element->setSkewY(-0.5);
  // A mirrored parent on top of scale, skew and rotation makes the way back need the full inverse
  // of both elements.
  holder->setProperty("scaleY", -3);
  const Point back = element->globalToLocal(element->localToGlobal({7, -5}));
  EXPECT_NEAR(back.x, 7, 1e-9);
  EXPECT_NEAR(back.y, -5, 1e-9);
}

TEST(LostContext, BringsEverythingBackAsItWas) {
  Scene scene(1920, 1080);
  const auto http = std::make_shared<HeldHttp>();
  // Must be in place before the sheet below asks for its file.
  Platform::the().http = http;
  scene.layer->addImage(columns(100, 100, {OpaqueRed, OpaqueWhite}), 100, 100, 1, 1, 30)
      ->addDropShadow(0x00FF00);
  const auto loading = make<VortTextureAtlas>(make<FileTextureSource>("file:///flag.png", 80, 80));
  scene.layer->addImage(loading->addWhole(), 400, 100);
  int filesReady = 0;
  loading->bind(*scene.stage, [&] { ++filesReady; });
  const auto file = std::make_shared<Bitmap>(80, 80, true, 0xFF112233);

  const auto hidden = square(0, 0, 10), shown = square(20, 0, 10);
  // A hidden shape must not become visible through the recovery, which the composed pictures would
  // show.
  hidden->visible = false;
  scene.display->root()->addChild(hidden);
  scene.display->root()->addChild(shown);
  // Encodes the stage with the display's shapes over it, so one comparison covers both.
  const auto composed = [&] {
    const auto picture = scene.picture();
    scene.display->drawOver(*picture);
    return encodePng(*picture);
  };

  // Lost while a sheet is loading: its old answer comes to nothing, the new one counts.
  scene.stage->disposeContext();
  scene.wait(10);
  http->answerAll(file);
  // The answer belongs to the context that was lost, so the function goes on waiting for the next
  // one.
  EXPECT_EQ(filesReady, 0);
  scene.wait(500);
  http->answerAll(file);
  EXPECT_EQ(filesReady, 1);
  const auto before = composed();

  scene.stage->disposeContext();
  // Drawing without a context must do no harm.
  scene.stage->draw();
  scene.wait(300);
  scene.stage->disposeContext();  // and again before all is back
  scene.wait(510);
  http->answerAll(file);
  EXPECT_EQ(composed(), before);

  scene.stage->clearStage();
  EXPECT_EQ(scene.gpu->context()->counts.textures, 0);
  // Losing the context while the stage is cleared must not bring anything back before restoreStage
  // is called.
  scene.stage->disposeContext();
  scene.wait(510);
  expectPixels(*scene.picture(), {{800, 800, 0}});
  scene.stage->restoreStage();
  http->answerAll(file);
  EXPECT_EQ(composed(), before);
  // The stage's ready function belongs to the first context; later ones don't call it again.
  EXPECT_EQ(scene.readyCalls, 1);
}

TEST(Stage, AsksOnceMoreForAContext) {
  Scene scene(64, 48, true);
  int ready = 0;
  const auto gpu = makeRecordingGpu();
  // Refuses the first two requests, which is as often as the stage asks.
  gpu->refuses = [](int request) { return request <= 2; };
  const auto stage = make<VortStage>(scene.display, gpu, [&] { ++ready; });
  gpu->run();
  EXPECT_EQ(ready, 0);
  // The second request is made by a timer, so time has to pass before the GPU can answer it.
  scene.wait(100);
  gpu->run();
  // The stage reports ready even though it got no context, so a program that waits for it isn't
  // stuck, and drawing is harmless.
  EXPECT_EQ(ready, 1);
  EXPECT_EQ(stage->context(), nullptr);
  stage->draw();
}

// Pictures come, screens go: nothing stays behind on the GPU.
TEST(Stage, ScreensLeaveNothingBehind) {
  Scene scene(1024, 768, true);
  // Lets the stage create what it needs for itself, so that it is already in the first count.
  scene.stage->draw();
  const GpuCounts before = scene.gpu->context()->counts;
  for (int i = 0; i < 50; ++i) {
    const auto screen = scene.layer->addChild(make<VortElementContainer>());
    // A new sheet in each round, so one that isn't freed would raise the count by up to fifty.
    screen->addImage(columns(20, 20, {OpaqueRed}))->addDropShadow();
    scene.stage->draw();
    screen->removeFromParent();
  }
  const GpuCounts after = scene.gpu->context()->counts;
  EXPECT_EQ(after.textures, before.textures);
  EXPECT_EQ(after.vertexBuffers, before.vertexBuffers);
  EXPECT_EQ(scene.timers->runningCount(), 0);
}

TEST(Stage, FreesSheetsThatNothingShows) {
  Scene scene(64, 48, true);
  const auto shown = columns(20, 20, {OpaqueRed}), unused = columns(20, 20, {OpaqueRed});
  scene.layer->addImage(shown);
  // The sheet was on the stage for a moment, but no element shows it any more.
  scene.layer->addImage(unused)->removeFromParent();
  VortTextureAtlas::disposeUnusedTextures(*scene.stage);
  EXPECT_TRUE(shown->Atlas.isBound());
  EXPECT_FALSE(unused->Atlas.isBound());
}

TEST(Sheet, SharesOneLoadOfItsPicture) {
  Scene scene(64, 48, true);
  const auto http = std::make_shared<HeldHttp>();
  Platform::the().http = http;
  std::vector<std::shared_ptr<Bitmap>> pictures;
  const auto source = make<FileTextureSource>("file:///cached.png");
  const auto ask = [&] {
    source->cache([&pictures](std::shared_ptr<Bitmap> picture) { pictures.push_back(std::move(picture)); });
  };
  ask();
  ask();
  // Two requests before the answer share one load.
  ASSERT_EQ(http->loaders.size(), 1u);
  http->answerAll(std::make_shared<Bitmap>(8, 4));
  // The picture has come, so this is answered from the cache without a new load.
  ask();
  EXPECT_TRUE(http->loaders.empty());
  ASSERT_EQ(pictures.size(), 3u);
  EXPECT_EQ(pictures.front(), pictures.back());
  // The size wasn't given, so it is taken from the loaded picture.
  EXPECT_EQ(source->width(), 8);
}

TEST(Sheet, ReadsItsDescription) {
  VortUtils::ScreenPixelDensity = 1;
  // The sheet is drawn at density 2 for a screen of density 1. So 200 by 100 becomes 100 by 50,
  // both in units and in pixels, and the position is halved too.
  const auto sheet = make<VortTextureAtlas>(make<FileTextureSource>("file:///sheet.png", 0, 0, true, 2));
  sheet->addTextureData(
      "<TextureAtlas><SubTexture name='flag' x='100' y='50' width='200' height='100' frameX='-4' "
      "frameY='-6'/>"
      "<SubTexture name='broken'/><Other name='no'/></TextureAtlas>");
  const auto flag = sheet->getTexture("flag");
  // An entry without any measures still counts as a texture; elements of another name are passed
  // over.
  EXPECT_EQ(sheet->numTextures(), 2);
  // With no size given, the sheet reaches to the farthest right end in the description: 100 + 200.
  EXPECT_EQ(sheet->textureSource()->width(), 300);
  EXPECT_EQ((std::array{flag->Width(), flag->Height(), flag->OffsetX, flag->OffsetY}),
            (std::array{100., 50., 2., 3.}));
  EXPECT_EQ((std::array{flag->PixelX, flag->PixelY, flag->PixelWidth, flag->PixelHeight}),
            (std::array{50., 25., 100., 50.}));
  EXPECT_EQ(sheet->getTexture("no"), nullptr);
  // Text that isn't a description is ignored without an exception, unlike a sheet too wide to be a
  // texture.
  sheet->addTextureData("no description");
  EXPECT_THROW(make<VortTextureAtlas>(make<FileTextureSource>("file:///huge.png", 30000, 16)),
               std::runtime_error);
}

}  // namespace
