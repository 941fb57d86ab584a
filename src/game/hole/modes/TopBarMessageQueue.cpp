/*
 * Keeps callbacks in a vector whose first node is the one on show, and moves on from three places:
 * a new arrival, the frame listener and the stop of a message. Each frame counts either the time
 * on show or the rest of the gap, then checkAndStartNextMessage() decides whether to stop the
 * first message or start one. The hold on toasts is taken at each start and let go when the gap is
 * over and nothing waits.
 */
#include "game/hole/modes/TopBarMessageQueue.h"

#include <algorithm>
#include <utility>

#include "game/hole/HoleTime.h"
#include "game/hole/achievements/AchievementNotification.h"

void TopBarMessageQueue::setUp() {
  HoleTime::frameListen(bind(&TopBarMessageQueue::onUpdate));
}

void TopBarMessageQueue::cleanup() {
  clearQueue();
  _noToasts.release();
  HoleTime::stopFrameListen(bind(&TopBarMessageQueue::onUpdate));
}

int TopBarMessageQueue::addToQueue(const Callback<>& startFunction, const Callback<>& stopFunction,
                                   int priority) {
  if (_isShowing && _queue.front().priority > priority) return NoMessage;
  // New ids go up from the last node's, so no two nodes in the queue share one; an empty queue
  // begins again at 0.
  const int id = _queue.empty() ? 0 : _queue.back().messageId + 1;
  _queue.push_back({startFunction, stopFunction, id, priority});
  checkAndStartNextMessage();
  return id;
}

// Only removing the message on show opens a new gap. An id that isn't in the queue changes
// nothing.
void TopBarMessageQueue::removeFromQueue(int id) {
  if (isQueueObjectShowing(id)) {
    _isShowing = false;
    _delaySeconds = MAX_DELAY;
  }
  std::erase_if(_queue, [id](const Node& node) { return node.messageId == id; });
}

void TopBarMessageQueue::clearQueue() {
  if (_isShowing) progressQueue();
  _queue.clear();
}

bool TopBarMessageQueue::isQueueObjectShowing(int id) const {
  return _isShowing && _queue.front().messageId == id;
}

void TopBarMessageQueue::onUpdate(UpdateEvent& event) {
  if (_isShowing) {
    _secondsShowing += event.UpdateIdealDelta;
  } else {
    _delaySeconds -= event.UpdateIdealDelta;
    if (_delaySeconds >= 0) return;
    _delaySeconds = 0;
    if (_queue.empty()) _noToasts.release();
  }
  checkAndStartNextMessage();
}

void TopBarMessageQueue::checkAndStartNextMessage() {
  if (_isShowing) {
    if (mustGiveWay()) progressQueue();
  } else if (_delaySeconds <= 0 && !_queue.empty()) {
    startNextInQueue();
  }
}

// Call it only while a message shows, as it reads the first node. A LOW_PRIORITY message with
// another waiting stays at 1.4 seconds and gives way at 1.6; a more urgent one ends it at once.
bool TopBarMessageQueue::mustGiveWay() const {
  const int priority = _queue.front().priority;
  const auto isMoreUrgent = [priority](const Node& node) { return node.priority > priority; };
  if (std::any_of(_queue.begin(), _queue.end(), isMoreUrgent)) return true;
  const bool isToastWaiting = priority == LOW_PRIORITY && AchievementNotification::isAnyWaiting();
  return (_queue.size() > 1 || isToastWaiting) && priority < HIGH_PRIORITY &&
         _secondsShowing > MIN_TIME_SHOWING;
}

void TopBarMessageQueue::startNextInQueue() {
  _isShowing = true;
  _secondsShowing = 0;
  _noToasts = AchievementNotification::takePlace("message");
  const Callback<> start = _queue.front().startFunction;  // may remove its node
  start();
}

// Nothing starts during the gap: what shows after the stop function is still the stopped message.
void TopBarMessageQueue::progressQueue() {
  _delaySeconds = MAX_DELAY;
  // Taken out of the node before the call, because the callback may remove that very node.
  const Callback<> stop = std::exchange(_queue.front().stopFunction, nullptr);
  stop();
  // False if the stop function has already removed its message; then the first node, if there is
  // one, is a waiting message and must stay.
  if (_isShowing) removeFromQueue(_queue.front().messageId);
}
