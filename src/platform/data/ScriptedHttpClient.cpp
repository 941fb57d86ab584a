/*
 * Plays servers from a list of rules and a clock. `send` records the request, chooses its answer
 * at once and notes when it is due; `receive` passes on what is due by then as outcomes through
 * `finish`. Time counts only as the clock tells it, so an answer waits until `receive` is called
 * at or after its due time.
 */
#include "platform/data/ScriptedHttpClient.h"

#include <algorithm>

#include "platform/core/Clock.h"
#include "platform/data/ByteArray.h"

void ScriptedHttpClient::answer(std::string address, Answer answer, int times) {
  // A fixed answer is a server that ignores the request, so there is one kind of rule to search.
  serve(
      std::move(address), [answer = std::move(answer)](const HttpRequest&) { return answer; }, times);
}

void ScriptedHttpClient::serve(std::string address, Server server, int times) {
  _rules.push_back({std::move(address), std::move(server), times});
}

ScriptedHttpClient::Answer ScriptedHttpClient::answerTo(const HttpRequest& request) {
  // Rules are tried in the order they were added. A count of 0 is used up, and a negative one
  // never runs down: after a rule for 1 time, the second request falls through to the next rule
  // that fits.
  for (Rule& rule : _rules) {
    if (rule.timesLeft == 0 || !request.url.starts_with(rule.address)) continue;
    if (rule.timesLeft > 0) --rule.timesLeft;
    return rule.server(request);
  }
  return {.kind = Answer::Kind::IoError};
}

void ScriptedHttpClient::send(TransferId id, const HttpRequest& request) {
  requests.push_back(request);
  Answer answer = answerTo(request);
  // Silence ends as a failure too, once `PatienceMs` has passed.
  if (answer.kind == Answer::Kind::Silence) answer = {.delayMs = PatienceMs, .kind = Answer::Kind::IoError};
  _sent.push_back({id, answer, _clock->runTimeMs() + answer.delayMs});
}

void ScriptedHttpClient::cancel(TransferId id) {
  std::erase_if(_sent, [&](const Sent& sent) { return sent.id == id; });
}

void ScriptedHttpClient::receive() {
  const double now = _clock->runTimeMs();
  const auto isDue = [&](const Sent& sent) { return sent.dueAtMs <= now; };
  const auto sooner = [](const Sent& a, const Sent& b) { return a.dueAtMs < b.dueAtMs; };
  // Answers due sooner end first, whatever the order of sending; being stable, the sort keeps that
  // order for equal times.
  std::stable_sort(_sent.begin(), _sent.end(), sooner);
  for (const Sent& sent : _sent) {
    if (!isDue(sent)) continue;
    const int status = sent.answer.status;
    if (sent.answer.kind == Answer::Kind::SecurityError) {
      finish(sent.id, {Outcome::Kind::SecurityError, {}, "refused"});
    } else if (sent.answer.kind == Answer::Kind::IoError) {
      finish(sent.id, {Outcome::Kind::IoError, {}, "no connection"});
    } else if (!sent.answer.redirect.empty()) {
      // Comes before the check of the status, which therefore plays no part in a redirect.
      finish(sent.id, {Outcome::Kind::Complete, {}, {}, sent.answer.redirect});
    } else if (status < 200 || status > 299) {
      // A status such as 404 ends as an error with the problem "status 404", and the scripted body
      // is not passed on.
      finish(sent.id, {.kind = Outcome::Kind::IoError,
                       .problem = "status " + std::to_string(status),
                       .hasAnswered = true,
                       .status = status});
    } else {
      finish(sent.id, {Outcome::Kind::Complete, toBytes(sent.answer.body), {}});
    }
  }
  // `now` was read once, so this removes the same entries that the loop has just reported.
  std::erase_if(_sent, isDue);
}
