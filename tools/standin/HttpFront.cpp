#include "standin/HttpFront.h"

#include <httplib.h>

#include <mutex>

#include "standin/Server.h"

namespace standin {
namespace {

constexpr const char* Loopback = "127.0.0.1";
constexpr std::size_t MostRequestBytes = 4 << 20;

// The library's own options would let two stand-ins share a port.
void setOptions(socket_t socket) {
  const int on = 1;
  setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof(on));
  fcntl(socket, F_SETFD, FD_CLOEXEC);
}

}  // namespace

HttpFront::HttpFront(int preferredPort) : _http(std::make_unique<httplib::Server>()), _port(preferredPort) {
  _http->set_socket_options(&setOptions);
  _http->set_payload_max_length(MostRequestBytes);
  _http->set_keep_alive_max_count(1);  // an idle connection would hold up the end
  _http->set_tcp_nodelay(true);
  if (_port == 0 || !_http->bind_to_port(Loopback, _port)) _port = _http->bind_to_any_port(Loopback);
  if (_port <= 0) throw std::runtime_error("no port to listen on");
}

HttpFront::~HttpFront() {
  if (!_listener.joinable()) return;
  _http->stop();
  _listener.join();
}

std::string HttpFront::host() const {
  return Loopback + (":" + std::to_string(_port));
}

void HttpFront::serve(std::shared_ptr<Server> server) {
  const auto answer = [server, own = host(), turn = std::make_shared<std::mutex>()](
                          const httplib::Request& in, httplib::Response& out) {
    // A web page that has found the port names itself, or the address by which a browser was led here.
    constexpr int Forbidden = 403;
    if (in.has_header("Origin") || in.get_header_value("Host") != own) {
      out.status = Forbidden;
      return;
    }
    const std::lock_guard lock(*turn);
    const Response response =
        server->handle({in.method == "POST", in.path, {in.params.begin(), in.params.end()}, in.body});
    out.status = response.status;
    out.set_content(response.body, response.contentType);
    if (!response.location.empty()) out.set_header("Location", response.location);
  };
  _http->Get(".*", answer);
  _http->Post(".*", answer);
  _listener = std::thread([http = _http.get()] { http->listen_after_bind(); });
  while (!_http->is_running()) std::this_thread::yield();  // before that, `stop` would go unheard
}

}  // namespace standin
