/*
 * Checks the stored login at the start and later replaces a refused one by a guest. `run` leaves
 * its finding in a flag that `dropRefusedLogin` reads, so `run` must have finished first. Between
 * the two calls the caller can find out whether the network is up.
 */
#include "game/services/accounts/SocialStart.h"

#include <utility>

#include "game/core/settings/ServiceSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/services/accounts/TAVIDInterface.h"
#include "net/social/RaveInterface.h"

namespace {

bool isStoredLoginRefused = false;

}  // namespace

void SocialStart::run(const Callback<>& onDone) {
  const RaveInterface::Keys keys = {.ServerURL = GameSettings::RaveServerURL,
                                    .ApplicationID = GameSettings::RaveApplicationID,
                                    .FacebookAppId = GameSettings::FacebookAppID,
                                    .GplusClientID = GameSettings::GplusClientID,
                                    .TwitterKey = GameSettings::TwitterKey,
                                    .TwitterSecret = GameSettings::TwitterSecret,
                                    .TwitterCallbackURL = GameSettings::TwitterCallbackURL};
  RaveInterface::init(keys, [onDone] {
    // Read before `onDone`, so that the caller finds the maker account loaded.
    if (!RaveInterface::isSupported()) TAVIDInterface::init();
    if (!RaveInterface::isLoggedIn()) return onDone();
    RaveInterface::verifyLoginAuth([onDone](RaveInterface::Verdict verdict) {
      // A check without an answer is not a refusal, so being offline costs nobody the login.
      isStoredLoginRefused = verdict == RaveInterface::Verdict::Refused;
      onDone();
    });
  });
}

void SocialStart::dropRefusedLogin(const Callback<bool>& onDone) {
  // The exchange uses the mark up on the first call, even when the network is down.
  if (!std::exchange(isStoredLoginRefused, false) || !KestrinTarvo::NetAvailable) return onDone(false);
  RaveInterface::logout();
  RaveInterface::loginAsGuest([onDone] { onDone(true); });
}
