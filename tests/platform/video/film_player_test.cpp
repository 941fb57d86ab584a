/*
 * Plays the packaged film through the player's named calls while a stepped host moves time, and
 * checks the picture, the sound and the status events. Each test gets a temporary package folder
 * with a copy of the film, so it can add damaged or misplaced files beside it. Calls such as
 * PlayVideo start things, host steps carry them on, and the player's listener collects the status
 * codes. One test leaves the player aside and reads the film's sound directly.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "platform/display/Display.h"
#include "platform/display/Picture.h"
#include "platform/sound/SilentSound.h"
#include "platform/video/FilmPlayer.h"
#include "platform/video/FilmSound.h"
#include "platform/window/StepHost.h"

namespace {

const std::string PackagedFilm = BUILD_DIR "/package/videos/intro.mp4";

// The game's own film, in a package of its own.
class FilmPlayerTest : public testing::Test {
 protected:
  // The fields are ready by now: the folder exists and the host has set up the platform. The bytes
  // stay in film so that tests can cut or spoil them.
  FilmPlayerTest() {
    std::ifstream file(PackagedFilm, std::ios::binary);
    film.assign(std::istreambuf_iterator<char>(file), {});
    put("videos/intro.mp4", film);
    player->addEventListener(
        "status", [this](Event& event) { statuses.push_back(static_cast<StatusEvent&>(event).code); });
  }
  ~FilmPlayerTest() override { std::filesystem::remove_all(folder); }

  void put(const std::string& name, const std::string& bytes) const {
    // The temporary stream closes at the end of the statement, so the bytes are on disk before a
    // test plays them.
    std::ofstream(folder + "/" + name, std::ios::binary) << bytes;
  }
  bool play(const std::string& name) { return player->call("PlayVideo", {name}).boolean(); }
  int position() { return player->call("GetCurrentPosition", {}).integer(); }
  void pass(int seconds) {
    // Ten steps of 100 ms make a second, so pass(2) brings the position to 2000.
    for (int i = 0; i < 10 * seconds; ++i) host.step(100);
  }
  static std::shared_ptr<Picture> picture() {
    // The picture is the last child of the "film" container. Null means that no film is on screen,
    // which tests use to see that it was cleared away.
    const auto screen = Platform::the().display->root()->findAs<DisplayContainer>("film");
    return screen ? std::dynamic_pointer_cast<Picture>(screen->children().back()) : nullptr;
  }
  // Static because it runs while the first field is being set up. mkdtemp writes the unique name
  // over the X's in place, so the name returned is the real folder.
  static std::string makeFolder() {
    std::string name = testing::TempDir() + "film-XXXXXX";
    std::filesystem::create_directory(std::string(mkdtemp(name.data())) + "/videos");
    return name;
  }

  // Order matters: the host takes its paths from the folder, and the player is made once the host
  // stands.
  const std::string folder = makeFolder();
  StepHost host{{.width = 284, .height = 213, .userFolder = folder + "/user", .packageFolder = folder},
                StepHost::Picture::Recorded};
  std::shared_ptr<FilmPlayer> player = make<FilmPlayer>();
  std::string film;
  std::vector<std::string> statuses;
};

TEST_F(FilmPlayerTest, PlaysToItsEndWithSoundThatFollowsAPause) {
  auto& sound = static_cast<SilentSound&>(*Platform::the().sound);
  // Longer than the film, so a silent playing count at the end means the player stopped the sound.
  sound.defaultLengthMs = 60'000;
  ASSERT_TRUE(play("videos/intro.mp4"));
  EXPECT_GE(player->call("GetVideoLength", {}).integer(), 32'500);  // the captions' last step has faded
  pass(2);
  // The film fills the width of 284 and is 160 high in a window of 213; half of the 53 left over
  // is 26, rounded down.
  EXPECT_EQ(picture()->boundsIn(nullptr), (Rect{0, 26, 284, 160}));
  const std::uint32_t sky = picture()->bitmap->pixel(120, 3);
  // Shifts bind tighter than &, so this compares the lowest byte with the third one.
  EXPECT_GT(sky & 0xFF, (sky >> 16 & 0xFF) + 60);

  player->call("PauseVideo", {});
  pass(1);
  const auto frozen = picture()->bitmap;
  pass(1);
  // Compares the bitmap object itself: a new one with equal pixels would fail too.
  EXPECT_EQ(picture()->bitmap, frozen);
  EXPECT_EQ(position(), 2000);
  player->call("ResumeVideo", {});
  // Resuming starts the sound anew from the film's place.
  EXPECT_EQ(sound.plays.back().startMs, 2000);

  // 32 seconds in, still short of the end at about 32.8; the next two seconds pass it.
  pass(30);
  EXPECT_TRUE(statuses.empty());
  pass(2);
  EXPECT_EQ(statuses, std::vector<std::string>{"PLAYBACK_DID_FINISH"});
  EXPECT_FALSE(picture());
  EXPECT_EQ(sound.playingCount(), 0);
}

std::vector<float> readOn(SoundReader& sound, double seconds) {
  std::vector<float> stereo(2 * static_cast<std::size_t>(seconds * sound.rate));
  // read() returns frames, two values each, and the buffer shrinks to what came. At the end of the
  // sound that is less than was asked for.
  stereo.resize(2 * static_cast<std::size_t>(sound.read(stereo)));
  return stereo;
}

TEST_F(FilmPlayerTest, ItsSoundIsReadAsItPlaysFromAnyPlace) {
  const auto sound = openFilmSound(PackagedFilm);
  ASSERT_TRUE(sound);
  EXPECT_NEAR(sound->lengthMs(), 32'800, 100);
  const auto whole = readOn(*sound, 60);
  EXPECT_NEAR(static_cast<double>(whole.size()) / 2 / sound->rate, 32.8, 0.1);
  constexpr double Place = 12.34;
  // seek() counts frames. The index below doubles the whole frame number, so it is even and falls
  // on the same side of the stereo pair.
  sound->seek(static_cast<std::int64_t>(Place * sound->rate));
  const auto part = readOn(*sound, 0.5);
  const auto from = 2 * static_cast<std::size_t>(Place * sound->rate);
  double difference = 0, level = 0;
  for (std::size_t i = part.size() / 2; i < part.size(); ++i) {  // the decoder settles in
    difference += std::abs(part[i] - whole[from + i]);
    level += std::abs(part[i]);
  }
  // Rules out silence, which would make the comparison below worthless. The difference may be 1%
  // of the level.
  EXPECT_GT(level, 1);
  EXPECT_LT(difference, level / 100);
}

TEST_F(FilmPlayerTest, RefusesWhatIsNoFilmOfThePackage) {
  put("videos/empty.mp4", "");
  put("videos/cut.mp4", film.substr(0, film.size() / 2));
  // A text playlist that points to the good film beside it: refused for what it is, not for what
  // it names.
  put("videos/list.mp4", "ffconcat version 1.0\nfile intro.mp4\n");
  // A whole, playable film, refused for lying outside the videos folder, by its plain name and by
  // way of "..".
  put("elsewhere.mp4", film);
  for (const char* name : {"videos/none.mp4", "videos/empty.mp4", "videos/cut.mp4", "videos/list.mp4",
                           "elsewhere.mp4", "videos/../elsewhere.mp4"}) {
    EXPECT_FALSE(play(name)) << name;
  }
  EXPECT_FALSE(picture());
}

TEST_F(FilmPlayerTest, AFilmThatBreaksSaysSoAndAStoppedOneSaysNothing) {
  ASSERT_TRUE(play("videos/intro.mp4"));
  player->call("StopVideo", {});  // while its first picture is on the way
  pass(1);
  EXPECT_TRUE(statuses.empty());

  // Overwrites half the film from a twentieth in and keeps its length, so it opens as a film and
  // breaks while playing. Twenty seconds are less than its full length, so the status can't come
  // from a normal end.
  put("videos/spoilt.mp4", film.replace(film.size() / 20, film.size() / 2, film.size() / 2, '\xFF'));
  ASSERT_TRUE(play("videos/spoilt.mp4"));
  pass(20);
  EXPECT_EQ(statuses, std::vector<std::string>{"PLAYBACK_NOT_AVAILABLE"});
  EXPECT_FALSE(picture());
}

}  // namespace
