/*
 * Passes identities and events to the attribution client once init has found it on the device and
 * created it with the app ids; until then the other calls return without effect.
 */
#include "game/services/marketing/KochavaInterface.h"

#include <stdexcept>

#include "framework/Console.h"
#include "game/core/settings/ServiceSettings.h"
#include "platform/core/Platform.h"
#include "platform/services/Attribution.h"

void KochavaInterface::init() {
  // A second call after success must not create the client again; after a failure it looks for the
  // client anew.
  if (IsSupported) return;
  Attribution& client = *Platform::the().attribution;
  IsSupported = client.present();
  Console::info(IsSupported ? "Kochava init true" : "Kochava init false");
  if (!IsSupported) return;
  client.create(GameSettings::KochavaIOsAppID, GameSettings::KochavaGoogleAppID,
                GameSettings::KochavaAmazonAppID);
}

void KochavaInterface::linkIdentity(const Identities& identities) {
  if (!IsSupported) return;
  try {
    Platform::the().attribution->link(identities);
  } catch (const std::invalid_argument&) {
    // Identities that the client rejects are logged and dropped, so the caller carries on.
    Console::error("Kochava Link Identities Argument Error");
  }
}

void KochavaInterface::trackEvent(const std::string& eventName, const std::string& data) {
  if (IsSupported) Platform::the().attribution->trackEvent(eventName, data);
}

void KochavaInterface::trackSpacialEvent(const std::string& eventName, double x, double y, double z) {
  if (IsSupported) Platform::the().attribution->trackEvent(eventName, x, y, z);
}
