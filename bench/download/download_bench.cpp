// What a course pack of 16 MB costs the game's thread while it is fetched over the loopback address, checked
// and unpacked, beside what the same work would cost within a frame. To reach: no frame above 16 ms.

#include <chrono>
#include <cstdio>
#include <random>
#include <thread>

#include "bench/Measure.h"
#include "drive/Session.h"
#include "game/core/settings/AppSettings.h"
#include "game/kit/assets/Unpack.h"
#include "game/kit/loading/DownloadQueue.h"
#include "platform/data/ByteArray.h"
#include "platform/data/Md5.h"
#include "platform/data/ValueCodec.h"
#include "standin/HttpFront.h"
#include "standin/Server.h"
#include "standin/features/assets.h"

namespace {

// Random bytes hardly shrink, so 16 entries of 1,048,576 bytes keep the zip at about 16 MB. The
// generator is left at its default seed, which makes the pack the same in every run.
std::string coursePack() {
  constexpr int Pictures = 16;
  std::mt19937 noise;
  standin::Entries entries;
  for (int i = 0; i < Pictures; ++i) {
    std::string& picture = entries["textures/bench/" + std::to_string(i) + ".png"];
    std::generate_n(std::back_inserter(picture), 1 << 20, [&] { return static_cast<char>(noise()); });
  }
  return standin::zipOf(entries);
}

}  // namespace

int main() {
  const std::string pack = coursePack();
  // The front comes first because the server needs its origin. It starts to serve only once the
  // pack is listed.
  standin::HttpFront front;
  const auto server = std::make_shared<standin::Server>(standin::Server::Options{.origin = front.origin()});
  standin::listFile(*server, "course_7.zip", pack, true);
  front.serve(server);

  Session::Options options{.packageFolder = PACKAGE_FOLDER, .drawn = false};
  options.beforeDevice.push_back([&](HostOptions& device) {
    device.plainHttpHosts = {front.host()};
    device.services.work = std::make_shared<BackgroundWork>(2);
  });
  Session session(options);
  session.passFrames(10);  // the last work of the start
  // The address has to point to the local server before the assets are queued.
  GameSettings::AssetsURL = server->configuration["AssetsURL"];
  DownloadQueue::addAssets(valueFromJson(server->settings["assets"]));

  bool isDone = false;
  DownloadQueue::callAfterDownloadComplete([&] { isDone = true; });
  std::vector<double> frames;
  while (!isDone) {
    frames.push_back(measureMs(Threads::ThisOne, [&] { session.passFrames(1); }));
    // Sleeping uses no processor time and lies outside the measurement. It gives the fetch real
    // time to get on, where a loop without a pause would run through a great many idle frames and
    // pull the median down.
    std::this_thread::sleep_for(std::chrono::milliseconds(16));
  }
  // The callback alone doesn't show that the pack came, so the records are looked at as well. The
  // comma expression prints the message and then returns 1.
  if (Downloads::records().empty()) return std::puts("the pack has not arrived"), 1;

  // The comparison does the digest and the unpacking one after the other on this thread. The two
  // conversions to bytes are part of the figure.
  const double inOneGo = measureMs(Threads::ThisOne, [&] {
    md5Hex(toBytes(pack));
    unpack(toBytes(pack), *Platform::the().files);
  });
  std::printf(
      "%zu frames: median %.2f ms, longest %.1f ms; digest and unpacking in one frame would take %.0f ms\n",
      frames.size(), median(frames), std::ranges::max(frames), inOneGo);
}
