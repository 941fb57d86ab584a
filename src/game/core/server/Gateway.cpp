/*
 * Carries messages to the server connection and sees to it that their senders hear back.
 * sendMessage turns away what needs a session when there is none; when an answer comes, it first
 * notes what that says about the line and the player's data, then lets the continuation run. A
 * sign-in runs through serverSignIn and, unless there is nobody to sign in, ends in onSignInEnded,
 * with or without a connection. initServerObject has to come first: while Server is null, messages
 * end in NotSent.
 */
#include "game/core/server/Gateway.h"

#include <utility>

#include "framework/Console.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/KestrinServerConnection.h"
#include "game/core/server/OfflineGames.h"
#include "game/core/server/ServerLine.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/GameNews.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/core/shell/WhereAsked.h"
#include "messages/Registry.h"
#include "platform/core/Timer.h"

namespace {

constexpr double NotSentAfterMs = 10;

std::map<std::string, std::string>& sent() {
  static std::map<std::string, std::string> messages;
  return messages;
}

// Each generated type has one descriptor, so comparing pointers is enough. A new message type
// needs a session until it is named here.
bool needsSession(const Gateway::Message& message) {
  const auto* type = message.GetDescriptor();
  return type != messages::GetGameSettings::descriptor() && type != messages::ErrorReport::descriptor() &&
         type != messages::GetTournamentScores::descriptor();
}

// Whether a lost answer leaves the player's data in doubt. What else only asks has changed nothing.
bool concernsData(const Gateway::Message& message) {
  // GetGameData only asks, yet counts, for its answer brings the data. Otherwise the name decides:
  // ClaimSpin counts, ErrorReport does not, as it needs no session. A new message that changes
  // something must therefore not be called Get-something.
  const auto* type = message.GetDescriptor();
  return type == messages::GetGameData::descriptor() ||
         (needsSession(message) && !type->name().starts_with("Get"));
}

// Fails from a timer, so that the caller has returned from sendMessage before its continuation
// runs. The request is copied because the caller's message may be gone by then.
void answerNotSent(const Gateway::Message& message, const Gateway::Continuation& continuation) {
  if (!continuation) return;
  Timer::once(NotSentAfterMs, [continuation = continuation.weak(), request = wire::copyOf(message)] {
    const NetError error{NetError::NotSent, "no connection"};
    continuation(&error, nullptr, *request);
  });
}

// What an exchange has shown of the line. An answer that nobody could read is a reason to look, too: what the
// server has not confirmed waits.
void noteLine(const NetError* error, const void* reply) {
  if (reply) return ServerLine::answered();
  // No error at all, NotSent, PlayerChanged and a refusal end here: none of them speaks against
  // the line.
  if (!ServerLine::mayHaveArrived(error)) return;
  // Only Io declares the line lost. After a SignInTimeout, say, NetAvailable stays as it is and
  // just another look is planned.
  error->kind == NetError::Io ? ServerLine::lose() : ServerLine::lookAgain();
}

// What is wrong with the line is told to the screen that has asked.
class Complaint {
 public:
  explicit Complaint(bool isWanted) : _isWanted(isWanted) {}

  void tell(const std::string& text) const {
    if (_isWanted && _asked.isInFront()) GameLinks::the().showMessage(L["CONNECTION_DISRUPTED_TITLE"], text);
  }

 private:
  bool _isWanted;
  // Made together with the Complaint, which must therefore be built when the question is asked and
  // carried into the answer.
  WhereAsked _asked;
};

// True: the server no longer takes the account that is logged in.
bool endRefusedLogin(const messages::SignInReply* reply) {
  // No reply is no refusal: after a timeout the account stays logged in.
  const bool isRefused = reply && !reply->success() && !GameLinks::the().login().accountId.empty();
  if (isRefused) GameNews::signInRefused.tell(reply->reason());
  return isRefused;
}

// A guest who has no account yet is refused as a matter of course, and is not told.
void onSignInEnded(const messages::SignInReply* reply, const Complaint& complaint,
                   const Callback<bool>& onSignedIn) {
  GameLinks& links = GameLinks::the();
  const bool success = reply && reply->success();
  const bool logsOut = endRefusedLogin(reply);
  // Read before onSignedIn runs, since the callback of ensureSignedInAndSendMessage takes the flag
  // down.
  const bool isMatterOfCourse = !Gateway::CreateGuestAccount && links.identity().isGuest;
  // A refused login has already been told through signInRefused, with its reason, and needs no
  // second message.
  if (!success && !logsOut && !isMatterOfCourse && !onSignedIn.expired()) {
    complaint.tell(L["SERVER_SIGNIN_FAIL"] + (reply && reply->has_reason() ? "\n" + reply->reason() : ""));
  }
  // OldRaveID goes only after a success: connect sends it with each sign-in, so after a failure it
  // is there for the next.
  if (success) {
    LocalStorage::Data()["accountID"] = Gateway::Server->session().id;
    LocalStorage::Data().erase("OldRaveID");  // the server has moved his account
  }
  onSignedIn(success);
  // Also after a refusal: a guest who has paid for something gets his account with the hand-over.
  if (!logsOut && KestrinTarvo::NetAvailable) links.recoverPurchases();
}

}  // namespace

