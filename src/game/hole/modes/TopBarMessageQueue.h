#pragma once

#include <vector>

#include "framework/Gate.h"
#include "framework/UpdateEvent.h"
#include "platform/core/Callback.h"

// Lets the messages at the top of the board (placards, hints, the quit button) show one at a time, in the
// order of their arrival, with a short gap between two. A message is a pair of callbacks: one shows it, the
// other hides it. Both may call back into the queue. It runs on game time. An achievement's toast has the
// same place: it comes when no message is left.
//
//   _queueId = queue->addToQueue(bind(&Hint::show), bind(&Hint::hide), TopBarMessageQueue::HIGH_PRIORITY);
class TopBarMessageQueue : public Object {
 public:
  // A more urgent message stops the one that shows; it does not overtake those that wait.
  static constexpr int LOW_PRIORITY = 0;     // placards, which also give way to a toast
  static constexpr int MEDIUM_PRIORITY = 1;  // the quit button
  static constexpr int HIGH_PRIORITY = 2;    // hints of the store: they never give way to their like

  static constexpr int NoMessage = -1;

  static constexpr double MIN_TIME_SHOWING = 1.5;  // seconds before a message gives way to a waiting one
  static constexpr double MAX_DELAY = 0.5;         // seconds between two messages

  void setUp() override;
  void cleanup();

  // The message's id, or NoMessage while a more urgent one shows. It may have started, and even ended, when
  // this returns. Ids are used again: forget one when its message ends.
  int addToQueue(const Callback<>& startFunction, const Callback<>& stopFunction = nullptr,
                 int priority = LOW_PRIORITY);
  void removeFromQueue(int id);  // calls nothing: the owner hides its message
  void clearQueue();             // stops the message that shows, and drops the others
  bool isQueueObjectShowing(int id) const;

 private:
  struct Node {
    Callback<> startFunction, stopFunction;
    int messageId;
    int priority;
  };

  void onUpdate(UpdateEvent& event);
  void checkAndStartNextMessage();
  bool mustGiveWay() const;
  void startNextInQueue();
  void progressQueue();

  std::vector<Node> _queue;  // the one that shows is the first
  Gate::Hold _noToasts;
  bool _isShowing = false;
  double _secondsShowing = 0;
  double _delaySeconds = 0;  // what is left of the gap
};
