/*
 * Forks a child for each job and, once atOnce of them run, waits for one to end before it starts
 * another. A child reports back by its exit status alone, so a job with more to tell has to leave
 * it in a file. The failed numbers come in the order in which the children ended.
 */
#include "autoplay/Processes.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <exception>
#include <map>
#include <stdexcept>
#include <utility>

namespace {

[[noreturn]] void runChild(const std::function<void(int)>& job, int number) {
  int status = 0;
  try {
    job(number);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "autoplay: %s\n", error.what());
    status = 1;
  }
  // _exit() doesn't flush, so what the job has buffered would be lost.
  std::fflush(nullptr);
  _exit(status);  // nothing of the parent's is to be ended here
}

}  // namespace

std::vector<int> runInProcesses(int count, int atOnce, const std::function<void(int)>& job) {
  std::vector<int> failed;
  std::map<pid_t, int> running;  // the numbers of their jobs
  // Text still in the buffers would be copied into the children and come out more than once.
  std::fflush(nullptr);
  for (int next = 0; next < count || !running.empty();) {
    if (next < count && std::cmp_less(running.size(), atOnce)) {
      const pid_t process = fork();
      if (process < 0) throw std::runtime_error("can't start a process");
      if (process == 0) runChild(job, next);
      running[process] = next++;
      continue;
    }
    int status = 0;
    const pid_t ended = wait(&status);
    if (!WIFEXITED(status) || WEXITSTATUS(status) != 0) failed.push_back(running.at(ended));
    running.erase(ended);
  }
  return failed;
}
