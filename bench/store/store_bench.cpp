// What the store costs in a real hole at 1920 x 1080; the GPU merely records. To reach: a whole frame with
// the drum in motion under 2 ms and without taking memory, and each dialog open within 60 ms.

#include <cstdio>

#include "bench/Allocations.h"
#include "bench/Measure.h"
#include "drive/Session.h"
#include "drive/StandIn.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/store/BundleDialog.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/store/StoreInHoleBottomDialogFullscreen.h"
#include "game/hole/store/StoreInHoleBottomDialogFullscreenTiered.h"
#include "game/hole/store/StoreInHoleBottomDialogTutorial.h"
#include "game/hole/store/StoreInHoleBottomDialog_v2.h"
#include "game/hole/store/StoreInHoleItemBase.h"
#include "game/services/purchases/InAppPurchase.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"
#include "platform/gpu/RecordingContext.h"
#include "platform/standin/StandInShop.h"
#include "renderer/elements/VortStage.h"

namespace {

constexpr int Hole = 30;
constexpr double FrameGoalMs = 2, DialogGoalMs = 60;

struct FrameCost {
  double ms, allocations;
};

// A finger lies on the drum and moves by so many pixels a frame.
FrameCost measureDrag(Session& session, Point move) {
  constexpr int WarmUpFrames = 200, MeasuredFrames = 600;
  Display& display = *Platform::the().display;
  Point finger = PlayBoard::current()->Store->slots().at(1)->localToGlobal({-46, -50});
  display.pointerDown(finger.x, finger.y);
  std::vector<double> frameMs;
  frameMs.reserve(MeasuredFrames);
  long taken = 0;
  for (int frame = -WarmUpFrames; frame < MeasuredFrames; ++frame) {
    const long before = allocations;
    const double ms = measureMs(Threads::ThisOne, [&] {
      display.pointerMove(finger.x += move.x, finger.y += move.y);
      session.passFrames(1);
    });
    if (frame < 0) continue;
    taken += allocations - before;
    frameMs.push_back(ms);
  }
  display.pointerUp(finger.x, finger.y);
  session.passSeconds(2);
  return {median(frameMs), static_cast<double>(taken) / MeasuredFrames};
}

// The platform takes some memory for every event that it sends; a finger that moves upwards shows how much.
void measureDrum(Session& session) {
  const FrameCost still = measureDrag(session, {0, -17}), turning = measureDrag(session, {-17, 0});
  std::printf("frame with the drum in motion  %.2f ms (goal %.0f), %.1f allocations; at rest %.1f\n",
              turning.ms, FrameGoalMs, turning.allocations, still.allocations);
}

// From its making to the end of its first frame. The first opening also reads the art from its file.
void measureDialog(Session& session, const char* name, void (*open)(const PremiumItems::Item&)) {
  std::vector<double> openingMs;
  for (int id = PremiumItems::ITEMID_DEFUSER; id <= PremiumItems::ITEMID_BULLSEYE; ++id) {
    openingMs.push_back(measureMs(Threads::ThisOne, [&] {
      open(*PremiumItems::getItem(id));
      session.passFrames(1);
    }));
    session.passSeconds(1);
    DialogBase::closeAll();
    session.passSeconds(3);
  }
  std::printf("%-30s %.1f ms, the slowest %.1f (goal %.0f)\n", name, median(openingMs),
              std::ranges::max(openingMs), DialogGoalMs);
}

// With prices, so that an offer opens at once.
void openShop(Session& session) {
  standIn().isOn = true;
  Platform::the().purchases =
      make<StandInShop>(StandInServer(std::string(standin::ScriptedFront::Origin) + "/"));
  InAppPurchase::getProductBySkuWithCallback("joker");
  session.passSeconds(1);
  PlayerItems::setPowerupStoreOffers(0);
}

}  // namespace

int main() {
  Session::Options options;
  options.width = 1920;
  options.height = 1080;
  options.packageFolder = PACKAGE_FOLDER;
  options.drawn = false;
  addStandIn(options);
  Session session(options);
  session.passSeconds(8);
  for (int won = 1; won <= Hole; ++won) PlayerItems::updateHole(won, 30000, 3);
  for (const int id : {PremiumItems::ITEMID_SHUFFLE, PremiumItems::ITEMID_JOKER, PremiumItems::ITEMID_MEGA}) {
    PlayerItems::addItemToInventory(id, 3);
  }
  session.startHole(Hole);
  session.passSeconds(12);

  static_cast<RecordingContext&>(*KestrinTarvo::GameStage->context()).keepsCalls = false;
  measureDrum(session);
  measureDialog(session, "dialog of an item",
                [](const PremiumItems::Item& item) { make<StoreInHoleBottomDialog_v2>(item)->show(); });
  measureDialog(session, "dialog of a gift",
                [](const PremiumItems::Item& item) { StoreInHoleBottomDialogTutorial::show(item); });

  openShop(session);
  measureDialog(session, "single offer",
                [](const PremiumItems::Item& item) { StoreInHoleBottomDialogFullscreen::show(item); });
  measureDialog(session, "three offers",
                [](const PremiumItems::Item& item) { StoreInHoleBottomDialogFullscreenTiered::show(item); });
  measureDialog(session, "the largest bundle", [](const PremiumItems::Item&) {
    BundleDialog::show("userbundle3", BundleDialog::LOCATION_STORE);
  });
}
