/*
 * Takes each call by its name, notes it in the journal and, for some names, opens a scene or
 * queues an event. Events leave through `tellLater`, so the caller has its return value before it
 * hears of them. Pages and interstitials share `_scene`, and so only one of them can be open. What
 * an interstitial does is decided by the entry for its placement in `interstitials`.
 */
#include "platform/standin/StandInDeviceLibrary.h"

#include <utility>

#include "platform/core/Platform.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"
#include "platform/services/Application.h"
#include "platform/services/DispatchLater.h"

const std::shared_ptr<StandInDeviceLibrary>& StandInDeviceLibrary::instance() {
  static const auto library = make<StandInDeviceLibrary>();
  return library;
}

Value StandInDeviceLibrary::call(std::string_view method, const ValueList& arguments) {
  // This one returns before `record`, so it appears neither in the journal nor in `onCall`.
  if (method == "getDeviceProfile") return profile();
  // Recording comes first because it creates the journal, which "Activate" then saves with its own
  // line included.
  record(method, arguments);
  if (method == "Initialize") tellLater("MANAGER_EVENT", "TAVUDID_UPDATED");
  if (method == "Activate") _journal->save();  // a program in the background may be ended without a word
  if (method == "showSupport") showPage("Support");
  if (method == "showTerms") showPage("Terms of use");
  if (method == "showPrivacy") showPage("Privacy policy");
  if (method == "logCustomPlacement" && !arguments.empty()) answerPlacement(arguments.front().text());
  if (method == "registerForPlayHavenPushNotifications") tellLater("PUSH_REGISTER_SUCCESS", "stand-in-token");
  if (method == "launchExternalApp" || method == "launchURL") return false;
  return {};
}

ValueMap StandInDeviceLibrary::profile() const {
  const Application::DeviceFacts& device = Platform::the().application->device;
  ValueMap profile;
  profile["tavudid"] = "stand-in-device";
  profile["model"] = model;
  profile["resolution"] = std::to_string(device.screenWidth) + "x" + std::to_string(device.screenHeight);
  profile["language"] = device.language;
  profile["systemName"] = device.systemName;
  return profile;
}

void StandInDeviceLibrary::record(std::string_view method, const ValueList& arguments) {
  if (!_journal) _journal = make<CallJournal>(JournalFile);
  Json line = jsonFromValue(arguments);
  // The name goes in front of the arguments: a call of "showTerms" with the argument 1 becomes the
  // line ["showTerms",1].
  line.insert(line.begin(), Json(method));
  _journal->add(jsonText(line));
  if (onCall) onCall(method, arguments);
}

void StandInDeviceLibrary::tellLater(std::string code, std::string level) {
  // Silence is checked when the event is queued. One that is already on its way still arrives.
  if (!isSilent) dispatchLater(self(this), StatusEvent(std::move(code), std::move(level)));
}

// The maker's pages.

void StandInDeviceLibrary::showPage(const std::string& title) {
  // While any scene is open, a request for a page is dropped.
  if (_scene) return;
  _scene = ServiceScene::open({.title = title,
                               .lines = {"On a phone, the maker's page opens here."},
                               .buttons = {{ServiceScene::Cancel, "Back to the game"}}},
                              bind(&StandInDeviceLibrary::closePage));
}

void StandInDeviceLibrary::closePage() {
  std::exchange(_scene, nullptr)->close(nullptr);
}

// Interstitials.

void StandInDeviceLibrary::answerPlacement(const std::string& placement) {
  using Kind = Interstitial::Kind;
  _placement = placement;
  const auto found = interstitials.find(placement);
  // An unknown placement counts as having nothing to show, and so does a known one while another
  // scene is open. The game is told of an end at once, without a "CONTENT_OPENED" before it.
  if (found == interstitials.end() || _scene) return endContent("CONTENT_CLOSED", "SelfClose");
  const Interstitial& interstitial = found->second;
  if (interstitial.kind == Kind::Fails) return endContent("CONTENT_ERROR", "SelfClose");
  // A silent library opens no scene here, since the game would never learn that it was opened or
  // closed.
  if (interstitial.kind == Kind::NeverAnswers || isSilent) return;

  Form form{.title = "Interstitial", .lines = {"For the placement " + placement}};
  // Without a product the only button is the one that declines.
  if (!interstitial.productId.empty()) form.buttons.push_back({"purchase", "Get " + interstitial.productId});
  form.buttons.push_back({ServiceScene::Cancel, "No, thanks"});
  _scene = ServiceScene::open(std::move(form), bind(&StandInDeviceLibrary::onInterstitialButton));
  tellOfContent("CONTENT_OPENED", {});
}

void StandInDeviceLibrary::onInterstitialButton(const std::string& button) {
  const bool buys = button != ServiceScene::Cancel;
  // The game hears of the closing first, with the trigger "Purchase" if he buys, and only then
  // gets the purchase itself. Both events name the placement.
  endContent("CONTENT_CLOSED", buys ? "Purchase" : "NoThanks");
  closePage();
  if (!buys) return;
  ValueMap purchase;
  purchase["purchaseProductID"] = interstitials[_placement].productId;
  purchase["purchaseItem"] = _placement;
  purchase["purchaseQuantity"] = 1;
  purchase["purchaseReceipt"] = "";
  tellOfContent("CONTENT_START_PURCHASE", purchase);
}

void StandInDeviceLibrary::endContent(const char* type, const char* trigger) {
  ValueMap data;
  data["contentName"] = _placement;
  data["contentTrigger"] = trigger;
  tellOfContent(type, data);
}

void StandInDeviceLibrary::tellOfContent(const char* type, const ValueMap& data) {
  // The data is JSON text inside the JSON of the event, so a listener has to parse twice: first
  // the event, then its "data".
  tellLater("CONTENT_EVENT", jsonText({{"type", type}, {"data", jsonText(jsonFromValue(data))}}));
}
