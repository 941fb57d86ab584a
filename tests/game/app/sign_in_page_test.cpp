/*
 * Drives the sign-in page with a web view that loads nothing and only reports the addresses a test
 * names. Each try opens the page, sends it to one address and notes what the caller hears. The
 * tests then read the saved account back through init, as after a new start.
 */
#include "game/OnlineTest.h"
#include "game/services/accounts/TAVIDInterface.h"
#include "platform/services/EncryptedStore.h"
#include "platform/services/WebView.h"

namespace {

// A view that goes where the test says.
struct ScriptedWebViews : WebViews {
  struct View : WebView {
    void load(const std::string&) override {}
    void setViewPort(const Rect&) override {}
    void attach() override {}
    void detach() override {}
    void stop() override {}
    void dispose() override {}
  };
  bool supported() const override { return true; }
  // Keeps the view just handed out, so that goTo can send its event to the page now open.
  std::shared_ptr<WebView> create() override { return view = make<View>(); }
  void goTo(const std::string& address) const {
    TextEvent location("locationChange", address);
    view->dispatchEvent(location);
  }

  std::shared_ptr<WebView> view;
};

class SignInPageTest : public OnlineTest {
 protected:
  void SetUp() override {
    start();
    Platform::the().webViews = views;
    Platform::the().secrets = secrets;
  }

  // What the caller hears; "" while the page stays.
  std::string outcomeAt(const std::string& address) {
    std::string outcome;
    TAVIDInterface::startTAVIDLoginWebview(
        [&](bool isSignedIn) { outcome += isSignedIn ? "in" : "refused"; });
    // A second start must be turned down while the page is open, and its callback must never run.
    EXPECT_FALSE(TAVIDInterface::startTAVIDLoginWebview([] { FAIL(); }));
    views->goTo(address);
    // The page has to stay open exactly as long as the caller has heard nothing.
    EXPECT_EQ(TAVIDInterface::isPageShown(), outcome.empty());
    TAVIDInterface::close();
    return outcome;
  }

  const std::string site = standin::ScriptedFront::Origin;
  std::shared_ptr<ScriptedWebViews> views = std::make_shared<ScriptedWebViews>();
  std::shared_ptr<MemoryEncryptedStore> secrets = std::make_shared<MemoryEncryptedStore>();
};

TEST_F(SignInPageTest, OnlyAWholeAnswerOfTheMakersSiteSignsIn) {
  ASSERT_EQ(outcomeAt(site + "/done?success=true&username=ann&email=a%40b&token=t%261#top"), "in");

  const std::string bob = "?success=true&username=bob&token=t2";
  // In the second address everything before the "@" is user information, so its host is other.test
  // although it begins with the site. A foreign host or an unrelated page leaves the sign-in open,
  // while an incomplete or failed answer ends it.
  const std::pair<std::string, const char*> cases[] = {
      {"https://other.test/done" + bob, ""},
      {site + "@other.test/" + bob, ""},
      {site + "/help?username=bob&token=t2", ""},
      {site + "/success", "refused"},
      {site + "/?success=false&username=bob&token=t2", "refused"},
      {site + "/?success=true&username=bob", "refused"},
      {site + "/?success=true&token=t2", "refused"}};
  for (const auto& [address, outcome] : cases) EXPECT_EQ(outcomeAt(address), outcome) << address;

  TAVIDInterface::init();
  // The escapes are decoded, %40 to "@" and %26 to "&", and the "#top" is not part of the token.
  EXPECT_EQ(TAVIDInterface::UserName + " " + TAVIDInterface::Email + " " + TAVIDInterface::AccessToken,
            "ann a@b t&1");
}

TEST_F(SignInPageTest, AnAccountSavedByHalfIsNotReadBackWithAnothersToken) {
  outcomeAt(site + "/?success=true&username=ann&token=t1");
  // Lets one write go through and makes the second fail, so bob's account is saved only in part
  // over ann's.
  secrets->failingWrite = secrets->writes + 2;
  EXPECT_EQ(outcomeAt(site + "/?success=true&username=bob&token=t2"), "in");
  EXPECT_EQ(TAVIDInterface::AccessToken, "t2");
  TAVIDInterface::init();
  // Bob stays signed in for now, but reading back the mixture must give no account at all.
  EXPECT_FALSE(TAVIDInterface::isAuthed());
}

}  // namespace
