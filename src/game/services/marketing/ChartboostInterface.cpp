/*
 * Starts a session of the advertising client if the settings enable it and name an app and the
 * device supports it; otherwise does nothing.
 */
#include "game/services/marketing/ChartboostInterface.h"

#include "game/core/settings/ServiceSettings.h"
#include "platform/core/Platform.h"
#include "platform/services/Advertising.h"

void ChartboostInterface::startSession() {
  Advertising& client = *Platform::the().advertising;
  if (!GameSettings::ChartboostEnabled || GameSettings::ChartboostAppID.empty() || !client.supported())
    return;
  client.start(GameSettings::ChartboostAppID, GameSettings::ChartboostSignature);
}
