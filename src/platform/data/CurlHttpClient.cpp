/*
 * Carries HTTP requests over libcurl's multi interface, moved along by the caller's polling
 * instead of blocking calls. `send` puts one easy handle per request into the shared multi handle.
 * Each `receive` opens a new round, lets the library work until no more bytes arrive, then settles
 * the transfers that have ended and those that have fallen silent. Results go to `finish` of the
 * base class, and `cancel` then drops the transfer. Redirects are not left to the library: `ended`
 * checks each one and puts the handle back to work itself.
 */
#include <curl/curl.h>

#include <algorithm>
#include <map>
#include <memory>
#include <utility>

#include "platform/core/Clock.h"
#include "platform/data/ByteArray.h"
#include "platform/data/HttpTransfers.h"

namespace {

// `follow` counts first and compares afterwards, so a fifth redirect is still followed and a sixth
// ends the transfer.
constexpr int MaxRedirects = 5;
constexpr long ReceiveStepBytes = 256 << 10;
// The limit is tested before a piece is taken, so a round can end above these 524288 bytes, by
// less than one piece.
constexpr std::size_t BytesPerRound = 512 << 10;  // of one transfer between two frames: 30 MB a second

// One request on its way: its handle, and what the answer has brought so far.
class Transfer {
 public:
  Transfer(const HttpRequest& request, double nowMs)
      : _url(request.url), _followsRedirects(request.followsRedirects), _patienceSinceMs(nowMs) {
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // a transfer that is given up doesn't wait for a silent name server
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_BUFFERSIZE, ReceiveStepBytes);
    set(CURLOPT_WRITEFUNCTION, &Transfer::receive);
    set(CURLOPT_WRITEDATA, this);
    // Has to run before the address is set below: for a GET it appends the upload to `_url`.
    setBody(request);
    set(CURLOPT_MAXFILESIZE_LARGE, static_cast<curl_off_t>(HttpClient::MaxBodyBytes));
    set(CURLOPT_NOPROXY, "localhost,127.0.0.1");  // test servers
    set(CURLOPT_URL, _url.c_str());
  }
  // The handle must have left the multi handle by now; `cancel` and the client's destructor see to
  // that.
  ~Transfer() {
    // The handle goes before the header list, because the library keeps a pointer to the list and
    // doesn't copy it.
    curl_easy_cleanup(_handle);
    curl_slist_free_all(_headers);
  }
  // The handle holds `this` for its callbacks, so a transfer can't change its place in memory.
  // That is why the client keeps them behind pointers.
  Transfer(const Transfer&) = delete;
  Transfer& operator=(const Transfer&) = delete;

  CURL* handle() const { return _handle; }
  const std::string& url() const { return _url; }
  Bytes& body() { return _body; }
  bool followsRedirects() const { return _followsRedirects; }
  bool tooLong() const { return _tooLong; }
  std::size_t bytesThisRound() const { return _bytesThisRound; }

  // Time passes by rounds: what has come since the last one is counted first.
  bool hasFallenSilent(double nowMs) {
    // Judged once per window of 30000 ms, not in every round.
    if (nowMs - _patienceSinceMs < HttpClient::PatienceMs) return false;
    const std::size_t bytes = _receivedBytes + _sentBytes;
    // Both must hold: nothing came in this round, and less than 3000 bytes went either way in the
    // window. With 10000 bytes before, a total of 12999 is silent and 13000 is not.
    const bool isSilent = _bytesThisRound == 0 && bytes < _bytesBefore + HttpClient::LeastBytes;
    _patienceSinceMs = nowMs;
    _bytesBefore = bytes;
    return isSilent;
  }

  void beginRound() {
    // Reset before the pause is lifted: the library may call `receive` from within
    // `curl_easy_pause`, and an old count would hold the piece back again.
    _bytesThisRound = 0;
    // The flag is cleared before the call for the same reason, as `receive` may set it anew.
    if (std::exchange(_isHeldBack, false)) curl_easy_pause(_handle, CURLPAUSE_CONT);
  }

