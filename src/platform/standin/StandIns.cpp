#include "platform/standin/StandIns.h"

#include "platform/core/Platform.h"
#include "platform/standin/SocialExtension.h"
#include "platform/standin/StandInDeviceLibrary.h"
#include "platform/standin/StandInOfferWall.h"
#include "platform/standin/StandInServer.h"
#include "platform/standin/StandInShop.h"
#include "platform/web/PlainWebViews.h"

namespace {

template <class Extension>
std::shared_ptr<ExtensionContext> makeExtension(const StandInServer& server) {
  return make<Extension>(server);
}

std::shared_ptr<ExtensionContext> theDeviceLibrary(const StandInServer&) {
  return StandInDeviceLibrary::instance();
}

constexpr struct {
  std::string_view id, contextType;
  std::shared_ptr<ExtensionContext> (*create)(const StandInServer&);
} Extensions[] = {
    {"com.durizuzavor.rave", "", &makeExtension<SocialExtension>},
    {"com.durizuzavor.vellix-android", "ZIREvaContext", &theDeviceLibrary},
};

class StandInExtensions : public NativeExtensions {
 public:
  explicit StandInExtensions(StandInServer server) : _server(std::move(server)) {}

  std::shared_ptr<ExtensionContext> create(std::string_view id, std::string_view contextType) override {
    for (const auto& extension : Extensions) {
      if (extension.id == id && extension.contextType == contextType) return extension.create(_server);
    }
    return nullptr;
  }

 private:
  StandInServer _server;
};

}  // namespace

void StandIns::install(const std::string& url) {
  const StandInServer server(url);
  Platform& services = Platform::the();
  services.extensions = std::make_shared<StandInExtensions>(server);
  if (!url.empty()) services.purchases = make<StandInShop>(server);
  services.offerWall = make<StandInOfferWall>(server);
  services.webViews = std::make_shared<PlainWebViews>();
}

bool StandIns::holdAccount() {
  return SocialExtension::holdsAccount();
}
