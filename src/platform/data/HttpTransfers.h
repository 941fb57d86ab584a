#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/data/Http.h"

// What every HTTP client does alike: the rules for addresses, files, the wanted form of an answer, and
// exactly one outcome for each transfer, told between frames. How a request reaches a server is the derived
// class's.
class HttpTransfers : public HttpClient, public std::enable_shared_from_this<HttpTransfers> {
 public:
  HttpTransfers(std::shared_ptr<Files> files, std::shared_ptr<BackgroundWork> work,
                std::vector<std::string> plainHttpHosts)
      : _files(std::move(files)), _work(std::move(work)), _plainHttpHosts(std::move(plainHttpHosts)) {}

  std::shared_ptr<HttpLoader> createLoader() override;
  void run() override;

 protected:
  using TransferId = std::uint64_t;
  struct Outcome {
    enum class Kind { Complete, IoError, SecurityError };
    Kind kind = Kind::Complete;
    Bytes body;
    std::string problem;
    std::string redirect = {};
    bool hasAnswered = false;  // these two: see HttpLoader
    int status = 0;
  };

  virtual void send(TransferId id, const HttpRequest& request) = 0;
  virtual void cancel(TransferId id) = 0;  // also of transfers that it does not know (any more)
  virtual void receive() = 0;              // calls `finish` for what has ended

  void finish(TransferId id, Outcome outcome);
  bool mayReach(const std::string& url) const;  // https, or http to a configured test server
  bool mayFollow(const std::string& from, const std::string& to) const;  // a redirect; never out of https

 private:
  class Loader;

  TransferId begin(std::shared_ptr<Loader> loader, const HttpRequest& request);
  void end(TransferId id);
  void decodePictureOf(TransferId id, Bytes body);
  void deliver(TransferId id, Outcome outcome, std::shared_ptr<Bitmap> picture = nullptr);

  std::shared_ptr<Files> _files;
  std::shared_ptr<BackgroundWork> _work;
  std::vector<std::string> _plainHttpHosts;
  std::map<TransferId, std::shared_ptr<Loader>> _running;
  std::vector<std::pair<TransferId, Outcome>> _finished;
  TransferId _lastId = 0;
};