  // Stays 0 as long as no HTTP answer has come.
  long status() const {
    long status = 0;
    curl_easy_getinfo(_handle, CURLINFO_RESPONSE_CODE, &status);
    return status;
  }

  // Where the answer sends us; empty when it does not.
  std::string redirect() const {
    const char* url = nullptr;
    // As the library doesn't follow by itself, it reports here where it would have gone. The text
    // belongs to the handle and is copied.
    curl_easy_getinfo(_handle, CURLINFO_REDIRECT_URL, &url);
    return url ? url : "";
  }

  // Prepares the same request for its next station; false after too many.
  bool follow(std::string url) {
    constexpr long KeepsMethod = 307, KeepsMethodForever = 308;
    // Any status but 307 and 308 turns the next request into a GET, so a 302 after a POST drops
    // the upload.
    if (status() != KeepsMethod && status() != KeepsMethodForever) set(CURLOPT_HTTPGET, 1L);
    _url = std::move(url);
    _body.clear();
    // A repeated POST gives its upload from the start again. `_bytesBefore` has to go back too:
    // measured against an old 10000, the new station would look silent until it had passed 13000.
    _sentBytes = _receivedBytes = _bytesBefore = 0;
    set(CURLOPT_URL, _url.c_str());
    return ++_redirects <= MaxRedirects;
  }

 private:
  template <class Value>
  void set(CURLoption option, Value value) {
    curl_easy_setopt(_handle, option, value);
  }

  void setBody(const HttpRequest& request) {
    std::string type = request.contentType;
    if (const auto* bytes = std::get_if<Bytes>(&request.body)) _upload = toText(*bytes);
    if (const auto* text = std::get_if<std::string>(&request.body)) _upload = *text;
    if (const auto* fields = std::get_if<HttpRequest::Fields>(&request.body)) {
      _upload = formEncode(*fields);
      if (type.empty()) type = "application/x-www-form-urlencoded";
    }
    // A GET carries its upload in the address: "x=1" makes "/a" into "/a?x=1" and "/a?b=2" into
    // "/a?b=2&x=1". The content type is not sent.
    if (request.method == HttpRequest::Method::Get) {
      if (!_upload.empty()) _url += (_url.find('?') == _url.npos ? '?' : '&') + _upload;
      return;
    }
    set(CURLOPT_POST, 1L);
    set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(_upload.size()));
    set(CURLOPT_READFUNCTION, &Transfer::giveBody);
    set(CURLOPT_READDATA, this);
    set(CURLOPT_SEEKFUNCTION, &Transfer::refuseToRepeat);
    // A header without a value keeps the library from sending one of its own.
    _headers = curl_slist_append(_headers, ("Content-Type:" + (type.empty() ? "" : " " + type)).c_str());
    // Otherwise the library may announce a longer upload and wait for the server's consent before
    // sending it.
    _headers = curl_slist_append(_headers, "Expect:");
    set(CURLOPT_HTTPHEADER, _headers);
  }

  // At the end of the upload `copy` yields 0, which tells the library that the body is complete.
  static std::size_t giveBody(char* room, std::size_t, std::size_t size, Transfer* self) {
    const std::size_t count = self->_upload.copy(room, size, self->_sentBytes);
    self->_sentBytes += count;
    return count;
  }

  // A server may have handled a request and closed the kept connection without an answer. The library would
  // then send the request again, unasked, on a new one. It can't when the body doesn't go back.
  static int refuseToRepeat(void*, curl_off_t, int) { return CURL_SEEKFUNC_FAIL; }

  static std::size_t receive(const char* data, std::size_t, std::size_t count, Transfer* self) {
    // Exactly 67108864 bytes still pass. Once set, the mark stays, so later pieces are refused as
    // well.
    self->_tooLong |= self->_body.size() + count > HttpClient::MaxBodyBytes;
    // Any count other than the one offered makes the library give up the transfer.
    if (self->_tooLong) return 0;
    self->_isHeldBack = self->_bytesThisRound >= BytesPerRound;
    // The library keeps a piece that is answered with a pause and offers it again later, so it
    // must not enter `_body` here.
    if (self->_isHeldBack) return CURL_WRITEFUNC_PAUSE;
    // By the first piece the headers have been read, so the announced length is known.
    if (self->_body.empty()) self->makeRoom();
    self->_body.insert(self->_body.end(), data, data + count);
    self->_bytesThisRound += count;
    self->_receivedBytes += count;
    return count;
  }

  // A long body that has to move as it grows would hold up a frame.
  void makeRoom() {
    curl_off_t announced = 0;
    curl_easy_getinfo(_handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &announced);
    // An unknown length is reported as -1 and reserves nothing. The upper bound keeps a server's
    // mere claim from taking more memory than an answer may fill.
    _body.reserve(static_cast<std::size_t>(std::clamp<curl_off_t>(announced, 0, HttpClient::MaxBodyBytes)));
  }

  CURL* _handle = curl_easy_init();
  curl_slist* _headers = nullptr;
  std::string _url;
  bool _followsRedirects;
  std::string _upload;
  std::size_t _sentBytes = 0;  // of the upload
  Bytes _body;
  std::size_t _bytesThisRound = 0, _receivedBytes = 0;
  double _patienceSinceMs;
  std::size_t _bytesBefore = 0;  // that moment
  bool _isHeldBack = false;
  bool _tooLong = false;
  int _redirects = 0;
};

