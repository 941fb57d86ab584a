/*
 * Fills the empty places among the platform's services with instances of the very classes the
 * places are declared with. Places already filled stay as they are, so a repeated call changes
 * nothing.
 */
#include "platform/services/AbsentServices.h"

#include "platform/core/Platform.h"
#include "platform/services/Advertising.h"
#include "platform/services/Attribution.h"
#include "platform/services/GameServices.h"
#include "platform/services/LocalNotifications.h"
#include "platform/services/NativeExtensions.h"
#include "platform/services/OfferWall.h"
#include "platform/services/Purchases.h"
#include "platform/services/WebView.h"

namespace {

// `Service` is deduced from the place and must be a class that can be built without arguments.
template <class Service>
void provide(std::shared_ptr<Service>& place) {
  if (!place) place = std::make_shared<Service>();
}

}  // namespace

void provideAbsentServices(Platform& services) {
  provide(services.extensions);
  provide(services.purchases);
  provide(services.notifications);
  provide(services.webViews);
  provide(services.offerWall);
  provide(services.attribution);
  provide(services.advertising);
  provide(services.gameServices);
}
