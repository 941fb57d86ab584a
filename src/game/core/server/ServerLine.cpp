#include "game/core/server/ServerLine.h"

#include <algorithm>
#include <utility>

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/OfPlayer.h"
#include "game/core/server/Gateway.h"
#include "game/core/server/KestrinServerConnection.h"
#include "game/core/server/OfflineGames.h"
#include "game/core/settings/Settings.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/KestrinTarvo.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"

namespace {

// Ever longer pauses between two looks, until none has been needed for a while.
struct Looks {
  static constexpr double FirstPauseMs = 1000;

  double longestPauseMs;
  double longestAnswerMs;  // after a look, until its failure may be known
  double pauseMs = FirstPauseMs;
  double lastMs = 0;  // run time
  std::shared_ptr<Timer> next = {};
};

struct Watch {
  bool isOn = false;
  bool isAwaited = false;  // somebody has asked for a look while it was off
  // The line may be back at any moment. What fails though it is well is for others to mend.
  Looks forLine = {30000, 0}, forRest = {3600000, 600000};
  bool hasToldOfSilence = false;  // since the last answer: ten gifts that are lost together are one message
};

Watch& lineWatch() {
  static Watch watch;
  return watch;
}

double lineClockMs() {
  return static_cast<double>(Platform::the().clock->runTimeMs());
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
    // A silent line takes longer than the pause between two looks.
    lineWatch().forLine.lastMs = lineClockMs();
    isThere ? KestrinTarvo::setNetAvailable(true) : ServerLine::lose();
    _onAnswer(isThere);
  }

  Callback<bool> _onAnswer;
  std::shared_ptr<Timer> _patience, _limit;  // until it has ended; they keep the check
  bool _hasAskedServer = false;
  int _denials = 0;
};

void handInWhatWaits() {
  Settings::updateServerSettings();
  OfflineGames::syncOfflinePlay();
  GameLinks::the().recoverPurchases();
}

OfPlayer<std::string> untoldWord;  // about what he has sent

void tellInTime() {
  const auto& game = KestrinTarvo::Singleton;
  for (Gate* const gate : {&game->words, &game->ways}) {
    if (!gate->isOpen()) return gate->whenOpen(&tellInTime);
  }
  const std::string word = std::exchange(*untoldWord, "");
  if (!word.empty()) GameLinks::the().showMessage(L["CONNECTION_DISRUPTED_TITLE"], word);
}

void lookWithin(double pauseMs, Looks& looks) {
  looks.next = Timer::once(pauseMs, [&looks] {
    const bool canWait = KestrinTarvo::NetAvailable && KestrinTarvo::isGameInProgress();
    if (canWait) return lookWithin(Looks::FirstPauseMs, looks);
    looks.pauseMs = std::min(2 * looks.pauseMs, looks.longestPauseMs);
    looks.lastMs = lineClockMs();
    ServerLine::recover();
  });
}

}  // namespace

void ServerLine::lose() {
  KestrinTarvo::setNetAvailable(false);
  Gateway::missing->data = true;
  lookAgain();
}

void ServerLine::answered() {
  lineWatch().hasToldOfSilence = false;
  if (!KestrinTarvo::NetAvailable) lookAgain();
  KestrinTarvo::setNetAvailable(true);
}

void ServerLine::lookAgain() {
  Watch& watch = lineWatch();
  watch.isAwaited = !watch.isOn;
  if (!watch.isOn || !Gateway::Server) return;
  // What he has done waits until his data are sure.
  const bool isLineWell = Gateway::hasServerSession()
                              ? !Gateway::missing->data
                              : KestrinTarvo::NetAvailable && Gateway::Server->Refused;
  Looks& looks = isLineWell ? watch.forRest : watch.forLine;
  if (looks.next && looks.next->running()) return;
  const double quietMs = lineClockMs() - looks.lastMs;
  if (quietMs > 2 * looks.pauseMs + looks.longestAnswerMs) looks.pauseMs = Looks::FirstPauseMs;
  lookWithin(looks.pauseMs, looks);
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
  if (KestrinTarvo::isGameInProgress()) {
    if (Gateway::hasServerSession()) GameLinks::the().recoverPurchases();
    return lookAgain();
  }
  if (server->isSigningIn()) return server->reconnect([] { lookAgain(); });
  // What was refused waits; for what has failed another look is due already.
  GameLinks::the().fetchMissing([] {
    if (Gateway::hasServerSession() && !Gateway::missing->data) handInWhatWaits();
  });
}

void ServerLine::watch() {
  Watch& watch = lineWatch();
  watch.isOn = true;
  watch.forRest.pauseMs = Looks::FirstPauseMs;
  if (watch.isAwaited || !Gateway::hasServerSession() || Gateway::missing->data) lookAgain();
}

void ServerLine::rest() {
  Watch& watch = lineWatch();
  watch.isOn = false;
  for (const Looks* looks : {&watch.forLine, &watch.forRest}) {
    if (!looks->next || !looks->next->running()) continue;
    watch.isAwaited = true;
    looks->next->stop();
  }
}

bool ServerLine::isRefusal(const NetError& error) {
  return error.kind == NetError::Server && error.code != messages::ErrorReply::INVALID_SESSION &&
         error.code != messages::ErrorReply::OLD_VERSION;
}

bool ServerLine::mayHaveArrived(const NetError* error) {
  const bool isSent = error && error->kind != NetError::NotSent && error->kind != NetError::PlayerChanged;
  return isSent && !isRefusal(*error);
}

void ServerLine::tellIfUnanswered(const NetError* error) {
  if (!error || isRefusal(*error) || error->kind == NetError::PlayerChanged) return;
  if (std::exchange(lineWatch().hasToldOfSilence, true)) return;
  *untoldWord = L[error->kind == NetError::NotSent ? "SERVER_SIGNIN_FAIL" : "NO_ANSWER"];
  tellInTime();
}
