#include <gmock/gmock.h>

#include "game/StateTest.h"
#include "game/app/LocalNotification.h"
#include "game/core/settings/StoreSettings.h"
#include "platform/services/LocalNotifications.h"

namespace {

constexpr double MinuteMs = 60000;

class ReminderTest : public StateTest {
 protected:
  void SetUp() override {
    StateTest::SetUp();
    // Must follow the base class's set-up, which may fill the platform anew.
    Platform::the().notifications = notifications;
  }
  std::shared_ptr<RecordingNotifications> notifications = std::make_shared<RecordingNotifications>();
};

TEST_F(ReminderTest, IsSetForTheMomentWhenAllLivesAreBack) {
  GameSettings::MaxLivesGenerated = 5;
  GameSettings::TimeToRegenerateLife = 30 * MinuteMs;
  const double now = clock->wallClockMs();
  PlayerItems::setTimeNextLife(now + 10 * MinuteMs);

  PlayerItems::setLives(1);
  LocalNotification::setLivesFillNotification();
  EXPECT_TRUE(notifications->scheduled.empty());

  PlayerItems::setLives(0);
  LocalNotification::setLivesFillNotification();
  ASSERT_TRUE(notifications->scheduled.contains("LIVES_FILL"));
  // The next life comes in 10 minutes and the other four take 30 each, so 10 + 4 * 30 = 130.
  EXPECT_EQ(notifications->scheduled["LIVES_FILL"].fireAtMs, now + 130 * MinuteMs);

  LocalNotification::cancelLivesFillNotification();
  EXPECT_TRUE(notifications->scheduled.empty());
}

}  // namespace
