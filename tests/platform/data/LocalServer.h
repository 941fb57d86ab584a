/*
 * Gives tests a real HTTP peer on the loopback interface. The constructor opens the listening
 * socket and starts a thread in accept(), which gives each client a thread of its own in serve().
 * There receive() collects a request, answerTo() records it and asks the test's function, and the
 * bytes go back. One mutex guards the records and the client list and also keeps the answers one
 * at a time.
 */
#pragma once

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <functional>
#include <mutex>
#include <optional>
#include <string>
#include <system_error>
#include <thread>
#include <vector>

// A web server on this machine that answers each request with the very bytes that its function returns, one
// at a time. After an answer with "Connection: keep-alive" the connection takes the next request; after
// another, also an empty one, it closes. Without an answer it stays open and silent.
class LocalServer {
 public:
  using Answer = std::optional<std::string>;

  // std::function only takes a callable that fits its signature, so the number of parameters of
  // the test's lambda picks the constructor.
  explicit LocalServer(std::function<Answer(const std::string& path)> answer)
      : LocalServer([answer = std::move(answer)](const std::string& path, const std::string&) {
          return answer(path);
        }) {}
  explicit LocalServer(std::function<Answer(const std::string& path, const std::string& body)> answer)
      : _answer(std::move(answer)) {
    _listener = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    // The port stays 0, which lets the system choose a free one; getsockname() below reads it back
    // for host.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof(address);
    if (::bind(_listener, reinterpret_cast<sockaddr*>(&address), size) || ::listen(_listener, 16))
      throw std::system_error(errno, std::generic_category(), "no port to listen on");
    ::getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &size);
    host = "127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    // Started in the body, when all members exist: the thread uses the mutex and the lists, which
    // are declared after _thread.
    _thread = std::thread([this] { accept(); });
  }
  ~LocalServer() {
    ::shutdown(_listener, SHUT_RDWR);
    // The shutdown above wakes the blocked accept(). After this join no client or thread can be
    // added, so the loops below need no lock.
    _thread.join();
    ::close(_listener);
    for (const int client : _clients) ::shutdown(client, SHUT_RDWR);
    for (std::thread& connection : _connections) connection.join();
    // Closed only after the joins, so that no thread still uses a descriptor whose number the
    // system may already have given away again.
    for (const int client : _clients) ::close(client);
  }

  std::string url(const std::string& path) const { return "http://" + host + path; }
  std::vector<std::string> requests() {  // whole, as they came
    const std::lock_guard lock(_mutex);
    return _requests;
  }
  // Counts the connections accepted so far, including ended ones, since a client stays in the
  // list. A test can tell from it whether a connection was reused.
  std::size_t connections() {
    const std::lock_guard lock(_mutex);
    return _clients.size();
  }

  std::string host;
  // serve() reads this without the lock, so set it before the first request. With 10 and an answer
  // of 30 bytes, bytes 0 to 9 go out, then after 100 ms the other 20; the default means no pause.
  std::size_t pauseAt = std::string::npos;  // what follows this byte of an answer comes a moment later

 private:
  void accept() {
    for (int client = 0; (client = ::accept(_listener, nullptr, nullptr)) >= 0;) {
      const std::lock_guard lock(_mutex);
      _clients.push_back(client);
      _connections.emplace_back([this, client] { serve(client); });
    }
  }

  void serve(int client) {
    for (std::string request; !(request = receive(client)).empty();) {
      const Answer answer = answerTo(request);
      // Leaves without a shutdown, so the client keeps waiting on an open connection until the
      // destructor ends it.
      if (!answer) return;
      for (std::size_t sent = 0; sent < answer->size();) {
        if (sent == pauseAt) std::this_thread::sleep_for(std::chrono::milliseconds(100));
        const std::size_t end = sent < pauseAt ? std::min(pauseAt, answer->size()) : answer->size();
        // send() may take fewer bytes than offered, hence the loop. MSG_NOSIGNAL turns a client
        // that has gone into an error here instead of a signal that would end the test process.
        const ssize_t count = ::send(client, answer->data() + sent, end - sent, MSG_NOSIGNAL);
        if (count <= 0) break;
        sent += static_cast<std::size_t>(count);
      }
      if (answer->find("Connection: keep-alive\r\n") == answer->npos) break;
    }
    ::shutdown(client, SHUT_RDWR);
  }

  Answer answerTo(const std::string& request) {
    // Held while _answer runs, so that function must not call requests() or connections(): the
    // mutex can't be locked twice by one thread.
    const std::lock_guard lock(_mutex);
    _requests.push_back(request);
    // In "GET /a?b HTTP/1.1" the path starts at 4 and ends before the next space, which gives
    // "/a?b" with its query.
    const std::size_t pathAt = request.find(' ') + 1;
    return _answer(request.substr(pathAt, request.find(' ', pathAt) - pathAt),
                   request.substr(request.find("\r\n\r\n") + 4));
  }

  static std::string receive(int client) {
    std::string request;
    char part[4096];
    while (true) {
      const std::size_t head = request.find("\r\n\r\n");
      const std::size_t length = request.find("Content-Length: ");
      // 16 is the length of the header's name with colon and space. The number may be cut off
      // while the head is still arriving, but it is read anew each round and counts only once the
      // blank line is there.
      const std::size_t body = length == request.npos ? 0 : std::stoul(request.substr(length + 16));
      if (head != request.npos && request.size() >= head + 4 + body) return request;
      const ssize_t count = ::recv(client, part, sizeof(part), 0);
      if (count <= 0) return request;
      request.append(part, static_cast<std::size_t>(count));
    }
  }

  std::function<Answer(const std::string&, const std::string&)> _answer;
  int _listener;
  std::thread _thread;
  std::mutex _mutex;
  std::vector<int> _clients;
  std::vector<std::thread> _connections;
  std::vector<std::string> _requests;
};
