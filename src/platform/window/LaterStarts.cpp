/*
 * Hands the link of a later start to the running game through a named pipe, one line for each
 * start. The game creates the pipe and polls it with `next`; the later program calls `report` and
 * learns whether its line went in. Both ends are opened non-blocking, so neither program waits for
 * the other.
 */
#include "platform/window/LaterStarts.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <climits>

namespace {

std::string pipeIn(const std::string& folder) {
  return folder + "/starts";
}

}  // namespace

bool LaterStarts::report(const std::string& folder, const std::string& link) {
  const int pipe =
      ::open(pipeIn(folder).c_str(), O_WRONLY | O_NONBLOCK | O_CLOEXEC);  // fails without a reader
  if (pipe < 0) return false;
  // Up to PIPE_BUF bytes go into a pipe in one piece, so two starts cannot mix their lines; `<`
  // leaves room for the line end. A link that does not fit becomes an empty line, which still
  // tells of the start.
  const bool fits = link.size() < PIPE_BUF && link.find('\n') == link.npos;  // one write, one line
  const std::string line = (fits ? link : "") + "\n";
  struct stat facts {};
  // An ordinary file at this path would take the write too, though nobody listens.
  const bool isTold = ::fstat(pipe, &facts) == 0 && S_ISFIFO(facts.st_mode) &&
                      ::write(pipe, line.data(), line.size()) == static_cast<ssize_t>(line.size());
  ::close(pipe);
  return isTold;
}

LaterStarts::LaterStarts(const std::string& folder) : _path(pipeIn(folder)) {
  ::unlink(_path.c_str());
  // On failure `_pipe` stays -1, so `next` hears nothing and the destructor leaves the path alone.
  if (::mkfifo(_path.c_str(), S_IRUSR | S_IWUSR) != 0) return;
  _pipe = ::open(_path.c_str(), O_RDWR | O_NONBLOCK | O_CLOEXEC);  // a writer of its own: the pipe never ends
}

LaterStarts::~LaterStarts() {
  if (_pipe < 0) return;
  ::close(_pipe);
  ::unlink(_path.c_str());
}

std::optional<std::string> LaterStarts::next() {
  std::array<char, PIPE_BUF> bytes;
  if (const ssize_t count = ::read(_pipe, bytes.data(), bytes.size()); count > 0)
    _heard.append(bytes.data(), static_cast<std::size_t>(count));
  // One read may bring several lines or part of one; the rest stays in `_heard` for the next call.
  const std::size_t end = _heard.find('\n');
  if (end == _heard.npos) return std::nullopt;
  const std::string link = _heard.substr(0, end);
  _heard.erase(0, end + 1);
  return link;
}
