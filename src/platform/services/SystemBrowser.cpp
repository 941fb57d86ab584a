/*
 * Hands web, mail and store addresses to the desktop's `xdg-open`. `open` compares the address
 * with a short list of schemes, and `show` gets what passed. The opener runs as a child process
 * that nobody waits for, so its id is kept and the next `show` collects it.
 */
#include "platform/services/SystemBrowser.h"

#include <spawn.h>
#include <sys/wait.h>

#include <array>

#include "platform/core/DebugOutput.h"
#include "platform/data/Http.h"
#include "platform/services/Locale.h"

extern char** environ;

namespace {

constexpr std::array<std::string_view, 4> AllowedSchemes = {"https://", "http://", "mailto:", "market://"};

class DesktopBrowser : public SystemBrowser {
 protected:
  // Started directly, never through a shell: addresses come from servers.
  void show(const std::string& url) override {
    // `waitpid` gives 0 while the child still runs, so that id stays. An ended child would
    // otherwise remain a zombie.
    std::erase_if(_started, [](pid_t opener) { return waitpid(opener, nullptr, WNOHANG) != 0; });
    std::string program = "xdg-open";
    std::string address = url;
    const std::array<char*, 3> arguments = {program.data(), address.data(), nullptr};
    pid_t opener = 0;
    if (posix_spawnp(&opener, program.c_str(), nullptr, nullptr, arguments.data(), environ) == 0) {
      _started.push_back(opener);
    } else {
      debugOutput("No browser to open " + withoutQuery(url));
    }
  }

 private:
  std::vector<pid_t> _started;  // to be let go by the system once they have ended
};

}  // namespace

void SystemBrowser::open(const std::string& url) {
  const std::string lower = plainLowerCase(url);
  for (const std::string_view scheme : AllowedSchemes) {
    if (lower.starts_with(scheme)) return show(url);
  }
  debugOutput("Refused to open " + withoutQuery(url));
}

std::shared_ptr<SystemBrowser> makeSystemBrowser() {
  return std::make_shared<DesktopBrowser>();
}
