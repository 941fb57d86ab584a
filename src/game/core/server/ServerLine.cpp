#include "game/core/server/ServerLine.h"

#include <algorithm>
#include <utility>

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/server/Gateway.h"
#include "game/core/server/KestrinServerConnection.h"
#include "game/core/server/OfflineGames.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/Settings.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/KestrinTarvo.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"

namespace {

constexpr double FirstPauseMs = 1000, LongestPauseMs = 30000;

struct Watch {
  bool isOn = false;
  double pauseMs = FirstPauseMs;  // between the last look and the next
  double lastLookMs = 0;          // run time
  std::shared_ptr<Timer> nextLook;
  bool hasToldOfSilence = false;  // since the last answer: ten gifts that are lost together are one message
};

Watch& lineWatch() {
  static Watch watch;
  return watch;
}

// One question, answered once. The game server's settings cost more than the network's small file, so they
// are asked for only when that doesn't come.
class LineCheck : public Object {
 public:
  explicit LineCheck(const Callback<bool>& onAnswer) : _onAnswer(onAnswer.weak()) {}

  void setUp() override {
    constexpr double PatienceMs = 3000, LimitMs = 9000;
    _patience = Timer::once(PatienceMs, bind(&LineCheck::askServer));
    _limit = Timer::once(LimitMs, [check = self(this)] { check->end(false); });
    KestrinServerConnection::checkNetAvailable(bind(&LineCheck::onNetworkAnswer));
  }

 private:
  void onNetworkAnswer(bool isThere) {
    if (isThere) return end(true);
    onDenial();
    askServer();
  }

  void askServer() {
    if (!_limit || std::exchange(_hasAskedServer, true)) return;
    Gateway::loadGameSettings(bind(&LineCheck::onServerAnswer));
  }

  void onServerAnswer() { KestrinTarvo::NetAvailable ? end(true) : onDenial(); }

  void onDenial() {
    constexpr int Asked = 2;
    if (++_denials == Asked) end(false);
  }

  void end(bool isThere) {
    if (!_limit) return;
    std::exchange(_patience, nullptr)->stop();
    std::exchange(_limit, nullptr)->stop();
    isThere ? KestrinTarvo::setNetAvailable(true) : ServerLine::lose();
    _onAnswer(isThere);
  }

  Callback<bool> _onAnswer;
  std::shared_ptr<Timer> _patience, _limit;  // until it has ended; they keep the check
  bool _hasAskedServer = false;
  int _denials = 0;
};

bool isKnownToServer() {
  return !GameLinks::the().login().accountId.empty() || LocalStorage::Data().contains("accountID");
}

void handInWhatWaits() {
  Settings::updateServerSettings();
  OfflineGames::syncOfflinePlay();
  GameLinks::the().recoverPurchases();
}

double lineClockMs() {
  return static_cast<double>(Platform::the().clock->runTimeMs());
}

void look() {
  const bool canWait = KestrinTarvo::NetAvailable && KestrinTarvo::isGameInProgress();
  if (canWait) return ServerLine::lookAgain();
  Watch& watch = lineWatch();
  watch.pauseMs = std::min(2 * watch.pauseMs, LongestPauseMs);
  watch.lastLookMs = lineClockMs();
  ServerLine::recover();
}

}  // namespace

void ServerLine::lose() {
  KestrinTarvo::setNetAvailable(false);
  if (Gateway::Server) Gateway::Server->doubtGivenData();
  lookAgain();
}

void ServerLine::answered() {
  lineWatch().hasToldOfSilence = false;
  if (!KestrinTarvo::NetAvailable) lookAgain();
  KestrinTarvo::setNetAvailable(true);
}

// A line that has held for a while is looked for as eagerly as the first time.
void ServerLine::lookAgain() {
  Watch& watch = lineWatch();
  if (!watch.isOn || !Gateway::Server || (watch.nextLook && watch.nextLook->running())) return;
  if (lineClockMs() - watch.lastLookMs > 2 * watch.pauseMs) watch.pauseMs = FirstPauseMs;
  watch.nextLook = Timer::once(watch.pauseMs, &look);
}

void ServerLine::check(const Callback<bool>& onAnswer) {
  make<LineCheck>(onAnswer);
}

// While a hole runs nobody is signed in, for a refusal would end it; but what was bought for it comes.
void ServerLine::recover() {
  const auto& server = Gateway::Server;
  if (!server) return;
  if (!KestrinTarvo::NetAvailable) {
    return check([](bool isBack) {
      if (isBack) recover();
    });
  }
  if (!isKnownToServer()) return;
  if (KestrinTarvo::isGameInProgress()) {
    if (Gateway::hasServerSession()) GameLinks::the().recoverPurchases();
    return lookAgain();
  }
  if (server->isSigningIn()) return server->reconnect([] { lookAgain(); });
  const auto finish = [] {
    if (!Gateway::hasServerSession()) return;  // refused; else another look is due already
    Gateway::Server->hasGivenData() ? handInWhatWaits() : lookAgain();
  };
  server->hasGivenData() ? Gateway::ensureSignedIn(finish) : Gateway::refreshAfterSleep(true, false, finish);
}

void ServerLine::watch() {
  lineWatch().isOn = true;
  if (!Gateway::hasServerSession() || !Gateway::Server->hasGivenData()) lookAgain();
}

void ServerLine::rest() {
  lineWatch().isOn = false;
  if (lineWatch().nextLook) lineWatch().nextLook->stop();
}

bool ServerLine::isRefusal(const NetError& error) {
  return error.kind == NetError::Server && error.code != messages::ErrorReply::INVALID_SESSION &&
         error.code != messages::ErrorReply::OLD_VERSION;
}

void ServerLine::tellIfUnanswered(const NetError* error) {
  if (!error || isRefusal(*error) || std::exchange(lineWatch().hasToldOfSilence, true)) return;
  GameLinks::the().showMessage(L["CONNECTION_DISRUPTED_TITLE"],
                               L[error->kind == NetError::NotSent ? "SERVER_SIGNIN_FAIL" : "NO_ANSWER"]);
}
