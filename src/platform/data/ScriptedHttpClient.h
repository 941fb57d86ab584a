#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/data/HttpTransfers.h"

class Clock;

// Servers by script, for tests. Requests that nothing answers fail as without a network.
//
//   http->answer("https://assets.test/netcheck", {.body = "ok"});
//   http->answer("https://game.test/", {.body = reply, .delayMs = 6000}, 1);   // the first one only
class ScriptedHttpClient : public HttpTransfers {
 public:
  ScriptedHttpClient(std::shared_ptr<Files> files, std::shared_ptr<BackgroundWork> work,
                     std::shared_ptr<Clock> clock, std::vector<std::string> plainHttpHosts = {})
      : HttpTransfers(std::move(files), std::move(work), std::move(plainHttpHosts)),
        _clock(std::move(clock)) {}

  struct Answer {
    enum class Kind { Body, IoError, SecurityError, Silence };
    std::string body = {};
    int status = 200;
    double delayMs = 0;
    Kind kind = Kind::Body;
    std::string redirect = {};  // reported to the loader, never followed
  };
  using Server = std::function<Answer(const HttpRequest&)>;
  static constexpr int Always = -1;

  // For addresses that begin so, `times` requests. The first rule that fits and is not used up answers.
  void answer(std::string address, Answer answer, int times = Always);
  void serve(std::string address, Server server, int times = Always);

  std::vector<HttpRequest> requests;  // everything sent, files aside
  int transfersInProgress() const { return static_cast<int>(_sent.size()); }

 protected:
  void send(TransferId id, const HttpRequest& request) override;
  void cancel(TransferId id) override;
  void receive() override;

 private:
  struct Rule {
    std::string address;
    Server server;
    int timesLeft;
  };
  struct Sent {
    TransferId id;
    Answer answer;
    double dueAtMs;
  };
  Answer answerTo(const HttpRequest& request);

  std::shared_ptr<Clock> _clock;
  std::vector<Rule> _rules;
  std::vector<Sent> _sent;
};
