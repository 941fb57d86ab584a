#pragma once

#include <memory>
#include <string>
#include <thread>

namespace httplib {
class Server;
}

namespace standin {

class Server;

// The stand-in behind real HTTP, on the loopback address only, one request at a time.
class HttpFront {
 public:
  explicit HttpFront(int preferredPort = 0);  // any free one when that is 0 or taken
  ~HttpFront();

  int port() const { return _port; }
  std::string host() const;  // with the port
  std::string origin() const { return "http://" + host(); }

  void serve(std::shared_ptr<Server> server);  // from now on, on threads of its own

 private:
  std::unique_ptr<httplib::Server> _http;
  int _port = 0;
  std::thread _listener;
};

}  // namespace standin
