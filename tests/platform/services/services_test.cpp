/*
 * Checks the services around the application: its life events, purchases and offers, the browser's
 * choice of addresses, and encrypted storage. Tests on the ServicesTest fixture install a platform
 * with a stepped clock and note the events they hear in one list, so order counts even across
 * several sources. Delayed answers arrive only when a test runs the timers. The store tests work
 * without that platform, in a folder under the temporary directory that they remove at the end.
 */
#include <gtest/gtest.h>
#include <sys/stat.h>

#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "platform/core/Platform.h"
#include "platform/data/ByteArray.h"
#include "platform/services/Application.h"
#include "platform/services/EncryptedStore.h"
#include "platform/services/OfferWall.h"
#include "platform/services/Purchases.h"
#include "platform/services/SystemBrowser.h"

namespace {

// Services that answer through the installed platform.
struct ServicesTest : testing::Test {
  ServicesTest() {
    Platform services;
    services.clock = std::make_shared<SteppedClock>();
    // The timers are made from the clock, so the clock has to be set first.
    services.timers = std::make_shared<Timers>(services.clock);
    services.application = make<Application>();
    Platform::install(services);
  }
  // The platform is global, so an empty one takes its place before the next test.
  ~ServicesTest() override { Platform::install({}); }

  std::vector<std::string> heard;
  void hear(EventDispatcher& source, std::initializer_list<const char*> types) {
    for (const char* type : types) {
      source.addEventListener(type, [this](Event& event) { heard.push_back(event.type); });
    }
  }
};

TEST_F(ServicesTest, ApplicationGoesAndComesInOrder) {
  const auto application = Platform::the().application;
  hear(*application, {"activate", "deactivate", "displayActivate", "displayDeactivate"});
  const std::vector<std::string> away = {"deactivate", "displayDeactivate"},
                                 back = {"activate", "displayActivate"};
  application->returnFromBackground();  // launch
  // The exchange empties the list, so each check sees only the events since the last one.
  EXPECT_EQ(std::exchange(heard, {}), back);
  application->enterBackground();
  // A second call while already in the background must send nothing.
  application->enterBackground();
  EXPECT_EQ(std::exchange(heard, {}), away);
  application->returnFromBackground();
  EXPECT_EQ(std::exchange(heard, {}), back);
  application->loseFocus();
  application->gainFocus();
  // Losing focus only stops the display; the application itself stays active.
  EXPECT_EQ(heard, (std::vector<std::string>{"displayDeactivate", "displayActivate"}));
}

TEST_F(ServicesTest, ApplicationHearsUncaughtErrors) {
  const auto application = Platform::the().application;
  std::vector<std::string> errors;
  application->addEventListener("uncaughtError", [&](Event& event) {
    errors.push_back(dynamic_cast<UncaughtErrorEvent&>(event).text);
    // An error thrown while errors are reported must not be reported in turn, or this would never
    // end.
    throw std::runtime_error("in the handler itself");
  });
  application->addEventListener("activate", [] { throw std::runtime_error("first"); });
  // Must still run after the listener before it has thrown. An int is no std::exception and has no
  // message, hence "unknown kind".
  application->addEventListener("activate", [] { throw 5; });
  application->returnFromBackground();
  EXPECT_EQ(errors, (std::vector<std::string>{"first", "unknown kind"}));
}

TEST_F(ServicesTest, MissingServicesFailLaterAndOnce) {
  const auto purchases = make<Purchases>();
  const auto offers = make<OfferWall>();
  hear(*purchases, {"notSupported", "detailsFailed", "purchaseFailed", "ownedFailed", "consumeFailed"});
  hear(*offers, {"connectFailed", "showFailed"});
  purchases->start();
  purchases->requestDetails({"a"});
  purchases->purchase("a");
  purchases->requestOwned();
  purchases->consume("a");
  offers->connect("id", "key", {});
  offers->showOffers("coins");
  // Nothing is answered inside the call, so callers can finish their own work before they hear of
  // the failure.
  EXPECT_TRUE(heard.empty());
  // The second run would bring out any answer that comes twice.
  for (int i = 0; i < 2; ++i) Platform::the().timers->run();
  EXPECT_EQ(heard, (std::vector<std::string>{"notSupported", "detailsFailed", "purchaseFailed", "ownedFailed",
                                             "consumeFailed", "connectFailed", "showFailed"}));
}

TEST(SystemBrowser, OpensOnlyPagesMailsAndStores) {
  RecordingBrowser browser;
  const std::vector<std::string> good = {"https://a.test/?x=1&y=2", "HTTPS://a.test", "http://a.test",
                                         "mailto:help@a.test", "market://details?id=a"};
  // The scheme decides, in upper or lower case.
  for (const std::string& url : good) browser.open(url);
  for (const char* url : {"ftp://a.test", "file:///etc/passwd", "javascript:alert(1)", "--help", " https://a",
                          "", "/usr/bin/env"}) {
    browser.open(url);
  }
  // Refused addresses vanish without an error. Even a leading space is enough, as the scheme must
  // stand at the very start.
  EXPECT_EQ(browser.opened, good);
}

TEST(EncryptedStore, KeepsSecretsFromOthers) {
  // The process number keeps test programs that run at the same time out of each other's folders.
  const std::string folder = testing::TempDir() + "/vellix-secrets-" + std::to_string(getpid());
  const Bytes secret = toBytes("token 12345");
  {
    const auto store = makeEncryptedStore(folder);
    ASSERT_TRUE(store->supported());
    EXPECT_FALSE(store->read("token"));
    EXPECT_TRUE(store->write("token", secret));
    // A name that looks like a path must work like any other name.
    EXPECT_TRUE(store->write("../name", toBytes("me")));
  }
  // Looks at every file in the folder, the key included: none may hold the plain text, and only
  // the owner may read or write them.
  for (const auto& file : std::filesystem::directory_iterator(folder)) {
    if (!file.is_regular_file()) continue;
    std::ifstream stream(file.path(), std::ios::binary);
    const std::string content(std::istreambuf_iterator<char>(stream), {});
    EXPECT_EQ(content.find("12345"), std::string::npos);
    struct stat facts {};
    stat(file.path().c_str(), &facts);
    EXPECT_EQ(facts.st_mode & 0777, 0600u) << file.path();
  }

  // A new store on the same folder must find the key that the first one left there.
  const auto store = makeEncryptedStore(folder);
  EXPECT_EQ(store->read("token"), secret);
  EXPECT_EQ(store->read("../name"), toBytes("me"));
  const std::string file = folder + "/token.secret";
  std::filesystem::copy_file(file, folder + "/other.secret");
  EXPECT_FALSE(store->read("other"));  // sealed under its name
  // Changes one byte in place. The temporary stream closes at the end of the statement, so the
  // change is on disk before the next read.
  std::fstream(file, std::ios::in | std::ios::out | std::ios::binary).seekp(30).put('x');
  EXPECT_FALSE(store->read("token"));
  // Removing works even though the entry can no longer be read; the second time there is nothing
  // left.
  EXPECT_TRUE(store->remove("token"));
  EXPECT_FALSE(store->remove("token"));
  std::filesystem::remove_all(folder);
}

TEST(EncryptedStore, ADamagedKeyCostsOneLogin) {
  const std::string folder = testing::TempDir() + "/vellix-secrets-" + std::to_string(getpid());
  // An emptied key, a shortened one and one that is far too long.
  for (const int length : {0, 31, 2000000}) {
    ASSERT_TRUE(makeEncryptedStore(folder)->write("token", toBytes("old")));
    std::filesystem::resize_file(folder + "/key", length);
    const auto store = makeEncryptedStore(folder);
    // The old entry counts as absent instead of raising an error, so the caller can simply write a
    // new one.
    EXPECT_FALSE(store->read("token"));
    EXPECT_TRUE(store->write("token", toBytes("new")));
    // Read through yet another store, which shows that the new key was saved and not just held in
    // memory.
    EXPECT_EQ(makeEncryptedStore(folder)->read("token"), toBytes("new"));
  }
  std::filesystem::remove_all(folder);
}

}  // namespace
