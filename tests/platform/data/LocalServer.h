#pragma once

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// A web server on this machine that answers each request with the very bytes that its function returns.
class LocalServer {
 public:
  explicit LocalServer(std::function<std::string(const std::string& path)> answer)
      : _answer(std::move(answer)) {
    _listener = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof(address);
    ::bind(_listener, reinterpret_cast<sockaddr*>(&address), size);
    ::listen(_listener, 16);
    ::getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &size);
    host = "127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    _thread = std::thread([this] { serve(); });
  }
  ~LocalServer() {
    ::shutdown(_listener, SHUT_RDWR);
    _thread.join();
    ::close(_listener);
  }

  std::string url(const std::string& path) const { return "http://" + host + path; }
  std::vector<std::string> requests() {  // whole, as they came
    const std::lock_guard lock(_mutex);
    return _requests;
  }

  std::string host;

 private:
  void serve() {
    for (int client = 0; (client = ::accept(_listener, nullptr, nullptr)) >= 0; ::close(client)) {
      const std::string request = receive(client);
      {
        const std::lock_guard lock(_mutex);
        _requests.push_back(request);
      }
      const std::size_t pathAt = request.find(' ') + 1;
      const std::string answer = _answer(request.substr(pathAt, request.find(' ', pathAt) - pathAt));
      for (std::size_t sent = 0; sent < answer.size();) {
        const ssize_t count = ::send(client, answer.data() + sent, answer.size() - sent, MSG_NOSIGNAL);
        if (count <= 0) break;
        sent += static_cast<std::size_t>(count);
      }
    }
  }

  static std::string receive(int client) {
    std::string request;
    char part[4096];
    while (true) {
      const std::size_t head = request.find("\r\n\r\n");
      const std::size_t length = request.find("Content-Length: ");
      const std::size_t body = length == request.npos ? 0 : std::stoul(request.substr(length + 16));
      if (head != request.npos && request.size() >= head + 4 + body) return request;
      const ssize_t count = ::recv(client, part, sizeof(part), 0);
      if (count <= 0) return request;
      request.append(part, static_cast<std::size_t>(count));
    }
  }

  std::function<std::string(const std::string&)> _answer;
  int _listener;
  std::thread _thread;
  std::mutex _mutex;
  std::vector<std::string> _requests;
};
