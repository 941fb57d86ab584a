/*
 * Follows files from the server's asset list into the device's storage. A test lists files on the
 * scripted server, calls reload() to read the settings and run the queue, then looks at the stored
 * content, the download records and the number of requests. Files are also damaged or deleted
 * behind the game's back in its folder, and archives are unpacked as at a program start. Counting
 * requests matters as much as content: it shows what is fetched twice and what is left alone.
 */
#include <fstream>

#include "game/OnlineTest.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/GameSettings.h"
#include "game/hole/courses/MapCourses.h"
#include "game/kit/assets/GameAssets.h"
#include "game/kit/loading/DownloadQueue.h"
#include "game/kit/ui/GenericDialog2.h"
#include "platform/data/ByteArray.h"
#include "platform/display/Display.h"
#include "standin/features/assets.h"

namespace {

class DownloadsTest : public OnlineTest {
 protected:
  DownloadsTest() {
    start();
    standIn().isOn = true;
  }

  static void list(const std::string& name, const std::string& content, bool isRequired = false) {
    standin::listFile(standIn().server, name, content, isRequired);
  }
  // Reads the settings, and waits for what they require.
  void reload() {
    // The wait is registered once the settings have come, since only then is it known which files
    // are required. waitsEnded counts the waits that were released.
    Gateway::loadGameSettings([this] { DownloadQueue::callAfterDownloadComplete([this] { ++waitsEnded; }); });
    seconds(0.5);
  }
  static std::string storedFile(const std::string& name) {
    // A missing file reads as an empty string, so the two look alike here.
    return toText(Platform::the().files->read(Files::Root::Storage, name).value_or(Bytes()));
  }

  // The packaged course 5 once more, as the next one.
  static standin::Entries sixthCourse() {
    Json course = Json::parse(std::ifstream(SOURCE_DIR "/data/courses/course_5.json"));
    course["id"] = 6;
    // Course 5 ends at hole 90, so adding 18 gives holes 91 to 108, which follow without a gap.
    for (Json& hole : course["holes"]) hole["id"] = hole["id"].get<int>() + 18;
    return {{"courses/course_6.json", course.dump()}};
  }

  static std::shared_ptr<GenericDialog2> question() {
    // Looks only at the topmost child of the overlay; the result is null when there is none or it
    // is another kind of box.
    const auto& overlay = *KestrinTarvo::ModalOverlay;
    if (overlay.numChildren() == 0) return nullptr;
    return std::dynamic_pointer_cast<GenericDialog2>(overlay.childAt(overlay.numChildren() - 1));
  }
  void answer(const std::string& button) {
    const auto& root = *Platform::the().display->root();
    // Taps the middle of the button in root coordinates, so the question must be showing.
    const Rect area = question()->find(button)->boundsIn(&root);
    session->tap({area.x + area.width / 2, area.y + area.height / 2});
  }

