/*
 * Fetches listed files one at a time and lets callers wait for the required ones. Files enter
 * through addAssetToQueue; sortQueue sets their turn, downloadAssets starts the first, and
 * onFetchEnded starts the next or has the files unpacked, after which onRequiredDone ends the
 * waits. All of this shares the one Fetches object, whose `running` is set exactly while a fetch
 * is under way. Failed files leave the count of required ones and stay aside until goOn.
 */
#include "game/kit/loading/DownloadQueue.h"

#include <algorithm>
#include <deque>
#include <limits>
#include <utility>

#include "framework/Console.h"
#include "framework/TimeMan.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/ServerLine.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/settings/ValueConversion.h"
#include "game/core/shell/GameLinks.h"
#include "game/kit/loading/LoadingScreen.h"
#include "game/kit/ui/GenericDialog2.h"
#include "platform/core/Timer.h"
#include "platform/data/FormEncoding.h"

namespace {

using Asset = Downloads::Asset;

constexpr int HolesInACourse = 18;

// One caller who waits for the required files.
class DownloadWait : public Object {
 public:
  DownloadWait(Callback<> onDone, double timeoutSeconds)
      : _onDone(std::move(onDone)), _timeoutMs(timeoutSeconds * 1000) {}

  void setUp() override { goOnWaiting(); }

  void end() {
    _timer->stop();
    closeQuestion();
    // Emptied before the call: a wait that the player gave up still stands in the list, and its
    // later end must not call back again.
    std::exchange(_onDone, nullptr)();
  }

 private:
  void goOnWaiting() {
    closeQuestion();
    // Weak, so that the timer does not keep a finished wait alive.
    _timer = Timer::once(_timeoutMs, Callback<>(bind(&DownloadWait::ask)).weak());
  }

  void ask() {
    const auto yes = GenericDialog2::buildButton(L["YES"], bind(&DownloadWait::goOnWaiting));
    const auto no = GenericDialog2::buildButton(L["NO"], bind(&DownloadWait::end));
    yes->name = "yes";
    no->name = "no";
    _question = make<GenericDialog2>("SLOW INTERNET!",
                                     "Time out waiting for game assets to download. Continue waiting?",
                                     GenericDialog2::Buttons{yes, no});
    _question->show();
  }

  void closeQuestion() {
    if (_question) std::exchange(_question, nullptr)->close();
  }

  Callback<> _onDone;
  double _timeoutMs;
  std::shared_ptr<Timer> _timer;
  std::shared_ptr<GenericDialog2> _question;
};

struct Fetches {
  std::deque<Asset> queue;  // a name stands in it once at most
  std::vector<Asset> failed;
  Asset running;
  std::vector<std::shared_ptr<DownloadWait>> waits;
  int requiredAtFirst = 0;  // when the last wait began
};

// The one state of all downloads, made at its first use.
Fetches& fetches() {
  static Fetches fetches;
  return fetches;
}

// The file being fetched counts too, as it has already left the queue.
int requiredLeft() {
  const auto isRequired = [](const Asset& asset) { return asset && asset->required; };
  return static_cast<int>(std::ranges::count_if(fetches().queue, isRequired)) + isRequired(fetches().running);
}

// A player near the end of the map is about to need the next course.
void requireNextCourses() {
  // Widened to 64 bits before adding, so a large threshold can't overflow.
  const std::int64_t lookAhead =
      std::int64_t{PlayerItems::getHighestHoleCompleted()} + GameSettings::WaitForDownloadHoleThreshold;
  if (lookAhead <= GameLinks::the().maxHoleId()) return;
  // With 18 holes a course, a look-ahead of 40 gives 1 + 2 = course 3, and courses 1 to 3 become
  // required. The mark is only set here, never taken back.
  const auto require = [lastCourse = 1 + lookAhead / HolesInACourse](const Asset& asset) {
    if (asset && asset->getCoursePackID() >= 1 && asset->getCoursePackID() <= lastCourse)
      asset->required = true;
  };
  std::ranges::for_each(fetches().queue, require);
  require(fetches().running);
}

// Courses come in the order of play. Other files come last: one may mend a picture of a course's pack.
std::pair<bool, int> turnOf(const Asset& asset) {
  constexpr int Last = std::numeric_limits<int>::max();
  // Smaller pairs go first, and false is less than true: a required course 3 precedes a required
  // other file, and both precede an optional course 1.
  return {!asset->required, asset->isCoursePack() ? asset->getCoursePackID() : Last};
}

void sortQueue() {
  requireNextCourses();
  // Stable, so files with the same turn keep the order they had in the queue.
  std::ranges::stable_sort(fetches().queue, {}, &turnOf);
}

void showProgress() {
  const int all = fetches().requiredAtFirst;
  // With 5 files at first and 2 left this is 100 * 3 / 5 = 60. Files named later can raise the
  // number left above the first count; the clamp then shows 0 instead of a negative number.
  const int percent = all == 0 ? 100 : std::clamp(100 * (all - requiredLeft()) / all, 0, 100);
  LoadingScreen::setLoadingText(L["DOWNLOADING"] + "  [" + std::to_string(percent) + "%]");
}

void downloadAssets();

void onRequiredDone() {
  downloadAssets();
  // More required files may have been named during the unpacking; the waits then stay for the next
  // round.
  if (requiredLeft() > 0) return;
  PlayerItems::updateCurrentHoleID();  // courses may have arrived
  // The list is emptied before the calls, since a callback may begin a new wait, which must not be
  // lost or ended here.
  for (const auto& wait : std::exchange(fetches().waits, {})) wait->end();
}

void onFetchEnded(bool isSettled) {
  // Cleared first, because downloadAssets starts nothing while a file is running.
  const Asset asset = std::exchange(fetches().running, nullptr);
  if (!isSettled) {
    fetches().failed.push_back(asset);
    ServerLine::lookAgain();
  }
  const bool isAwaited = !fetches().waits.empty();
  if (isAwaited) showProgress();
  // While somebody waits, unpacking begins as soon as the required files are through, even with
  // optional ones still queued. Otherwise it comes once, when the queue is empty.
  const bool isComplete = fetches().queue.empty() || (isAwaited && requiredLeft() == 0);
  isComplete ? Downloads::unzipDownloadedFiles(&onRequiredDone, true) : downloadAssets();
}

void downloadAssets() {
  Fetches& all = fetches();
  // Makes the call harmless at any moment: a running fetch goes on to the next file by itself.
  if (all.running || all.queue.empty()) return;
  all.running = all.queue.front();
  all.queue.pop_front();
  Downloads::load(all.running, &onFetchEnded);
}

std::string listedText(const Value& value) {
  return value.isNone() ? "" : textOf(value);
}

constexpr std::string_view TextureEnding = ".atf";

// The server holds a compressed texture in several variants; this device takes ETC1.
std::string addressOf(std::string path, const std::string& version) {
  // The variant goes before the ending: "a/b.atf" becomes "a/b_etc1.atf". Other paths stay as they
  // are.
  if (path.ends_with(TextureEnding)) path.insert(path.size() - TextureEnding.size(), "_etc1");
  return GameSettings::AssetsURL + path + (version.empty() ? "" : "?version=" + percentEncode(version));
}

}  // namespace

