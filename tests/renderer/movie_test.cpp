/*
 * Plays movies made of single frames and movies made of layers with keyframes, by moving a scene's
 * clock a given number of updates. The frame tests look at which frame is shown, when the end is
 * reported and who is kept alive by the function given to play. The layered tests read a small
 * JSON library in the fixture's constructor, then build movies from it by id. Expected frames
 * follow from the two rates: at 60 updates a second and 30 frames a second, two updates make one
 * frame.
 */
#include <gmock/gmock.h>

#include "MovingScene.h"
#include "platform/core/DebugOutput.h"
#include "platform/data/Json.h"
#include "renderer/elements/VortMovie.h"
#include "renderer/elements/VortMovieLayered.h"

using testing::ElementsAre;

namespace {

std::shared_ptr<VortMovieDef> flipBook(int frames, double frameRate, bool repeating = false) {
  // The frames share one texture, since users of this helper count frames and don't look at them.
  const std::vector sheet(static_cast<std::size_t>(frames), columns(20, 20, {0xFFFF0000}));
  return std::make_shared<VortMovieDef>(sheet, frameRate, repeating);
}

TEST(FrameMovie, ComesBackAfterItsSheetWasDisposed) {
  MovingScene scene(60, true);
  const auto movie = scene.layer->addChild(make<VortMovie>(flipBook(1, 30)));
  movie->frame()->Atlas.dispose();
  // The draw notices that the sheet is gone from the GPU and uploads it again.
  scene.stage->draw();
  EXPECT_TRUE(movie->frame()->Atlas.isUploaded());
}

TEST(MissingArt, GivesEmptyElements) {
  MovingScene scene(60, true);
  scene.layer->addChild(std::shared_ptr<VortElement>());
  // Even without a texture an element comes back, so callers may go on using it without a check.
  scene.layer->addImage(nullptr)->center();
  scene.layer->addImage(VortUtils::displayObjectToTexture(nullptr));
  EXPECT_EQ(scene.layer->addChild(VortUtils::spriteToVortElement(nullptr, {"inst_a"}, 64, 64))->numChildren(),
            0);
  scene.stage->draw();
}

TEST(FrameMovie, EndsAfterItsLastFrame) {
  const struct {
    int frames;
    double frameRate;
    // Number of updates until the end: 26 frames at 30 a second take 52 updates at 60. Frames
    // aren't skipped when the movie is faster than the clock: 3 frames at 50 a second would be
    // over after 1.8 updates at 30, but take 3.
    int clockRate, updates;
  } cases[] = {{26, 30, 60, 52}, {26, 30, 30, 26}, {3, 50, 30, 3}, {1, 10, 10, 1}};
  for (const auto& [frames, frameRate, clockRate, updates] : cases) {
    MovingScene scene(clockRate, true);
    const auto movie = make<VortMovie>(flipBook(frames, frameRate));
    std::string heard;
    movie->addEventListener("complete", Listener([&](Event&) { heard += "event "; }));
    movie->play([&] { heard += "function "; });
    scene.update(5);  // on no stage: nothing
    scene.layer->addChild(movie);
    // One update short of the end. Had the five updates off the stage counted, the movie would
    // have ended by now.
    scene.update(updates - 1);
    EXPECT_EQ(heard, "");
    scene.update(100);
    // The listener is called before the function, both once, however long the movie then stands on
    // its last frame.
    EXPECT_EQ(heard, "event function ");
    EXPECT_EQ(movie->getCurrentFrame(), frames - 1);

    // An index past the end is accepted: for 26 frames it is 51, which counted round is the last
    // one, 25. From there the movie ends a second time.
    movie->gotoAndPlay(frames + frames - 1);  // the function stays
    scene.update(100);
    EXPECT_EQ(heard, "event function event function ");
  }
}

TEST(FrameMovie, ShowsItsFrames) {
  MovingScene scene(60);
  const std::vector<std::shared_ptr<VortTexture>> frames{columns(20, 20, {0xFFFF0000}),
                                                         columns(20, 20, {0xFF00FF00}), nullptr};
  const auto movie = scene.layer->addChild(make<VortMovie>(std::make_shared<VortMovieDef>(frames, 60)));
  // One frame an update, without a call to play. The missing third frame shows the ground, and
  // then the movie starts over, because a definition repeats unless told otherwise.
  for (const std::uint32_t color : {0xFF0000, 0x00FF00, 0x4080C0, 0xFF0000}) {
    expectPixels(*scene.picture(), {{10, 10, color}});
    scene.update();
  }
  TimeMan::pause();
  scene.update(7);
  // Four updates on three frames lead to frame 1; the seven while paused don't count.
  EXPECT_EQ(movie->getCurrentFrame(), 1);
}

TEST(FrameMovie, MayBeRestartedOrDroppedByItsEnd) {
  MovingScene scene(60, true);
  auto movie = scene.layer->addChild(make<VortMovie>(flipBook(3, 60)));
  int ends = 0;
  movie->play([&] {
    // Restarting from inside the end function must lead to a second end. Three frames take three
    // updates, so ten are enough for both.
    if (++ends == 1) return movie->gotoAndPlay(0);
    // Gives up the test's reference and the layer's while the movie is still calling this
    // function, so the movie has to outlive its own call.
    std::exchange(movie, nullptr)->removeFromParent();
  });
  scene.update(10);
  EXPECT_EQ(ends, 2);
  // A movie that is gone must not leave its frame listener behind.
  EXPECT_EQ(TimeMan::frameListenerCount(), 0);
}

// An effect may live by nothing but the movie that it waits for.
TEST(FrameMovie, KeepsWhoWaitsForItUntilItLeaves) {
  struct Effect : Object {
    void onEnd() {}
  };
  MovingScene scene(60, true);
  const auto movie = make<VortMovie>(flipBook(3, 60));
  auto effect = make<Effect>();
  const std::weak_ptr<Effect> seen = effect;
  movie->play(effect->bind(&Effect::onEnd));
  // From here on the function held by the movie is the effect's sole owner.
  effect.reset();
  scene.layer->addChild(movie);
  // Clearing and restoring the stage isn't leaving it: the function must survive.
  scene.stage->clearStage();
  scene.stage->restoreStage();
  EXPECT_FALSE(seen.expired());
  scene.layer->removeFromParent();
  // The test still holds the movie, so it is leaving the stage that frees the function, not the
  // movie's destruction.
  EXPECT_TRUE(seen.expired());
}

// Thirty frames: from the left to the right, then down, then still.
constexpr const char* Library = R"({"frameRate": 30, "movies": [
  {"id": "slide", "layers": [{"name": "ball", "keyframes": [
    {"index": 0, "duration": 10, "ref": "white", "pivot": [20, 20], "ease": -1},
    {"index": 10, "duration": 10, "ref": "white", "pivot": [20, 20], "loc": [400, 0], "ease": 0.5},
    {"index": 20, "duration": 10, "ref": "white", "pivot": [20, 20], "loc": [400, 200], "alpha": 0.5}]}]},
  {"id": "outer", "layers": [
    {"name": "short", "keyframes": [{"index": 0, "duration": 6, "ref": "slide"}]},
    {"name": "empty", "keyframes": [{"index": 0, "duration": 1}]},
    {"name": "long", "keyframes": [{"index": 0, "duration": 5, "ref": "white", "tweened": false},
                                   {"index": 5, "duration": 5, "ref": "slide"}]}]},
  {"id": "itself", "layers": [{"name": "a", "keyframes": [{"index": 0, "duration": 1, "ref": "itself"}]}]},
  {"id": "broken", "layers": [{"name": "a", "keyframes": [{"index": 0}]}]},
  {"id": "bare", "layers": [{"name": "a", "keyframes": []}]}]})";