void Gateway::initServerObject() {
  disconnect();
  Server = GameSettings::ServerURL.empty() ? nullptr : make<KestrinServerConnection>(GameSettings::ServerURL);
  if (Server) {
    // Here only a refusal matters; an error or a success of the renewal is passed over.
    Server->onRenewal = [](const Error*, const messages::SignInReply* reply) { endRefusedLogin(reply); };
  }
}

void Gateway::disconnect() {
  if (Server) Server->disconnect();
}

bool Gateway::hasServerConnection() {
  return KestrinTarvo::NetAvailable && Server && Server->Connected;
}

bool Gateway::hasServerSession() {
  return hasServerConnection() && Server->session().id != 0;
}

void Gateway::sendMessage(const Message& message, const Continuation& continuation) {
  // Noted before the checks, so lastSent also shows a message that then ends in NotSent.
  sent()[message.GetDescriptor()->name()] = MessageRegistry::toJson(message);
  if (!Server || (needsSession(message) && !hasServerSession())) return answerNotSent(message, continuation);

  Server->sendMessage(message, [continuation = continuation.weak(), player = Server->playerNumber()](
                                   const Error* error, const Message* reply, const Message& request) {
    // Must come before noteLine: lookAgain reads missing->data to choose between frequent and rare
    // looks.
    if (ServerLine::mayHaveArrived(error) && concernsData(request)) missing->data = true;
    noteLine(error, reply);
    // The line has been noted by now, as an answer to the former player proves it just as well.
    // Sent as player 3 and answered when the number is 4, a ClaimSpin ends in PlayerChanged and
    // its reply is dropped, lest it be booked to the wrong player.
    if (!needsSession(request) || (Server && Server->playerNumber() == player)) {
      return continuation(error, reply, request);
    }
    const Error playerChanged{Error::PlayerChanged};
    continuation(&playerChanged, nullptr, request);
  });
}

void Gateway::ensureSignedInAndSendMessage(const Message& message, const Continuation& continuation,
                                           bool needsGames) {
  CreateGuestAccount = true;
  ensureSignedIn([=, request = wire::copyOf(message), continuation = continuation.weak()](bool isSignedIn) {
    // Taken down whatever the outcome, so that this message doesn't make later sign-ins ask for an
    // account.
    CreateGuestAccount = false;
    if (!isSignedIn) return answerNotSent(*request, continuation);
    // The number is taken after the sign-in and compared after the upload, during which the player
    // may have changed.
    const auto send = [=, player = Server->playerNumber()](bool canGo) {
      if (!canGo || Server->playerNumber() != player) return answerNotSent(*request, continuation);
      sendMessage(*request, continuation);
    };
    // With needsGames the message waits for the whole upload and fails if that does. Otherwise the
    // upload is only started first, and the message follows at once.
    if (needsGames) return OfflineGames::syncOfflinePlay(send);
    OfflineGames::syncOfflinePlay();
    send(true);
  });
}

void Gateway::ensureNetAvailable(const Callback<bool>& onAnswer, bool showError, bool forceCheck) {
  if (KestrinTarvo::NetAvailable && !forceCheck) return onAnswer(true);
  ServerLine::check([onAnswer = onAnswer.weak(), complaint = Complaint(showError)](bool isAvailable) {
    if (!isAvailable && !onAnswer.expired()) complaint.tell(L["NO_INTERNET"]);
    onAnswer(isAvailable);
  });
}

void Gateway::ensureSignedIn(const Callback<bool>& onSignedIn, bool showError, bool guestLogin) {
  if (hasServerSession()) return onSignedIn(true);
  if (guestLogin) CreateGuestAccount = true;
  serverSignIn(onSignedIn, showError);
}

bool Gateway::isGuestAccountDue() {
  // Compares the true values even if the two types differ in sign; a plain >= could turn a
  // negative number into a huge one.
  return std::cmp_greater_equal(PlayerItems::getCurrentHoleID(), GameSettings::GuestLoginHoleThreshold);
}

void Gateway::serverSignIn(const Callback<bool>& onSignedIn, bool showError) {
  const Identity identity = GameLinks::the().identity();
  const Complaint complaint(showError);
  if (identity.kind == Identity::Kind::Nobody) {
    Console::info("no auth method for sign in");
    complaint.tell("You're not logged in! Go to the settings menu and log in.");
    return onSignedIn(false);
  }
  if (identity.kind == Identity::Kind::Social && isGuestAccountDue()) {
    CreateGuestAccount = true;
  }
  // Without a server it ends like a sign-in that got no reply, so complaint and answer take the
  // same path.
  if (!Server) return onSignInEnded(nullptr, complaint, onSignedIn);
  Server->connect(
      identity, CreateGuestAccount,
      [complaint, onSignedIn = onSignedIn.weak()](const Error* error, const messages::SignInReply* reply) {
        // Comes first because onSignInEnded reads NetAvailable, which a reply has just set, to
        // decide whether purchases are recovered.
        noteLine(error, reply);
        onSignInEnded(reply, complaint, onSignedIn);
      });
}

void Gateway::loadGameSettings(const Callback<>& done) {
  GameLinks::the().loadGameSettings(done.weak());
}

void Gateway::refreshAfterSleep(bool background, bool showError, const Callback<>& done) {
  GameLinks::the().refreshAfterSleep(background, showError, done.weak());
}

const std::map<std::string, std::string>& Gateway::lastSent() {
  return sent();
}

void Gateway::forgetSent() {
  sent().clear();
}
