/*
 * Runs the HTTP client against servers on this machine, and its rules for redirects and timing
 * once more with scripted answers. A test creates a loader, listens for its ending events, starts
 * it and then turns the client by hand until an event is logged. The fixture shares workers, files
 * in memory and a stepped clock with the client, so a test can reach a timeout without waiting for
 * it. getaddrinfo is replaced for the whole program, so that a name server that doesn't answer can
 * be played.
 */
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>
#include <signal.h>
#include <sys/wait.h>

#include <cstdlib>

#include "LocalServer.h"
#include "TemporaryFolder.h"
#include "platform/core/BackgroundWork.h"
#include "platform/core/Clock.h"
#include "platform/data/ByteArray.h"
#include "platform/data/MemoryFiles.h"
#include "platform/data/ScriptedHttpClient.h"

constexpr std::chrono::seconds NameServerSilence(20);

// The system's, but that nothing answers when it is asked for "silent.test".
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** found) {
  // The dynamic linker finds a definition in the program before the C library's, so lookups made
  // inside shared libraries come here too.
  if (name && std::string_view(name) == "silent.test") {
    std::this_thread::sleep_for(NameServerSilence);
    return EAI_AGAIN;
  }
  // RTLD_NEXT skips this definition and finds the system's behind it; a call by plain name would
  // come back here and never end. As a static it is looked up once, even if several threads
  // resolve names together.
  static const auto system = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  return system(name, service, hints, found);
}

namespace {

std::string reply(const std::string& body, const std::string& head = "HTTP/1.1 200 OK") {
  // The length counts bytes, not letters: "héllo" has 6. With "Connection: close" the next request
  // needs a new connection.
  return head + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\nConnection: close\r\n\r\n" + body;
}
std::string keptReply(const std::string& body) {
  return "HTTP/1.1 200 OK\r\nConnection: keep-alive\r\nContent-Length: " + std::to_string(body.size()) +
         "\r\n\r\n" + body;
}
std::string redirect(const std::string& to) {
  return reply("moved", "HTTP/1.1 302 Found\r\nLocation: " + to);
}

// Everything that one loader tells, as "event:text".
struct Outcomes {
  explicit Outcomes(HttpLoader& loader) {
    for (const char* type : {"complete", "ioError", "securityError"}) {
      // The listener holds the log itself and not this object, so an event that comes after the
      // Outcomes is gone still has a place to go.
      loader.addEventListener(type, [log = log](Event& event) { log->push_back(event.type); });
    }
  }
  std::shared_ptr<std::vector<std::string>> log = std::make_shared<std::vector<std::string>>();
};

struct HttpTest : testing::Test {
  std::shared_ptr<BackgroundWork> work = std::make_shared<BackgroundWork>(2);
  std::shared_ptr<MemoryFiles> files = std::make_shared<MemoryFiles>(work);
  std::shared_ptr<SteppedClock> clock = std::make_shared<SteppedClock>();