// Reads the library for each test and keeps the lines of debug output, by which the tests count
// complaints.
class LayeredMovie : public testing::Test {
 protected:
  LayeredMovie() {
    captureDebugOutput([this](std::string_view line) { log.emplace_back(line); });
    // The keyframes refer to this name, so it has to be in the sheet before the library is read.
    sheet->Atlas.addTexture("white", 0, 0, 20, 20);
    VortMovieLayered::init(*parseJson(Library),
                           std::static_pointer_cast<VortTextureAtlas>(sheet->Atlas.shared_from_this()));
  }
  // The output handler writes to log through this, so it is taken away before the members are
  // destroyed.
  ~LayeredMovie() override { captureDebugOutput(nullptr); }

  std::shared_ptr<VortMovieLayered> add(const char* name) {
    const auto movie = scene.layer->addChild(VortMovieLayered::buildMovie(name));
    movie->setX(100);
    movie->setY(100);
    return movie;
  }
  // Finds the element of the current keyframe as the first visible child; throws if there is none.
  static VortElement& shown(const VortElementContainer& movie) {
    for (int i = 0; i < movie.numChildren(); ++i) {
      if (movie.getChildAt(i)->visible) return *movie.getChildAt(i);
    }
    throw std::logic_error("nothing is shown");
  }

  std::vector<std::string> log;
  MovingScene scene{60, true};
  std::shared_ptr<VortTexture> sheet = columns(20, 20, {0xFFFFFFFF});
};