// An id stays in `_transfers` as long as its handle is in `_multi`; whoever changes one has to
// change the other.
class CurlHttpClient : public HttpTransfers {
 public:
  CurlHttpClient(std::shared_ptr<Files> files, std::shared_ptr<BackgroundWork> work,
                 std::shared_ptr<Clock> clock, std::vector<std::string> plainHttpHosts)
      : HttpTransfers(std::move(files), std::move(work), std::move(plainHttpHosts)),
        _clock(std::move(clock)) {}
  // Handles leave the multi handle first, then they are freed, and the multi handle goes last.
  ~CurlHttpClient() override {
    for (const auto& [id, transfer] : _transfers) curl_multi_remove_handle(_multi, transfer->handle());
    _transfers.clear();
    curl_multi_cleanup(_multi);
  }

 protected:
  // Only registers the request; the next `receive` sets it in motion.
  void send(TransferId id, const HttpRequest& request) override {
    auto transfer = std::make_unique<Transfer>(request, nowMs());
    curl_multi_add_handle(_multi, transfer->handle());
    _transfers[id] = std::move(transfer);
  }

  // An unknown id is normal: the base class also cancels file loads and transfers that are already
  // settled here.
  void cancel(TransferId id) override {
    const auto transfer = _transfers.find(id);
    if (transfer == _transfers.end()) return;
    curl_multi_remove_handle(_multi, transfer->second->handle());
    _transfers.erase(transfer);
  }

