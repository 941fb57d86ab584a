/*
 * Plays the part of a browser for simple pages. Every trip, whether from load, a redirect or a
 * sent form, starts in goTo, which stops the one before and sets a timer; depart then tells the
 * location and sends the request, and onAnswer either follows a redirect or shows the page in a
 * new panel. _request belongs to the latest trip, while _page and _pageUrl belong to what is on
 * show, so the two may differ while an answer is awaited.
 */
#include "platform/web/PlainWebViews.h"

#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/data/Http.h"
#include "platform/data/Url.h"
#include "platform/display/Display.h"
#include "platform/display/Shape.h"
#include "platform/web/FormPanel.h"

namespace {

class PlainWebView : public WebView {
 public:
  void setUp() override {
    _node->name = "webView";
    _node->addChild(_ground);
  }

  void load(const std::string& url) override { goTo({.url = url}); }

  void setViewPort(const Rect& px) override {
    // Kept for panels that are made later: show centres each in it.
    _viewPort = px;
    _ground->clear();
    _ground->rectangle(px, {.color = 0xE3E9F1});
    if (_panel) _panel->centerIn(px);
  }

  void attach() override { Platform::the().display->root()->addChild(_node); }
  void detach() override { _node->removeFromParent(); }

  void stop() override {
    if (_departure) _departure->stop();
    if (_loader) _loader->close();
    // Setting this to null is also how depart learns that a listener has stopped the view.
    _departure = nullptr;
    _loader = nullptr;
  }

  void dispose() override {
    stop();
    detach();
    removeAllListeners();
  }

 private:
  static constexpr int MostRedirects = 5;

  void goTo(HttpRequest request, int redirects = 0) {
    stop();
    _request = std::move(request);
    // Redirects are followed by onAnswer instead, so that each location is told to the listeners
    // and passes the test for an origin.
    _request.followsRedirects = false;
    _redirects = redirects;
    if (originOf(_request.url).empty()) return;  // a page leads to the web only, never to a file
    // The callback is weak, so a waiting departure does not keep the view alive.
    _departure = Timer::once(0, Callback<>(bind(&PlainWebView::depart)).weak());
  }

  void depart() {
    // Holding the old timer also keeps its address taken, so a new one from goTo can never compare
    // equal to it.
    const auto departure = _departure;
    TextEvent location("locationChange", _request.url);
    dispatchEvent(location);
    if (_departure != departure) return;  // a listener has stopped the view, or sent it elsewhere
    _loader = Platform::the().http->createLoader();
    _loader->form = HttpLoader::Form::Text;
    _loader->addEventListener("complete", bind(&PlainWebView::onAnswer));
    _loader->load(_request);
  }

  void onAnswer() {
    if (_loader->redirect.empty()) return show(WebPage::read(_loader->text));
    // Counts 0 to 4 are followed. An answer that redirects after five of them is dropped, and what
    // was on show stays.
    if (_redirects < MostRedirects)
      goTo({.url = resolveUrl(_request.url, _loader->redirect)}, _redirects + 1);
  }

  void show(WebPage page) {
    _page = std::move(page);
    // The form's action is resolved against the page that holds it, even when _request has moved
    // on.
    _pageUrl = _request.url;
    if (_panel) _panel->removeFromParent();
    _panel = make<FormPanel>(_page.form, bind(&PlainWebView::onSubmit));
    _panel->centerIn(_viewPort);
    _node->addChild(_panel);
  }

  void onSubmit(const std::string& /*button*/, const FormFields& values) {
    const std::string url = resolveUrl(_pageUrl, _page.action);
    if (_page.isPosted) return goTo({.url = url, .method = HttpRequest::Method::Post, .body = values});
    // A form that is not posted carries its values in the address, and they replace the query of
    // the action: "/find?a=1" with b=2 becomes "/find?b=2".
    goTo({.url = withoutQuery(url) + "?" + formEncode(values)});
  }

  const std::shared_ptr<DisplayContainer> _node = make<DisplayContainer>();
  const std::shared_ptr<Shape> _ground = make<Shape>();
  std::shared_ptr<FormPanel> _panel;
  Rect _viewPort;
  WebPage _page;  // that shows
  std::string _pageUrl;

  HttpRequest _request;  // the latest
  int _redirects = 0;    // that led to it
  std::shared_ptr<Timer> _departure;
  std::shared_ptr<HttpLoader> _loader;
};

}  // namespace

std::shared_ptr<WebView> PlainWebViews::create() {
  return make<PlainWebView>();
}