TEST_F(LayeredMovie, MovesBetweenItsKeyframes) {
  const auto movie = add("slide");
  // Takes the number of updates since the start, and done remembers how many have run: after 9, a
  // call with 29 runs 20 more.
  auto expectAfter = [&, done = 0](int updates, double x, double y, double alpha) mutable {
    scene.update(updates - std::exchange(done, updates));
    // Lengths in the library count two to a unit: a pivot of 20 is the middle of the 20 wide
    // picture, and a loc of 400 moves it by 200.
    const Point center = shown(*movie).localToGlobal({10, 10});
    EXPECT_NEAR(center.x, x, 0.01) << updates;
    EXPECT_NEAR(center.y, y, 0.01) << updates;
    EXPECT_NEAR(shown(*movie).alpha(), alpha, 0.001) << updates;
  };
  // Nine updates make frame 4, so t is 0.4. An ease of -1 slows towards the end: 1 - 0.6 * 0.6 =
  // 0.64, and 100 + 0.64 * 200 = 228.
  expectAfter(9, 228, 100, 1);
  // Frame 14 is again at t 0.4. An ease of 0.5 is halfway between t and its square: (0.4 + 0.16) /
  // 2 = 0.28, which gives y 128 and alpha 1 - 0.5 * 0.28 = 0.86.
  expectAfter(29, 300, 128, 0.86);
  expectAfter(45, 300, 200, 0.5);
  // Frame 30 is one past the last, so the movie is back at its first keyframe.
  expectAfter(61, 100, 100, 1);

  // Another element in one keyframe is seen in all that shared the old one.
  const auto other = make<VortElement>();
  movie->setDisplay("ball", 0, other);
  for (const int frame : {5, 15, 25}) {
    movie->goTo(frame);
    EXPECT_EQ(&shown(*movie), other.get());
    EXPECT_EQ(other->name, "ball");
  }
  // The new element replaces the old one instead of joining it.
  EXPECT_EQ(movie->numChildren(), 1);
}

TEST_F(LayeredMovie, StopsWhereItIsTold) {
  const auto movie = add("slide");
  movie->playTo(4);
  scene.update(100);
  EXPECT_EQ(movie->frame(), 4);
  movie->playTo(2);  // through the end
  scene.update(20);
  EXPECT_GT(movie->frame(), 4);
  scene.update(100);
  EXPECT_EQ(movie->frame(), 2);
  movie->goTo(0).playOnce();
  scene.update(100);
  // Frames count from 0, so the last of thirty is 29, and going to 30 throws.
  EXPECT_EQ(movie->frame(), 29);
  EXPECT_THROW(movie->goTo(30), std::out_of_range);
}

TEST_F(LayeredMovie, MovesTheMoviesInIt) {
  const auto movie = add("outer");
  const auto nested = movie->getChildByName<VortMovieLayered>("short");
  scene.update(9);
  // The nested movie is on the stage itself and also driven by the outer one, which could move it
  // two times an update.
  EXPECT_EQ(nested->frame(), 4);  // once an update, not twice
  // Thirteen updates are frame 6. The short layer covers frames 0 to 5, and the long one's movie
  // began at 5, so it is at 1.
  scene.update(4);
  EXPECT_FALSE(nested->visible);  // its layer has ended
  const auto second = movie->getChildByName<VortMovieLayered>("long");
  EXPECT_EQ(second->frame(), 1);  // began with its keyframe
  // Twenty-one updates pass the outer movie's ten frames, so it is at frame 0 again.
  scene.update(8);
  EXPECT_TRUE(nested->visible);
  EXPECT_FALSE(second->visible);

  movie->playChildrenOnly();
  const int frame = movie->frame(), nestedFrame = nested->frame();
  scene.update(4);
  EXPECT_EQ(movie->frame(), frame);
  EXPECT_EQ(nested->frame(), nestedFrame + 2);
}

TEST_F(LayeredMovie, LeavesOutWhatIsBroken) {
  // Reading the library complains about the keyframe without a duration and about the layer
  // without keyframes.
  EXPECT_EQ(log.size(), 2u);
  EXPECT_EQ(VortMovieLayered::buildMovie("broken"), nullptr);
  EXPECT_EQ(VortMovieLayered::buildMovie("bare"), nullptr);
  // The name of a texture isn't the name of a movie.
  EXPECT_EQ(VortMovieLayered::buildMovie("white"), nullptr);
  // A movie that contains itself can still be built and played, with one more complaint instead of
  // endless nesting.
  add("itself");
  scene.update(3);
  EXPECT_EQ(log.size(), 3u);
  // Data of the wrong shape, a list at the top or a number where groups belong, must not throw.
  VortMovieLayered::init(*parseJson("[1, 2]"));
  VortMovieLayered::init(*parseJson(R"({"textureGroups": 3, "movies": [{}]})"));
}

}  // namespace
