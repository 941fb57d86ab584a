/*
 * Checks in which order and at which frame the top bar's messages start and stop. Each message
 * added here notes its name with + or - and the current frame, and runTo moves the clock and the
 * queue together.
 */
#include "game/StageTest.h"
#include "game/hole/modes/TopBarMessageQueue.h"

namespace {

using testing::ElementsAre;

class MessageQueue : public StageTest {
 protected:
  MessageQueue() : StageTest({}) {}

  int add(const std::string& name, int priority) {
    const auto note = [this](std::string text) {
      return [this, text] {
        // Frame 0 in the results means that the start function ran inside addToQueue, before a
        // frame had passed.
        heard.push_back(text);
        heardAt.push_back(frame);
      };
    };
    return queue->addToQueue(note("+" + name), note("-" + name), priority);
  }
  void runTo(int last) {
    while (frame < last) {
      ++frame;
      frames(1);
    }
  }
  static auto about(int frame) { return testing::AllOf(testing::Ge(frame - 1), testing::Le(frame + 1)); }

  std::shared_ptr<TopBarMessageQueue> queue = make<TopBarMessageQueue>();
  std::vector<std::string> heard;
  std::vector<int> heardAt;
  int frame = 0;
};

TEST_F(MessageQueue, AMessageGivesWayToAWaitingOneAfterItsTime) {
  EXPECT_EQ(add("A", 0), 0);
  EXPECT_EQ(add("B", 0), 1);
  runTo(600);
  EXPECT_THAT(heard, ElementsAre("+A", "-A", "+B"));
  // A has its 91 frames, then the bar stays empty for about 31. B stays to the end because nothing
  // waits behind it.
  EXPECT_THAT(heardAt, ElementsAre(0, about(91), about(122)));
}

TEST_F(MessageQueue, AnUrgentMessageStopsOthersButKeepsItsPlace) {
  add("A", 0);
  add("B", 0);
  runTo(6);
  add("C", 1);
  runTo(200);
  EXPECT_THAT(heard, ElementsAre("+A", "-A", "+B", "-B", "+C"));
  // C stops A within the call, at frame 6, but B is ahead of it. B comes at 6 + 31 = 37, leaves a
  // frame later for C, and C starts after another gap.
  EXPECT_THAT(heardAt, ElementsAre(0, 6, about(37), about(38), about(69)));
}

TEST_F(MessageQueue, AHintStaysUntilItIsRemoved) {
  const int hint = add("A", 2);
  EXPECT_EQ(add("B", 0), -1);
  EXPECT_EQ(add("C", 1), -1);
  const int next = add("D", 2);
  add("E", 2);
  runTo(600);
  queue->removeFromQueue(hint);
  runTo(640);
  EXPECT_TRUE(queue->isQueueObjectShowing(next));
  queue->clearQueue();
  EXPECT_EQ(add("F", 0), 0);
  // Removing a message that shows does not call its stop function, so "-A" is missing; clearing
  // the queue does, hence "-D".
  EXPECT_THAT(heard, ElementsAre("+A", "+D", "-D"));
}

TEST_F(MessageQueue, AStopFunctionMayRemoveItsMessageAndAddAnother) {
  queue->addToQueue(nullptr, [this] {
    queue->removeFromQueue(0);
    add("B", 0);
  });
  add("A", 0);
  runTo(600);
  EXPECT_THAT(heard, ElementsAre("+A", "-A", "+B"));
}

}  // namespace