void DownloadQueue::addAssets(const Value& assets) {
  for (const Value& entry : assets.list()) {
    const ValueMap& listed = entry.map();
    const auto asset = std::make_shared<DownloadedAsset>();
    const std::string source = listedText(listed["source"]);
    asset->filename = listedText(listed["filename"]);
    asset->version = listedText(listed["version"]);
    // Without a source of its own, the file is fetched under its local name.
    const std::string& path = source.empty() ? asset->filename : source;
    asset->sourceURL = addressOf(path, asset->version);
    // A texture's digest fits only one of its variants, and nobody knows which.
    if (!path.ends_with(TextureEnding)) asset->hash = listed["md5"].text();
    asset->required = listed["required"].boolean();
    addAssetToQueue(asset);
  }
}

void DownloadQueue::addAssetToQueue(const Asset& asset) {
  if (!isSafeFileName(asset->filename)) return Console::error("refused file name " + asset->filename);
  Console::info("addAsset " + asset->toString());
  Fetches& all = fetches();
  // The new entry replaces a failed one of the same name, which goOn would otherwise queue again.
  std::erase_if(all.failed, [&](const Asset& other) { return other->filename == asset->filename; });
  if (!Downloads::shouldDownload(*asset)) return;
  if (all.running && all.running->isSameFile(*asset)) {
    // No second fetch: the running one takes on the need and the newly listed digest. A file
    // already required stays so.
    all.running->required |= asset->required;
    all.running->hash = asset->hash;
    return;
  }
  const auto queued = std::ranges::find(all.queue, asset->filename, &DownloadedAsset::filename);
  // The newer entry takes the place of the queued one, which keeps a name from standing there
  // twice.
  if (queued != all.queue.end()) {
    asset->required |= (*queued)->required && !all.waits.empty();  // somebody waits for it
    all.queue.erase(queued);
  }
  // A rough place only; sortQueue sets the exact turn before the next wait or goOn.
  asset->required ? all.queue.push_front(asset) : all.queue.push_back(asset);
}

void DownloadQueue::callAfterDownloadComplete(const Callback<>& onDone, double timeoutSeconds) {
  Fetches& all = fetches();
  // Sorting comes before counting, because it may mark more courses as required.
  sortQueue();
  all.requiredAtFirst = requiredLeft();
  if (all.requiredAtFirst == 0) {
    // Even with nothing to wait for, the callback comes after this call has returned.
    TimeMan::callAfterNextFrame(onDone);
  } else {
    all.waits.push_back(make<DownloadWait>(onDone, timeoutSeconds));
    showProgress();
  }
  downloadAssets();
}

void DownloadQueue::goOn() {
  // Taken out of the list first, as addAssetToQueue erases from it.
  for (const Asset& asset : std::exchange(fetches().failed, {})) addAssetToQueue(asset);
  sortQueue();
  downloadAssets();
}
