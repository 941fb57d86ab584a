/*
 * Keeps the messages that the campaign service has listed for each player, chooses one for a
 * placement and takes it from the screen's first frame to its last. `init` fills the registry;
 * `show` takes the first message whose trigger and limit agree and passes it to `begin`, which
 * pauses the game and calls `display`. From there a message goes through `open` and `close`, or
 * through `error`, and both ways meet in `end`. Totals and times of showing are in LocalStorage by
 * message id, while the session's count is in the message object.
 */
#include "game/services/marketing/LeanPlumMessage.h"

#include <algorithm>
#include <utility>

#include "framework/Console.h"
#include "game/core/player/OfPlayer.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/ValueConversion.h"
#include "game/core/shell/GameNews.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/loading/LoadingScreen.h"
#include "game/services/marketing/LeanPlum.h"
#include "game/services/marketing/LeanPlumEvent.h"
#include "game/services/marketing/campaign/LeanPlumAction.h"
#include "game/services/marketing/campaign/LeanPlumCenterPopup.h"
#include "game/services/marketing/campaign/LeanPlumConfirm.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"

namespace {

OfPlayer<std::vector<LeanPlumMessage::Ptr>> campaignMessages;  // what the service has listed for him

// They outlast the registry that they came from, and its player.
std::vector<LeanPlumMessage::Ptr>& shownMessages() {
  // These pointers share ownership, so a message on the screen lives on when `init` clears the
  // registry under it.
  static std::vector<LeanPlumMessage::Ptr> messages;
  return messages;
}

// "shownCount" and "timesShown" by message id. Read afresh every time: the player may have changed.
ValueMap& shownCountsById() {
  return LocalStorage::Data()["LeanPlumMessages"].makeMap();
}

// The order of the service's reply is the priority: of two messages that both qualify, the one
// listed earlier wins.
LeanPlumMessage::Ptr firstMessageFor(const std::string& placement) {
  for (const auto& message : *campaignMessages) {
    if (message->shouldShow(placement)) return message;
  }
  return nullptr;
}

}  // namespace

// The registry.

void LeanPlumMessage::init(const ValueMap& response) {
  // Taken before the registry is cleared, for the comparison at the end: the news strip is told
  // only when the number has changed.
  const int unreadBefore = getNumUnreadInboxMessages();
  campaignMessages->clear();
  // Gathered aside, because the old counts are still looked up in the loop. The whole stored map
  // is then replaced, so the counts of ids that are gone, or that could not be parsed, go with it.
  ValueMap keptCounts;
  for (const auto& [id, json] : response["messages"].map()) {
    const Ptr message = fromJSON(id, json.map());
    if (!message) continue;
    campaignMessages->push_back(message);
    if (const Value* counts = shownCountsById().find(id)) keptCounts.append(id, *counts);
  }
  shownCountsById() = std::move(keptCounts);
  if (getNumUnreadInboxMessages() != unreadBefore) GameNews::strip.tell();
}

// Only here does a message get its id, trigger and limit. One that is made by `fromVars` alone has
// an empty id, and its showings are not stored.
LeanPlumMessage::Ptr LeanPlumMessage::fromJSON(const std::string& id, const ValueMap& json) {
  if (json["vars"].kind() != Value::Kind::Map) {
    Console::warning("error parsing message object " + id + ": no vars");
    return nullptr;
  }
  const Ptr message = fromVars(json["action"].text(), json["vars"].map());
  if (!message) {
    Console::warning("unsupported message: " + json["action"].text());
    return nullptr;
  }
  message->_id = id;
  message->_trigger = LeanPlumMessageTrigger::fromJSON(json["whenTriggers"].map());
  message->_limit = LeanPlumMessageLimit::fromJSON(json["whenLimits"].map());
  return message;
}

LeanPlumMessage::Ptr LeanPlumMessage::fromVars(std::string_view kind, const ValueMap& vars) {
  if (kind == MESSAGE_INTERSTITIAL) return make<LeanPlumInterstitial>(vars);
  if (kind == MESSAGE_CENTER_POPUP) return make<LeanPlumCenterPopup>(vars);
  if (kind == MESSAGE_ALERT) return make<LeanPlumAlert>(vars);
  if (kind == MESSAGE_CONFIRM) return make<LeanPlumConfirm>(vars);
  return nullptr;
}

// A missing key gives the fallback, a key that is present but none gives an empty text, and
// anything else is converted to text. With the fallback "OK", a null value still gives "".
std::string LeanPlumMessage::textIn(const ValueMap& fields, std::string_view key, std::string_view fallback) {
  const Value* const value = fields.find(key);
  if (!value) return std::string(fallback);
  return value->isNone() ? "" : textOf(*value);
}

LeanPlumMessage::Ptr LeanPlumMessage::getMessageByID(std::string_view id) {
  const auto found = std::ranges::find(*campaignMessages, id, &LeanPlumMessage::_id);
  return found == campaignMessages->end() ? nullptr : *found;
}

bool LeanPlumMessage::hasMessageForPlacement(const std::string& placement) {
  return firstMessageFor(placement) != nullptr;
}

// The inbox is a placement like others, named "inbox". The registry is copied and then filtered,
// so the order stays, and a message whose limit is used up drops out.
std::vector<LeanPlumMessage::Ptr> LeanPlumMessage::getInboxMessages() {
  std::vector<Ptr> inbox = *campaignMessages;
  std::erase_if(inbox, [](const Ptr& message) { return !message->shouldShow("inbox"); });
  return inbox;
}

