/*
 * Takes requests from loaders and hands each result back during a later `run`. `begin` gives a
 * request its id and its way: a background read for file addresses, `send` of the derived class
 * for reachable ones, an immediate refusal for the rest. Outcomes gather in `_finished`; `run`
 * empties that queue and delivers them, with pictures taking a detour through a decoding job.
 * `_running` ties it together: a result whose id is no longer there is dropped.
 */
#include "platform/data/HttpTransfers.h"

#include <algorithm>

#include "platform/core/BackgroundWork.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/LowerCase.h"
#include "platform/data/ByteArray.h"

namespace {

bool isEncrypted(const std::string& url) {
  return lowerCase(url.substr(0, 8)) == "https://";
}

}  // namespace

class HttpTransfers::Loader : public HttpLoader {
 public:
  explicit Loader(std::weak_ptr<HttpTransfers> client) : _client(std::move(client)) {}

  void load(const HttpRequest& request) override {
    close();
    if (const auto client = _client.lock()) _id = client->begin(self(this), request);
  }

  void close() override {
    if (const auto client = _client.lock()) client->end(_id);
  }

  void complete(Bytes body, std::shared_ptr<Bitmap> decoded) {
    switch (form) {
      case Form::Bytes:
        bytes = std::move(body);
        break;
      case Form::Text:
        text = toText(body);
        break;
      case Form::Fields:
        fields = formDecode(toText(body));
        break;
      case Form::Picture:
        picture = std::move(decoded);
        break;
    }
    dispatch("complete");
  }

  void fail(std::string type, std::string problem) {
    TextEvent event(std::move(type), std::move(problem));
    dispatchEvent(event);
  }

 private:
  // Weak, because `_running` holds the loader: two strong pointers could keep each other alive.
  std::weak_ptr<HttpTransfers> _client;
  TransferId _id = 0;
};

std::shared_ptr<HttpLoader> HttpTransfers::createLoader() {
  return make<Loader>(weak_from_this());
}

HttpTransfers::TransferId HttpTransfers::begin(std::shared_ptr<Loader> loader, const HttpRequest& request) {
  const TransferId id = ++_lastId;
  _running[id] = std::move(loader);
  if (const auto address = parseFileUrl(request.url)) {
    // Shared by the job and its answer. It stays a failure unless the job has read the file.
    const auto outcome = std::make_shared<Outcome>(Outcome{Outcome::Kind::IoError, {}, "file not found"});
    const auto job = [outcome, files = _files, address = *address] {
      if (auto content = files->read(address.first, address.second)) *outcome = {{}, std::move(*content), {}};
    };
    _work->post(job, [self = weak_from_this(), id, outcome] {
      if (const auto client = self.lock()) client->finish(id, std::move(*outcome));
    });
  } else if (mayReach(request.url)) {
    send(id, request);
  } else {
    // Queued like any other outcome, so no event comes before `load` has returned.
    finish(id, {Outcome::Kind::SecurityError, {}, "refused address"});
  }
  return id;
}

void HttpTransfers::end(TransferId id) {
  // An outcome of this id may already be queued or a job under way; with the entry gone, both come
  // to nothing.
  if (_running.erase(id) > 0) cancel(id);
}

void HttpTransfers::finish(TransferId id, Outcome outcome) {
  _finished.emplace_back(id, std::move(outcome));
}

void HttpTransfers::run() {
  receive();
  // The queue is emptied before the walk. An event handler may start a load that is refused at
  // once, and its outcome then waits for the next `run`.
  for (auto& [id, outcome] : std::exchange(_finished, {})) {
    const auto running = _running.find(id);
    if (running == _running.end()) continue;
    // The form is read only now, so a loader may still set it after `load`.
    const bool picture = running->second->form == HttpLoader::Form::Picture;
    if (picture && outcome.kind == Outcome::Kind::Complete) {
      decodePictureOf(id, std::move(outcome.body));
    } else {
      deliver(id, std::move(outcome));
    }
  }
}

void HttpTransfers::decodePictureOf(TransferId id, Bytes body) {
  const auto picture = std::make_shared<std::shared_ptr<Bitmap>>();
  auto job = [picture, body = std::move(body)] { *picture = decodePicture(body); };
  // The loader stays in `_running` while the picture is decoded, so `close` still works in the
  // meantime.
  _work->post(std::move(job), [self = weak_from_this(), id, picture] {
    const auto client = self.lock();
    if (!client) return;
    const Outcome broken{Outcome::Kind::IoError, {}, "no whole PNG or JPEG picture, or too large a one"};
    client->deliver(id, *picture ? Outcome() : broken, *picture);
  });
}

void HttpTransfers::deliver(TransferId id, Outcome outcome, std::shared_ptr<Bitmap> picture) {
  const auto running = _running.find(id);
  if (running == _running.end()) return;
  const auto loader = std::move(running->second);
  // Taken out before the event, as its handler may call `load` or `close` and change the map. The
  // local pointer keeps the loader alive until the handler is done.
  _running.erase(running);
  switch (outcome.kind) {
    case Outcome::Kind::Complete:
      loader->redirect = outcome.redirect;
      return loader->complete(std::move(outcome.body), std::move(picture));
    case Outcome::Kind::IoError:
      loader->hasAnswered = outcome.hasAnswered;
      loader->status = outcome.status;
      return loader->fail("ioError", outcome.problem);
    case Outcome::Kind::SecurityError:
      return loader->fail("securityError", outcome.problem);
  }
}

bool HttpTransfers::mayFollow(const std::string& from, const std::string& to) const {
  // Encryption is not given up on the way: from https even a configured plain host is refused,
  // while http may lead to https.
  return mayReach(to) && (isEncrypted(to) || !isEncrypted(from));
}

bool HttpTransfers::mayReach(const std::string& url) const {
  if (isEncrypted(url)) return true;
  const std::string lower = lowerCase(url);
  constexpr std::string_view PlainScheme = "http://";
  if (!lower.starts_with(PlainScheme)) return false;
  const std::string rest = lower.substr(PlainScheme.size());
  const std::string host = rest.substr(0, rest.find_first_of("/?#"));
  return std::find(_plainHttpHosts.begin(), _plainHttpHosts.end(), host) != _plainHttpHosts.end();
}

std::string withoutQuery(std::string_view url) {
  return std::string(url.substr(0, url.find_first_of("?#")));
}
