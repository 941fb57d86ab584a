// The program's own HTTP client against the stand-in, over a real socket.

#include <chrono>
#include <thread>

#include "game/OnlineTest.h"
#include "game/core/settings/GameSettings.h"
#include "game/kit/assets/GameAssets.h"
#include "game/services/marketing/LeanPlum.h"
#include "game/services/marketing/LeanPlumMessage.h"
#include "platform/data/ValueCodec.h"
#include "standin/HttpFront.h"
#include "standin/features/assets.h"
#include "standin/features/campaign.h"

namespace {

class SocketTest : public OnlineTest {
 protected:
  // The game's clock stands while bytes travel, so that no time-out depends on this machine's speed.
  template <class Condition>
  void waitUntil(Condition isMet) {
    while (!isMet()) {
      session->host().step(0);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }
};

TEST_F(SocketTest, SignsInUploadsDownloadsAndCopesWithTheServersEnd) {
  std::optional<standin::HttpFront> front(std::in_place);
  const auto server = std::make_shared<standin::Server>(
      standin::Server::Options{.origin = front->origin(), .wallClockMs = [] { return 1e12; }});
  server->acceptsToken = nullptr;
  server->settings["padding"] = std::string(70000, 'x');  // a frame with the long length
  standin::listFile(*server, "course_7.zip", standin::zipOf({{"textures/from the pack.png", "picture"}}));
  front->serve(server);

  Session::Options options{.packageFolder = BUILD_DIR "/package", .drawn = false};
  options.beforeDevice.push_back([&](HostOptions& device) { device.plainHttpHosts = {front->host()}; });
  session.emplace(options);
  Json configuration = server->configuration;
  configuration["testServers"] = {front->host()};
  GameSettings::configure(valueFromJson(configuration).map());
  Gateway::initServerObject();
  links = installLinks<OnlineLinks>();
  changePlayer(links->who);
  PlayerItems::updateHole(1, 900, 2);

  bool isLoaded = false;
  Gateway::refreshAfterSleep(false, true, [&] { isLoaded = true; });
  waitUntil([&] { return isLoaded; });
  ASSERT_TRUE(Gateway::hasServerSession());
  waitUntil([] { return stored().empty() && GameAssets::fileExists("textures/from the pack.png"); });

  standin::runCampaign(*server, "showcase.json");
  LeanPlum::init();
  waitUntil([] { return LeanPlumMessage::hasMessageForPlacement("page"); });
  std::optional<bool> isPicture;
  LeanPlum::downloadFile("poster.png", [&](const Bytes* file) { isPicture = file && decodePicture(*file); });
  waitUntil([&] { return isPicture.has_value(); });
  EXPECT_TRUE(*isPicture);

  front.reset();
  EXPECT_EQ(standin::Player::find(*server, messages::SignIn::RAVE_LOGIN, "ann")->stars(1), 2);
  PlayerItems::refresh();
  waitUntil([] { return !KestrinTarvo::NetAvailable; });
}

}  // namespace
