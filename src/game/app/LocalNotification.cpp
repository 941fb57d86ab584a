/*
 * Schedules a reminder for the time when the lives are full again, and cancels it under the same
 * code. setLivesFillNotification works out the time, and setNotification passes the text and time
 * to the platform if it supports notifications.
 */
#include "game/app/LocalNotification.h"

#include "framework/Console.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/Settings.h"
#include "game/core/settings/StoreSettings.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/services/LocalNotifications.h"

void LocalNotification::setLivesFillNotification() {
  if (!GameSettings::LocalNotificationLivesFillEnabled || !Settings::LocalNotificationEnabled) return;
  const double now = Platform::the().clock->wallClockMs();
  const std::optional<double> nextLife = PlayerItems::getTimeNextLife();
  // No reminder is set while a life is left, or when the next one has no due time or should
  // already have come.
  if (PlayerItems::getLives() > 0 || !nextLife || *nextLife <= now) return;

  // The next life is already counted in its own due time. If it comes in 10 minutes, 5 can be
  // earned and each takes 30, the lives are full in 10 + 4 * 30 = 130 minutes.
  const int livesAfterTheNext = PlayerItems::getNumLivesCanEarn() - 1;
  const double fullAt =
      *nextLife + static_cast<double>(GameSettings::TimeToRegenerateLife) * livesAfterTheNext;
  Console::info("LocalNotification: " + std::to_string(static_cast<long long>(fullAt)));
  setNotification(LIVES_FILL, L["LIVES_NOTIFICATION_TITLE"], L["LIVES_NOTIFICATION_BODY"], fullAt);
}

void LocalNotification::cancelLivesFillNotification() {
  Platform::the().notifications->cancel(LIVES_FILL);
}

void LocalNotification::setNotification(const std::string& code, const std::string& title,
                                        const std::string& body, double whenMs) {
  if (!Settings::LocalNotificationEnabled || !Platform::the().notifications->supported()) return;
  Platform::the().notifications->schedule(
      code,
      {.title = title, .body = body, .actionLabel = L["OK"], .fireAtMs = whenMs, .sampleData = "lives fill"});
}
