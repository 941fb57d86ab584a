// What the GPU held is made anew after a lost context, whatever kind of element needed it.

#include "MovingScene.h"
#include "platform/core/DebugOutput.h"
#include "platform/data/Json.h"
#include "platform/display/Fonts.h"
#include "platform/display/Shape.h"
#include "renderer/VortFont.h"
#include "renderer/elements/VortEmitter.h"
#include "renderer/elements/VortMovie.h"
#include "renderer/elements/VortMovieLayered.h"
#include "renderer/elements/VortText.h"
#include "renderer/elements/VortTextRendered.h"

namespace {

const TextFormat Letters{.font = "CCZoinks_TAV", .size = 40, .color = 0xFFFFFF};

// Gathers the ways of drawing a plain image: cut in nine and stretched, with a shadow, and behind
// a mask. The mask is invisible itself, but its texture must come back too or the masked picture
// would change.
std::shared_ptr<VortElement> images() {
  const auto holder = make<VortElementContainer>();
  const auto sliced = columns(60, 40, {0xFFFF0000, 0xFF00FF00, 0xFF0000FF});
  sliced->Atlas.sliceTexture("default", {20, 10, 20, 20});
  holder->addImage(sliced, 0, 0, 3, 2)->addDropShadow();
  const auto mask = holder->addImage(columns(50, 50, {0xFFFFFFFF, 0x80808080}), 220, 20);
  mask->visible = false;
  holder->addImage(columns(100, 100, {0xFFFFFFFF}), 200)->setMask(mask);
  return holder;
}

std::shared_ptr<VortElement> numberText() {
  // The font holds just these four characters, so the text set below must not use others.
  const auto text = make<VortText>(VortFont::buildFont("0123", Letters));
  text->setText("1203");
  text->addDropShadow();
  return text;
}

std::shared_ptr<VortElement> renderedText(bool disposable) {
  const auto text = make<VortTextRendered>(200, 60, "Words", Letters);
  text->setDisposable(disposable);
  return text;
}

std::shared_ptr<VortElement> authoredArt() {
  const auto shape = make<Shape>();
  shape->name = "art";
  shape->rectangle({0, 0, 100, 50}, {.color = 0xFF00FF});
  return VortUtils::spriteToVortElement(shape);
}

std::shared_ptr<VortElement> frameMovie() {
  const std::vector frames{columns(20, 20, {0xFFFF8000}), columns(20, 20, {0xFF80FF00})};
  return make<VortMovie>(std::make_shared<VortMovieDef>(frames, 30));
}

std::shared_ptr<VortElement> layeredMovie() {
  const auto sheet =
      make<VortTextureAtlas>(make<BitmapTextureSource>(std::make_shared<Bitmap>(30, 30, false)));
  sheet->addTexture("square", 0, 0, 30, 30);
  // The library has to be read before buildMovie can find the id, and the sheet must already have
  // the texture that the keyframes refer to.
  VortMovieLayered::init(
      *parseJson(R"({"frameRate": 30, "movies": [{"id": "moving", "layers": [{"keyframes": [
      {"index": 0, "duration": 10, "ref": "square"},
      {"index": 10, "duration": 10, "ref": "square", "loc": [400, 0]}]}]}]})"),
      sheet);
  return VortMovieLayered::buildMovie("moving");
}

std::shared_ptr<VortElement> emitter(bool onGpu) {
  const auto config = std::make_shared<VortEmitterConfig>();
  config->mMaxNumParticles = 10;
  config->mLifespan = 1;
  config->mSpeed = 100;
  config->mStartSize = config->mEndSize = 20;
  config->mStartColor = config->mEndColor = {1, 1, 1, 1};
  const auto made = make<VortEmitter>(config, columns(20, 20, {0xFFFFFFFF}), onGpu);
  made->start();
  return made;
}

// Puts the elements in rows 80 apart, lets them run, and takes a reference picture. The same
// picture must come out after the context was lost and, as a second way to lose everything, after
// the stage was cleared and restored.
TEST(LostContext, EveryKindOfElementComesBack) {
  captureDebugOutput([](std::string_view) {});
  MovingScene scene;
  // The text elements in the list below need fonts when they are built, so this must come first.
  Platform::the().fonts = makeFonts();
  double y = 10;
  for (const auto& element : {images(), numberText(), renderedText(true), renderedText(false), authoredArt(),
                              frameMovie(), layeredMovie(), emitter(false), emitter(true)}) {
    scene.layer->addChild(element)->setY(y);
    y += 80;
  }
  // Movies and particles get some way into their run, so an element that merely starts again from
  // the beginning would give another picture.
  scene.update(25);
  // Time must stand still from here on; otherwise movies and particles would move between the
  // pictures that are compared.
  TimeMan::pause();
  const auto before = encodePng(*scene.picture());

  scene.stage->disposeContext();
  // Long enough for the stage to ask for a new context and to fill it.
  scene.wait(510);
  EXPECT_EQ(encodePng(*scene.picture()), before);
  scene.stage->clearStage();
  scene.stage->restoreStage();
  EXPECT_EQ(encodePng(*scene.picture()), before);
  captureDebugOutput(nullptr);
}

// A screen that loads its sheets ahead has nothing on the stage yet that would bind them again.
TEST(LostContext, WhoeverWaitsForASheetGoesOn) {
  // Collects the requests for its pixels and answers none by itself, so the test decides when a
  // load ends.
  struct SlowSource : VortTextureSource {
    SlowSource() : VortTextureSource(8, 8, false, 1) {}
    void getBitmapData(const PixelsCallback& callback) override { asked.push_back(callback); }
    std::string toString() const override { return "SlowSource"; }
    std::vector<PixelsCallback> asked;
  };
  Scene scene;
  int ready = 0;
  const auto source = make<SlowSource>();
  // Two sheets share one source: the first is bound before the loss, the second while there is no
  // context.
  const auto loading = make<VortTextureAtlas>(source), early = make<VortTextureAtlas>(source);
  loading->bind(*scene.stage, [&] { ++ready; });
  scene.stage->disposeContext();
  early->bind(*scene.stage, [&] { ++ready; });  // before the new context has come
  scene.wait(310);
  // Three requests for two sheets: the one made before the loss has to be repeated for the new
  // context.
  ASSERT_EQ(source->asked.size(), 3u);
  // The outdated request is answered as well. Its answer must not count, so three answers lead to
  // two calls, one for each waiting function.
  for (const auto& answer : source->asked) answer(std::make_shared<Bitmap>(8, 8, false));
  EXPECT_EQ(ready, 2);
}

}  // namespace