  // Turns workers and client in the calling thread until done() holds. It goes by the system's
  // clock, since the stepped one would never reach the limit by itself, and it gives up without
  // reporting a failure, so the caller must check what came of it.
  static void runFor(HttpClient& client, BackgroundWork& work, const std::function<bool()>& done) {
    const SystemClock clock;
    while (!done() && clock.runTimeMs() < 120000) {
      work.run();
      client.run();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }

  // The one event that comes, and the loader with its answer.
  std::pair<std::string, std::shared_ptr<HttpLoader>> load(HttpClient& client, const HttpRequest& request,
                                                           HttpLoader::Form form = HttpLoader::Form::Text) {
    const auto loader = client.createLoader();
    loader->form = form;
    const Outcomes outcomes(*loader);
    loader->load(request);
    // Even a refused address may not report from inside load(); its event has to wait for a later
    // round.
    EXPECT_TRUE(outcomes.log->empty());
    runFor(client, *work, [&] { return !outcomes.log->empty(); });
    // These rounds give a second event the chance to come, so that the count below would show it.
    for (int i = 0; i < 5; ++i) client.run(), work->run();
    EXPECT_EQ(outcomes.log->size(), 1u);
    return {outcomes.log->empty() ? "" : outcomes.log->front(), loader};
  }
};

TEST_F(HttpTest, EveryAddressHasOneOutcome) {
  LocalServer other([](const std::string&) { return reply("other"); });
  std::string self;
  LocalServer server([&](const std::string& path) {
    if (path == "/text") return reply("héllo");
    if (path == "/empty") return reply("");
    if (path == "/missing") return reply("page", "HTTP/1.1 404 Not Found");
    // Promises 100 bytes and sends 9, so the transfer ends early and must not pass as complete.
    if (path == "/cut") return std::string("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nonly this");
    if (path == "/huge") return std::string("HTTP/1.1 200 OK\r\nContent-Length: 70000000\r\n\r\n") + "x";
    // No length is announced here, so the client can notice the excess only by counting what
    // arrives.
    if (path == "/endless") return "HTTP/1.1 200 OK\r\n\r\n" + std::string(HttpClient::MaxBodyBytes + 1, 'x');
    if (path == "/away") return redirect(other.url("/"));
    if (path == "/file") return redirect("file:///etc/passwd");
    if (path.starts_with("/hop")) {  // /hop5 is five redirects from the answer
      // Skips the four letters of "/hop": "/hop2" leads to "/hop1", then to "/hop0", which
      // answers. Five redirects are followed, and the sixth of "/hop6" is one too many.
      const int left = std::stoi(path.substr(4));
      return left == 0 ? reply("arrived") : redirect("/hop" + std::to_string(left - 1));
    }
    return std::string("nonsense");
  });
  // So the endless answer's last byte, which is too much, is held back for the next frame before it is taken.
  server.pauseAt = HttpClient::MaxBodyBytes - (560 << 10);
  files->put(Files::Root::Package, "a b.txt", "packaged");
  const auto client = makeHttpClient(files, work, clock, {server.host});

  const struct {
    std::string url, event, text;
  } cases[] = {
      {server.url("/text"), "complete", "héllo"},
      {server.url("/empty"), "complete", ""},
      {server.url("/missing"), "ioError", ""},
      {server.url("/cut"), "ioError", ""},
      {server.url("/huge"), "ioError", ""},
      {server.url("/endless"), "ioError", ""},
      {server.url("/nonsense"), "ioError", ""},
      {server.url("/hop5"), "complete", "arrived"},
      {server.url("/hop6"), "ioError", ""},
      {server.url("/away"), "securityError", ""},
      {server.url("/file"), "securityError", ""},
      {other.url("/"), "securityError", ""},  // http, and not configured
      {"http://" + server.host + "@" + other.host + "/", "securityError", ""},
      {"ftp://" + server.host + "/text", "securityError", ""},
      {"file:///etc/passwd", "securityError", ""},
      {"http://127.0.0.1:1/", "securityError", ""},
      {"https://127.0.0.1:1/", "ioError", ""},
      {files->url(Files::Root::Package, "a b.txt") + "?version=3", "complete", "packaged"},
      {files->url(Files::Root::Package, "none"), "ioError", ""},
  };
  for (const auto& expected : cases) {
    SCOPED_TRACE(expected.url);
    const auto [event, loader] = load(*client, {.url = expected.url});
    EXPECT_EQ(event, expected.event);
    // The text is empty after each failure, so neither the 404 page nor the half of a cut answer
    // reaches the caller.
    EXPECT_EQ(loader->text, expected.text);
  }
  // The refusal has to come before the request is sent: the second server must not even have been
  // asked.
  EXPECT_TRUE(other.requests().empty());
}

TEST_F(HttpTest, SendsBodiesAsTheyAre) {
  LocalServer server([](const std::string&) { return reply("a=1&b=two+words%21"); });
  const auto client = makeHttpClient(files, work, clock, {server.host});
  const HttpRequest::Fields fields = {{"näme", "a&b"}, {"x", ""}};
  using Method = HttpRequest::Method;
  // Four requests in a fixed order, which the checks below rely on by index: raw bytes with a
  // type, text without one, fields as a POST and fields as a GET.
  load(*client, {server.url("/"), Method::Post, "application/octet-stream", Bytes{0, 1, 255}});
  load(*client, {server.url("/"), Method::Post, "", std::string("{}")});
  load(*client, {server.url("/"), Method::Post, "", fields});
  const auto answered =
      load(*client, {server.url("/?v=1"), Method::Get, "", fields}, HttpLoader::Form::Fields).second;
  EXPECT_EQ(answered->fields, (HttpRequest::Fields{{"a", "1"}, {"b", "two words!"}}));

  const auto requests = server.requests();
  ASSERT_EQ(requests.size(), 4u);
  EXPECT_NE(requests[0].find("Content-Type: application/octet-stream\r\n"), std::string::npos);
  // The explicit length keeps the zero byte in the string: four bytes that end the head and the
  // three of the body.
  EXPECT_TRUE(requests[0].ends_with(std::string("\r\n\r\n\0\1\xFF", 7)));
  // Where the request names no type, none may be made up for text. Only fields bring their own, as
  // the next request shows.
  EXPECT_EQ(requests[1].find("Content-Type"), std::string::npos);
  EXPECT_TRUE(requests[1].ends_with("\r\n\r\n{}"));
  EXPECT_NE(requests[2].find("application/x-www-form-urlencoded"), std::string::npos);
  EXPECT_TRUE(requests[2].ends_with("n%C3%A4me=a%26b&x="));
  // A GET has no body, so its fields go into the address. There is a query already, so they are
  // joined with & and not with a second question mark.
  EXPECT_TRUE(requests[3].starts_with("GET /?v=1&n%C3%A4me=a%26b&x= "));
}

TEST_F(HttpTest, WhatAServerHasHandledIsNotSentAgain) {
  LocalServer server([](const std::string& path) -> LocalServer::Answer {
    if (path == "/handled") return "";  // and the connection closes
    if (path == "/moved") {
      // A 307 keeps method and body, so the post must be sent once more, to "/". The connection
      // stays open for it.
      return "HTTP/1.1 307 Moved\r\nConnection: keep-alive\r\nContent-Length: 0\r\nLocation: /\r\n\r\n";
    }
    return keptReply("ok");
  });
  const auto client = makeHttpClient(files, work, clock, {server.host});
  const auto post = [&](const std::string& path) {
    return load(*client, {server.url(path), HttpRequest::Method::Post, "", "score of " + path}).first;
  };
  EXPECT_EQ(post("/"), "complete");
  EXPECT_EQ(post("/moved"), "complete");
  // The three requests so far shared one connection, and the next one finds it open as well. This
  // matters because HTTP libraries commonly repeat a request by themselves when a reused
  // connection closes without an answer, and a score would then count twice.
  EXPECT_EQ(server.connections(), 1u);
  EXPECT_EQ(post("/handled"), "ioError");
  const auto requests = server.requests();
  // These are "/", "/moved", the "/" it leads to, and "/handled" once. A fifth would be the
  // repeated post.
  ASSERT_EQ(requests.size(), 4u);
  EXPECT_TRUE(requests[2].ends_with("score of /moved"));
  EXPECT_TRUE(requests[3].ends_with("score of /handled"));
  // The broken connection spoils nothing for later: the same client opens another one and goes on.
  EXPECT_EQ(post("/"), "complete");
}

TEST_F(HttpTest, AnAnswerThatLiesThereIsReadInOneRound) {
  const std::string long_ = std::string(400000, 'x');
  LocalServer server([&](const std::string&) { return "HTTP/1.1 200 OK\r\n\r\n" + long_; });
  const auto client = makeHttpClient(files, work, clock, {server.host});
  const auto loader = client->createLoader();
  const Outcomes outcomes(*loader);
  loader->load({.url = server.url("/")});
  while (server.requests().empty()) client->run();
  std::this_thread::sleep_for(std::chrono::milliseconds(300));  // the program stands still
  // By now all 400000 bytes lie ready, and so does the closing of the connection, which alone
  // marks the end where no length is given. This one call must take everything and report it.
  client->run();
  EXPECT_EQ(*outcomes.log, std::vector<std::string>{"complete"});
}

TEST_F(HttpTest, ASilentLineEndsATransfer) {
  // Far more is promised than the LeastBytes that are sent, and the connection stays open, so
  // after them the line is silent without being closed.
  const std::string begun = "HTTP/1.1 200 OK\r\nConnection: keep-alive\r\nContent-Length: 100000\r\n\r\n";
  LocalServer server([&](const std::string&) { return begun + std::string(HttpClient::LeastBytes, 'x'); });
  const auto client = makeHttpClient(files, work, clock, {server.host});
  const auto loader = client->createLoader();
  const Outcomes outcomes(*loader);
  loader->load({.url = server.url("/")});
  while (server.requests().empty()) client->run();
  // The bytes need real time to cross the socket; stepping the clock doesn't bring them.
  std::this_thread::sleep_for(std::chrono::milliseconds(100));
  clock->advance(HttpClient::PatienceMs);
  client->run();
  EXPECT_TRUE(outcomes.log->empty());  // what has arrived meanwhile counts
  // The patience counts afresh from the run above, which saw the bytes. So the transfer lives on
  // after PatienceMs - 1 and ends with the one millisecond that completes it.
  clock->advance(HttpClient::PatienceMs - 1);
  client->run();
  EXPECT_TRUE(outcomes.log->empty());
  clock->advance(1);
  client->run();
  EXPECT_EQ(*outcomes.log, std::vector<std::string>{"ioError"});
}

TEST_F(HttpTest, ASilentNameServerHoldsUpNothing) {
  const auto start = std::chrono::steady_clock::now();
  {
    const auto client = makeHttpClient(files, work, clock, {});
    // Two ways to leave a transfer whose name lookup hangs: one loader is closed, the other is
    // still loading when the block ends and the client goes with it.
    const auto givenUp = client->createLoader(), open = client->createLoader();
    for (const auto& loader : {givenUp, open}) loader->load({.url = "https://silent.test/"});
    // Gives the lookups time to begin; otherwise there would be nothing yet that could hold up the
    // end.
    for (int round = 0; round < 20; ++round) {
      client->run();
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    givenUp->close();
  }
  // Taken after the block, so the destructors count too. Waiting for a lookup would take 20
  // seconds, and 10 is the limit.
  EXPECT_LT(std::chrono::steady_clock::now() - start, NameServerSilence / 2);
}

TEST_F(HttpTest, CloseEndsATransferAndALetGoPostFinishes) {
  LocalServer server([](const std::string&) { return reply("ok"); });
  const auto client = makeHttpClient(files, work, clock, {server.host});
  const auto closed = client->createLoader();
  const Outcomes outcomes(*closed);
  closed->load({.url = server.url("/closed")});
  // Closed before the client has had a round, so no event may ever reach the log, not even an
  // error.
  closed->close();

  // Only a weak pointer is kept, so the transfer itself must hold the loader until the post is
  // through. That it expires shows both that the transfer ended and that nothing holds the loader
  // any longer.
  std::weak_ptr<HttpLoader> letGo;
  {
    const auto loader = client->createLoader();
    loader->load({server.url("/post"), HttpRequest::Method::Post, "", std::string("score")});
    letGo = loader;
  }
  runFor(*client, *work, [&] { return letGo.expired(); });
  EXPECT_TRUE(letGo.expired());
  ASSERT_FALSE(server.requests().empty());
  // Whether the closed request reached the server is left open, so only the last one is looked at.
  EXPECT_TRUE(server.requests().back().ends_with("score"));
  EXPECT_TRUE(outcomes.log->empty());
}

TEST_F(HttpTest, PicturesAreDecodedOrFail) {
  const auto client = makeHttpClient(files, work, clock, {});
  const Bytes png = encodePng(Bitmap(3, 2, true, 0xFF00FF00));
  files->put(Files::Root::Storage, "good.png", toText(png));
  files->put(Files::Root::Storage, "login.png", "<html>sign in</html>");
  const auto [event, loader] =
      load(*client, {.url = files->url(Files::Root::Storage, "good.png")}, HttpLoader::Form::Picture);
  ASSERT_TRUE(loader->picture);
  EXPECT_EQ(loader->picture->width(), 3);
  const auto broken =
      load(*client, {.url = files->url(Files::Root::Storage, "login.png")}, HttpLoader::Form::Picture);
  // The file itself was read without trouble, but a page of HTML is no picture. A body that can't
  // be decoded must end in ioError and not in complete.
  EXPECT_EQ(broken.first, "ioError");
}

// A server whose certificate nobody has signed, run by the openssl program.
struct SelfSignedServer {
  SelfSignedServer() {
    const std::string key = folder.path + "/key", certificate = folder.path + "/certificate";
    const std::string make =
        "openssl req -x509 -newkey rsa:2048 -nodes -days 1 -subj /CN=localhost -keyout " + key + " -out " +
        certificate + " 2>/dev/null";
    // The process stays -1 if no certificate could be made, and the test then skips itself.
    if (std::system(make.c_str()) != 0) return;
    process = fork();
    // The parent leaves here with the child's number, or with -1 if fork failed. Only the child
    // goes on and turns into the server.
    if (process != 0) return;
    execlp("openssl", "openssl", "s_server", "-quiet", "-www", "-accept", port.c_str(), "-key", key.c_str(),
           "-cert", certificate.c_str(), nullptr);
    // Reached only if execlp failed. _exit ends the child without running the exit handlers it has
    // inherited from the test program.
    _exit(1);
  }
  ~SelfSignedServer() {
    // kill() takes -1 for every process it may signal and 0 for its own group, so only a real
    // child may get past this line.
    if (process <= 0) return;
    kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
  }

  // Members are destroyed after the destructor's body, so the folder with the key outlasts the
  // server.
  TemporaryFolder folder;
  // Process 123456 gets port 23456, so test programs that run side by side seldom meet.
  std::string port = std::to_string(20000 + getpid() % 10000);  // the system gives others only higher ones
  pid_t process = -1;
};

TEST_F(HttpTest, ChecksCertificates) {
  const SelfSignedServer server;
  if (server.process <= 0) GTEST_SKIP() << "needs the openssl program";
  const auto client = makeHttpClient(files, work, clock, {});
  std::string problem;
  // While the server isn't listening yet, the error says nothing of a certificate and the next
  // attempt follows. A wrongly accepted connection ends the loop too, because its text has the
  // word in it, but the text lacks "peer certificate" and fails the check at the end.
  for (int attempt = 0; attempt < 100 && problem.find("certificate") == problem.npos; ++attempt) {
    std::this_thread::sleep_for(std::chrono::milliseconds(20));  // until the server listens
    const auto loader = client->createLoader();
    bool done = false;
    loader->addEventListener("complete",
                             [&](Event&) { done = true, problem = "accepted without a certificate"; });
    loader->addEventListener("ioError", [&](Event& event) {
      done = true;
      problem = dynamic_cast<TextEvent&>(event).text;
    });
    loader->load({.url = "https://localhost:" + server.port + "/"});
    runFor(*client, *work, [&] { return done; });
  }
  EXPECT_NE(problem.find("peer certificate"), std::string::npos) << problem;
}

struct ScriptedHttpTest : HttpTest {
  // Makes mayFollow public, so that the rule for redirects can be asked without a transfer.
  struct Client : ScriptedHttpClient {
    using HttpTransfers::mayFollow;
    using ScriptedHttpClient::ScriptedHttpClient;
  };
  std::shared_ptr<Client> client =
      std::make_shared<Client>(files, work, clock, std::vector<std::string>{"localhost:80"});
};

TEST_F(ScriptedHttpTest, RedirectsNeverLeaveEncryption) {
  EXPECT_TRUE(client->mayFollow("https://a/", "HTTPS://b/"));
  EXPECT_TRUE(client->mayFollow("http://localhost:80/", "https://b/"));
  // This host is configured and could be loaded over plain http directly. It is the step down from
  // https that is refused.
  EXPECT_FALSE(client->mayFollow("https://a/", "http://localhost:80/"));
}

TEST_F(ScriptedHttpTest, AnswersByAddressCountAndTime) {
  using Kind = ScriptedHttpClient::Answer::Kind;
  // An answer holds for addresses that begin with its text. The first one is used up by one
  // request, so "/1" gets "first" after 500 ms, and "/2" gets "later" at once.
  client->answer("https://a/", {.body = "first", .delayMs = 500}, 1);
  client->answer("https://a/", {.body = "later"});
  client->answer("https://silent/", {.kind = Kind::Silence});
  std::vector<std::string> texts;
  std::vector<std::shared_ptr<HttpLoader>> loaders;
  for (const char* url : {"https://a/1", "https://a/2", "https://silent/", "https://unknown/"}) {
    loaders.push_back(client->createLoader());
    loaders.back()->form = HttpLoader::Form::Text;
    const auto log = [&texts](Event& event) {
      texts.push_back(event.type + " " + static_cast<HttpLoader*>(event.target)->text);
    };
    loaders.back()->addEventListener("complete", log);
    loaders.back()->addEventListener("ioError", log);
    loaders.back()->load({.url = url});
  }
  client->run();
  // "/1" still waits for its delay and the silent address has nothing to tell. An address without
  // an answer ends in ioError, with no text behind the space.
  EXPECT_EQ(texts, (std::vector<std::string>{"complete later", "ioError "}));
  clock->advance(500);
  client->run();
  EXPECT_EQ(texts.back(), "complete first");
  EXPECT_EQ(client->requests.size(), 4u);
  // Only the silent transfer is left. It would stay for ever if close() didn't take it out of the
  // count.
  EXPECT_EQ(client->transfersInProgress(), 1);
  loaders[2]->close();
  EXPECT_EQ(client->transfersInProgress(), 0);
}

TEST(Http, LogsAddressesWithoutTheirQuery) {
  EXPECT_EQ(withoutQuery("https://a/b?token=1"), "https://a/b");
  // A fragment can carry a token just as a query can, so the address is cut there too.
  EXPECT_EQ(withoutQuery("https://a/b#token=1"), "https://a/b");
}

}  // namespace
