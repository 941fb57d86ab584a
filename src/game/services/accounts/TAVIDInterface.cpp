/*
 * Lets the player sign in to the maker account on a web page and keeps the resulting name, email
 * and token in memory and in the encrypted store. The page reports its result through the address
 * it moves to, which `SignInPage` watches and `takeAccountFrom` reads. `shown` owns the one open
 * page and also tells whether there is one. Loading, saving and clearing all run over the same
 * table, whose entries refer to the live values.
 */
#include "game/services/accounts/TAVIDInterface.h"

#include <utility>

#include "framework/AppBase.h"
#include "framework/Console.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/ui/Dimmer.h"
#include "game/kit/ui/GenericDialog2.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/data/ByteArray.h"
#include "platform/data/FormEncoding.h"
#include "platform/data/Url.h"
#include "platform/display/Display.h"
#include "platform/services/EncryptedStore.h"
#include "platform/services/WebView.h"

namespace {

struct Credential {
  const char* storedAs;
  const char* sentAs;  // in the last address of the sign-in page
  std::string& value;
};
// The token must stay last: `saveAccount` removes the last entry first and writes it last.
const Credential Credentials[] = {{"tavidUserName", "username", TAVIDInterface::UserName},
                                  {"tavidEmail", "email", TAVIDInterface::Email},
                                  {"tavidAccessToken", "token", TAVIDInterface::AccessToken}};

// Half of one account must not be read back with half of another.
void saveAccount() {
  EncryptedStore& secrets = *Platform::the().secrets;
  if (!secrets.supported()) return;
  // From here until the last write no token is stored, so a save that breaks off halfway can't
  // join the old token to a new name.
  secrets.remove(std::rbegin(Credentials)->storedAs);
  for (const Credential& credential : Credentials) {
    if (!secrets.write(credential.storedAs, toBytes(credential.value))) {
      return Console::error("error writing to encrypted local store");
    }
  }
}

bool takeAccountFrom(const std::string& location) {
  const std::size_t query = location.find('?');
  if (query == location.npos) return false;
  // Cuts out the part between '?' and '#': in "page?a=1#x" they stand at 4 and 8, which gives
  // three characters, "a=1". Without a '#' the length is huge and `substr` stops at the end of the
  // text.
  const FormFields fields = formDecode(location.substr(query + 1, location.find('#', query) - query - 1));
  if (formValue(fields, "success") != "true") return false;
  // The email may be missing. Nothing has been assigned yet, so a refusal here leaves the former
  // account as it was.
  if (formValue(fields, "username").empty() || formValue(fields, "token").empty()) return false;
  for (const Credential& credential : Credentials) credential.value = formValue(fields, credential.sentAs);
  saveAccount();
  return true;
}

// The web view over a black screen, and the game's own Cancel button in a strip below it.
class SignInPage : public Object {
 public:
  static inline std::shared_ptr<SignInPage> shown;

  explicit SignInPage(const Callback<bool>& onDone) : _onDone(onDone.weak()) {}

  void setUp() override {
    constexpr double StripHeight = 70;
    _dimmer = Dimmer::addDimmer({}, 1);
    _cancel = GenericDialog2::buildButton(L["CANCEL"], {}, "inst_Orange_Med");
    _cancel->name = "cancelSignIn";
    _cancel->setX((AppBase::ScreenWidth - _cancel->width()) / 2);
    _cancel->setY(AppBase::ScreenHeight - StripHeight);
    _cancel->addEventListener("click", bind(&SignInPage::onCancel));
    KestrinTarvo::ModalOverlay->addChild(_cancel);

    _view = Platform::the().webViews->create();
    if (!_view) {
      // Put off by a timer, because `shown` doesn't hold this page until `make` has returned:
      // ending at once, `close` would find nothing to remove and the page would then be stored as
      // open.
      Timer::once(0, Callback<>(bind(&SignInPage::refuse)).weak());
      return;
    }
    const Display& display = *Platform::the().display;
    _view->addEventListener("locationChange", bind(&SignInPage::onLocationChange));
    _view->load(_address);
    // The view is measured in the display's pixels, the button in the game's units: at 2 pixels
    // per unit, 152 pixels stay free below the page.
    _view->setViewPort({0, 0, static_cast<double>(display.width()),
                        display.height() - (StripHeight + StripMargin) * AppBase::PixelsPerUnit});
    _view->attach();
  }

  void remove() {
    _dimmer->clear();
    _cancel->removeFromParent();
    if (!_view) return;
    _view->detach();
    _view->stop();
    _view->dispose();
  }

 private:
  static constexpr double StripMargin = 6;  // keeps the page off the button

  // Only the maker's own site says who has signed in.
  void onLocationChange(TextEvent& location) {
    if (location.text.find("success", 1) == std::string::npos) return;
    if (const std::string origin = originOf(location.text); origin.empty() || origin != originOf(_address)) {
      return;
    }
    // An address of the site that mentions success ends the page even if it reports a failure; the
    // account is then left alone and the answer is false.
    end(takeAccountFrom(location.text));
  }

  void onCancel() {
    TAVIDInterface::clear();
    end(false);
  }

  void refuse() { end(false); }

  void end(bool isSignedIn) {
    TAVIDInterface::close();
    std::exchange(_onDone, nullptr)(isSignedIn);
  }

  const std::string _address = GameSettings::TAVIDLoginURL();
  Callback<bool> _onDone;
  std::shared_ptr<WebView> _view;
  std::shared_ptr<Dimmer> _dimmer;
  std::shared_ptr<DisplayObject> _cancel;
};

}  // namespace

void TAVIDInterface::init() {
  for (const Credential& credential : Credentials) {
    // A secret that isn't stored reads as empty text.
    credential.value = toText(Platform::the().secrets->read(credential.storedAs).value_or(Bytes()));
  }
}

void TAVIDInterface::clear() {
  for (const Credential& credential : Credentials) {
    credential.value.clear();
    Platform::the().secrets->remove(credential.storedAs);
  }
}

bool TAVIDInterface::startTAVIDLoginWebview(const Callback<bool>& onDone) {
  // `onDone` is not kept in this case, so the caller must act on the false itself.
  if (isPageShown()) return false;
  SignInPage::shown = make<SignInPage>(onDone);
  return true;
}

bool TAVIDInterface::isPageShown() {
  return SignInPage::shown != nullptr;
}

void TAVIDInterface::close() {
  // `shown` is emptied before the page is taken down, so a second call does nothing.
  if (const auto page = std::exchange(SignInPage::shown, nullptr)) page->remove();
}
