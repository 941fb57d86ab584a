/*
 * Puts the server behind a scripted HTTP client in the same process and spoils chosen answers on
 * purpose. A request passes through answerTimed to answer, which turns it into the server's
 * Request, names and counts it, takes at most one waiting fault, and then either answers by itself
 * or lets the server work. Faults and counts lie in tables of the server's own database, written
 * outside the transaction that Server::handle opens. The object has to be owned by a shared_ptr
 * before connect is called, and the bound callback then shares that ownership.
 */
#include "standin/ScriptedFront.h"

#include <ctime>

#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/data/ByteArray.h"

namespace standin {
namespace {

using Answer = ScriptedHttpClient::Answer;

constexpr double LateMs = 12000;

double deviceClockMs() {
  const auto& clock = Platform::the().clock;
  return clock ? clock->wallClockMs() : SteppedClock().wallClockMs();
}

// Only the difference of two readings taken on the same thread means anything.
double threadMs() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

// The URL must begin with Origin, whose length is simply cut off. Without a '?' the mark is the
// target's length, so the query stays empty. The path is decoded after the cut, so an encoded '?'
// remains part of it.
Request requestOf(const HttpRequest& http) {
  const std::string target = http.url.substr(std::string_view(ScriptedFront::Origin).size());
  const std::size_t mark = std::min(target.find('?'), target.size());
  Request request{http.method == HttpRequest::Method::Post, percentDecode(target.substr(0, mark))};
  if (mark < target.size()) request.query = formDecode(target.substr(mark + 1));
  if (const auto* bytes = std::get_if<Bytes>(&http.body)) request.body = toText(*bytes);
  if (const auto* text = std::get_if<std::string>(&http.body)) request.body = *text;
  if (const auto* fields = std::get_if<FormFields>(&http.body)) {
    request.query.insert(request.query.end(), fields->begin(), fields->end());
    if (request.isPost) request.body = formEncode(*fields);
  }
  return request;
}

std::string nameOf(const Request& request) {
  const auto game =
      request.path == Server::GamePath ? wire::decodeRequest(toBytes(request.body)) : std::nullopt;
  return game ? game->message->GetDescriptor()->name() : request.path.substr(request.path.rfind('/') + 1);
}

Answer refusal(int code, double delayMs) {
  const auto error = std::make_shared<messages::ErrorReply>();
  if (messages::ErrorReply::ErrorCode_IsValid(code)) {
    error->set_error_code(static_cast<messages::ErrorReply::ErrorCode>(code));
  }
  error->set_message("The stand-in was told to refuse this.");
  return {.body = toText(*wire::encode(wire::Reply{.message = error})), .delayMs = delayMs};
}

}  // namespace

ScriptedFront::ScriptedFront(const std::string& stateFile) : server({Origin, stateFile, &deviceClockMs}) {
  server.db.run("CREATE TABLE IF NOT EXISTS script_faults (name TEXT, kind INTEGER, code INTEGER)");
  server.db.run("CREATE TABLE IF NOT EXISTS script_received (name TEXT PRIMARY KEY, count INTEGER)");
}

void ScriptedFront::failNext(const std::string& name, Fault fault) {
  server.db.run("INSERT INTO script_faults VALUES (?, ?, ?)", {name, fault.kind, fault.code});
}

void ScriptedFront::forgetFaults() {
  server.db.run("DELETE FROM script_faults");
}

// The oldest fault that fits goes first, whether stored by name or as 'any', and its row is
// deleted, so it spoils one request. After "any" with Stall and then "GameEnd" with Drop, the
// first GameEnd stalls and the second is dropped.
std::optional<ScriptedFront::Fault> ScriptedFront::takeFault(const std::string& name) {
  const auto row = server.db.first(
      "SELECT rowid, kind, code FROM script_faults WHERE name IN (?, 'any') ORDER BY rowid", {name});
  if (!row) return std::nullopt;
  server.db.run("DELETE FROM script_faults WHERE rowid = ?", {row->front()});
  return Fault{static_cast<Fault::Kind>((*row)[1].integer()), (*row)[2].integer()};
}

std::map<std::string, int> ScriptedFront::received() {
  std::map<std::string, int> counts;
  for (const Row& row : server.db.run("SELECT * FROM script_received"))
    counts[row[0].text()] = row[1].integer();
  return counts;
}

void ScriptedFront::connect(ScriptedHttpClient& http) {
  http.serve(std::string(Origin) + "/", std::bind_front(&ScriptedFront::answerTimed, shared_from_this()));
}

Answer ScriptedFront::answerTimed(const HttpRequest& http) {
  const double begin = threadMs();
  Answer answered = answer(http);
  workMs += threadMs() - begin;
  return answered;
}

Answer ScriptedFront::answer(const HttpRequest& http) {
  // Without a network nothing is counted and no fault is used up.
  if (!isOn) return {.kind = Answer::Kind::IoError};
  const Request request = requestOf(http);
  const std::string name = nameOf(request);
  server.db.run("INSERT INTO script_received VALUES (?, 1) ON CONFLICT DO UPDATE SET count = count + 1",
                {name});

  const std::optional<Fault> fault = takeFault(name);
  if (fault && fault->kind == Fault::Stall) return {.kind = Answer::Kind::Silence};
  if (fault && fault->kind == Fault::Garbage)
    return {.body = "<html><body>Welcome to the clubhouse!</body></html>"};
  if (fault && fault->kind == Fault::Refuse) return refusal(fault->code, delayMs);
  // From here the server has done its work, so Drop loses only the answer. A fault that gets past
  // the next line can only be Late.
  const Response response = server.handle(request);
  if (fault && fault->kind == Fault::Drop) return {.delayMs = delayMs, .kind = Answer::Kind::IoError};
  return {.body = response.body,
          .status = response.status,
          .delayMs = fault ? LateMs : delayMs,
          .redirect = response.location};
}

}  // namespace standin