// Unread means never shown to the current player: a stored count of 0.
int LeanPlumMessage::getNumUnreadInboxMessages() {
  return static_cast<int>(std::ranges::count(getInboxMessages(), 0, &LeanPlumMessage::getShownCount));
}

// Counts and limits.

const ValueMap& LeanPlumMessage::storedCounts() const {
  // Looked up through a const reference, so that merely asking for a count does not add an entry
  // for the id.
  return std::as_const(shownCountsById())[_id].map();
}

int LeanPlumMessage::getShownCount() const {
  return storedCounts()["shownCount"].integer();
}

// The limit gets ages, not times: with showings stored at 1000 and 4000 and the clock at 10000, it
// sees 9000 and 6000 ms. The total and the ages are the current player's, the session count is the
// object's own.
bool LeanPlumMessage::shouldShow(const std::string& placement) const {
  if (!_trigger.shouldShow(placement)) return false;
  LeanPlumMessageLimit::Displays displays{.total = getShownCount(), .thisSession = _shownCountThisSession};
  for (const Value& time : storedCounts()["timesShown"].list())
    displays.agesMs.push_back(Platform::the().clock->wallClockMs() - time.number());
  return _limit.shouldShow(displays);
}

void LeanPlumMessage::incrementShownCount() {
  ++_shownCountThisSession;
  if (_id.empty()) return;
  const double now = Platform::the().clock->wallClockMs(), span = _limit.longestSpanMs();
  ValueMap& counts = shownCountsById()[_id].makeMap();
  counts["shownCount"] = counts["shownCount"].number() + 1;
  ValueList& times = counts["timesShown"].makeList();
  // Drops the times that have reached the longest span of the limit, which keeps the list short.
  // With a span of 60000 and now at 100000, a showing at 40000 goes and one at 40001 stays. The
  // new time is added afterwards.
  if (span > 0) std::erase_if(times, [&](const Value& time) { return now - time.number() >= span; });
  times.emplace_back(now);
  LocalStorage::update();
}

// Showing and closing.

const std::vector<LeanPlumMessage::Ptr>& LeanPlumMessage::showing() {
  return shownMessages();
}

// While the game loads, a message has neither art to be drawn with nor a screen that its link could lead to.
void LeanPlumMessage::show(const std::string& placement) {
  const Ptr message = isShowing() || LoadingScreen::isShown() ? nullptr : firstMessageFor(placement);
  if (message) return message->begin(placement);
  LeanPlumEvent nothing(LeanPlumEvent::MESSAGE_ERROR, placement);
  LeanPlum::dispatchEvent(nothing);
}

// `message` must not be null. One that is already showing is left alone, since a second `begin`
// would overwrite its placement and list it twice.
void LeanPlumMessage::showMessage(const Ptr& message) {
  if (std::ranges::count(showing(), message) == 0) message->begin("");
}

// The message is listed and the pause taken before `display`, because `display` may fail at once.
// `end` then finds both to undo; in the other order they would be left behind.
void LeanPlumMessage::begin(const std::string& placement) {
  _placement = placement;
  shownMessages().push_back(self(this));
  _pause = KestrinTarvo::Singleton->pause("campaign message");
  display();
}

// Showings are counted here and not in `begin`, so a message that ends in `error` uses up nothing
// of its limit. The view is set before the event goes out, so a listener can already close the
// message.
void LeanPlumMessage::open(const std::shared_ptr<DisplayObject>& view) {
  _view = view;
  KestrinTarvo::ModalOverlay->addChild(view);
  incrementShownCount();
  LeanPlumEvent opened(LeanPlumEvent::MESSAGE_OPENED, _placement);
  LeanPlum::dispatchEvent(opened);
}

void LeanPlumMessage::onClickAccept(Event& tap) {
  tap.stopImmediatePropagation();
  close(_acceptAction);
}

void LeanPlumMessage::onClickClose(Event& tap) {
  tap.stopImmediatePropagation();
  close();
}

// The action comes first, so that the game does not move for a moment between two chained messages.
void LeanPlumMessage::close(const Action& action) {
  // Without a view the message is not open yet or has been closed already. A second tap therefore
  // does nothing, and each "opened" gets a single "closed".
  if (!_view) return;
  // The view is cleared before the action runs, so a `close` that comes back from within the
  // action stops at the check above.
  std::exchange(_view, nullptr)->removeFromParent();
  if (action) action->doAction();
  end(LeanPlumEvent::MESSAGE_CLOSED, action);
}

void LeanPlumMessage::error() {
  end(LeanPlumEvent::MESSAGE_ERROR, nullptr);
}

void LeanPlumMessage::end(const char* eventType, const Action& action) {
  // The list may hold the last reference, if the registry has been replaced meanwhile. Without
  // this one, erasing would destroy the message while its pause is still to be released.
  const Ptr keepAlive = self(this);
  LeanPlumEvent event(eventType, _placement, action);
  std::erase(shownMessages(), keepAlive);
  _pause.release();
  // Dispatched last: the message is off the list and its pause released, so a listener may show
  // the next one straight away.
  LeanPlum::dispatchEvent(event);
}
