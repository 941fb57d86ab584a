#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <set>
#include <string>
#include <thread>
#include <vector>

// Runs what takes long (reading, decoding, writing) beside the game. A job runs on another thread and
// touches nothing that the game uses; its answer runs on the game's thread, out of `run`, which the main loop
// calls between frames.
class BackgroundWork {
 public:
  // Without threads the jobs themselves run in `run`, in the order given: every run of the program is the
  // same (tests, `drive`).
  explicit BackgroundWork(int threads = 0);
  ~BackgroundWork() { close(); }
  bool hasThreads() const { return !_threads.empty(); }
  void close();  // finishes every job that was given and lets go of it; answers no more

  // Jobs of one lane run one after the other, in the order given; those without a lane and those of different
  // lanes side by side.
  void post(std::function<void()> job, std::function<void()> answer = {}, std::string lane = {});

  // Calls the answers of all jobs that have ended. What they post is answered by a later call.
  void run();
  bool idle() const;  // no job waits or runs, no answer is left

 private:
  struct Job {
    std::function<void()> work;
    std::function<void()> answer;
    std::string lane;
    std::exception_ptr error;
  };

  void workOnJobs();
  std::deque<Job>::iterator nextJob();
  static void perform(Job& job);

  mutable std::mutex _mutex;
  std::condition_variable _changed;
  std::deque<Job> _waiting;
  std::set<std::string> _busyLanes;
  std::vector<Job> _ended;
  int _working = 0;
  bool _closing = false;
  std::vector<std::thread> _threads;
};
