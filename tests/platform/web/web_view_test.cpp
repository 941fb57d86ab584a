/*
 * Drives the plain web view through loading, redirects and a typed-in form, and tests the page
 * reader and the origin comparison on their own. Scripted HTTP answers stand in for a server and
 * keep the requests they got; stepping the host lets answers arrive and the view act on them. The
 * view tells each address it goes to through "locationChange", and the fixture gathers these in
 * order.
 */
#include <gmock/gmock.h>

#include <random>

#include "platform/core/Platform.h"
#include "platform/data/MemoryFiles.h"
#include "platform/data/ScriptedHttpClient.h"
#include "platform/data/TemporaryFolder.h"
#include "platform/data/Url.h"
#include "platform/display/Display.h"
#include "platform/display/TextField.h"
#include "platform/web/Form.h"
#include "platform/web/PlainWebViews.h"
#include "platform/window/StepHost.h"

namespace {

using testing::ElementsAre;

// Untidy on purpose: mixed case, three styles of quoting, a title broken over two lines, a "<"
// inside the script, a commented-out paragraph and inputs left open. One label names its field by
// id, the other wraps it. Tests count on the single submit button and on the second form.
constexpr std::string_view SignInHtml = R"(<!DOCTYPE html><HTML><head><title>Sign
  in</title><script>if (a<b) go()</script></head><!-- <p>not this</p> -->
<p>Tea &amp; <b>tees</b></p>
<FORM action='check?step=1' METHOD=post>
  <input type=hidden name=visit value="a&quot;b">
  <label for="u">User</label><input id="u" name="user"/>
  <label>Password <input type="password" name="word"></label>
  <input type="submit" value="Go">
</FORM><form action="other"><input name="search"></form>)";

class WebViewTest : public testing::Test {
 protected:
  void SetUp() override {
    Platform& services = Platform::the();
    // The view was created before this, with the other fields, so the client must be in place
    // before the first load. The typed pointer is kept to script answers and look at requests.
    services.http = http =
        std::make_shared<ScriptedHttpClient>(services.files, services.work, services.clock);
    http->answer("https://maker.test/in/form", {.body = std::string(SignInHtml)});
    view->addEventListener("locationChange", [seen = &locations](Event& event) {
      seen->push_back(dynamic_cast<TextEvent&>(event).text);
    });
    view->setViewPort({0, 0, 1024, 700});
    view->attach();
  }
  void TearDown() override { view->dispose(); }

  void settle() {
    // Enough frames for a whole chain of redirects to play out.
    for (int frame = 0; frame < 20; ++frame) host.step();
  }

  TemporaryFolder folder;
  StepHost host{{.width = 1024, .height = 768, .userFolder = folder.path}, StepHost::Picture::Recorded};
  std::shared_ptr<ScriptedHttpClient> http;
  std::shared_ptr<WebView> view = PlainWebViews().create();
  std::vector<std::string> locations;
};

TEST_F(WebViewTest, TellsEveryStepAndSendsTheFormWithoutShowingItsSecret) {
  // Relative to the address that redirects, this leads to /in/form; the form's action then leads
  // to /in/check.
  http->answer("https://maker.test/start", {.redirect = "in/form"});
  http->answer("https://maker.test/in/check", {.redirect = "https://maker.test/done?ok"});
  view->load("https://maker.test/start");
  settle();

  Display& display = *Platform::the().display;
  // Typed without a click: the first visible field must have the focus already.
  display.typeText("ann");
  display.keyDown(key::Tab);
  display.typeText("paßé");
  // Removes é as one character although it has two bytes. What is left, "paß", is four bytes but
  // shows three dots.
  display.keyDown(key::Backspace);
  EXPECT_EQ(display.root()->findAs<TextField>("word")->text(), "•••");
  EXPECT_EQ(display.root()->find("search"), nullptr);
  display.keyDown(key::Enter);
  settle();

  EXPECT_THAT(locations, ElementsAre("https://maker.test/start", "https://maker.test/in/form",
                                     "https://maker.test/in/check?step=1", "https://maker.test/done?ok"));
  // Requests 0 and 1 fetched the start and the form. The fields go out in page order, the hidden
  // one with its &quot; decoded; the button has no name and isn't sent.
  EXPECT_EQ(http->requests.at(2).method, HttpRequest::Method::Post);
  EXPECT_EQ(std::get<FormFields>(http->requests.at(2).body),
            (FormFields{{"visit", "a\"b"}, {"user", "ann"}, {"word", "paß"}}));
}

TEST_F(WebViewTest, FollowsNoRedirectToAFileNorInCircles) {
  http->answer("https://maker.test/file", {.redirect = "file:///etc/passwd"});
  http->answer("https://maker.test/round", {.redirect = "round"});
  view->load("https://maker.test/file");
  settle();
  EXPECT_EQ(locations.size(), 1u);
  view->load("https://maker.test/round");
  settle();
  // One address from the file test, then the first visit to "round" and five redirects before the
  // view gives up: 1 + 1 + 5.
  EXPECT_EQ(locations.size(), 7u);
}

TEST(WebPage, ReadsUntidyMarkupAndEndsOnAnyOther) {
  const Form form = WebPage::read(SignInHtml).form;
  EXPECT_EQ(form.title, "Sign in");
  EXPECT_THAT(form.lines, ElementsAre("Tea & tees"));
  // The hidden field counts as well, so the labelled ones are at 1 and 2.
  ASSERT_EQ(form.fields.size(), 3u);
  EXPECT_EQ(form.fields[1].label, "User");
  EXPECT_EQ(form.fields[2].label, "Password");
  EXPECT_EQ(form.buttons.at(0).label, "Go");

  // A fixed seed gives the same damage on every run.
  std::mt19937 random(1);
  for (std::size_t length = 0; length < SignInHtml.size(); ++length) {
    // Each beginning of the page in turn, at least one character long so that the remainder below
    // never divides by zero. What matters is that read() returns at all.
    std::string damaged(SignInHtml.substr(0, length + 1));
    for (const char mark : {'<', '>', '=', '"', '&'}) damaged[random() % damaged.size()] = mark;
    EXPECT_LE(WebPage::read(damaged).form.buttons.size(), 1u);
  }
}

TEST(Url, AnOriginIsSchemeHostAndPort) {
  const std::string maker = originOf("https://maker.test/tavid/index.html");
  // 443 is the default port of https, and an address inside the query plays no part.
  EXPECT_EQ(originOf("https://maker.test:443/done?x=https://other.test"), maker);
  // Each is near in one way: scheme, port, a longer host, the name as user info before "@", or as
  // a path. The last is no address at all.
  for (const char* other :
       {"http://maker.test/", "https://maker.test:8443/", "https://maker.test.other.test/",
        "https://maker.test@other.test/", "https://other.test/maker.test", "success"}) {
    EXPECT_NE(originOf(other), maker) << other;
  }
}

}  // namespace