  void receive() override {
    if (_transfers.empty()) return;
    for (const auto& [id, transfer] : _transfers) transfer->beginRound();
    // The library takes one portion a call. All that is there counts: after a standstill of the program the
    // next thing to come may be a time-out.
    std::size_t before = 0;
    // `BytesPerRound` bounds this loop: a transfer that has reached it is paused and adds nothing
    // more.
    do {
      before = bytesThisRound();
      int running = 0;
      curl_multi_perform(_multi, &running);
    } while (bytesThisRound() != before);
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(_multi, &left)) {
      // `ended` gets copies of both values, since the message doesn't outlast the removal of its
      // handle.
      if (message->msg == CURLMSG_DONE) ended(message->easy_handle, message->data.result);
    }
    // Comes last, so that a transfer that has just ended can't be reported a second time as
    // silent.
    endSilentOnes();
  }

 private:
  double nowMs() const { return static_cast<double>(_clock->runTimeMs()); }

  void endSilentOnes() {
    // Gathered first, because `cancel` erases from the map that is being walked.
    std::vector<TransferId> silent;
    for (const auto& [id, transfer] : _transfers) {
      if (transfer->hasFallenSilent(nowMs())) silent.push_back(id);
    }
    for (const TransferId id : silent) {
      finish(id, {Outcome::Kind::IoError, {}, "the line has fallen silent"});
      cancel(id);
    }
  }

  std::size_t bytesThisRound() const {
    std::size_t bytes = 0;
    for (const auto& [id, transfer] : _transfers) bytes += transfer->bytesThisRound();
    return bytes;
  }

  void ended(CURL* handle, CURLcode result) {
    const auto isIts = [&](const auto& entry) { return entry.second->handle() == handle; };
    const auto found = std::find_if(_transfers.begin(), _transfers.end(), isIts);
    const TransferId id = found->first;
    Transfer& transfer = *found->second;
    // The library forgets that a piece was refused if that piece had been held back before.
    if (transfer.tooLong()) result = CURLE_WRITE_ERROR;
    // Only a transfer that went through can redirect; after an error the error counts.
    const std::string next = result == CURLE_OK ? transfer.redirect() : "";
    if (next.empty()) {
      // The outcome takes the body out of the transfer, so it has to be made before `cancel`
      // destroys it.
      finish(id, outcomeOf(transfer, result));
      return cancel(id);
    }

    // Asked before `followsRedirects`, so a caller that wants to follow by itself isn't handed a
    // refused address either.
    if (!mayFollow(transfer.url(), next)) {
      finish(id, {Outcome::Kind::SecurityError, {}, "redirected to a refused address"});
      return cancel(id);
    }
    if (!transfer.followsRedirects()) {
      finish(id, {Outcome::Kind::Complete, {}, {}, next});
      return cancel(id);
    }
    if (!transfer.follow(next)) {
      finish(id, {Outcome::Kind::IoError, {}, "too many redirects"});
      return cancel(id);
    }
    // A finished handle stays idle in the multi handle; taking it out and adding it again starts
    // it with the new address.
    curl_multi_remove_handle(_multi, handle);
    curl_multi_add_handle(_multi, handle);
  }

  static Outcome outcomeOf(Transfer& transfer, CURLcode result) {
    const long status = transfer.status();
    const bool isGood = result == CURLE_OK && status >= 200 && status <= 299;
    if (isGood) return {Outcome::Kind::Complete, std::move(transfer.body()), {}};
    // Later lines replace this text with a more telling one. A 404 ends as "status 404" with
    // `hasAnswered` true, although the library itself saw no error.
    Outcome outcome{Outcome::Kind::IoError, {}, curl_easy_strerror(result)};
    if (result == CURLE_OK) outcome.problem = "status " + std::to_string(status);
    if (transfer.tooLong()) outcome.problem = "the answer is too long";
    // A reply that isn't HTTP leaves the status at 0. These two codes tell it from a line on which
    // nobody answered.
    const bool isNoHttp = result == CURLE_UNSUPPORTED_PROTOCOL || result == CURLE_WEIRD_SERVER_REPLY;
    outcome.hasAnswered = status != 0 || isNoHttp;
    outcome.status = static_cast<int>(status);
    return outcome;
  }

  const std::shared_ptr<Clock> _clock;
  CURLM* _multi = curl_multi_init();
  std::map<TransferId, std::unique_ptr<Transfer>> _transfers;
};

}  // namespace

std::shared_ptr<HttpClient> makeHttpClient(std::shared_ptr<Files> files, std::shared_ptr<BackgroundWork> work,
                                           std::shared_ptr<Clock> clock,
                                           std::vector<std::string> plainHttpHosts) {
  // A static local runs the library's global start once, before the first client creates its multi
  // handle.
  static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
  static_cast<void>(started);
  return std::make_shared<CurlHttpClient>(std::move(files), std::move(work), std::move(clock),
                                          std::move(plainHttpHosts));
}
