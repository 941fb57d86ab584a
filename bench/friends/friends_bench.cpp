// What the lives dialog costs with 200 friends at 1920 x 1080, on the game's own thread: opening it until its
// first frame is drawn (to reach: 100 ms), a frame while all 200 scroll by (4 ms), and the textures that it
// leaves behind (none).

#include <algorithm>
#include <cstdio>
#include <numeric>

#include "bench/FrameCost.h"
#include "drive/Session.h"
#include "framework/res/ResLoader.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/core/shell/OpenStack.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/kit/ui/TouchScroll.h"
#include "game/screens/friends/GiftDialog.h"
#include "game/services/friends/FriendsList.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"
#include "renderer/GpuResident.h"

namespace {

constexpr int FriendCount = 200, Openings = 5;

// Every friend gets a picture address of its own with a bitmap cached under it, so 200 separate
// pictures are at hand without a download. The cache is filled before the list is set up, and the
// progress can be given only afterwards, to the players that the list then holds.
void addFriends() {
  RaveUsers users(FriendCount);
  for (std::size_t i = 0; i < users.size(); ++i) {
    users[i].raveId = std::to_string(i);
    users[i].displayName = "Golfer number " + users[i].raveId;
    users[i].pictureURL = "https://faces.test/" + users[i].raveId;
    ResLoader::cacheResource(users[i].pictureURL, std::make_shared<Bitmap>(200, 200, false, 0xFF86D5F6));
  }
  FriendsList::initFriends(users);
  messages::PlayerProgress progress;
  progress.set_time_since_played(1e7);
  for (const auto& player : FriendsList::getFriends()) player->updateProgress(progress);
}

// Prints the mean, the longest frame and its index, which counts from 0. The list must not be
// empty, as neither the division nor the maximum has a meaning then.
void print(const char* what, const std::vector<double>& frames) {
  std::printf("%-16s %.2f ms a frame, the longest %.1f (number %td)\n", what,
              std::accumulate(frames.begin(), frames.end(), 0.0) / static_cast<double>(frames.size()),
              std::ranges::max(frames), std::ranges::max_element(frames) - frames.begin());
}

std::vector<double> framesMs(Session& session, int count) {
  std::vector<double> frames;
  for (int frame = 0; frame < count; ++frame) frames.push_back(frameMs(session));
  return frames;
}

// The half second lets whatever the closing set off run out before the next opening is timed or
// the textures are counted.
void closeDialog(Session& session) {
  OpenStack::closeAll();
  session.passSeconds(0.5);
}

// A search lists all who fit it; without one there are twenty rows.
void scrollThroughAll(Session& session) {
  // The list moves 9,000 units in 6 s, which is 360 frames and on average 25 units in each.
  constexpr double Seconds = 6, ListHeight = 9000;
  Display& display = *Platform::the().display;
  // The typed letter goes to the element with the focus, so this has to come before typeText.
  display.setFocus(KestrinTarvo::Singleton->find("search").get());
  std::printf("search for all   %.1f ms\n", frameMs(session, [&] { display.typeText("g"); }));
  TouchScroll::AutoScrollContentTo(GiftDialog::instance()->findChildByName("list"), -ListHeight, Seconds);
  print("scrolling", framesMs(session, static_cast<int>(60 * Seconds)));
}

}  // namespace

int main() {
  Session::Options options;
  options.width = 1920;
  options.height = 1080;
  options.packageFolder = PACKAGE;
  Session session(options);
  session.startHole(30);
  session.passSeconds(1);
  PlayBoard::current()->exitGame();  // to the map
  session.passSeconds(3);
  addFriends();
  const auto open = [] { GiftDialog::show(true); };

  // The first opening is reported by itself, as it also pays for whatever is used for the first
  // time.
  std::printf("first opening    %.1f ms (goal 100)\n", frameMs(session, open));
  session.passSeconds(1);
  closeDialog(session);
  // Counted after one full opening and closing, so that textures loaded once and kept do not pass
  // for a leak. The difference at the end covers the five timed openings, the one after them and
  // the scrolling.
  const auto texturesBefore = std::ssize(GpuResident::allResidents());
  std::vector<double> openings;
  for (int opening = 0; opening < Openings; ++opening) {
    openings.push_back(frameMs(session, open));
    closeDialog(session);
  }
  std::printf("later openings   %.1f ms\n", median(openings));

  // The time of the opening frame is dropped here, so the 28 frames that follow show only the
  // movement, a little under half a second of it.
  frameMs(session, open);
  print("coming in", framesMs(session, 28));
  session.passSeconds(0.5);
  GenericDialog::closeOpenDialog();  // there is no network
  session.passSeconds(0.5);
  print("standing", framesMs(session, 30));
  scrollThroughAll(session);
  closeDialog(session);
  std::printf("textures left    %td\n", std::ssize(GpuResident::allResidents()) - texturesBefore);
}