  int waitsEnded = 0;
};

TEST_F(DownloadsTest, AFileIsFetchedOnceAndTakesEffectAtOnce) {
  list("strings.json", R"({"en": {"YES": "Aye"}})", true);
  // The list names far/map.atf but the server has only the _etc1 variant, which is what the device
  // asks for. The listed digest belongs to another variant and must not lead to a refusal.
  standin::serveFile(standIn().server, "far/map_etc1.atf", "texture");
  standIn().server.settings["assets"].push_back(
      {{"filename", "map.atf"}, {"source", "far/map.atf"}, {"version", 7}, {"md5", "of another variant"}});
  // A name that leads out of the storage folder: its source is not even asked for.
  standIn().server.settings["assets"].push_back({{"filename", "../stores/x"}, {"source", "netcheck"}});
  reload();
  reload();
  EXPECT_EQ(waitsEnded, 2);
  EXPECT_EQ(L["YES"], "Aye");
  EXPECT_EQ(storedFile("map.atf"), "texture");
  // One request each for the strings and the texture in spite of two reloads, and none for
  // netcheck.
  EXPECT_EQ(received("strings.json") + received("map_etc1.atf") + received("netcheck"), 2);

  standIn().server.settings["assets"].clear();
  standIn().server.settings["delete_assets"] = {"map.atf"};
  reload();
  EXPECT_FALSE(GameAssets::fileExists("map.atf"));
  // The record of map.atf went with the file. strings.json keeps its own although the list no
  // longer names it.
  EXPECT_EQ(Downloads::records().size(), 1u);
}

TEST_F(DownloadsTest, TheOldFileStaysUntilASoundNewOneHasCome) {
  list("a.png", "old");
  reload();
  list("a.png", "new");
  // The list still carries the digest of "new", so what arrives does not match and is thrown away.
  standin::serveFile(standIn().server, "a.png", "not what the digest says");
  reload();
  EXPECT_EQ(storedFile("a.png"), "old");

  list("a.png", "new", true);
  // Without a digest a bad transfer has to be recognised by other signs.
  standIn().server.settings["assets"].back().erase("md5");
  for (const Fault fault : {Fault{Fault::Drop}, {Fault::Garbage}}) {
    standIn().failNext("a.png", fault);
    reload();
    EXPECT_EQ(storedFile("a.png"), "old");
    EXPECT_EQ(Downloads::records().size(), 1u);
  }
  standIn().forgetFaults();
  reload();
  EXPECT_EQ(storedFile("a.png"), "new");
  // Five reloads, five ends: a required file that fails still releases those who wait for it.
  EXPECT_EQ(waitsEnded, 5);
}

TEST_F(DownloadsTest, WhatTheServerHasWrongOrNotAtAllWaitsForTheNextStart) {
  list("wrong.png", "new");
  standin::serveFile(standIn().server, "wrong.png", "not what the digest says");
  standIn().server.settings["assets"].push_back({{"filename", "missing.png"}});
  reload();
  // Gives the queue five more chances. A file with the wrong content is tried three times in all,
  // a missing one just once.
  for (int look = 0; look < 5; ++look) {
    DownloadQueue::goOn();
    seconds(0.1);
  }
  EXPECT_EQ(received("wrong.png"), 3);
  EXPECT_EQ(received("missing.png"), 1);
}

TEST_F(DownloadsTest, AnAlteredFileIsNoticedAndFetchedAgain) {
  list("hole_layouts.json", R"({"holes": [{"id": 3, "draw_pile_count": 11}]})");
  reload();
  EXPECT_EQ(GameSettings::Holes[3]->drawPileCount, 11);
  std::vector<bool> found;
  for (int read = 0; read < 2; ++read) {
    // The callback gets null when the content cannot be used, which is noted as false.
    Downloads::getData("hole_layouts.json", [&](const Bytes* content) { found.push_back(content); });
    seconds(0.1);
    // Written past the game, so the record still describes the downloaded content. The first read
    // came before this and succeeds; the second finds the change.
    std::ofstream(folder + "/files/hole_layouts.json") << "{}";
  }
  EXPECT_THAT(found, testing::ElementsAre(true, false));
  reload();
  EXPECT_EQ(received("hole_layouts.json"), 2);
}

TEST_F(DownloadsTest, APlayerAtTheEndOfTheMapWaitsForTheNextCourse) {
  // Every packaged hole is finished, so the next one can only come from a new course.
  for (int hole = 1; hole <= 90; ++hole) PlayerItems::updateHole(hole, 900, 3);
  list("course_9.zip", "never arrives");
  // This file never completes within the test, yet it must not keep the other course from being
  // installed.
  standIn().failNext("course_9.zip", {Fault::Stall});
  list("course_6.zip", standin::zipOf(sixthCourse()));
  int currentHole = 0;
  Gateway::refreshAfterSleep(false, false, [&] { currentHole = PlayerItems::getCurrentHoleID(); });
  seconds(1);
  // Hole 91 is the first of course 6, already known when the refresh calls back.
  EXPECT_EQ(currentHole, 91);
  EXPECT_EQ(received("course_9.zip"), 1);
  // The archive is gone because it was unpacked at once, without waiting for a new start.
  EXPECT_FALSE(GameAssets::fileExists("course_6.zip"));
}

TEST_F(DownloadsTest, AnInstalledCourseOutlastsAHostileUpdate) {
  standin::Entries pack = sixthCourse();
  list("course_6.zip", standin::zipOf(pack));
  reload();
  const std::string version = Downloads::records().at(0)->version;
  // One entry leads out of the folder and the course itself is now an empty object; such a pack
  // must be refused as a whole.
  pack["../../x.json"] = pack["courses/course_6.json"] = "{}";
  list("course_6.zip", standin::zipOf(pack));
  reload();
  EXPECT_GE(received("course_6.zip"), 2);
  // The record keeps the old version, so the update does not count as installed.
  EXPECT_EQ(Downloads::records().at(0)->version, version);

  // Forgets the courses in memory and reads them again, which proves that the stored files are
  // intact. Hole 108 is the last of course 6.
  MapCourses::forgetRun();
  MapCourses::init(nullptr);
  EXPECT_TRUE(MapCourses::getHoleByID(108));
}

TEST_F(DownloadsTest, LostFilesAreFetchedAgain) {
  standin::Entries pack = sixthCourse();
  pack["textures/map.png"] = "picture";
  list("course_6.zip", standin::zipOf(pack));
  list("a.png", "picture");
  reload();
  // A file from the archive is cut short and a single file is removed; the next reload has to
  // notice both.
  std::ofstream(folder + "/files/textures/map.png") << "pict";
  std::filesystem::remove(folder + "/files/a.png");
  reload();
  EXPECT_EQ(storedFile("textures/map.png"), "picture");
  EXPECT_EQ(storedFile("a.png"), "picture");

  standIn().server.settings["delete_assets"] = {"textures/map.png"};  // that one is not lost
  reload();
  reload();
  // The first download and the one repair. A file deleted on the server's order does not bring the
  // archive back.
  EXPECT_EQ(received("course_6.zip"), 2);
}

// A new player gets all at once. An archive is unpacked at the next start, over what has come since.
TEST_F(DownloadsTest, AFileThatMendsOneOfAnArchiveStays) {
  standin::Entries pack = sixthCourse();
  pack["textures/map.png"] = "picture";
  list("textures/map.png", "mended");
  list("course_6.zip", standin::zipOf(pack));
  // Three archives hold the same path as the single file, so each unpacking could overwrite it.
  list("extras.zip", standin::zipOf({{"textures/map.png", "an old picture"}}));
  list("more.zip", standin::zipOf({{"textures/map.png", "another old picture"}}));
  // Each round is one start: fetch, then unpack. The mended file must survive every one of them.
  for (int start = 1; start <= 4; ++start) {
    reload();
    EXPECT_EQ(storedFile("textures/map.png"), "mended") << "start " << start;
    Downloads::unzipDownloadedFiles(nullptr);
    seconds(0.5);
  }
  // One request per archive over four starts: losing to the mended file does not make an archive
  // look damaged.
  EXPECT_EQ(received("course_6.zip") + received("extras.zip") + received("more.zip"), 3);

  // A newer version of the archive does win over the mended file. The second reload must add no
  // request, which leaves two in all.
  pack["textures/map.png"] = "a new picture";
  list("course_6.zip", standin::zipOf(pack));
  reload();
  reload();
  EXPECT_EQ(storedFile("textures/map.png"), "a new picture");
  EXPECT_EQ(received("course_6.zip"), 2);
}

TEST_F(DownloadsTest, AStoredArchiveIsUnpackedAtTheNextStart) {
  list("extras.zip", standin::zipOf({{"layouts/a.txt", "a"}}));
  list("broken.zip", "no archive");
  reload();
  // Other than a course, this archive is only stored for now; its content appears after the
  // unpacking below.
  EXPECT_EQ(storedFile("layouts/a.txt"), "");
  Downloads::unzipDownloadedFiles(nullptr);
  seconds(0.5);
  EXPECT_EQ(storedFile("layouts/a.txt"), "a");
  // The archive is deleted once unpacked, but its record stays, so it is not fetched again. The
  // broken one leaves no record.
  EXPECT_FALSE(GameAssets::fileExists("extras.zip"));
  ASSERT_EQ(Downloads::records().size(), 1u);
  EXPECT_EQ(Downloads::records()[0]->filename, "extras.zip");
}

TEST_F(DownloadsTest, ThePlayerIsAskedAboutASlowFileAlsoInAPause) {
  list("slow.png", "picture", true);
  Gateway::loadGameSettings();
  seconds(0.1);
  // Set after the settings have arrived, so the delay of 200 seconds hits the file and not the
  // list.
  standIn().delayMs = 200e3;
  const auto pause = KestrinTarvo::Singleton->pause("test");
  const auto wait = [&](double limit) {
    DownloadQueue::callAfterDownloadComplete([&] { ++waitsEnded; }, limit);
  };
  const auto pass = [&](double time) {
    // The clock jumps without frames in between; the tenth of a second after it lets the queue
    // notice.
    session->host().clock().advance(time * 1000);
    seconds(0.1);
  };
  // The first wait asks after 60 seconds, and after "yes" again 60 seconds later. "No" at about
  // 120 ends that wait without the file. The second wait asks at its own limit of 150 and is seen
  // asking at about 160. Past 200 the file arrives, which takes the question away and ends the
  // second wait.
  wait(60);
  wait(150);  // comes while the last required file is being fetched
  pass(59);
  EXPECT_FALSE(question());
  pass(1);
  ASSERT_TRUE(question());
  answer("yes");
  EXPECT_FALSE(question());
  pass(60);
  answer("no");
  EXPECT_EQ(waitsEnded, 1);
  pass(40);
  EXPECT_TRUE(question());
  pass(40);
  seconds(0.2);
  EXPECT_FALSE(question());
  EXPECT_EQ(waitsEnded, 2);
}

}  // namespace
